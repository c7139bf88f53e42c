#include "game/progression/cities/screens/CityPostcard.h"

#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/progression/cities/screens/Postcard.h"

namespace Gavelon {

namespace {

using namespace Theme;

constexpr double BurstSeconds = 0.6;

// "Opening" rattles the padlock until it bursts, and ends in "Unlock".
const AnimatorController CardMotion{
    .States = {
        {.Name = "Blank"},
        {.Name = "Locked"},
        {.Name = "Coming"},
        {.Name = "Unlock"},
        {.Name = "Opening", .Length = 0.5, .Next = "Rattle"},
        {.Name = "Rattle",
         .Length = 0.7,
         .Next = "Burst",
         .Moves = {ShakeX(26).Of("Padlock"), ScaleTo(1.35f, Ease::InQuad).Of("Padlock"),
                   FadeTo(0, Ease::InCubic).Of("Requirement")}},
        {.Name = "Burst",
         .Length = BurstSeconds,
         .Next = "Unlock",
         .Moves = {SlideYTo(260).Of("Padlock"), RotateTo(-50).Of("Padlock"), FadeTo(0, Ease::OutQuad).Of("Padlock"),
                   ScaleFrom(1.06f), ScaleFrom(1.7f).Of("Stamp"), FadeFrom(0, 1, Ease::OutCubic).Of("Details"),
                   SlideYFrom(-50).Of("Details")}},
    }};

// The faces of a card. Its animator's state decides which of them are shown.
struct Faces {
  Ref<Widget> city, locked, unlocked, comingSoon;
};

Widget& AddFace(WidgetParent parent, std::string name) {
  Widget& face = AddWidget<Widget>(parent, std::move(name)).Filling();
  face.GetObject().SetActive(false);
  return face;
}

Label& AddGreeting(Widget& area, const LabelText& from) {
  Widget& greeting = AddWidget<Widget>(area, "Greeting").At(Anchor::UpperLeft, {Gap, -Gap}).Sized(472, 170);
  greeting.GetObject().Rotation = 4;
  AddOutlinedText(greeting, "From", from, Body).Across(Anchor::Top, 56).Style.horizontal = Align::Start;
  Label& name = AddOutlinedText(greeting, "Name", "", 84).Across(Anchor::Top, 120, 0, -50);
  name.Style.horizontal = Align::Start;
  name.Style.vertical = Align::Start;
  name.Style.wraps = false;  // a Japanese name would break in the middle of a word
  return name;
}

void AddCity(Widget& face, CityPanelUI& panel) {
  Widget& area = AddPhotoArea(face);
  panel.cityPhoto = AddPhoto(area);
  panel.cityName = AddGreeting(area, Localized("CityGreeting"));
  panel.cityBadge = AddStamp(area);
}

void AddLocked(Widget& face, CityPanelUI& panel) {
  AddImage(AddPhotoArea(face), "Padlock", "scenery/padlock").At(Anchor::Center, {0, -40}).Sized(300, 300);
  Stack& requirement = AddBelowPhoto(face, "Requirement");
  requirement.Spacing = 0;
  AddText(requirement, "Caption", Localized("CityLevelRequired"), Title, Faded).Style.weight = FontWeight::Bold;
  Image& star = AddImage(requirement, "Star", "Milestones/star").Sized(320, 320);
  panel.winToUnlockText = AddOutlinedText(star, "Level", "?", Huge).At(Anchor::Center, {0, -10}).Sized(190, 150);
}

void AddFee(Stack& details, CityPanelUI& panel) {
  Stack& row = AddRow(details, "Money", 84);
  AddText(row, "Caption", Localized("CityEntryFee"), Small, Faded).At(Anchor::Center).Sized(110, 60).Style.wraps =
      false;
  panel.arenaCostText = AddIconLabel(row, "Fee", "coin", "", Heading).Text;
  panel.cityEntryCostText = AddText(row, "MinimumMoney", "", Small, Faded).Sized(0, 84);
  panel.cityEntryCostText->Style.horizontal = Align::End;
}

void AddPowers(Stack& details, CityPanelUI& panel) {
  Stack& row = AddRow(details, "Powers", 216);
  row.Spacing = Margin;
  panel.powerButtonContainer = row;
  panel.powersDetails = AddIconButton(row, "PowersInfo", "info").At(Anchor::Right).Sized(84, 90);
  panel.powersDetails->IgnoresLayout = true;
}

// The video offer shares the row of Play.
void AddActions(Stack& details, CityPanelUI& panel) {
  Stack& row = AddRow(details, "Actions");
  panel.playButton = AddButton(row, "Play", Localized("ButtonPlay"));
  panel.playButton->Interactable = false;
  CaptionOf(*panel.playButton).Style.size = Title;

  Button& video = AddButton(row, "WatchVideo", Localized("CityWatchVideo"), ButtonKind::Secondary);
  AddImage(video, "Icon", "video").At(Anchor::Left, {Tight + 4, 0}).Sized(96, 96);
  Label& caption = CaptionOf(video).Filling(Tight);
  caption.Style.size = Body;
  caption.Size.x -= 100;
  caption.GetObject().Position.x = 50;
  panel.adRewardedButton = video;

  panel.adSpinner = AddWidget<Widget>(row, "WaitingForVideo").Across(Anchor::Center, ButtonHeight);
  AddSpinner(*panel.adSpinner).Dots = Teal.Bottom;
}

void AddUnlocked(Widget& face, CityPanelUI& panel) {
  Widget& area = AddPhotoArea(face);
  panel.leagueTag = AddImage(area, "LeagueTag").At(Anchor::LowerLeft, {4, 4}).Sized(136, 136);
  panel.leagueTag->GetObject().Add<Animator>(PostcardPopIn);
  panel.notEnoughMoneyWarning =
      AddPostcardWarning(area, "NotEnoughMoney", Localized("CityNotEnoughMoney")).At(Anchor::Bottom, {0, Gap});
  Stack& details = AddBelowPhoto(face, "Details");
  AddFee(details, panel);
  AddPowers(details, panel);
  AddActions(details, panel);
  for (const Ref<Widget>& hidden : std::initializer_list<Ref<Widget>>{panel.leagueTag, panel.notEnoughMoneyWarning,
                                                                      panel.adRewardedButton, panel.adSpinner})
    hidden->GetObject().SetActive(false);
}

void AddComingSoon(Widget& face) {
  AddPhoto(AddPhotoArea(face), "Postcard/coming-soon");
  Stack& note = AddBelowPhoto(face, "Note");
  AddImage(note, "Postmark", "Postcard/postmark").Sized(300, 240);
  AddTitle(note, "Title", Localized("CityComingSoon"));
  AddParagraph(note, "Description", Localized("CityComingSoonDescription"), Faded);
}

void ShowFaces(const Faces& faces, std::string_view state) {
  faces.comingSoon->GetObject().SetActive(state == "Coming");
  faces.city->GetObject().SetActive(state != "Coming");
  faces.locked->GetObject().SetActive(state != "Coming" && state != "Unlock");
  faces.unlocked->GetObject().SetActive(state == "Burst" || state == "Unlock");
}

void PlayEffects(CityPanelUI& panel, std::string_view state) {
  Image* stamp = panel.cityBadge->GetObject().Parent()->Get<Image>();
  for (Image* picture : {panel.cityPhoto.Get(), panel.cityBadge.Get(), stamp}) {
    if (state == "Locked") picture->Style.greyness = 1;
    if (state == "Burst") TweenTo(panel, *picture, &Image::Style, &PictureStyle::greyness, 0, BurstSeconds);
  }
  panel.cityName->Style.color = state == "Burst" || state == "Unlock" ? Gold : Cream;
  if (state == "Rattle") KvApp::Audio().PlaySound("sfx_padlock");
  if (state != "Burst") return;
  KvApp::Audio().PlaySound("sfx_generic_unlock");
  PlayBurst(panel, "Particles/spark", Bursts::Sparks).At(Anchor::Center, {0, PostcardDetailsHeight / 2});
  PlayBurst(panel, "Particles/confetti", Bursts::Confetti);
}

}  // namespace

CityPanelUI& AddCityPostcard(WidgetParent parent) {
  Box& paper = AddPostcard(parent, {Cream, Cardboard.Top, Cardboard.Edge});
  auto& panel = paper.GetObject().Add<CityPanelUI>();
  const Faces faces{AddFace(paper, "City"), AddFace(paper, "Locked"), AddFace(paper, "Unlocked"),
                    AddFace(paper, "Coming")};
  AddCity(*faces.city, panel);
  AddLocked(*faces.locked, panel);
  AddUnlocked(*faces.unlocked, panel);
  AddComingSoon(*faces.comingSoon);

  panel.animator = paper.GetObject().Add<Animator>(CardMotion);
  panel.animator->StateBegan.Listen(panel, [faces, &panel](const std::string& state) {
    ShowFaces(faces, state);
    PlayEffects(panel, state);
  });
  return panel;
}

}  // namespace Gavelon
