#include "game/lobby/news/screens/NewsButtons.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/lobby/news/NewsService.h"
#include "game/lobby/news/SurveyService.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

class NewsButton final : public Component {
 public:
  Ref<Widget> UnreadNewsBadge;

  void Started() override {
    GetObject().Get<Button>()->Clicked.Listen(*this, [this] { OnClick(); });
  }
  void Enabled() override { Refresh(); }  // the lobby shows its main view again

 private:
  void Refresh() {
    if (NewsService::GetNewsUrl().empty()) return GetObject().SetActive(false);
    UnreadNewsBadge->GetObject().SetActive(NewsService::HaveUnseenNews());
  }
  void OnClick() {
    KvApp::Audio().PlaySound("sfx_button_select");
    NewsService::DisplayNews();
    UnreadNewsBadge->GetObject().SetActive(false);
  }
};

// Hidden until the player's rank is known.
class SurveyButtonUi final : public Component {
 public:
  void Started() override;

 private:
  Task<> ShowIfThereIsOne();
};

void SurveyButtonUi::Started() {
  GetObject().Get<Button>()->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    GameServices::GetService<SurveyService>().DisplayCurrentSurvey();
  });
  GetObject().SetActive(false);
  ShowIfThereIsOne();
}

Task<> SurveyButtonUi::ShowIfThereIsOne() try {
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  GetObject().SetActive(GameServices::GetService<SurveyService>().ConfigSurvey(rank));
} catch (const RequestFailureException&) {  // the lobby leads to the router
}

}  // namespace

void AddNewsButton(WidgetParent column) {
  Button& button = AddRoundButton(column, "News", "news");
  Label& badge = AddBadge(button, "Unread", "!");
  button.GetObject().Add<NewsButton>().UnreadNewsBadge = badge.GetObject().Parent()->GetWidget();
}

void AddSurveyButton(WidgetParent column) {
  AddRoundButton(column, "Survey", "news/survey").GetObject().Add<SurveyButtonUi>();
}

}  // namespace Gavelon
