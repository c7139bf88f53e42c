#include "game/pawnshop/counter/screens/PawnShopCustomerUI.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "framework/services/localization/Localize.h"
#include "game/core/screens/SpeechBubble.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/PawnShopConfig.h"

namespace Gavelon {
namespace {

constexpr double WalkSeconds = 0.3, TalkSeconds = 2;
constexpr Vector2 FigureSize{752, 1160};
constexpr float ExitX = 1000;

// The queue leads from the counter to the door, towards a point far to the left. All eyes are on one level, so a figure
// is placed and scaled about its eyes.
constexpr float EyesInFigure = 0.72f, FirstX = 190, VanishingX = -640, NextScale = 0.8f, DoorScale = 0.34f;

Vector2 PlaceAt(float scale) { return {std::lerp(VanishingX, FirstX, scale), 70}; }

const AnimatorController FigureMotion{
    .States = {{.Name = "Idle",
                .Length = 1.5,
                .Moves = {ScaleFrom(1, 1.012f, Ease::InOutSine), RotateTo(0)},
                .Loop = MoveLoop::BackAndForth},
               {.Name = "Happy", .Length = 0.5, .Next = "Idle", .Moves = {SlideYFrom(46, 0, Ease::OutBounce)}},
               {.Name = "Angry", .Length = 0.6, .Next = "Idle", .Moves = {ShakeX(26)}},
               {.Name = "Suspicious", .Length = 0.3, .Moves = {RotateTo(-4, Ease::OutBack)}}}};

const AnimatorController GlowMotion{.States = {{.Name = "Off", .Length = 0.3, .Moves = {FadeTo(0.4f)}},
                                               {.Name = "On", .Length = 0.3, .Next = "Pulse", .Moves = {FadeTo(1)}},
                                               {.Name = "Pulse",
                                                .Length = 0.9,
                                                .Moves = {FadeFrom(1, 0.7f), ScaleFrom(1, 1.06f, Ease::InOutSine)},
                                                .Loop = MoveLoop::BackAndForth}}};

const AnimatorController BubbleMotion{
    .States = {{.Name = "Shown"},
               {.Name = "Pop", .Length = 0.3, .Next = "Shown", .Moves = {FadeFrom(0), ScaleFrom(0.5f)}}}};

struct FaceLook {
  const char* Folder;
  const char* Trigger;
};
FaceLook LookOf(CustomerFace face) {
  switch (face) {
    case CustomerFace::Happy:
      return {"Customers/Happy/", "Happy"};
    case CustomerFace::Angry:
      return {"Customers/Angry/", "Angry"};
    case CustomerFace::Suspicious:
      return {"Customers/Suspicious/", "Suspicious"};
    case CustomerFace::Idle:
      break;
  }
  return {"Customers/Prefabs/", "Idle"};
}

const std::vector<const char*>& LinesFor(PawnShopCustomerSayDialogue kind) {
  static const std::vector<const char*> lines[] = {{"Customer_Offer1", "Customer_Offer2", "Customer_Offer3"},
                                                   {"Customer_Accept1", "Customer_Accept2"},
                                                   {"Customer_Reject1", "Customer_Reject2"},
                                                   {"Customer_Overtax1", "Customer_Overtax2"},
                                                   {"Customer_AfterOvertax1", "Customer_AfterOvertax2"}};
  return lines[static_cast<int>(kind)];
}

}  // namespace

void PawnShopCustomerUI::Init(const PawnShopCustomersConfig* config) {
  pictures = config ? config->asset : "placeholder";
  SetFace(CustomerFace::Idle);
}

void PawnShopCustomerUI::SetFace(CustomerFace face) {
  const FaceLook look = LookOf(face);
  mainImage->Load(look.Folder + pictures);
  faceAnimator->SetTrigger(look.Trigger);
}

void PawnShopCustomerUI::SetCurrent(bool isCurrent) {
  button->BlocksTaps = isCurrent;
  glow->SetTrigger(isCurrent ? "On" : "Off");
}

void PawnShopCustomerUI::SayDialogue(PawnShopCustomerSayDialogue kind, const std::string& itemId, int offerValue) {
  const std::string item = itemId.empty() ? "" : Localization::Get(itemId);
  Localize(*dialogueTxt, random.Pick(LinesFor(kind)), offerValue, item);
  dialogueHolder->GetObject().SetActive(true);
  dialogueHolder->GetObject().Get<Animator>()->SetTrigger("Pop");
}

void PawnShopCustomerUI::Enter() {
  const Vector2 door = PlaceAt(DoorScale);
  GetObject().Position = {door.x, door.y, 0};
  GetObject().Scale = {DoorScale, DoorScale, 1};
}

void PawnShopCustomerUI::UpdatePosition(int index) {
  const float scale = std::max(DoorScale, std::pow(NextScale, static_cast<float>(index)));
  MoveTo(PlaceAt(scale), scale);
  const float fade = std::min(0.25f * static_cast<float>(index), 1.0f);
  TweenTo(*this, *mainImage, &Image::Style, &PictureStyle::greyness, fade, WalkSeconds);
}

void PawnShopCustomerUI::MoveTo(Vector2 place, float scale) {
  KillTweens(GetObject());
  TweenTo(*this, GetObject(), &Object::Position, {place.x, place.y, 0}, WalkSeconds);
  TweenTo(*this, GetObject(), &Object::Scale, {scale, scale, 1}, WalkSeconds);
}

Task<> PawnShopCustomerUI::Exit(PawnShopCustomerExitReaction reaction) {
  SetCurrent(false);
  switch (reaction) {
    case PawnShopCustomerExitReaction::ACCEPT:
      SetFace(CustomerFace::Happy);
      SayDialogue(PawnShopCustomerSayDialogue::ACCEPT);
      break;
    case PawnShopCustomerExitReaction::REJECT:
      SetFace(CustomerFace::Angry);
      SayDialogue(PawnShopCustomerSayDialogue::REJECT);
      break;
    case PawnShopCustomerExitReaction::OVERTAX:
      SetFace(CustomerFace::Idle);
      SayDialogue(PawnShopCustomerSayDialogue::AFTER_OVERTAX);
      break;
  }
  co_await Seconds(TalkSeconds);
  co_await TweenTo(*this, GetObject(), &Object::Position, &Vector3::x, ExitX, WalkSeconds).SetEase(Ease::InQuad);
}

PawnShopCustomerUI& AddCustomer(WidgetParent queue) {
  Button& figure = AddWidget<Button>(queue, "Customer").At(Anchor::Center).Sized(FigureSize.x, FigureSize.y);
  figure.Pivot = {0.5f, EyesInFigure};
  auto& customer = figure.GetObject().Add<PawnShopCustomerUI>();
  customer.button = figure;

  Image& glow = AddImage(figure, "Glow", "Pawnshop/glow").Filling(-300);
  glow.Style.keepsAspect = false;
  customer.glow = glow.GetObject().Add<Animator>(GlowMotion);
  Image& image = AddImage(figure, "Figure").Filling();
  image.Style.keepsAspect = false;
  image.Pivot = Anchor::Bottom;
  customer.mainImage = image;
  customer.faceAnimator = image.GetObject().Add<Animator>(FigureMotion);

  Box& bubble = AddSpeechBubble(figure, "Bubble", Anchor::Bottom).At(Anchor::Top, {-36, 20}).Sized(620, 210);
  bubble.Pivot = Anchor::Bottom;
  bubble.GetObject().FindChild("Tail")->Position.x = 36;
  bubble.GetObject().Add<Animator>(BubbleMotion);
  bubble.GetObject().SetActive(false);
  customer.dialogueHolder = bubble;
  customer.dialogueTxt = AddText(bubble, "Speech", "", 46).Filling(Theme::Gap);
  // The tutorial points at what the desk doesn't hide.
  AddTutorialTarget(AddWidget<Widget>(figure, "Bust").Across(Anchor::Top, 600, 100),
                    OnboardingElementType::PAWN_SHOP_CUSTOMER);
  return customer;
}

}  // namespace Gavelon
