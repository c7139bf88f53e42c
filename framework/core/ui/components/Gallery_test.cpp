// One scene with all ready-made components, as an example of their use.
// `./test --pictures -R Gallery` saves it at each screen size, before and after it is played with.

#include <cstdlib>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/assets/PictureFile.h"
#include "engine/data/Files.h"
#include "engine/drawing/Drawings.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "framework/core/ui/components/BoundsComponents.h"
#include "framework/core/ui/components/DefaultAnimActions.h"
#include "framework/core/ui/components/Interaction.h"
#include "framework/core/ui/components/ResolutionComponents.h"
#include "framework/core/ui/components/SortingComponents.h"
#include "framework/core/ui/components/SpriteManager.h"
#include "framework/core/ui/components/WidgetComponents.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

PicturePtr PictureOf(std::string_view key) { return System<Assets>().ReadPicture(key); }

// Follows the finger, and shows its width and that of its name when it is tapped.
class Figure final : public InteractableSprite, public ITapTarget {
 public:
  void PointerDown(Vector2 point) override {
    // Keeps the distance between picture and finger, so the figure does not jump to the finger.
    // With the picture at 100 and the finger at 110 the offset is -10, and a move to 150 puts the
    // picture at 140.
    const Vector2 offset = renderer->ScreenPosition() - point;
    KvInteractionLib::GetSingleTouchInteraction()->MonitorTouch(
        *this, [=, this](const Interaction& moved) { DraggedAction(moved, {offset.x, offset.y}); },
        [this](const Interaction& ended) { ended.IsTap() ? TapAction() : TouchEndAction(); });
  }
  void DraggedAction(const Interaction& gesture, Vector3 offset) override {
    renderer->SetScreenPosition(gesture.position + Vector2{offset.x, offset.y});
  }
  void TapAction() override {
    Label& name = *GetObject().GetInChildren<Label>();
    // Looks the component up by its interface, so the same code measures the figure by its sprite
    // and the name by its text.
    const auto widthOf = [](const Object& object) { return object.Get<IBoundsGenerator>()->GetBoundBox().width; };
    // Both widths are measured before the new text is set, so the second is that of the plain
    // name.
    name.SetText(fmt::format("{} {:.1f} / {:.1f}", GetObject().Name, widthOf(GetObject()), widthOf(name.GetObject())));
  }
};

void AddSky(CameraCanvas& world) {
  Object& sky = AddImage(world, "Sky").GetObject();
  sky.Add<ForceSortingLayer>().SortingOrder = -1000;
  auto& changer = sky.Add<ChangeSpriteByResolution>();
  changer.sceneCamera = world.ViewCamera;
  // The test expects the first picture on the screen of 640 x 1136 and the second on both larger
  // ones.
  changer.images = {{.resolution = 960, .image = PictureOf("skybox/noon"), .aspectRatio = 0.75f},
                    {.resolution = 2400, .image = PictureOf("skybox/sunset"), .aspectRatio = 0.75f}};
}

void AddNameTag(Image& figure) {
  // This empty widget holds the offset from the figure, because CentralizeTextureMesh overwrites
  // the label's own position in every frame.
  Widget& place = AddWidget<Widget>(figure, "Tag").At(Anchor::Top, {0, -12}).Sized(0, 0);
  Label& name = AddOutlinedText(place, "Name", figure.GetObject().Name, 12).At(Anchor::Center).Sized(200, 40);
  // The text has to start at its upper left pivot. CentralizeTextureMesh moves it by half its size
  // from there, and any other pivot or alignment would leave it off centre.
  name.Pivot = Anchor::UpperLeft;
  name.Style.horizontal = name.Style.vertical = Align::Start;
  name.GetObject().Add<CentralizeTextureMesh>();
  name.GetObject().Add<ForceSortingLayer>().SortingOrder = 100;
  // Lets TapAction measure the name.
  name.GetObject().Add<BoundsGeneratorFromMeshRenderer>().meshRenderer = name;
}

