#include "game/progression/league/screens/LeagueCharacterInfo.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/avatars/screens/AvatarImage.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/PlayerName.h"
#include "game/progression/gacha/GachaSignals.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float RowHeight = 148;
constexpr float AmountRoom = 20;  // below a prize's picture, which the amount overlaps a little
constexpr AvatarImageSize FaceCut = AvatarImageSize::ZOOM;

std::string PictureId(const LeagueScore& score) { return LeagueConstants::AVATAR_IMG_PREFIX + score.userId; }

void ShowRewardInfo(const std::string& chestId) {
  const GachaChestConfig* chest = GameServices::GetService<GachaRepository>().FindConfig(chestId);
  if (!chest) return;
  KvApp::Audio().PlaySound("sfx_button_select");
  ShowPopup(SceneNameConstants::PopupGachaInfo, GachaTimerInfoSignal{.Config = *chest, .Timer = {}});
}

// The same as for the places of a match.
Image& AddMedal(LeagueCharacterInfo& row, WidgetParent parent, float size) {
  row.medal = AddImage(parent, "Medal").Sized(size, size);
  row.playerPositionText = AddOutlinedText(*row.medal, "Place", "", size * 0.34f);
  row.playerPositionText->At(Anchor::Center, {0, size * 0.08f}).Sized(size * 0.6f, size * 0.5f);
  return *row.medal;
}

Widget& AddFace(LeagueCharacterInfo& row, WidgetParent parent, float size) {
  Box& frame = AddWidget<Box>(parent, "Frame").Sized(size, size);
  frame.Style = Surface(Teal, CardRadius, 5);
  frame.Style.borderColor = Cream;
  row.avatarImage = AddImage(frame, "Face", "PlayerPhotos/img_guest").Filling(5);
  return frame;
}

Label& AddName(LeagueCharacterInfo& row, WidgetParent parent) {
  Label& name = AddText(parent, "Name", "", Body);
  FitPlayerName(name);
  name.Style.weight = FontWeight::Bold;
  row.nameTxt = name;
  return name;
}

IconLabel& AddScore(LeagueCharacterInfo& row, WidgetParent parent) {
  IconLabel& score = AddIconLabel(parent, "Score", "league", "", Small);
  row.playerScoreText = score.Text;
  return score;
}

// Room for three.
Stack& AddPrizes(LeagueCharacterInfo& row, WidgetParent parent, float size) {
  row.prizes = AddRow(parent, "Prizes").Sized(3 * size + 8, size + AmountRoom);
  row.prizes->Spacing = 4;
  return *row.prizes;
}

}  // namespace

void LeagueCharacterInfo::Show(const LeagueScore& score, const GetPlayerLeagueResult& league) {
  const LeagueDivision& division = *league.GetDivision();
  medal->Load(Format("Results/medal{0}", score.position), "Results/medal");
  playerPositionText->SetText(std::to_string(score.position));
  nameTxt->SetText(score.name);
  playerScoreText->SetText(Format("{0:N0}", score.score));
  for (const RewardConfig& reward : RewardsOfPosition(division, score.position)) AddPrize(reward);
  SetMarker(MoveOf(division, score.position));
  if (score.userId == league.playerLeague.id) SetAsPlayer();
}

void LeagueCharacterInfo::SetAsPlayer() {
  background->Style = Surface(Amber, CardRadius, 6, 12);
  avatarImage->GetObject().Add<AvatarImage>(*avatarImage, FaceCut);
}

void LeagueCharacterInfo::SetMarker(LeagueMove move) {
  if (!marker) return;
  marker->GetObject().SetActive(move != LeagueMove::None);
  marker->Load(move == LeagueMove::Up ? "League/up" : "League/down");
}

// A chest can be tapped, to see what may be in it.
void LeagueCharacterInfo::AddPrize(const RewardConfig& reward) {
  const RewardLook look = LookOf(reward);
  if (!look.IsShown()) return;
  const float size = prizes->Size.y - AmountRoom;
  Widget& prize = AddWidget<Widget>(*prizes, "Prize").Sized(size, prizes->Size.y);
  AddImage(prize, "Picture", look.Picture).Across(Anchor::Top, size);
  AddOutlinedText(prize, "Amount", look.Amount, 28).Across(Anchor::Bottom, 36);
  if (reward.rewardType != RewardTypes::GACHA) return;
  Button& info = AddWidget<Button>(prize, "ChestInfo").Filling();
  AddImage(info, "Info", "info").At(Anchor::UpperRight, {4, 4}).Sized(40, 40);
  info.Clicked.Listen(*this, [chest = reward.rewardId] { ShowRewardInfo(chest); });
}

bool LeagueCharacterInfo::ShowAvatar(const LeagueScore& score) {
  const PicturePtr face = GameServices::GetService<AvatarController>().GetTexture(PictureId(score), FaceCut);
  if (face) avatarImage->SetPicture(face);
  return face != nullptr;
}

LeagueCharacterInfo& AddLeagueRow(WidgetParent parent, std::string name) {
  Box& card = AddWidget<Box>(parent, std::move(name)).Across(Anchor::Top, RowHeight);
  card.Style = Surface(Cardboard, CardRadius, 4, 8);
  auto& row = card.GetObject().Add<LeagueCharacterInfo>();
  row.background = card;
  AddMedal(row, card, 132).At(Anchor::Left, {4, -4});
  AddFace(row, card, 116).At(Anchor::Left, {138, 0});
  AddName(row, card).At(Anchor::Left, {272, 30}).Sized(330, 56).Style.horizontal = Align::Start;
  AddScore(row, card).At(Anchor::Left, {272, -32});
  AddPrizes(row, card, 104).At(Anchor::Right, {-92, 0}).AlignLine = Align::End;
  row.marker = AddImage(card, "Marker").At(Anchor::Right, {-12, 0}).Sized(60, 60);
  return row;
}

LeagueCharacterInfo& AddPodiumPlace(WidgetParent podium, std::string name, float stepHeight) {
  Stack& place = AddColumn(podium, std::move(name), 6);
  auto& row = place.GetObject().Add<LeagueCharacterInfo>();
  AddFace(row, place, 176);
  AddName(row, place).Across(Anchor::Top, 52);
  AddScore(row, place);
  Box& step = AddWidget<Box>(place, "Step").Across(Anchor::Top, stepHeight);
  step.Style = Surface(Kraft, CardRadius, 5, 8);
  row.background = step;
  AddMedal(row, step, 150).At(Anchor::Top, {0, 8});
  AddPrizes(row, step, 84).At(Anchor::Bottom, {0, 8});
  return row;
}

Task<> FillLeagueRows(Ref<Owner>, std::vector<Ref<LeagueCharacterInfo>> rows, std::vector<LeagueScore> scores,
                      GetPlayerLeagueResult league) {
  AvatarRequestPhotoSignal missing;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    rows[i]->GetObject().SetActive(i < scores.size());
    if (i >= scores.size()) continue;
    const LeagueScore& score = scores[i];
    rows[i]->Show(score, league);
    const bool canBeDrawn = score.userId != league.playerLeague.id && !score.avatarJson.empty();
    if (canBeDrawn && !rows[i]->ShowAvatar(score)) missing.Add(PictureId(score), score.avatarJson, {FaceCut});
  }
  if (missing.ids.empty()) co_return;
  co_await GameServices::GetService<AvatarPhotoBoothView>().TakePhotos(std::move(missing));
  for (std::size_t i = 0; i < std::min(rows.size(), scores.size()); ++i) rows[i]->ShowAvatar(scores[i]);
}

}  // namespace Gavelon
