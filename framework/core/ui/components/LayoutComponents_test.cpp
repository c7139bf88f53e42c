/*
 * Checks the components that fit objects to the screen, sort them, centre texts and measure
 * bounds, and the choice of picture folders. The tests set a component's fields after adding it,
 * then let it start through Frame or ResizeScreen, and compare the widget, the camera or the
 * loaded key. The fixture supplies a canvas in the world with its own camera, where 100 units of
 * position make one world unit. Draw order is checked both as a number and by asking which widget
 * is topmost at a point.
 */
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/assets/PictureFile.h"
#include "engine/data/Files.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "framework/core/ui/components/BoundsComponents.h"
#include "framework/core/ui/components/ResolutionComponents.h"
#include "framework/core/ui/components/SortingComponents.h"
#include "framework/core/ui/components/SpriteManager.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// The key is what tells the pictures apart in the expectations.
PicturePtr Blank(std::string key, int width, int height) {
  return std::make_shared<Picture>(std::move(key), width, height);
}

class LayoutComponentsTest : public testing::Test {
 protected:
  LayoutComponentsTest() {
    world.Mode = RenderMode::World;
    world.ViewCamera = camera;
  }

  // The sprite catches taps so that TopmostAt can find it.
  static Image& AddSprite(WidgetParent parent, Vector2 position = {}) {
    Image& sprite = AddImage(parent, "Sprite", "coin").At(Anchor::Center, position);
    sprite.CatchesTaps = true;
    return sprite;
  }
  // Enough for components that were just added to start and update.
  void Frame() { stage.Pass(0.01); }

  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("Root");
  Camera& camera = root.AddChild("Camera").Add<Camera>();
  CameraCanvas& world = AddWidget<CameraCanvas>(root, "World");
};

TEST_F(LayoutComponentsTest, TheScaleFollowsTheScreensHeight) {
  const struct {
    int height;
    // 568 / 2272 is exactly 0.25 and 1136 / 2272 exactly 0.5. Neither is above its limit, so each
    // keeps the larger scale, and one pixel more moves on to the next step.
    bool linear;
    float scale;
  } cases[] = {{568, false, 1},      {569, false, 0.5f}, {1136, false, 0.5f},
               {1137, false, 0.25f}, {1136, true, 0.5f}, {3408, true, 1.5f}};
  for (const auto& [height, linear, scale] : cases) {
    Object& object = root.AddChild("Scaled");
    object.Add<AdjustScaleByResolution>().linear = linear;
    // The component starts by the time this returns, and already sees the new height.
    stage.ResizeScreen(320, height);
    EXPECT_EQ(object.Scale, (Vector3{scale, scale, scale})) << height;
  }
}

TEST_F(LayoutComponentsTest, TheCameraShrinksOnlyOnAWideScreen) {
  int adjustments = 0;
  CameraResizer::OnCameraAdjusted().Listen(root, [&] { ++adjustments; });
  auto& resizer = camera.GetObject().Add<CameraResizer>();
  stage.ResizeScreen(1080, 1920);
  // The aspect ratio is 0.5625, and 1.905064 / 0.5625 = 3.39 is more than the target size, so the
  // target wins.
  EXPECT_FLOAT_EQ(camera.OrthographicSize, 2.844883f);
  EXPECT_FLOAT_EQ(resizer.cameraWidth, 5 * 0.5625f) << "as it was found";
  EXPECT_EQ(CameraResizer::Instance(), &resizer);

  stage.ResizeScreen(1536, 2048);
  resizer.AdjustCameraSize();
  resizer.AdjustCameraSize();
  // Now the ratio is 0.75, and 1.905064 / 0.75 = 2.540085 is the smaller one.
  EXPECT_FLOAT_EQ(camera.OrthographicSize, 2.540085f);
  // One from the start and two from the calls. The second call changed nothing but counts, and the
  // resize alone raised none.
  EXPECT_EQ(adjustments, 3);
}

