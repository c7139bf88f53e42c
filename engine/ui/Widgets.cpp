/*
 * Builds the ready-made widgets of the interface, styled with the colours and sizes of Theme. An
 * Add function creates a child of the given parent, fills in its fields and returns a reference,
 * so that a caller can chain At, Sized or Filling to replace the default placement. Larger pieces
 * are made from smaller ones: a popup contains a panel, which gets a header with an outlined text.
 * Some functions return an inner part instead of the outermost widget, such as the panel of a
 * popup or the label of a badge. DimOf and AddCloseButton find parts by their object names, so
 * these names must match.
 */
#include "engine/ui/Widgets.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/motion/Animator.h"

namespace Engine {

namespace {

using namespace Theme;

constexpr Color White{1, 1, 1, 1};

template <std::derived_from<Widget> W>
W& AddAcross(WidgetParent parent, std::string name, float height) {
  // Spans the parent's width and hangs from its upper edge. Callers that want another place
  // override it by chaining a second placement.
  return AddWidget<W>(parent, std::move(name)).Across(Anchor::Top, height);
}

// Covers its bounds without distortion. A drawing is drawn in any shape; a picture file is enlarged and cropped.
class Background final : public Image {
 public:
  void Draw(Canvas& canvas, const Rect& bounds) override {
    if (!Style.picture || Style.picture->Rgba.empty()) return Image::Draw(canvas, bounds);
    const Vector2 file{static_cast<float>(Style.picture->Width), static_cast<float>(Style.picture->Height)};
    // The larger of the two ratios covers both directions. A 1000 x 500 file in bounds of 500 x
    // 1000 gives max(0.5, 2) = 2, so it is drawn at 2000 x 1000, and the mask cuts 750 off each
    // side.
    const Vector2 size = file * std::max(bounds.width / file.x, bounds.height / file.y);
    const Vector2 corner = bounds.Center() - size * 0.5f;
    canvas.PushMask(bounds);
    Image::Draw(canvas, {corner.x, corner.y, size.x, size.y});
    canvas.Pop();
  }
};

struct ButtonStyle {
  // Held by reference, so StyleOf must return a shade that outlives the call, not a temporary one.
  const Shade& shade;
  Color text;
};

ButtonStyle StyleOf(ButtonKind kind) {
  switch (kind) {
    case ButtonKind::Secondary:
      return {Teal, Cream};
    case ButtonKind::Danger:
      return {Brick, Cream};
    // Plain also ends up here, but the button functions give it no face, and AddButton picks
    // another text colour for it.
    default:
      return {Amber, Ink};
  }
}

void SetFace(Button& button, const Shade& shade, float radius, float depth) {
  button.Face = Surface(shade, radius, 5);
  button.Depth = depth;
}

}  // namespace

Stack& AddColumn(WidgetParent parent, std::string name, float spacing) {
  Stack& column = AddAcross<Stack>(parent, std::move(name), 0);
  column.Spacing = spacing;
  column.FitsContent = true;
  return column;
}

Stack& AddRow(WidgetParent parent, std::string name, float height) {
  Stack& row = AddAcross<Stack>(parent, std::move(name), height);
  row.Direction = Stack::Kind::Horizontal;
  row.Spacing = Gap;
  return row;
}

Stack& AddGrid(WidgetParent parent, std::string name, Vector2 cellSize, float spacing) {
  // Keeps the width, spacing and FitsContent of a column; only the direction and the cell size
  // differ.
  Stack& grid = AddColumn(parent, std::move(name), spacing);
  grid.Direction = Stack::Kind::Grid;
  grid.CellSize = cellSize;
  return grid;
}

ScrollView& AddScrollView(WidgetParent parent, std::string name) {
  ScrollView& view = AddWidget<ScrollView>(parent, std::move(name)).Filling();
  view.Spacing = Gap;
  view.Padding = Gap;
  return view;
}

RecyclingList& AddList(WidgetParent parent, std::string name, const Template& cell, Vector2 cellSize, int columns) {
  RecyclingList& list = AddWidget<RecyclingList>(parent, std::move(name)).Filling();
  list.Spacing = Gap;
  list.Padding = Gap;
  // The list holds a pointer to the template, so the caller must keep the template alive as long
  // as the list uses it.
  list.Cell = &cell;
  list.CellSize = cellSize;
  list.Columns = columns;
  return list;
}

SnapList& AddPages(WidgetParent parent, std::string name) {
  return AddWidget<SnapList>(parent, std::move(name)).Filling();
}

Label& AddText(WidgetParent parent, std::string name, const LabelText& text, float size, Color color) {
  // The height follows the font size: a size of 50 gives a box 70 high.
  Label& label = AddAcross<Label>(parent, std::move(name), size * 1.4f);
  label.Style.size = size;
  label.Style.color = color;
  text.PutOn(label);
  return label;
}

Label& AddParagraph(WidgetParent parent, std::string name, const LabelText& text, Color color) {
  Label& label = AddText(parent, std::move(name), text, Body, color);
  label.GrowsWithText = true;
  return label;
}

Label& AddTitle(WidgetParent parent, std::string name, const LabelText& text, Color color) {
  Label& title = AddText(parent, std::move(name), text, Title, color);
  title.Style.weight = FontWeight::Bold;
  return title;
}

Label& AddOutlinedText(WidgetParent parent, std::string name, const LabelText& text, float size) {
  Label& label = AddText(parent, std::move(name), text, size, Cream);
  label.Style.weight = FontWeight::Bold;
  // Scales the outline with the text: TextOutline at the size of Title, and half of it at half
  // that size.
  label.Style.outline = TextOutline * size / Title;
  label.Style.outlineColor = Night.Bottom;
  return label;
}

IconLabel& AddIconLabel(WidgetParent parent, std::string name, std::string_view pictureKey, const LabelText& text,
                        float size, Color color) {
  // Slightly higher than its text: at size 40 the label is 60 high and the text box 56.
  IconLabel& label = AddWidget<IconLabel>(parent, std::move(name)).Sized(0, size * 1.5f);
  label.Spacing = Tight;
  label.Icon = AddImage(label, "Icon", pictureKey);
  label.Text = AddText(label, "Text", text, size, color);
  label.Text->Style.weight = FontWeight::Bold;
  label.Text->Style.horizontal = Align::Start;
  label.Text->Style.wraps = false;
  return label;
}

Image& AddBackground(WidgetParent parent, std::string_view pictureKey) {
  Image& picture = AddWidget<Background>(parent, "Background").Filling();
  picture.SetPicture(System<Assets>().ReadPicture(pictureKey));
  // Lets a drawing fill bounds of any shape. A picture file keeps its proportions anyway, because
  // Background::Draw passes a rectangle of the file's own shape.
  picture.Style.keepsAspect = false;
  picture.CatchesTaps = true;
  return picture;
}

Stack& AddPanel(WidgetParent parent, std::string name) {
  Stack& panel = AddWidget<Stack>(parent, std::move(name));
  panel.Surface = Surface(Cardboard, PanelRadius, 6, 24);
  panel.Surface.depth = PanelDepth;
  panel.Padding = Margin;
  panel.Spacing = Gap;
  // Taps between the panel's children stop here instead of reaching what lies behind. A card does
  // not do this.
  panel.CatchesTaps = true;
  return panel;
}

Stack& AddCard(WidgetParent parent, std::string name) {
  Stack& card = AddWidget<Stack>(parent, std::move(name));
  card.Surface = Surface(Kraft, CardRadius, 4);
  card.Padding = Gap;
  card.Spacing = Tight;
  return card;
}

Image& AddImage(WidgetParent parent, std::string name, std::string_view pictureKey) {
  Image& image = AddWidget<Image>(parent, std::move(name));
  image.Style.tint = White;
  // With an empty key, the image starts without a picture.
  if (!pictureKey.empty()) image.SetPicture(System<Assets>().ReadPicture(pictureKey));
  return image;
}

Stack& AddPopup(WidgetParent root, const LabelText& title, float width) {
  // The popup blocks taps for as long as it exists, even while its content is invisible.
  Widget& popup = AddWidget<Widget>(root, "Popup").Filling();
  // This must be set on the outer widget, not on Content: Hit passes over an object of zero
  // opacity together with its descendants, so an invisible Content cannot catch a tap.
  popup.CatchesTaps = true;
  // Holds both the dim and the panel, so the animator on it moves and fades them together. The
  // negative margin below enlarges the dim by a quarter of MaxHeight beyond each edge.
  Widget& content = AddWidget<Widget>(popup, "Content").Filling();
  content.GetObject().Add<Animator>(PopupMotion).SetTrigger("Show");
  // Larger than the screen, because the popup is scaled as it opens and closes.
  AddWidget<Box>(content, "Dim").Filling(-Display::MaxHeight / 4).Style = {
      .top = Dim, .bottom = Dim, .borderColor = {}};

  Stack& panel = AddPanel(content).Sized(width, 0);
  panel.FitsContent = true;
  panel.Spacing = Margin;
  // Added before the caller's content, so that the header's spacer is the first child of the
  // panel.
  AddHeader(panel, title);
  return panel;
}

// Works only for a panel returned by AddPopup that still has its parent: it looks for the dim
// among the panel's siblings and dereferences the result without a check.
Widget& DimOf(Stack& popupPanel) { return *popupPanel.GetObject().Parent()->FindChild("Dim")->GetWidget(); }

// The panel's padding is expected to be Margin, as AddPanel sets it. Padding and spacer then add
// up to HeaderHeight / 2 + ButtonDepth, which is how far the header and its raised edge reach into
// the panel.
Label& AddHeader(WidgetParent panel, const LabelText& title) {
  // The header overlaps the panel's upper edge. This spacer keeps the panel's content below it.
  AddWidget<Widget>(panel, "BelowHeader").Across(Anchor::Top, HeaderHeight / 2 - Margin + ButtonDepth);
  // The pivot is on the header's upper edge, so an offset of half its height centres the header on
  // the panel's upper edge. The negative margin makes it stick out by Gap on both sides.
  Box& header = AddWidget<Box>(panel, "Header").Across(Anchor::Top, HeaderHeight, -Gap, HeaderHeight / 2);
  // Without this, the stack would place the header in line with the content.
  header.IgnoresLayout = true;
  header.Style = Surface(Brick, CardRadius, 5, 12);
  header.Style.depth = ButtonDepth;
  Label& label = AddOutlinedText(header, "Title", title, Title).Filling(Gap);
  label.Style.outlineColor = Brick.Edge;
  return label;
}

Button& AddButton(WidgetParent parent, std::string name, const LabelText& caption, ButtonKind kind) {
  // In a row, buttons share its width.
  Button& button = AddAcross<Button>(parent, std::move(name), ButtonHeight + ButtonDepth);
  const ButtonStyle style = StyleOf(kind);
  const bool isPlain = kind == ButtonKind::Plain;
  // A plain button has no face, just its caption, but it is as high as the others and so lines up
  // with them in a row.
  if (!isPlain) SetFace(button, style.shade, ButtonRadius, ButtonDepth);
  Label& label = AddText(button, "Caption", caption, Heading, isPlain ? Teal.Bottom : style.text).Filling(Gap);
  label.Style.weight = FontWeight::Bold;
  label.DisabledColor = isPlain ? Kraft.Edge : Ink;
  // Outlines the light captions of the coloured buttons in the edge colour of their face. The dark
  // caption of a primary button and the caption of a plain one get none.
  if (!isPlain && kind != ButtonKind::Primary) {
    label.Style.outline = TextOutline / 2;
    label.Style.outlineColor = style.shade.Edge;
  }
  return button;
}

Button& AddIconButton(WidgetParent parent, std::string name, std::string_view pictureKey, ButtonKind kind) {
  // Square, and without the extra ButtonDepth in height that AddButton adds.
  Button& button = AddWidget<Button>(parent, std::move(name)).Sized(ButtonHeight, ButtonHeight);
  if (kind != ButtonKind::Plain) SetFace(button, StyleOf(kind).shade, ButtonRadius, ButtonDepth);
  AddImage(button, "Icon", pictureKey).Filling(Tight);
  return button;
}

Button& AddCloseButton(WidgetParent parent, std::string name) {
  // On the panel's corner, or in the middle of its header.
  const float above = parent.object.FindChild("Header") ? 52 : 24;
  Button& button = AddWidget<Button>(parent, std::move(name)).Sized(104, 104).At(Anchor::UpperRight, {24, above});
  SetFace(button, Brick, 40, 10);
  button.IgnoresLayout = true;
  AddText(button, "Caption", "×", Title, Cream).Filling().Style.weight = FontWeight::Bold;
  return button;
}

// The button must have a label among its descendants. One made by AddIconButton has none, so it
// must not be passed here.
Label& CaptionOf(const Button& button) { return *button.GetObject().GetInChildren<Label>(); }

Toggle& AddSwitch(WidgetParent parent, std::string name) {
  Toggle& toggle = AddWidget<Toggle>(parent, std::move(name)).Sized(152, 84);
  // A radius of 42 is half the height of 84, which makes the ends fully round.
  toggle.Off = Inset({Faded, Faded, Faded}, 42);
  toggle.On = Inset(Leaf, 42);
  toggle.Knob = Surface(Cardboard, 34);
  return toggle;
}

Toggle& AddTab(WidgetParent parent, std::string name, const LabelText& caption, ToggleGroup& group) {
  Toggle& tab = AddAcross<Toggle>(parent, std::move(name), ButtonHeight - ButtonDepth);
  tab.Off = Inset(Kraft, CardRadius);
  tab.On = Surface(Amber, CardRadius, 4);
  tab.HasKnob = false;
  tab.SetGroup(group);
  AddText(tab, "Caption", caption).Filling(Tight).Style.weight = FontWeight::Bold;
  return tab;
}

Slider& AddSlider(WidgetParent parent, std::string name) {
  Slider& slider = AddProgressBar(parent, std::move(name));
  // Turns a progress bar into a control: it adds a round knob, 84 across on a track 44 high, and
  // catches taps. A plain progress bar leaves them to the widgets behind.
  slider.Knob = Surface(Amber, 42, 6);
  slider.KnobSize = 84;
  slider.CatchesTaps = true;
  return slider;
}

TextInput& AddTextInput(WidgetParent parent, std::string name, std::string_view placeholder, int characterLimit) {
  TextInput& input = AddAcross<TextInput>(parent, std::move(name), ButtonHeight - ButtonDepth);
  input.Frame = Inset({White, White, Kraft.Edge}, CardRadius, 5);
  input.FocusColor = Amber.Edge;
  input.Style = {.text = {}, .hasTags = false, .size = Body, .color = Ink, .horizontal = Align::Start, .wraps = false};
  // A copy, so later changes to Style do not reach the placeholder. It has to be taken after Style
  // is complete.
  input.PlaceholderStyle = input.Style;
  input.PlaceholderStyle.text = placeholder;
  input.PlaceholderStyle.color = Faded;
  input.CharacterLimit = characterLimit;
  return input;
}

Slider& AddProgressBar(WidgetParent parent, std::string name) {
  Slider& bar = AddAcross<Slider>(parent, std::move(name), 44);
  bar.Track = Inset({Night.Bottom, Night.Top, Night.Edge}, 22);
  bar.Fill = Surface(Amber, 22);
  return bar;
}

Spinner& AddSpinner(WidgetParent parent, std::string name) {
  Spinner& spinner = AddWidget<Spinner>(parent, std::move(name)).Sized(140, 140);
  spinner.Dots = Gold;
  return spinner;
}

Label& AddBadge(WidgetParent parent, std::string name, std::string_view text) {
  // The pivot is the badge's own upper right corner, so the badge sticks out of the parent by 16
  // at the top and the right.
  Box& badge = AddWidget<Box>(parent, std::move(name)).Sized(76, 64).At(Anchor::UpperRight, {16, 16});
  badge.Style = Surface(Brick, 32, 4);
  badge.Style.borderColor = Cream;
  badge.IgnoresLayout = true;
  // Margins of 10 leave a width of 56 out of 76. The function returns this label, so hiding the
  // whole badge means hiding the label's parent.
  Label& label = AddText(badge, "Text", text, Small, Cream).Across(Anchor::Center, 56, 10);
  label.Style.weight = FontWeight::Bold;
  return label;
}

Stack& AddTopBar(WidgetParent parent, std::string name) {
  Stack& bar = AddRow(parent, std::move(name), TopBarHeight);
  bar.Surface = Surface(Night, 0, 0, 16);
  bar.Surface.shine = 0;
  bar.Padding = Tight;
  bar.CatchesTaps = true;
  return bar;
}

Label& AddBalance(WidgetParent topBar, std::string name, std::string_view pictureKey) {
  Box& pill = AddWidget<Box>(topBar, name).Sized(300, 84);
  pill.Style = Inset({Night.Edge, Night.Edge, Amber.Edge}, 42, 3);
  // The icon is larger than the pill: it starts 8 to the left of it, ends at 88, and reaches 6
  // beyond it above and below.
  AddImage(pill, "Icon", pictureKey).At(Anchor::Left, {-8, 0}).Sized(96, 96);
  Label& amount = AddText(pill, "Amount", "", Body, Cream).Filling(Tight);
  // Makes room for the icon. The text box becomes 88 narrower and its centre moves right by 36,
  // from 150 to 186, so it runs from 80 + Tight to 292 - Tight within the 300 of the pill. Both
  // changes must follow Filling, which resets size and position; a caller that chains another
  // Filling loses them.
  amount.Size.x -= 88;
  amount.GetObject().Position.x = 36;
  amount.Style.weight = FontWeight::Bold;
  return amount;
}

}  // namespace Engine
