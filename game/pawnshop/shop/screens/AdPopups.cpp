/*
 * Builds three popups of one layout, which FillAdPopup() draws from a title, a picture and a
 * message. The hurry popup differs: it takes its text from a posted signal and announces its
 * closing.
 */
#include "game/pawnshop/shop/screens/AdPopups.h"

#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/PawnShopSignals.h"

namespace Gavelon {
namespace {

// Sets the popup's okButton, so whatever needs that button has to come after this call.
void FillAdPopup(BasicPopup& popup, std::string_view titleKey, std::string_view picture, const LabelText& message) {
  Stack& panel = AddPopup(popup, Localized(titleKey));
  AddImage(panel, "Picture", picture).Sized(420, 380);
  AddParagraph(panel, "Message", message);
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

// The tutorial waits for the signal.
class HurryAdConfirmationPopup final : public BasicPopup {
 protected:
  Task<> DoClose() override {
    // The signal goes out last, when the popup has left and its scene has been removed, so a
    // listener can carry on without it.
    co_await Leave();
    RemoveScene();
    GameServices::GetService<SignalDispatcher>().Dispatch<OnPawnShopHurryPopupDemissSignal>();
  }
};

}  // namespace

void BuildRentSlotsAdConfirmation(Object& root) {
  FillAdPopup(root.Add<BasicPopup>(), "PawnShopSlotsRentedTitle", "Pawnshop/rented", Localized("PawnShopSlotsRented"));
}

void BuildHurryAdConfirmation(Object& root) {
  auto& popup = root.Add<HurryAdConfirmationPopup>();
  const auto hurry = GameServices::GetService<SignalBoard>().Consume<OnHurryConfirmationOpenedSignal>();
  // Off during onboarding, where the OK button is the tutorial's target.
  popup.ShouldHandleBackKey = !hurry->IsOnboarding;
  FillAdPopup(popup, "PawnShopHurriedTitle", "Pawnshop/hurried", Localized(hurry->TextLocale, hurry->DiscountedTime));
  AddTutorialTarget(*popup.okButton, OnboardingElementType::PAWN_SHOP_HURRY_CONFIRMATION);
}

void BuildAdFailure(Object& root) {
  FillAdPopup(root.Add<BasicPopup>(), "AdFailedTitle", "Pawnshop/failed-video", Localized("AdFailed"));
}

}  // namespace Gavelon
