/*
 * Times drawing without a window, from the first draw of single pictures to a whole lobby that
 * moves, rests, fades or is full of particles. MeasureScreen keeps one runtime, one lobby and one
 * screen throughout, so the order of its steps matters: the popup stays in the lobby once it is
 * added, and the confetti joins both. Timings of a change alter something before each draw, while
 * those at rest repeat the same draw.
 */
#include "engine/screen/Screen.h"

#include "bench/Report.h"
#include "engine/core/Runtime.h"
#include "engine/drawing/Pictures.h"
#include "engine/screen/TextLayout.h"
#include "engine/ui/ParticleBurst.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"

using namespace Engine;

namespace {

void BuildLobby(Object& root) {
  AddBackground(root, "Background/dustwick");
  Stack& bar = AddTopBar(root);
  for (const char* currency : {"coin", "gem", "trophy"}) AddBalance(bar, currency, currency).SetText("12,345");
  Stack& panel = AddPanel(root).Sized(960, 1000);
  AddHeader(panel, "The Midnight <color=#FFC54A>Clear-Out</color>");
  Stack& lots = AddGrid(panel, "Lots", {190, 190}, 24);
  for (const char* thing : {"left-handed-teapot", "cassette-deck", "captains-sea-chest", "prototype-zero",
                            "self-playing-piano", "teddy-with-an-eyepatch", "valve-radio", "duchesss-tiara"})
    AddImage(AddCard(lots, thing), "Picture", std::string("Items/Textures/") + thing).Sized(140, 140);
  Stack& buttons = AddRow(panel, "Buttons");
  AddButton(buttons, "Shop", "Shop", ButtonKind::Secondary);
  AddButton(buttons, "Play", "Play");
}

// Each run has a new screen, whose cache is empty.
void MeasureFirstDraws(Report& report) {
  for (const std::string key : {"Title/yard", "Background/cobweb", "Background/eldorattle", "Background/vault"}) {
    const PictureStyle style{.picture = std::make_shared<Picture>(Picture{.Key = key}), .keepsAspect = false};
    report.Time("first draw of " + key + ", 540 x 960", 50'000, [&] {
      Screen({.HasWindow = false}).Draw([&](Canvas& canvas) { canvas.DrawPicture(System<Display>().Bounds(), style); });
    });
  }
}

}  // namespace

void MeasureScreen(Report& report) {
  Runtime runtime;
  MeasureFirstDraws(report);
  Object& lobby = System<Scenes>().CreateObject("Lobby");
  BuildLobby(lobby);
  runtime.Frame(0.016);
  Screen screen({.HasWindow = false});
  const auto draw = [&] { screen.Draw(DrawScenes); };
  // The first draw happens outside the timings, so that they start from a screen that already has
  // a last frame to compare with.
  draw();
  report.Time("lobby that moves, drawn by the processor, 540 x 960", 4000, [&] {
    // The offset alternates between 0 and 2, so two successive draws never show the same lobby.
    lobby.Motion.Offset.x = lobby.Motion.Offset.x == 0 ? 2 : 0;
    draw();
  });
  report.Time("lobby in which nothing moves", 50, draw);
  report.AllocatesNothing("drawing a screen that looks like the last frame", draw);
  const TextStyle hugeName{.text = std::string(900'000, 'W'), .hasTags = false};
  report.Time("frame with a name of 900,000 letters", 5,
              [&] { screen.Draw([&](Canvas& canvas) { canvas.DrawText({0, 0, 400, 60}, hugeName); }); });
  Fonts fonts;
  report.Time("first layout of that name", 1000, [&] { LayOutText(fonts, hugeName, {400, 60}); });
  Widget& popup = *AddPopup(lobby, "Sold!").GetObject().Parent()->GetWidget();
  // Lets 60 x 0.016 = 0.96 seconds of game time pass before the benchmark sets the popup's Alpha
  // by itself.
  for (int i = 0; i < 60; ++i) runtime.Frame(0.016);
  report.Time("popup that fades over the lobby, drawn by the processor", 4000, [&] {
    // Any other starting value becomes 0.6 first, then the two values alternate: 1, 0.6, 0.7, 0.6.
    popup.Alpha = popup.Alpha == 0.6f ? 0.7f : 0.6f;
    draw();
  });
  report.AllocatesNothing("drawing a translucent popup that stands still", draw);
  // Despite its name, `size` goes into the red of the outline, while the letters stay at 40. It
  // grows by 0.001 in each run, so the style is new each time and no earlier result for this text
  // fits.
  report.Time("letters of an uncached text, 400 of them", 8'000, [&, size = 40.f]() mutable {
    std::string text;
    for (int i = 0; i < 50; ++i) text += "auction ";
    screen.Draw([&](Canvas& canvas) {
      canvas.DrawText({0, 0, 800, 1900}, {.text = text, .size = 40, .outlineColor = {size += 0.001f, 0, 0, 1}});
    });
  });
  // The counter outlives a run, so the keys are "clock 1", "clock 2" and so on, and none is drawn
  // twice.
  report.Time("pixels of an uncached picture, 100 x 100", 1500, [&, key = 0]() mutable {
    screen.Draw([&](Canvas& canvas) {
      const auto picture = std::make_shared<Picture>(Picture{.Key = "clock " + std::to_string(++key)});
      canvas.DrawPicture({0, 0, 200, 200}, {.picture = picture});
    });
  });
  const PictureStyle teapot{.picture = std::make_shared<Picture>(Picture{.Key = "Items/Textures/left-handed-teapot"})};
  report.Time("opacity of a drawn picture under a finger", 200,
              [&] { OpacityAt({0, 0, 300, 300}, teapot, {150, 150}, 20); });

  BurstStyle endless = Bursts::Confetti;
  // Together with the steps of 0.001 below, the long lifetime keeps the burst from ending while it
  // is measured.
  endless.lifetime = 1000;
  PlayBurst(lobby, "Particles/confetti", endless);
  runtime.Frame(0.5);
  const auto fly = [&] {
    runtime.Frame(0.001);
    draw();
  };
  report.Time("lobby under confetti, drawn by the processor", 8000, fly);
  report.AllocatesNothing("a burst in flight", fly);
}