TEST_F(LayoutComponentsTest, TheNearestPictureThatIsWideEnoughIsShownAtTwiceTheCamerasHeight) {
  // At 1440 both pictures are 480 pixels off, and the first in the list wins. A screen narrower
  // than the picture's ratio is accepted, one that is a single pixel wider is not. 3919 is 1999
  // pixels from 1920 and just within reach, 3920 is 2000 off and keeps the coin.
  const struct {
    int width, height;
    const char* shown;
  } cases[] = {{1080, 1920, "large"}, {540, 960, "small"},   {810, 1440, "small"}, {900, 1920, "large"},
               {1081, 1920, "coin"},  {2000, 3919, "large"}, {2000, 3920, "coin"}};
  for (const auto& [width, height, shown] : cases) {
    Image& sprite = AddSprite(world);
    // A scale that is already there must be replaced, not multiplied.
    sprite.GetObject().Scale = {3, 3, 3};
    auto& changer = sprite.GetObject().Add<ChangeSpriteByResolution>();
    changer.sceneCamera = camera;
    changer.images = {{.resolution = 960, .image = Blank("small", 300, 200), .aspectRatio = 0.5625f},
                      {.resolution = 1920, .image = Blank("large", 600, 400), .aspectRatio = 0.5625f}};
    stage.ResizeScreen(width, height);
    EXPECT_EQ(sprite.Style.picture->Key, shown) << width << " x " << height;
    // The camera sees 2 * 5 = 10 world units, and twice that is 20. It holds for the coin too,
    // since scaling does not depend on finding a picture.
    EXPECT_NEAR(WorldBounds(sprite).height, 20, 1e-3) << shown;
  }
}

TEST_F(LayoutComponentsTest, GridCellsAreAFractionOfTheViewportUnlessThatIsZero) {
  const auto cellsOf = [&](float x, float y) {
    Stack& grid = AddGrid(root, "Grid", {10, 20});
    auto& cells = grid.GetObject().Add<CorrectGridCellByResolution>();
    cells.viewport = AddWidget<Widget>(root, "Viewport").Filling(40);
    cells.xViewPortPercentage = x;
    cells.yViewPortPercentage = y;
    Frame();
    return grid.CellSize;
  };
  // The viewport is 1080 - 2 * 40 = 1000 wide and 1920 - 2 * 40 = 1840 high. Half of the first is
  // 500 and a quarter of the second is 460, while the other side keeps its 10 or 20.
  EXPECT_EQ(cellsOf(0.5f, 0), (Vector2{500, 20}));
  EXPECT_EQ(cellsOf(0, 0.25f), (Vector2{10, 460}));
}

TEST(PerfectOverride, InterpolatesWithoutClamping) {
  const PerfectOverride sizes{.maxReferenceOrthographicSize = 10, .minReferenceOrthographicSize = 5};
  for (const auto& [size, expected] : {std::pair{5, 100}, {7, 140}, {12, 240}})
    EXPECT_FLOAT_EQ(sizes.GetReferenceOrthographicSize(size), float(expected));
}

