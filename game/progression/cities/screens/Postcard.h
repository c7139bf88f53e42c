#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The parts of a postcard, on which a city or an event invites to a match: a photo with a stamp, and a column of
// widgets below it.
//
//   Box& card = AddPostcard(page, Theme::Night);
//   Widget& photo = AddPhotoArea(card);
//   AddPhoto(photo, city.CityPhoto);
//   AddStamp(photo).Load(city.CityBadge);
//   AddText(AddBelowPhoto(card, "Details"), "Fee", "$30");

inline constexpr float PostcardWidth = 780;
inline constexpr float PostcardDetailsHeight = 580;  // of the part below the photo

Box& AddPostcard(WidgetParent page, const Theme::Shade& paper);
Widget& AddPhotoArea(Widget& face);
Image& AddPhoto(Widget& area, std::string_view key = {});
Image& AddStamp(Widget& area);  // returns the picture on it
Stack& AddBelowPhoto(Widget& face, std::string name);

// A red notice that pops in when it is activated.
Widget& AddPostcardWarning(WidgetParent parent, std::string name, const LabelText& text);

// How a small part of a card arrives.
extern const AnimatorController PostcardPopIn;

}  // namespace Gavelon
