#include "game/auction/results/screens/ResultsPlayerDataUI.h"

#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "engine/motion/Animator.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localization.h"
#include "game/auction/match/screens/PlayerAvatar.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {
namespace {

constexpr Vector2 PanelSize{980, 236};
constexpr Color gainCurrencyColor = Theme::Good;
constexpr Color lossCurrencyColor = Theme::Bad;

const AnimatorController GlowMotion{
    .States = {{.Name = "Pulse", .Length = 0.9, .Moves = {FadeFrom(1, 0.6f)}, .Loop = MoveLoop::BackAndForth}}};

const AnimatorController PopInMotion{.States = {{.Name = "In", .Length = Theme::Smooth, .Moves = {ScaleFrom(0)}}}};

}  // namespace

void ResultsPlayerDataUI::UpdateResults(const Results& results, bool isLocal, const std::string& avatarId) {
  GetObject().SetActive(true);
  playerName->SetText(results.PlayerData.PlayerName);
  ShowPlace(results.Place);
  currentPlayerGlow->SetActive(isLocal);
  ShowProfit(results.PlayerProfit);
  SetTrophiesAmount(results.PlayerTrophies);
  ShowPlayerAvatar(*avatarImage, avatarId, AvatarImageSize::FULL);
  InitCharacterImage(results.PlayerData);
}

void ResultsPlayerDataUI::SetTrophiesAmount(int playerTrophies) {
  playerTrophyCurrency->SetText(Format("{0:+#;-#;0}", playerTrophies));
}

void ResultsPlayerDataUI::SetRankingResult(int leaguePoints) {
  playerRankingCurrency->SetText(Format("{0}", leaguePoints));
  playerRanking->SetActive(true);
}

void ResultsPlayerDataUI::ShowPlace(int place) {
  playerPosition->SetText(Replace(Localization::Get("ResultsPosition"), "{VALUE}", std::to_string(place)));
  medal->Load(Format("Results/medal{0}", place), "Results/medal");
}

void ResultsPlayerDataUI::ShowProfit(int profit) {
  playerProfit->SetText(Format("$ {0}", profit));
  if (profit != 0) playerProfit->Style.color = profit > 0 ? gainCurrencyColor : lossCurrencyColor;
}

void ResultsPlayerDataUI::InitCharacterImage(const PlayerData& player) {
  if (const auto* character = GameServices::GetService<CharacterRepository>().FindConfig(player.PlayerCharacter))
    characterImage->Load(character->FullPhoto);
}

// A golden board that covers the plain one, in a pulsing halo.
static Object& AddGlow(Widget& panel) {
  Widget& glow = AddWidget<Widget>(panel, "Glow").Filling();
  Box& halo = AddWidget<Box>(glow, "Halo").Filling(-18);
  halo.Size.y += Theme::PanelDepth;
  halo.GetObject().Position.y = -Theme::PanelDepth / 2;
  halo.Style = {
      .top = Theme::Gold, .bottom = Theme::Amber.Bottom, .radius = Theme::PanelRadius + 16, .borderColor = {}};
  halo.GetObject().Add<Animator>(GlowMotion);
  Box& board = AddWidget<Box>(glow, "Board").Filling();
  board.Style = Theme::Surface({Theme::Cream, Theme::Amber.Top, Theme::Amber.Bottom}, Theme::PanelRadius, 6);
  board.Style.depth = Theme::PanelDepth;
  return glow.GetObject();
}

static void AddFigures(ResultsPlayerDataUI& row, Widget& panel) {
  row.characterImage = AddImage(panel, "Character").At(Anchor::LowerLeft, {242, 4}).Sized(186, 250);
  row.avatarImage = AddImage(panel, "Avatar").At(Anchor::LowerLeft, {146, 10}).Sized(158, 258);
  for (const auto& figure : {row.characterImage, row.avatarImage})
    figure->Style.keepsAspect = false;  // it is drawn to fill a tall image
}

static void AddNameAndProfit(ResultsPlayerDataUI& row, Widget& panel) {
  row.playerName = AddText(panel, "Name", "", 44).At(Anchor::Left, {432, 54}).Sized(310, 64);
  FitPlayerName(*row.playerName);
  row.playerProfit = AddText(panel, "Profit", "", 76).At(Anchor::Left, {432, -34}).Sized(310, 104);
  for (Label* label : {&*row.playerName, &*row.playerProfit}) {
    label->Style.weight = FontWeight::Bold;
    label->Style.horizontal = Align::Start;
    label->Style.wraps = false;
  }
}

static IconLabel& AddGain(Stack& gains, std::string name, std::string_view pictureKey, float size, Color color) {
  Box& pill = AddWidget<Box>(gains, std::move(name)).Across(Anchor::Top, size * 1.7f);
  pill.Style = Theme::Inset(Theme::Kraft, Theme::CardRadius);
  return AddIconLabel(pill, "Amount", pictureKey, "", size, color);
}

static void AddGains(ResultsPlayerDataUI& row, Widget& panel) {
  Stack& gains = AddColumn(panel, "Gains", Theme::Tight).At(Anchor::Right, {-24, 0}).Sized(200, 0);
  row.playerTrophyCurrency = AddGain(gains, "Trophies", "trophy", Theme::Heading, gainCurrencyColor).Text;
  IconLabel& points = AddGain(gains, "LeaguePoints", "league", 36, Theme::Ink);
  row.playerRankingCurrency = points.Text;
  row.playerRanking = *points.GetObject().Parent();
  row.playerRanking->Add<Animator>(PopInMotion);
  row.playerRanking->SetActive(false);
}

ResultsPlayerDataUI& AddResultsPlayerPanel(WidgetParent parent, std::string name) {
  Widget& panel = AddWidget<Widget>(parent, std::move(name)).Sized(PanelSize.x, PanelSize.y);
  auto& row = panel.GetObject().Add<ResultsPlayerDataUI>();
  AddPanel(panel, "Board").Filling();
  row.currentPlayerGlow = AddGlow(panel);
  AddFigures(row, panel);
  row.medal = AddImage(panel, "Medal").At(Anchor::Left, {-40, 0}).Sized(200, 200);
  row.playerPosition = AddOutlinedText(*row.medal, "Place", "", 56).At(Anchor::Center, {0, 16}).Sized(112, 104);
  AddNameAndProfit(row, panel);
  AddGains(row, panel);
  panel.GetObject().SetActive(false);
  return row;
}

}  // namespace Gavelon
