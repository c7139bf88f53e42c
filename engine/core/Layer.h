#pragma once

namespace Engine {

// Where a scene lies, from bottom to top. Drawing, taps and the back key go by layer first. Within a layer, the scene
// that opened last is on top.
enum class Layer {
  Screen,  // a main menu, a level: what fills the whole screen
  Panel,   // a HUD, a menu, or any other part of a screen that opens and closes
  Popup,   // a question or a message of the game
  Guide,   // the tutorial's dimming, its arrows, and the widgets that it highlights
  System,  // errors, please wait
  Device,  // what the phone itself shows: the pay sheet, an ad
};

}  // namespace Engine
