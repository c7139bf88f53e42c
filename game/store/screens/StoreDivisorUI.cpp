#include "game/store/screens/StoreDivisorUI.h"

#include "engine/core/Runtime.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/ServerClock.h"
#include "game/core/screens/CountdownLabel.h"

namespace Gavelon {

using namespace Theme;

static void AddNewFlag(Widget& sign) {
  Box& flag = AddWidget<Box>(sign, "New").At(Anchor::UpperLeft, {-6, -8}).Sized(150, 62);
  flag.Style = Surface(Leaf, 18, 4, 8);
  flag.Style.borderColor = Cream;
  flag.GetObject().Rotation = 9;
  Label& text = AddText(flag, "Text", Localized("StoreNewOffer"), Small, Cream).Filling(6);
  text.Style.weight = FontWeight::Bold;
  text.Style.wraps = false;
}

static void AddTimer(Widget& sign, DateTime end) {
  Box& plate = AddWidget<Box>(sign, "Timer").At(Anchor::Bottom, {0, 4}).Sized(380, 62);
  plate.Style = Surface(Night, 31, 4, 6);
  plate.Style.borderColor = Amber.Bottom;
  IconLabel& left = AddIconLabel(plate, "TimeLeft", "clock", "", Small, Cream);
  auto& countdown = plate.GetObject().Add<CountdownLabel>();
  countdown.text = left.Text;
  countdown.format = TimerUtils::FormatTimerTextPadded;
  countdown.Start(end);
}

Widget& AddSectionSign(WidgetParent page, const StoreSection& section) {
  Image& sign = AddImage(page, "Sign " + section.Type, "Store/sign").Sized(800, 190);
  sign.Style.keepsAspect = false;  // the ropes reach its edges
  Label& title = AddOutlinedText(sign, "Title", "", Title).At(Anchor::Center, {0, 14}).Sized(600, 84);
  title.Style.wraps = false;
  if (const std::string key = section.TitleKey(); !key.empty()) Localize(title, key);
  if (section.IsNew()) AddNewFlag(sign);
  const DateTime end = section.End(System<ServerClock>().UtcNow());
  if (end != DateTime::Maximum()) AddTimer(sign, end);
  return sign;
}

}  // namespace Gavelon
