#include "game/auction/hud/screens/EmojiBalloonUI.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/hud/EmojiConfig.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/config/GameConfig.h"

namespace Gavelon {
namespace {

constexpr float BalloonSize = 132;

const AnimatorController BalloonMotion{
    .States = {
        {.Name = "Hidden", .Moves = {FadeTo(0)}},
        {.Name = "show", .Length = Theme::Smooth, .Next = "Shown", .Moves = {FadeFrom(1), ScaleFrom(0.2f)}},
        {.Name = "Shown", .Length = 0.6, .Moves = {ShakeY(8).Of("Emoji")}},
        {.Name = "hide", .Length = Theme::Quick, .Moves = {FadeTo(0), ScaleTo(0.4f)}},
    }};

double HideDurationSeconds() {
  return std::max(1000, GameServices::GetService<GameConfigRepository>().GetConfig().EmojiExibitionMs) / 1000.0;
}

}  // namespace

void EmojiBalloonUI::Created() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnArriveEmojiSignal>(*this, [this](auto& emoji) {
    if (!playerId.empty() && emoji.playerId == playerId) DoShow(emoji.emojiId);
  });
}

void EmojiBalloonUI::DoShow(const std::string& emojiId) {
  const EmojiConfig* emoji = GameServices::GetService<EmojiRepository>().GetConfig(emojiId);
  if (!emoji) return;
  showing.StopAll();
  showing.Add(ShowAndHide("Emojis/" + emoji->asset));
}

Task<> EmojiBalloonUI::ShowAndHide(std::string pictureKey) {
  emojiImg->SetPicture(co_await System<Assets>().LoadPicture(std::move(pictureKey)));
  animator->SetTrigger("show");
  co_await Seconds(HideDurationSeconds());
  animator->SetTrigger("hide");
}

EmojiBalloonUI& AddEmojiBalloon(WidgetParent panel, Vector2 centre) {
  Box& body = AddWidget<Box>(panel, "Balloon").Sized(BalloonSize, BalloonSize).At(Anchor::LowerLeft, centre);
  body.Pivot = Anchor::Center;
  body.Style = Theme::Surface(Theme::Cardboard, Theme::PanelRadius, 5, 8);
  auto& balloon = body.GetObject().Add<EmojiBalloonUI>();
  balloon.emojiImg = AddImage(body, "Emoji").Filling(6);
  balloon.animator = body.GetObject().Add<Animator>(BalloonMotion);
  return balloon;
}

}  // namespace Gavelon
