#include "app/Welcome.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Shapes.h"

using namespace Engine;

namespace {

void BuildLot(Under lots, std::string_view thing) {
  Stack& card = AddCard(lots, std::string(thing));
  AddImage(card, "Picture", thing).Sized(140, 140);
}

void BuildWelcome(Object& root) {
  AddBackground(root);
  AddImage(root, "City", "Background/dustwick").Filling().Look.keepsAspect = false;
  Label& title = AddTitle(root, "Title", "Gavelon").At(Anchor::Top, {0, -130}).Sized(1000, 150);
  title.Look.size = Theme::Huge * 1.4f;

  Stack& panel = AddPanel(root).At(Anchor::Bottom, {0, 90}).Sized(960, 0);
  panel.FitsContent = true;
  AddTitle(panel, "Headline", "What is in the boxes?");
  Stack& lots = AddGrid(panel, "Lots", {176, 176}, 24);
  for (const char* thing : {"Items/Textures/haunted-dolls-house", "Items/Textures/whistling-kettle",
                            "Items/Textures/teddy-with-an-eyepatch", "Items/Textures/valve-radio",
                            "Items/Textures/twelve-neck-guitar", "Items/Textures/hand-painted-soup-tureen",
                            "Items/Textures/captains-sea-chest", "Items/Textures/garden-gnome-judging-you"})
    BuildLot(lots, thing);
  AddButton(panel, "Leave", "See you at the auction").Clicked.Listen(panel, [] {
    System<PlatformInfo>().WantsToQuit = true;
  });
}

}  // namespace

void OpenWelcome() {
  auto& scenes = System<Scenes>();
  scenes.Register("Welcome", BuildWelcome);
  scenes.Load("Welcome");
}
