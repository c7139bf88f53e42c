#include "game/progression/events/screens/EventPrefabUI.h"

#include "engine/assets/Assets.h"
#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/timers/TimerUtils.h"
#include "game/progression/cities/screens/Postcard.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {

namespace {

using namespace Theme;

// A missing picture shows as a placeholder.
void LoadPicture(Image& image, const std::string& key, const EventsConfig& event) {
  if (!System<Assets>().HasPicture(key))
    KvDebug::LogError(Format("Failed to load event asset! Event:{0} Address:{1}", event.Name, key));
  image.Load(key);
}

void AddPrize(Widget& row, const std::string& position, const RewardConfig& reward) {
  const RewardLook look = LookOf(reward);
  Box& cell = AddWidget<Box>(row, "Prize" + position).Across(Anchor::Center, EventPrizeHeight);
  cell.Style = Inset(Night, CardRadius, 4);
  AddImage(cell, "Medal", "Results/medal" + position).At(Anchor::UpperLeft, {-Tight, Tight}).Sized(110, 110);
  AddOutlinedText(cell, "Place", position, Heading).At(Anchor::UpperLeft, {-Tight, Tight - 4}).Sized(110, 96);
  AddImage(cell, "Reward", look.Picture).At(Anchor::Center, {0, Gap}).Sized(128, 128);
  AddOutlinedText(cell, "Amount", look.Amount, Heading).Across(Anchor::Bottom, 70, Gap, 4);
}

}  // namespace

void EventPrefabUI::Init(const EventsConfig& eventsConfig, bool playerHasMinimumMoney, bool playerHasMinimumTickets) {
  eventId = eventsConfig.Id;
  LocalizedOr(eventsConfig.Id, eventsConfig.Name).PutOn(*eventName);
  LoadPicture(*eventPhoto, eventsConfig.CityPhoto, eventsConfig);
  LoadPicture(*eventBadge, eventsConfig.CityBadge, eventsConfig);
  AddEventPrizes(*prizes, eventsConfig);
  ShowRequirements(eventsConfig);
  Localization::OnLocalizationLanguageChange().Listen(*this, [this, &eventsConfig] { ShowRequirements(eventsConfig); });
  notEnoughMoneyWarning->GetObject().SetActive(!playerHasMinimumMoney);
  notEnoughTicketsWarning->GetObject().SetActive(!playerHasMinimumTickets);
  playButton->Interactable = playerHasMinimumMoney && playerHasMinimumTickets;
  playButton->Clicked.Listen(*this, [this] { Play(); });
  eventDateTime->Finished.Listen(*this, [this] { playButton->Interactable = false; });
  eventDateTime->Start(eventsConfig.EndDate);
}

void EventPrefabUI::ShowRequirements(const EventsConfig& eventsConfig) {
  const std::string minimum = std::to_string(eventsConfig.MinimumMoney);
  eventMoneyRequired->SetText(Replace(Localization::Get("EventMoneyDescription"), "{VALUE}", minimum));
  if (eventsConfig.EntryCost.empty()) return;
  const EntryCostConfig& entry = eventsConfig.EntryCost.front();
  eventTicketsRequired->Icon->Load(LookOf({entry.entryId, RewardTypes::CURRENCY, entry.amount}).Picture);
  eventTicketsRequired->Text->SetText(std::to_string(entry.amount));
}

void EventPrefabUI::Play() const {
  KvApp::Audio().PlaySound("sfx_button_select");
  GameServices::GetService<ILobby>().InitEventAuction(eventId, "calculator", "stop");
}

void AddEventPrizes(Widget& row, const EventsConfig& eventsConfig) {
  for (const EventPrize& prize : eventsConfig.Prizes)
    if ((prize.position == "1" || prize.position == "2") && !prize.rewards.empty())
      AddPrize(row, prize.position, prize.rewards.front());
}

CountdownLabel& AddEventCountdown(Label& text) {
  auto& countdown = text.GetObject().Add<CountdownLabel>();
  countdown.text = text;
  countdown.format = TimerUtils::FormatTimerTextPadded;
  return countdown;
}

// Over the lower part of the photo.
static void AddNotes(Widget& photoArea, EventPrefabUI& card) {
  Stack& notes = AddColumn(photoArea, "Notes", Tight).Across(Anchor::Bottom, 0, Gap, Gap);
  card.notEnoughMoneyWarning = AddPostcardWarning(notes, "NotEnoughMoney", Localized("EventNotEnoughMoney"));
  card.notEnoughTicketsWarning = AddPostcardWarning(notes, "NotEnoughTickets", Localized("EventNotEnoughTickets"));
  card.eventName = AddOutlinedText(notes, "Name", "", 84).Across(Anchor::Center, 116);
  card.eventName->Style.wraps = false;

  Stack& time = AddRow(notes, "TimeLeft", 84);
  time.Surface = Surface(Night, 42, 4, 10);
  AddIconLabel(time, "Caption", "clock", Localized("EventEndsIn"), Small, Cream);
  card.eventDateTime = AddEventCountdown(*AddIconLabel(time, "Countdown", "", "", Heading, Gold).Text);
}

static void AddRequirements(Stack& details, EventPrefabUI& card) {
  Stack& row = AddRow(details, "Requirements", 72);
  row.Spacing = Tight;
  AddIconLabel(row, "Caption", "", Localized("CityEntryFee"), Small, Cream);
  card.eventTicketsRequired = AddIconLabel(row, "Entry", "coin", "0", Heading, Cream);
  card.eventMoneyRequired = AddText(row, "MinimumMoney", "", Small, Cream).Across(Anchor::Center, 72);
  card.eventMoneyRequired->Style.horizontal = Align::End;
  card.eventMoneyRequired->Style.wraps = false;
}

EventPrefabUI& AddEventCard(WidgetParent page) {
  Box& paper = AddPostcard(page, {Night.Top, Night.Bottom, Gold});
  paper.Style.border = 6;
  auto& card = paper.GetObject().Add<EventPrefabUI>();
  Widget& area = AddPhotoArea(paper);
  card.eventPhoto = AddPhoto(area);
  card.eventBadge = AddStamp(area);
  AddNotes(area, card);

  Stack& details = AddBelowPhoto(paper, "Details");
  card.prizes = AddRow(details, "Prizes", EventPrizeHeight);
  AddRequirements(details, card);
  card.playButton = AddButton(details, "Play", Localized("ButtonPlay"));
  CaptionOf(*card.playButton).Style.size = Title;
  return card;
}

}  // namespace Gavelon
