#include "vendors/ads/AdSheet.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Display.h"
#include "engine/ui/Widgets.h"
#include "vendors/PhoneSheet.h"

namespace Vendors {

using namespace Engine;

namespace {

struct AdTexts {
  std::string_view Language, Title, VideoHint, InterstitialHint, VideoFinished, InterstitialFinished;
};
constexpr AdTexts Translations[] = {
    {"en", "Placeholder ad", "Watch to the end to earn the reward.", "An ad would play here.",
     "Reward earned. You can close this ad.", "You can close this ad."},
    {"ja", "サンプル広告", "最後まで見ると報酬がもらえます。", "ここに広告が表示されます。",
     "報酬を獲得しました。広告を閉じられます。", "広告を閉じられます。"},
    {"ru", "Образец рекламы", "Досмотрите до конца и получите награду.", "Здесь могла бы быть реклама.",
     "Награда получена. Рекламу можно закрыть.", "Рекламу можно закрыть."},
};

constexpr Color Back = Theme::Hex(0x2B2D31), Track = Theme::Hex(0x4A4D54), Muted = Theme::Hex(0xA4A8B0),
                Bright = Theme::Hex(0xF2F3F5);
constexpr double FadeSeconds = 0.15;

double Now() { return System<Clock>().RealTime(); }

}  // namespace

Task<Ref<AdSheet>> AdSheet::Open(AdFormat format) {
  const Ref<Object> root = co_await OpenSheetScene("AdSheet");
  co_return Build(*root, format);
}

AdSheet& AdSheet::Build(Object& root, AdFormat format) {
  auto& sheet = root.Add<AdSheet>();
  sheet.format = format;
  sheet.openedAt = Now();
  sheet.Own(System<Clock>().Hold());
  Button& face = AddWidget<Button>(root, "Ad").Filling();
  face.Face = Flat(Back);
  face.Colors.Pressed = {};
  face.Alpha = 0;
  face.Clicked.Listen(sheet, [&sheet] { sheet.Clicked(); });
  sheet.face = face;
  sheet.AddCountdown();
  sheet.AddMessage();
  sheet.AddCloseButton();
  return sheet;
}

void AdSheet::AddCountdown() {
  Image& track = AddImage(*face, "Track", "ads/ring").At(Anchor::Center, {0, 220}).Sized(400, 400);
  track.Style.tint = Track;
  ring = AddImage(track, "Ring", "ads/ring").Filling();
  ring->Style.tint = Bright;
  ring->Style.fill = FillDirection::Radial;
  secondsLeft = AddText(track, "SecondsLeft", "", 150, Bright).Filling();
}

void AdSheet::AddMessage() {
  const AdTexts& texts = InDeviceLanguage(Translations);
  AddText(*face, "Title", texts.Title, Theme::Title, Bright).At(Anchor::Center, {0, -100}).Sized(900, 100);
  const std::string_view text = format == AdFormat::Rewarded ? texts.VideoHint : texts.InterstitialHint;
  hint = AddText(*face, "Hint", text, Theme::Body, Muted).At(Anchor::Center, {0, -190}).Sized(900, 70);
}

void AdSheet::AddCloseButton() {
  const Display& display = System<Display>();
  const Vector2 offset{-Theme::Margin, display.SafeArea.Top() - display.Size.y - Theme::Margin};
  closeButton = AddWidget<Button>(*face, "CloseAd").At(Anchor::UpperRight, offset).Sized(120, 120);
  closeButton->Face = Flat(Track, 60);
  AddText(*closeButton, "Caption", "×", Theme::Title, Bright).Filling();
  closeButton->Clicked.Listen(*this, [this] { Close(); });
}

void AdSheet::Update() {
  const double opacity = closedAt ? 1 - (Now() - *closedAt) / FadeSeconds : (Now() - openedAt) / FadeSeconds;
  face->Alpha = static_cast<float>(std::clamp(opacity, 0.0, 1.0));
  if (!closedAt)
    CountDown(Now() - openedAt);
  else if (opacity <= 0)
    System<Scenes>().UnloadSceneOf(GetObject());
}

void AdSheet::CountDown(double shownFor) {
  if (hasFinished) return;
  const double left = std::max(0.0, Length - shownFor);
  ring->Style.fillAmount = static_cast<float>(left / Length);
  secondsLeft->SetText(std::to_string(static_cast<int>(std::ceil(left))));
  closeButton->GetObject().SetActive(format == AdFormat::Rewarded || shownFor >= InterstitialCloseDelay);
  if (left == 0) Finish();
}

void AdSheet::Finish() {
  hasFinished = true;
  const AdTexts& texts = InDeviceLanguage(Translations);
  hint->SetText(format == AdFormat::Rewarded ? texts.VideoFinished : texts.InterstitialFinished);
  Finished();
}

void AdSheet::Close() {
  closedAt = Now();
  face->Interactable = false;
}

}  // namespace Vendors