void AddFigure(CameraCanvas& world, std::string name, std::string_view key, Vector2 position) {
  Image& figure = AddImage(world, std::move(name), key).At(Anchor::Center, position).Sized(80, 150);
  // The picture is stretched to the full 80 x 150, whatever the proportions of its file.
  figure.Style.keepsAspect = false;
  // The figure that stands lower is drawn in front: Penny at 85 starts before Gus at 130.
  figure.GetObject().Add<SortSpriteByYDistance>().yOffsetRelative = -1;
  figure.GetObject().Add<BoundsGeneratorFromSprite>().spriteRenderer = figure;
  figure.GetObject().Add<Figure>();
  // Needs no size here, since Figure looks for a collider among its children and fits it to the
  // picture.
  AddWidget<BoxCollider>(figure, "Collider");
  // The star is 90 wide and the figure 80, so part of it shows although it is drawn behind.
  AddImage(figure, "Star", "star").Sized(90, 90).GetObject().Add<ForceSpriteBehindFather>().forceBehindFather = true;
  AddNameTag(figure);
}

void AddWorld(Object& root) {
  Object& camera = root.AddChild("Camera");
  auto& world = AddWidget<CameraCanvas>(root, "World");
  world.Mode = RenderMode::World;
  // Set before AddSky, which copies the camera from the canvas.
  world.ViewCamera = camera.Add<Camera>();
  camera.Add<CameraResizer>();
  AddSky(world);
  AddFigure(world, "Penny", "characters/full/char01", {-45, 85});
  AddFigure(world, "Gus", "characters/full/char02", {-5, 130});
}

KvToggleButton& AddToggleButton(Stack& row, std::string name, std::string_view key) {
  auto& toggle = AddWidget<KvToggleButton>(row, std::move(name)).Sized(140, 140);
  toggle.TargetImage = AddImage(toggle, "Icon", key).Filling();
  return toggle;
}

// The trigger "Vanish" shrinks the object to nothing in 0.2 seconds and then leads to "Gone". That
// state moves nothing and serves only as the signal that the object can be destroyed.
const AnimatorController Vanishing{.States = {{.Name = "Rest"},
                                              {.Name = "Vanish", .Length = 0.2, .Next = "Gone", .Moves = {ScaleTo(0)}},
                                              {.Name = "Gone"}}};

void AddVanishingGem(Stack& row) {
  Button& gem = AddIconButton(row, "Gem", "gem");
  auto& animator = gem.GetObject().Add<Animator>(Vanishing);
  auto& actions = gem.GetObject().Add<DefaultAnimActions>();
  gem.Clicked.Listen(gem, [&animator] { animator.SetTrigger("Vanish"); });
  // The actions component owns this listener and is on the gem itself, so button, animator and
  // listener go together.
  animator.StateBegan.Listen(actions, [&actions](const std::string& state) {
    if (state == "Gone") actions.DestroyObject();
  });
}

void AddControls(Stack& panel) {
  Stack& row = AddRow(panel, "Controls");
  Image& trophy = AddImage(row, "Trophy", "trophy").Sized(160, 160);
  trophy.GetObject().Add<AdjustScaleByResolution>().linear = true;

  KvToggleButton& mute = AddToggleButton(row, "Mute", "sound");
  mute.Transition = KvToggleButton::TransitionKind::SpriteSwap;
  mute.PressedSprite = PictureOf("mute");

  KvToggleButton& hint = AddToggleButton(row, "Hint", "info");
  hint.Colors.Normal = Theme::Faded;
  // The hint starts switched on with its text visible, so the first tap hides the text.
  hint.defaulValue = true;
  auto& text = AddText(panel, "Text", "Drag a bidder, or tap one").GetObject().Add<EnableCanvasGroup>();
  // Only the drawing of the text is switched, and its object stays in the panel.
  hint.Changed.Listen(text, [&text](bool isOn) { text.SetRenderer(isOn); });
  AddVanishingGem(row);
}

void AddMenu(Stack& panel) {
  ScrollView& view = AddScrollView(panel, "View");
  // The cells are sized as shares of the view, so padding would make the menu's height differ from
  // what the test expects.
  view.Padding = 0;
  Stack& menu = AddGrid(view, "Menu", {}, 0);
  auto& cells = menu.GetObject().Add<CorrectGridCellByResolution>();
  cells.viewport = view;
  cells.xViewPortPercentage = 1;
  // Four rows fill the view. The button and two added rows take up three quarters of it.
  cells.yViewPortPercentage = 0.25f;
  menu.GetObject().Add<KvGenericScrollableMenu>();
  AddButton(menu, "More", "Add a row").Clicked.Listen(menu, [&menu] {
    const PicturePtr coin = SpriteManager::LoadSprite("UI/coin");
    // The row shows the key of the picture that was found, which lets the test read which variant
    // was loaded. Without a picture it says "none".
    AddIconLabel(AddCard(menu, "Row"), "Key", "", coin ? coin->Key : "none").Icon->SetPicture(coin);
  });
}

