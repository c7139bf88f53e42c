#include "game/settings/screens/RatingView.h"

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/settings/RatingController.h"

namespace Gavelon {

static constexpr int StarCount = 5;
static constexpr float StarSize = 152;
static constexpr float PageHeight = 500;

static const AnimatorController StarMotion{
    .States = {{.Name = "Pop", .Length = 0.4, .Next = "Rest", .Moves = {ScaleFrom(0)}}, {.Name = "Rest"}}};
static const AnimatorController PageMotion{
    .States = {{.Name = "Next", .Length = Theme::Smooth, .Next = "Rest", .Moves = {FadeFrom(0), SlideXFrom(260)}},
               {.Name = "Rest"}}};

static RatingController& Controller() { return GameServices::GetService<RatingController>(); }

void RatingView::Started() {
  BasicPopup::Started();
  PopStars();
}

Task<> RatingView::PopStars() {
  co_await Seconds(Theme::Smooth);  // until the popup is there
  for (const Ref<Widget>& star : stars) {
    star->GetObject().SetActive(true);
    co_await Seconds(0.12);
  }
}

void RatingView::FirstOk() {
  KvApp::Audio().PlaySound("sfx_button_select");
  firstPage->GetObject().SetActive(false);
  secondPage->GetObject().SetActive(true);
}

void RatingView::SecondOk() {
  KvApp::Audio().PlaySound("sfx_button_select");
  Controller().GoToRating();
  Close();
}

void RatingView::Cancel() {
  Controller().DismissRating();
  ClosePopup();
}

void RatingView::Never() {
  Controller().NeverRate();
  ClosePopup();
}

static void AddStars(Widget& panel, RatingView& view) {
  Widget& row = AddWidget<Widget>(panel, "Stars").Across(Anchor::Top, StarSize);
  for (int i = 0; i < StarCount; ++i) {
    const int fromMiddle = i - StarCount / 2;
    const float dip = static_cast<float>(fromMiddle * fromMiddle) * -9;  // they stand in an arch
    Image& star = AddImage(row, "Star", "milestones/star").Sized(StarSize, StarSize);
    star.At(Anchor::Center, {static_cast<float>(fromMiddle) * (StarSize + Theme::Tight), dip});
    star.GetObject().Add<Animator>(StarMotion);
    star.GetObject().SetActive(false);
    view.stars.push_back(star);
  }
}

static Stack& AddPage(Widget& pages, std::string name, std::string_view textKey, float textSize) {
  Stack& page = AddWidget<Stack>(pages, std::move(name)).Filling();
  page.Spacing = Theme::Gap;
  AddText(page, "Text", Localized(textKey), textSize).Filling().Style.weight = FontWeight::Bold;
  return page;
}

void BuildRatingPopup(Object& root) {
  auto& view = root.Add<RatingView>();
  Stack& panel = AddPopup(root, Localized("RatingTitle"));
  AddStars(panel, view);
  Widget& pages = AddWidget<Widget>(panel, "Pages").Across(Anchor::Top, PageHeight);
  const auto listen = [&view](Button& button, void (RatingView::*answer)()) {
    button.Clicked.Listen(view, [&view, answer] { (view.*answer)(); });
  };

  Stack& question = AddPage(pages, "Question", "RatingQuestion", Theme::Title);
  Stack& answers = AddRow(question, "Answers");
  listen(AddButton(answers, "No", Localized("ButtonNo"), ButtonKind::Secondary), &RatingView::Never);
  listen(AddButton(answers, "Yes", Localized("ButtonYes")), &RatingView::FirstOk);
  view.firstPage = question;

  Stack& request = AddPage(pages, "Request", "RatingRequest", Theme::Body);
  request.GetObject().Add<Animator>(PageMotion);
  listen(AddButton(request, "Rate", Localized("RatingButton")), &RatingView::SecondOk);
  Button& never = AddButton(request, "Never", Localized("RatingNeverButton"), ButtonKind::Plain);
  never.IsCostly = true;  // it comes up where "Yes" was
  listen(never, &RatingView::Never);
  request.GetObject().SetActive(false);
  view.secondPage = request;
}

}  // namespace Gavelon