TEST_F(LayoutComponentsTest, SpritesComeFromTheFolderOfTheScreensVariant) {
  const std::string png = EncodePng({.Width = 1, .Height = 1, .Rgba = {1, 2, 3, 4}});
  for (const char* file : {"UI/zork.png", "UI/HD/zork.png", "UI/SD/zork.png", "UI/LD/zork.png"})
    ASSERT_TRUE(WriteFile(stage.DataFolder() / file, png));
  stage.Runtime().Provide<Assets>(stage.DataFolder());
  // No SpriteManager has started yet, so the path is used unchanged.
  EXPECT_EQ(SpriteManager::LoadSprite("UI/zork")->Key, "UI/zork");

  const struct {
    int height;
    const char* key;
    float scale, inverse;
  } cases[] = {{568, "UI/LD/zork", 0.25f, 1},
               {569, "UI/SD/zork", 0.5f, 0.5f},
               {1136, "UI/SD/zork", 0.5f, 0.5f},
               {1137, "UI/HD/zork", 1, 0.25f}};
  for (const auto& [height, key, scale, inverse] : cases) {
    // The variant is chosen when a SpriteManager starts, so each height needs a new one.
    root.AddChild("Sprites").Add<SpriteManager>();
    stage.ResizeScreen(320, height);
    EXPECT_EQ(SpriteManager::LoadSprite("UI/zork")->Key, key);
    // The folder in the path is dropped whatever its case, and the current variant's folder takes
    // its place.
    EXPECT_EQ(SpriteManager::LoadSprite("UI/sd/zork", true)->Key, key);
    EXPECT_EQ(SpriteManager::Current().scaleFactor, scale);
    EXPECT_EQ(SpriteManager::Current().inverseScaleFactor, inverse);
  }
  // The last case left HD in force, and without `dirtyPath` this looks for UI/SD/HD/zork, which
  // does not exist.
  EXPECT_EQ(SpriteManager::LoadSprite("UI/SD/zork"), nullptr);
  EXPECT_EQ(SpriteManager::GetLocation("coin", ApplicationResolution::hd), "HD/coin");
  // "general" is a value of the enum but no folder of pictures, so it stays. The slash after it
  // stays as well, although the last part is dropped.
  EXPECT_EQ(SpriteManager::CleanPath("Hd/general/LD"), "general/");
}

TEST_F(LayoutComponentsTest, LowerSpritesLieInFront) {
  Image& front = AddSprite(world, {0, -237});
  Image& back = AddSprite(world, {0, 237});
  front.GetObject().Add<SortSpriteByYDistance>();
  back.GetObject().Add<SortSpriteByYDistance>();
  Frame();
  // -237 is -2.37 world units, times 10 is -23.7, cut to -23 and negated.
  EXPECT_EQ(front.Order, 23);
  EXPECT_EQ(back.Order, -23);

  front.GetObject().Position.y = 200;
  Frame();
  EXPECT_EQ(front.Order, -20);
  // Both cover this point now, and -20 is still above -23.
  EXPECT_EQ(TopmostAt(back.ScreenPosition()), &front);
}

TEST_F(LayoutComponentsTest, TheSortingHeightHasAnOffsetAndMayBeAnotherWidgets) {
  Image& sprite = AddSprite(world).Sized(200, 200);
  auto& sorter = sprite.GetObject().Add<SortSpriteByYDistance>();
  sorter.yOffsetRelative = -1;
  sorter.updateOffset = false;
  Frame();
  sprite.GetObject().Scale = {3, 3, 1};
  // Half the height was 1 world unit at the start, and the later scale of 3 is not measured.
  EXPECT_FLOAT_EQ(sorter.GetCorrectedYPosition(), -1);
  sorter.updateOffset = true;
  EXPECT_FLOAT_EQ(sorter.GetCorrectedYPosition(), -3);
  sorter.positionReference = AddSprite(world, {0, 500});
  // The height 5 comes from the other widget, but the offset of -3 still from the sprite itself.
  EXPECT_FLOAT_EQ(sorter.GetCorrectedYPosition(), 2);
}

TEST_F(LayoutComponentsTest, ASpriteStaysJustBehindItsFather) {
  Image& father = AddSprite(world);
  Image& shadow = AddSprite(father);
  auto& behind = shadow.GetObject().Add<ForceSpriteBehindFather>();
  behind.SortingOrder = 7;
  Frame();
  EXPECT_EQ(shadow.Order, 7);
  EXPECT_EQ(TopmostAt({540, 960}), &shadow);

  behind.forceBehindFather = true;
  father.LiftedTo = Layer::Guide;
  // The shadow gets 4, 0, -1 and -4, so it has to stay behind on both sides of zero.
  for (const int order : {5, 1, 0, -3}) {
    father.Order = order;
    Frame();
    EXPECT_EQ(DepthOf(shadow.GetObject()), (DrawDepth{.layer = Layer::Guide, .order = order - 1}));
    EXPECT_EQ(TopmostAt({540, 960}), &father);
  }
  EXPECT_EQ(behind.SortingLayerName, "Guide");
}

