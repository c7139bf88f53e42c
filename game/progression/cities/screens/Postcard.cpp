#include "game/progression/cities/screens/Postcard.h"

namespace Gavelon {

using namespace Theme;

static constexpr float Border = 26;

const AnimatorController PostcardPopIn{.States = {{.Name = "Pop", .Length = Smooth, .Moves = {ScaleFrom(0.4f)}}}};

Box& AddPostcard(WidgetParent page, const Shade& paper) {
  Box& card = AddWidget<Box>(page, "Postcard").Filling(Tight / 2);
  card.AnchorMin.x = card.AnchorMax.x = Anchor::Center.x;
  card.Size.x = PostcardWidth;
  card.Style = Surface(paper, 20, 0, 24);
  return card;
}

Widget& AddPhotoArea(Widget& face) {
  Widget& area = AddWidget<Widget>(face, "PhotoArea").Filling(Border);
  area.Size.y = -(Border + PostcardDetailsHeight);
  area.GetObject().Position.y = (PostcardDetailsHeight - Border) / 2;
  return area;
}

Image& AddPhoto(Widget& area, std::string_view key) {
  Image& photo = AddImage(area, "Photo", key).Filling();
  photo.Style.keepsAspect = false;  // a scene fills any shape
  AddImage(area, "Airmail", "Postcard/airmail").Across(Anchor::Bottom, 18, 0, -18).Style.keepsAspect = false;
  return photo;
}

Image& AddStamp(Widget& area) {
  Image& stamp = AddImage(area, "Stamp", "Postcard/stamp").At(Anchor::UpperRight, {24, 24}).Sized(230, 230);
  stamp.GetObject().Rotation = -7;
  return AddImage(stamp, "Badge").Filling(38);
}

Stack& AddBelowPhoto(Widget& face, std::string name) {
  Stack& column = AddColumn(face, std::move(name), Gap).Across(Anchor::Bottom, PostcardDetailsHeight - 18);
  column.FitsContent = false;
  column.Padding = Border;
  return column;
}

Widget& AddPostcardWarning(WidgetParent parent, std::string name, const LabelText& text) {
  Box& warning = AddWidget<Box>(parent, std::move(name)).Sized(440, 76);
  warning.Style = Surface(Brick, 38, 4, 10);
  AddText(warning, "Text", text, Body, Cream).Filling(Tight).Style.weight = FontWeight::Bold;
  warning.GetObject().Add<Animator>(PostcardPopIn);
  return warning;
}

}  // namespace Gavelon
