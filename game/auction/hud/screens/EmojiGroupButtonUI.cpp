#include "game/auction/hud/screens/EmojiGroupButtonUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/auction/hud/EmojiConfig.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {
namespace {

constexpr float ToggleSize = 136;
constexpr float CellSize = 114;
constexpr int Columns = 6;

const AnimatorController PickerMotion{
    .States = {
        {.Name = "Waiting", .Moves = {FadeTo(0.45f).Of("Emojis"), FadeTo(0).Of("Tray")}},
        {.Name = "Normal",
         .Length = Theme::Quick,
         .Moves = {FadeTo(1).Of("Emojis"), FadeTo(0).Of("Tray"), ScaleTo(0.6f).Of("Tray")}},
        {.Name = "Pressed",
         .Length = 0.2,
         .Moves = {FadeFrom(1).Of("Emojis"), FadeFrom(1).Of("Tray"), ScaleFrom(0.6f).Of("Tray")}},
    }};

Toggle& AddPickerToggle(Widget& picker) {
  Toggle& toggle = AddWidget<Toggle>(picker, "Emojis").Filling();
  toggle.Off = Theme::Surface(Theme::Teal, Theme::ButtonRadius, 5);
  toggle.Off.depth = Theme::ButtonDepth;
  toggle.On = Theme::Inset(Theme::Amber, Theme::ButtonRadius, 5);
  toggle.HasKnob = false;
  AddImage(toggle, "Icon", "Emojis/emoji_laugh").Filling(18);
  return toggle;
}

// It opens above the price, which goes on changing, and grows upwards with more emojis.
Stack& AddTray(Widget& picker) {
  constexpr float abovePrice = HudLayout::BottomHeight - HudLayout::UpperRow - Theme::ButtonDepth;
  Stack& tray = AddGrid(picker, "Tray", {CellSize, CellSize}, 0).At(Anchor::LowerRight, {0, abovePrice});
  tray.Padding = Theme::Tight;
  tray.Size.x = Columns * CellSize + 2 * tray.Padding;
  tray.Surface = Theme::Surface(Theme::Cardboard, Theme::PanelRadius, 5, 12);
  tray.CatchesTaps = true;
  return tray;
}

}  // namespace

void EmojiGroupButtonUI::Created() {
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { Release(); });
  button->Changed.Listen(*this, [this](bool isOn) { OnButtonClicked(isOn); });
  AddEmojiButtons();
}

void EmojiGroupButtonUI::Enabled() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnBidButtonClicked>(whileEnabled, [this] { Release(); });
  signals.AddListener<InspectControllerZoomInSignal>(whileEnabled, [this] { Release(); });
  if (GameServices::GetService<SignalBoard>().HasPublishedSignal<OnLotInspectSignal>())
    signals.AddListener<OnLotStartedSignal>(whileEnabled, [this] { animator->SetTrigger("Normal"); });
  else
    animator->SetTrigger("Normal");
}

void EmojiGroupButtonUI::AddEmojiButtons() {
  for (const EmojiConfig& emoji : GameServices::GetService<EmojiRepository>().GetAllConfigs()) {
    Button& choice = AddWidget<Button>(*emojisRoot, emoji.id);
    AddImage(choice, "Picture").Filling(6).Load("Emojis/" + emoji.asset);
    choice.Clicked.Listen(*this, [this, id = emoji.id] { SelectEmoji(id); });
  }
}

void EmojiGroupButtonUI::OnButtonClicked(bool isOn) {
  KvApp::Audio().PlaySound("sfx_button_select");
  animator->SetTrigger(isOn ? "Pressed" : "Normal");
  emojisRoot->BlocksTaps = isOn;  // a tray that is fading sends no second emoji
}

void EmojiGroupButtonUI::SelectEmoji(const std::string& emojiId) {
  GameServices::GetService<SignalDispatcher>().Dispatch(OnSelectEmojiSignal{emojiId});
  Release();
}

EmojiGroupButtonUI& AddEmojiPicker(WidgetParent parent) {
  Widget& area = AddWidget<Widget>(parent, "EmojiPicker").Sized(ToggleSize, ToggleSize - Theme::ButtonDepth);
  area.At(Anchor::LowerLeft, {HudLayout::PowerButton.x + 22, HudLayout::UpperRow + Theme::ButtonDepth});
  auto& picker = area.GetObject().Add<EmojiGroupButtonUI>();
  picker.button = AddPickerToggle(area);
  picker.emojisRoot = AddTray(area);
  picker.animator = area.GetObject().Add<Animator>(PickerMotion);
  return picker;
}

}  // namespace Gavelon
