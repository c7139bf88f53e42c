#include "game/progression/milestones/screens/MilestoneUI.h"

#include "engine/motion/Tween.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/lobby/ILobby.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestonePanelUI.h"

namespace Gavelon {

void MilestoneUI::Started() {
  exitButton->Clicked.Listen(*this, [this] { ClosePopup(); });
  BuildRoad();
}

Task<> MilestoneUI::BuildRoad() {
  auto& model = GameServices::GetService<MilestoneProgressionModel>();
  const auto milestones = co_await model.GetMilestones();
  const int activeRank = co_await model.GetCurrentRank() + 1;
  const int targetRank = co_await model.HasNewRank() ? activeRank - 1 : activeRank;

  const Widget* target = nullptr;
  for (int rank = static_cast<int>(milestones->size()) - 1; rank > 0; --rank) {
    const Widget& panel = AddPanel(*milestones, rank, activeRank);
    if (rank == targetRank) target = &panel;
  }
  if (target) SnapTo(*target);
  spinner->GetObject().SetActive(false);
  TweenTo(*this, *scrollRect, &Widget::Alpha, 1, Theme::Smooth);
}

Widget& MilestoneUI::AddPanel(const Milestones& milestones, int rank, int activeRank) {
  const bool bendsLeft = (milestones.size() - rank) % 2 == 1;  // the end piece joins a left bend
  MilestonePanelUI& panel = AddMilestonePanel(*scrollRect, rank, bendsLeft ? RoadBend::Left : RoadBend::Right);
  panel.Init(*milestones[rank].Config);
  if (rank == activeRank)
    panel.SetActive();
  else if (milestones[rank].Unlocked)
    panel.SetCollected();
  else
    panel.SetOpen();
  return panel;
}

void MilestoneUI::SnapTo(const Widget& target) {
  scrollRect->SetOffset(scrollRect->Offset() + scrollRect->Bounds().Center().y - target.Bounds().Center().y);
}

void MilestoneUI::ClosePopup() {
  KvApp::Audio().PlaySound("sfx_button_back");
  if (ILobby* lobby = GameServices::FindService<ILobby>()) lobby->ShowLobbyMainScreen();
}

void BuildMilestonesScreen(Object& root) {
  auto& screen = root.Add<MilestoneUI>();
  AddBackground(root, "Milestones/ground");

  Stack& page = AddWidget<Stack>(root, "Page").Filling();
  AddOutlinedText(AddTopBar(page, "Header"), "Title", Localized("MilestonesTitle"), Theme::Title);

  ScrollView& road = AddScrollView(page, "Road");
  road.Spacing = road.Padding = road.Alpha = 0;
  AddImage(road, "End", "Milestones/road-end").Across(Anchor::Top, Display::Width).Style.keepsAspect = false;
  screen.scrollRect = road;
  screen.spinner = AddSpinner(root);

  Stack& footer = AddTopBar(page, "Footer").Sized(0, 210);
  screen.exitButton = AddButton(footer, "Exit", Localized("ButtonClose"), ButtonKind::Secondary)
                          .At(Anchor::Center)
                          .Sized(480, Theme::ButtonHeight);
}

}  // namespace Gavelon