void BuildGallery(Object& root) {
  root.Add<ForceHeightSimulation>().height = 1136;
  root.Add<SpriteManager>();
  AddWorld(root);
  Stack& panel = AddPanel(root).Filling(Theme::Gap);
  // The controls and the menu get the lower 46 percent of the screen and leave the rest to the
  // figures.
  panel.AnchorMax.y = 0.46f;
  AddControls(panel);
  AddMenu(panel);
}

// Writes the same coin in two sizes, with no file at "UI/coin" itself, so that the loaded key
// tells which variant was picked. It has to run before the scene opens, because it replaces the
// assets that the scene reads.
void ProvideCoinVariants(Testing::Stage& stage) {
  const DrawingLayer coin[] = {{"coin"}};
  for (const auto& [file, size] : {std::pair{"UI/SD/coin.png", 48}, {"UI/HD/coin.png", 96}})
    EXPECT_TRUE(WriteFile(stage.DataFolder() / file, EncodePng(System<Drawings>().DrawLayers(coin, {}, size, size))));
  stage.Runtime().Provide<Assets>(stage.DataFolder());
}

void SavePicture(const Testing::Stage& stage, std::string_view moment) {
  const Vector2 pixels = System<Display>().Pixels;
  // Without this variable nothing is saved, and the test only checks.
  if (const char* folder = std::getenv("SCENE_PICTURES"))
    stage.SaveScreenshot(fmt::format("{}/Gallery.{}x{}.{}.png", folder, pixels.x, pixels.y, moment));
}

TEST(Gallery, TheComponentsWorkTogetherOnEveryScreen) {
  // Each row pairs a screen size with the sky and coin variants expected on it.
  const struct {
    int width, height;
    const char *sky, *coin;
  } screens[] = {{640, 1136, "skybox/noon", "UI/SD/coin"},
                 {1170, 2532, "skybox/sunset", "UI/HD/coin"},
                 {1536, 2048, "skybox/sunset", "UI/HD/coin"}};
  for (const auto& [width, height, sky, coin] : screens) {
    SCOPED_TRACE(height);
    // Every screen gets a new stage, so added rows and moved figures do not carry over.
    Testing::Stage stage;
    ProvideCoinVariants(stage);
    stage.ResizeScreen(width, height);
    System<Scenes>().Register("Gallery", BuildGallery);
    stage.Open("Gallery");
    SavePicture(stage, "opened");
    const Widget &penny = *stage.Find("Penny"), &gus = *stage.Find("Gus");
    EXPECT_EQ(stage.Get<Image>("Sky").Style.picture->Key, sky);
    EXPECT_GT(penny.Order, gus.Order);

    stage.Tap("Penny");
    // The drag moves Penny above Gus, which reverses their order. It is too long for a tap, so the
    // text from the tap before stays as it is.
    stage.Drag("Penny", {400, 280});
    EXPECT_LT(penny.Order, gus.Order);
    for (const char* control : {"Mute", "Hint", "Gem", "More", "More"}) stage.Tap(control);
    // Longer than the 0.2 seconds in which the gem shrinks, so it has been destroyed by the check
    // below.
    stage.Pass(0.3);
    SavePicture(stage, "played");
    // The hint's text is missing because its toggle was switched off, and Gus has no widths
    // because he was never tapped.
    EXPECT_EQ(stage.Texts(), (std::vector<std::string>{"Add a row", coin, coin, "Penny 0.8 / 0.3", "Gus"}));
    EXPECT_EQ(stage.Find("Gem"), nullptr);
    EXPECT_FLOAT_EQ(stage.Find("Menu")->Height(), stage.Find("View")->Height() * 0.75f);
  }
}

}  // namespace
}  // namespace KvKit
