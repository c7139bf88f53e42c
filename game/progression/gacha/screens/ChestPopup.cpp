#include "game/progression/gacha/screens/ChestPopup.h"

#include <algorithm>

#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "engine/data/Text.h"
#include "engine/motion/Animator.h"
#include "engine/ui/TextMeasurer.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/PurchaseSignals.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/popups/screens/BuyCurrencyPopup.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/gacha/GachaRules.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float ChestSize = 460;

// Whether the player has the gems. Offers a pack as long as they are too few and the player buys.
Task<bool> RequireGems(int price) {
  auto& board = GameServices::GetService<SignalBoard>();
  while (true) {
    const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
    if (!balances) co_return false;
    if (balances->HardCurrency >= price) co_return true;
    KvApp::Audio().PlaySound("sfx_avatars_not_enougth_money_popup");
    board.Consume<BuyHcSignal>();
    co_await ShowBestOfferPopup(balances->HardCurrency, price, CurrencyAmounts::HardCurrencyString);
    if (!board.Consume<BuyHcSignal>()) co_return false;
    co_await Seconds(0.6);  // the player sees the gems arrive
  }
}

// The chest stands on the header, and its light is behind the panel.
void AddChestPicture(Stack& panel, const std::string& asset) {
  Widget& crown = AddWidget<Widget>(panel, "Crown").At(Anchor::Top, {0, ChestSize + 30}).Sized(ChestSize, ChestSize);
  crown.IgnoresLayout = true;
  crown.GetObject().SetSiblingIndex(0);
  DimOf(panel).Order = -2;
  AddTurningRays(crown, 1500).Order = -1;
  AddImage(crown, "Chest").Filling().Load(ChestPictureKey("Gacha/UI/", asset, "_full"));
}

// Returns how much width the prize needs.
float AddPrize(Widget& cell, const GachaPrize& prize) {
  constexpr float pictureSize = 140, textHeight = 66;
  AddImage(cell, "Picture", LookOf(prize.Reward).Picture).Across(Anchor::Top, pictureSize, 4, -Tight);
  Label& amount = AddOutlinedText(cell, "Amount", prize.Amount, Body).Across(Anchor::Bottom, textHeight);
  amount.Style.wraps = false;
  const Vector2 textSize = System<ITextMeasurer>().Measure(amount.Style, {ITextMeasurer::MaxLength, textHeight}).Size;
  return std::max(pictureSize, textSize.x) + Gap;
}

void AddPrizes(Stack& panel, const GachaChestConfig& chest, const std::vector<GachaPrize>& prizes) {
  Widget& band = AddWidget<Widget>(panel, "Prizes").Across(Anchor::Top, 250);
  band.ClipsChildren = true;
  Image& background =
      AddImage(band, "Background", ChestPictureKey("Popups/img_popup_", ToLower(chest.assetPopup), "")).Filling();
  background.Style.keepsAspect = false;
  AddWidget<Box>(band, "Frame").Filling().Style = {
      .top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .radius = 10, .border = 8, .borderColor = Kraft.Edge};
  Widget& row = AddWidget<Widget>(band, "Row").Filling(Tight);
  std::vector<Ref<Widget>> cells;
  std::vector<float> edges{0};
  for (const GachaPrize& prize : prizes) {
    cells.emplace_back(AddWidget<Widget>(row, "Prize").Filling());
    edges.push_back(edges.back() + AddPrize(*cells.back(), prize));
  }
  // A long amount has a wider cell, so that all amounts are equally large.
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->AnchorMin.x = edges[i] / edges.back();
    cells[i]->AnchorMax.x = edges[i + 1] / edges.back();
  }
}

}  // namespace

Task<> ChestPopup::PayToOpen() {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription paying = busy->Hold();
  const Subscription waiting = openButton->ShowWaiting();
  if (!co_await RequireGems(co_await GetPrice())) co_return;
  const auto opening = OpenChest();
  RevealChestAfter(*this, opening);
  if (const auto opened = co_await opening)
    CloseWith(*opened);
  else if (!co_await CanOpenChest())
    Close();
}

void ChestPopup::LogOffer(const char* location, const char* id, int price, int endsIn) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = location,
       .OfferId = id,
       .OfferType = CurrencyAmounts::HardCurrencyString,
       .CurrencyType = {"gacha"},
       .CurrencyValue = {1},
       .ProductId = "",
       .OfferPrice = std::to_string(price),
       .EndsIn = endsIn});
}

Stack& AddChestPanel(ChestPopup& popup, const GachaChestConfig& chest) {
  Stack& panel = AddPopup(popup, Localized(chest.nameKey));
  panel.GetObject().Position.y = -ChestSize / 2;
  panel.Spacing = Gap;
  AddChestPicture(panel, chest.asset);
  const GachaContents contents = ContentsOf(chest, GameServices::GetService<GachaQualityRepository>(),
                                            GameServices::GetService<CharacterRepository>());
  if (!contents.GuaranteeKey.empty()) {
    Box& ribbon = AddWidget<Box>(panel, "Guarantee").Sized(680, 76);
    ribbon.Style = Surface(Teal, 38, 5);
    AddOutlinedText(ribbon, "Text", Localized(contents.GuaranteeKey), Body).Filling(Tight);
  }
  AddPrizes(panel, chest, contents.Prizes);
  AddParagraph(panel, "PrizesExplained", Localized("GachaPrizesExplained"), Faded).Style.size = Small;
  popup.busy = popup.GetObject().Add<BusyFlag>();
  return panel;
}

PriceButton& AddOpenNowButton(Stack& panel) {
  PriceButton& button = AddPriceButton(panel, "OpenNow");
  Label& caption = AddOutlinedText(button, "Caption", Localized("GachaOpenNowButton"), Heading).Filling(Gap);
  caption.AnchorMax.x = 0.62f;
  caption.GetObject().Position.y = ButtonDepth / 2;
  button.label->GetObject().Parent()->GetWidget()->AnchorMin.x = 0.6f;
  button.spinner->AnchorMin.x = button.spinner->AnchorMax.x = 0.8f;  // in the place of the price
  return button;
}

}  // namespace Gavelon
