#include "game/onboarding/screens/OnboardingHighlightController.h"

#include <algorithm>

#include "engine/core/Scenes.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/screens/SpeechBubble.h"

namespace Gavelon {

namespace {

constexpr float RingWidth = 10;
constexpr float ArrowSize = 150;
constexpr float SpeakerHeight = 380;
constexpr float TopOfScreen = 0.8f;   // from here on, arrows point upwards
constexpr double BetweenSteps = 0.7;  // in seconds

// How a speaker looks. The bubble begins at the same place for all, so a large figure stands further to the left.
struct Figure {
  const char* Picture;
  Vector2 Size;
  float Left;
  float BubbleHeight;
};
Figure FigureOf(TutorialSpeaker speaker) {
  switch (speaker) {
    case TutorialSpeaker::MortonStanding:
      return {HardcodedContent::MortonFullAddressable, {700, 1050}, -140, 830};
    case TutorialSpeaker::Morton:
      return {HardcodedContent::MortonPortraitAddressable, {340, SpeakerHeight}, Theme::Gap, 90};
    case TutorialSpeaker::Assistant:
      return {"Pawnshop/vesk", {340, SpeakerHeight}, Theme::Gap, 90};
  }
  return {};
}

const AnimatorController Pulsing{.States = {{.Name = "Pulse",
                                             .Length = 0.6,
                                             .Moves = {ScaleFrom(0.97f, 1.03f, Ease::InOutSine)},
                                             .Loop = MoveLoop::BackAndForth}}};

// The speaker stays for a moment after a line, in case he goes on.
const AnimatorController SpeakerMotion{
    .States = {{.Name = "Away", .Moves = {SlideXFrom(-1100, -1100)}},
               {.Name = "Show", .Length = 0.3, .Moves = {SlideXTo(0, Ease::OutBack), ScaleFrom(0.8f).Of("Bubble")}},
               {.Name = "Silent", .Length = 0.7, .Next = "Leave", .Moves = {ScaleTo(0).Of("Bubble")}},
               {.Name = "Leave", .Length = 0.25, .Next = "Away", .Moves = {SlideXTo(-1100, Ease::InQuad)}}}};

OnboardingHighlightController::Pointer AddPointer(Widget& parent, OnboardingHighlightableElement& target, bool hasRing,
                                                  bool hasArrow) {
  Box& ring = AddWidget<Box>(parent, "Ring");
  constexpr Color clear{0, 0, 0, 0};
  ring.Style = {
      .top = clear, .bottom = clear, .radius = Theme::CardRadius, .border = RingWidth, .borderColor = Theme::Gold};
  ring.GetObject().Add<Animator>(Pulsing);
  ring.GetObject().SetActive(hasRing);
  Widget& arrow = AddWidget<Widget>(parent, "Arrow").Sized(ArrowSize, ArrowSize);
  AddImage(arrow, "Picture", "Pawnshop/arrow").Filling().GetObject().Add<Animator>(Bobbing);
  arrow.GetObject().SetActive(hasArrow);
  return {target, ring, arrow};
}

// Whether any tap completes the step, because it asks for nothing else.
bool IsExplanation(const OnOnboardingStepStartedSignal& step) {
  return step.HighlightedElements.empty() || (step.ShowHighlight && !step.EnableClick);
}

}  // namespace

void OnboardingHighlightController::Created() {
  auto& board = GameServices::GetService<SignalBoard>();
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  board.AddPublishListener<OnOnboardingStepStartedSignal>(*this, [this] { ShowStep(); });
  dispatcher.AddListener<DynamicHighlightableElementCreated>(*this, [this] { ShowStep(); });
  dispatcher.AddListener<OnOnboardingStepEnded>(*this, [this, &board] {
    // The next step soon follows an explanation, so the screen doesn't light up in between.
    const auto step = board.Look<OnOnboardingStepStartedSignal>();
    Dim(0, step && IsExplanation(*step) ? BetweenSteps : 0);
    Clear();
    board.Unpublish<OnOnboardingStepStartedSignal>();
  });
  board.AddPublishListener<TutorialLine>(*this, [this] { ShowLine(); });
  board.AddUnpublishListener<TutorialLine>(*this, [this] {
    isSpeaking = false;
    speakerAnimator->SetTrigger("Silent");
  });
  board.AddPublishListener<TutorialFreePlay>(*this, [this] { SetCovered(false); });
  board.AddUnpublishListener<TutorialFreePlay>(*this, [this] { SetCovered(true); });

  SetCovered(!board.HasPublishedSignal<TutorialFreePlay>());
  ShowStep();
  ShowLine();
}

void OnboardingHighlightController::SetCovered(bool isCovered) {
  cover->BlocksTaps = isCovered;
  backKeyLock = isCovered ? KvBackKeyManager::Instance().LockBackKey(*this) : Subscription();
}

void OnboardingHighlightController::ShowStep() {
  Clear();
  const auto step = GameServices::GetService<SignalBoard>().Look<OnOnboardingStepStartedSignal>();
  tapCue->GetObject().SetActive(step && IsExplanation(*step));
  if (!step) return;
  for (const OnboardingElementType id : step->HighlightedElements)
    if (OnboardingHighlightableElement* target = FindTutorialTarget(id)) {
      if (step->ShowHighlight || step->EnableClick) target->Lift(step->EnableClick);
      enabledHighlights.push_back(AddPointer(*pointers, *target, step->ShowHighlight, step->ShowArrow));
    }
  Dim(step->ShowHighlight && !enabledHighlights.empty() ? 1 : 0);
}

void OnboardingHighlightController::Dim(float alpha, double delay) {
  KillTweens(*dimming);
  TweenTo(*this, *dimming, &Widget::Alpha, alpha, Theme::Smooth).Delay(delay);
}

void OnboardingHighlightController::Clear() {
  for (const Pointer& pointer : enabledHighlights) {
    if (pointer.target) pointer.target->PutBack();
    pointer.ring->GetObject().Destroy();
    pointer.arrow->GetObject().Destroy();
  }
  enabledHighlights.clear();
  tapCue->GetObject().SetActive(false);
}

void OnboardingHighlightController::ShowLine() {
  const auto current = GameServices::GetService<SignalBoard>().Look<TutorialLine>();
  if (!current) return;
  const Figure figure = FigureOf(current->Speaker);
  speakerPicture->Load(figure.Picture);
  speakerPicture->At(Anchor::LowerLeft, {figure.Left, 0}).Size = figure.Size;
  bubble->GetObject().Position.y = figure.BubbleHeight;
  Localize(*line, current->TextKey);
  speakerHeight = Theme::Margin + current->Height;
  isSpeaking = true;
  if (speakerAnimator->State() == "Away") speakerPlace.reset();
  speakerAnimator->SetTrigger("Show");
}

void OnboardingHighlightController::LateUpdate() {
  const auto hasGone = [](const Pointer& pointer) { return !pointer.target; };
  if (std::ranges::any_of(enabledHighlights, hasGone)) ShowStep();  // another one may have its id
  for (const Pointer& pointer : enabledHighlights) Place(pointer);
  PlaceSpeaker();
}

// The arrow stands over its target, or below one at the top of the screen. The ring stays on the screen.
void OnboardingHighlightController::Place(const Pointer& pointer) {
  const bool isShown = pointer.target && pointer.target->IsActive();
  pointer.ring->Alpha = pointer.arrow->Alpha = isShown ? 1 : 0;
  if (!isShown) return;
  const Rect target = pointer.target->GetObject().GetWidget()->ScreenBounds();
  const Widget& screen = *GetObject().GetWidget();
  constexpr float space = 2 * RingWidth;
  const Rect ring =
      Rect{target.x - space, target.y - space, target.width + 2 * space, target.height + 2 * space}.Intersection(
          {space, 0, screen.Width() - 2 * space, screen.Height()});
  pointer.ring->Size = {ring.width, ring.height};
  pointer.ring->SetScreenPosition(ring.Center());
  const float distance = target.height / 2 + ArrowSize / 2 + 2 * RingWidth;
  const bool isAbove = target.Center().y + distance < TopOfScreen * screen.Height();
  pointer.arrow->SetScreenPosition(target.Center() + Vector2{0, isAbove ? distance : -distance});
  pointer.arrow->GetObject().Rotation = isAbove ? 0 : 180;
}

// He stands above the targets that are where he would stand. After his line, he stays there.
void OnboardingHighlightController::PlaceSpeaker() {
  if (!isSpeaking) return;
  float lowest = speakerHeight;
  for (const Pointer& pointer : enabledHighlights) {
    if (!pointer.target) continue;
    const Rect target = pointer.target->GetObject().GetWidget()->ScreenBounds();
    if (target.y < lowest + SpeakerHeight) lowest = std::max(lowest, target.y + target.height + ArrowSize + Theme::Gap);
  }
  const float highest = GetObject().GetWidget()->Height() - SpeakerHeight - Theme::Margin;
  const float place = std::min(lowest, highest);
  if (speakerPlace == place) return;
  KillTweens(speaker->GetObject());
  if (speakerPlace)
    TweenTo(*this, speaker->GetObject(), &Object::Position, &Vector3::y, place, Theme::Quick);
  else
    speaker->GetObject().Position.y = place;
  speakerPlace = place;
}

void BuildTutorialGuide(Object& root) {
  auto& guide = root.Add<OnboardingHighlightController>();
  root.Add<Widget>().Filling();
  Widget& cover = AddWidget<Widget>(root, "Cover").Filling();
  cover.CatchesTaps = true;
  guide.cover = cover;

  Box& dimming = AddWidget<Box>(root, "Dimming").Filling();
  dimming.Style = {.top = Theme::Dim, .bottom = Theme::Dim, .borderColor = {}};
  dimming.Alpha = 0;
  guide.dimming = dimming;
  guide.pointers = AddWidget<Widget>(root, "Pointers").Filling();

  Widget& speaker = AddWidget<Widget>(root, "Speaker").Across(Anchor::Bottom, SpeakerHeight);
  speaker.BlocksTaps = false;
  guide.speaker = speaker;
  guide.speakerPicture = AddImage(speaker, "Figure");
  guide.speakerPicture->Style.keepsAspect = false;  // a figure is drawn to fill a tall image
  Box& bubble = AddSpeechBubble(speaker, "Bubble").At(Anchor::LowerRight, {-Theme::Gap, 0}).Sized(640, 250);
  guide.bubble = bubble;
  guide.tapCue = AddTapCue(bubble);
  guide.line = AddText(bubble, "Line", "").Filling(Theme::Gap);
  guide.speakerAnimator = speaker.GetObject().Add<Animator>(SpeakerMotion);
}

}  // namespace Gavelon