TEST_F(LayoutComponentsTest, ASortingLayerIsNamed) {
  // Expected once, because the unknown name is replaced when it is reported.
  stage.ExpectLog("no sorting layer \"Attic\"");
  for (const auto& [name, layer] :
       {std::pair{"Default", Layer::Screen}, {"Guide", Layer::Guide}, {"Attic", Layer::Screen}}) {
    Object& text = AddText(world, "Text", "Sold").GetObject();
    auto& sorting = text.Add<ForceSortingLayer>();
    // Set after Add, so it is the start, within Frame, that applies it.
    sorting.SortingLayerName = name;
    sorting.SortingOrder = -4;
    Frame();
    EXPECT_EQ(DepthOf(text), (DrawDepth{.layer = layer, .order = -4})) << name;
  }
}

TEST_F(LayoutComponentsTest, ATextStaysCentredWhenItChanges) {
  Widget& sign = AddWidget<Widget>(world, "Sign").At(Anchor::Center, {100, 200});
  sign.GetObject().Scale = {2, 3, 1};
  Label& label = AddText(sign, "Text", "").At(Anchor::Center).Sized(900, 200);
  label.Pivot = Anchor::UpperLeft;
  // Pivot and alignment put the text into a corner of its large box, so it is centred only if the
  // component moves it.
  label.Style.horizontal = label.Style.vertical = Align::Start;
  label.GetObject().Add<CentralizeTextureMesh>();
  // The second text has another size, so the offset found for the first one no longer fits.
  for (const char* text : {"Sold", "Sold to the lady\nin the hat"}) {
    label.SetText(text);
    Frame();
    EXPECT_NEAR(WorldBounds(label).Center().x, 1, 1e-3);
    EXPECT_NEAR(WorldBounds(label).Center().y, 2, 1e-3);
  }
  const Vector3 before = label.GetObject().Position;
  // With a parent scaled to zero no offset can be worked out in its space, and the label must stay
  // where it was.
  sign.GetObject().Scale = {};
  Frame();
  EXPECT_EQ(label.GetObject().Position, before);
}

TEST_F(LayoutComponentsTest, BoundsAreLoggedAndReturnedInWorldUnits) {
  Image& sprite = AddSprite(world, {100, -200}).Sized(300, 300);
  auto& fromSprite = root.Add<BoundsGeneratorFromSprite>();
  auto& fromMesh = root.Add<BoundsGeneratorFromMeshRenderer>();
  fromMesh.meshRenderer = fromSprite.spriteRenderer = sprite;
  // The centre is (1, -2) and half of each side is 1.5, so the corner is at (-0.5, -3.5).
  EXPECT_EQ(fromSprite.GetBoundBox(), (Rect{-0.5f, -3.5f, 3, 3}));
  EXPECT_EQ(fromMesh.GetBoundBox(), (Rect{-0.5f, -3.5f, 3, 3}));
  EXPECT_EQ(stage.Log().back(), "centre 1 -2 extents 1.5 1.5 ");
}

TEST_F(LayoutComponentsTest, AComponentWithoutItsWidgetReportsThatOnce) {
  // One message for each of the three components, although several frames pass: the first failure
  // disables them.
  for (int i = 0; i < 3; ++i) stage.ExpectLog("\"Bare\" has no Widget");
  Object& bare = root.AddChild("Bare");
  bare.Add<SortSpriteByYDistance>();
  bare.Add<ForceSpriteBehindFather>();
  bare.Add<CentralizeTextureMesh>();
  stage.Pass(0.1);
}

}  // namespace
}  // namespace KvKit
