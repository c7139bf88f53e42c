#pragma once

#include <cstdint>

#include "engine/drawing/Canvas.h"

// How the game looks and moves: evening sun on cardboard, dust and old wood, with gold for what matters. Every screen
// takes its colours, sizes and times from here, and its widgets from Widgets.h.
namespace Engine::Theme {

constexpr Color Hex(std::uint32_t rgb, float opacity = 1) {
  return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255, opacity};
}

// Texts
inline constexpr Color Ink = Hex(0x3B2318);    // on cardboard and on gold
inline constexpr Color Faded = Hex(0x8A6A50);  // less important, on cardboard
inline constexpr Color Cream = Hex(0xFFF4DF);  // on the dark background and on coloured buttons
inline constexpr Color Gold = Hex(0xFFC54A);   // highlights, on the dark background
inline constexpr Color Good = Hex(0x3F8F2F);   // success, on cardboard
inline constexpr Color Bad = Hex(0xC23B2B);    // failure, on cardboard

// Surfaces, from top to bottom
struct Shade {
  Color Top, Bottom, Edge;
};
inline constexpr Shade Dusk{Hex(0x5B3346), Hex(0x2A1A2B), Hex(0x1C1020)};       // behind everything
inline constexpr Shade Cardboard{Hex(0xFFF3DC), Hex(0xF6E0BA), Hex(0xD6AE78)};  // panels
inline constexpr Shade Kraft{Hex(0xF1D5A6), Hex(0xE6C38B), Hex(0xC7975A)};      // cards and wells in a panel
inline constexpr Shade Night{Hex(0x40263A), Hex(0x2C1A2B), Hex(0x160C18)};      // bars over the background
inline constexpr Shade Amber{Hex(0xFFD15C), Hex(0xFBA62B), Hex(0xB8640F)};      // the main action
inline constexpr Shade Teal{Hex(0x35A596), Hex(0x1C7A70), Hex(0x0E4B47)};       // the other actions
inline constexpr Shade Brick{Hex(0xE2604A), Hex(0xBE3A2B), Hex(0x73201A)};      // irreversible actions; badges
inline constexpr Shade Leaf{Hex(0x74BF4B), Hex(0x4A9130), Hex(0x2A5A1B)};       // "on", finished, affordable

inline constexpr Color Dim = Hex(0x150B14, 0.72f);  // between a popup and what it covers

// Confetti and other decorations
inline constexpr Color Festive[] = {Hex(0xFFC93C), Hex(0xFF5D4F), Hex(0x3FD6C0),
                                    Hex(0xFF8FC0), Hex(0x8FDB4F), Hex(0x5FB2FF)};

// Type sizes
inline constexpr float Huge = 104;
inline constexpr float Title = 64;
inline constexpr float Heading = 50;
inline constexpr float Body = 40;
inline constexpr float Small = 32;
inline constexpr float TextOutline = 7;  // the outline of titles over pictures

// Spacing
inline constexpr float Tight = 12;
inline constexpr float Gap = 28;
inline constexpr float Margin = 48;

// Shapes
inline constexpr float PanelRadius = 44;
inline constexpr float PanelDepth = 14;
inline constexpr float CardRadius = 28;
inline constexpr float ButtonHeight = 136;
inline constexpr float ButtonRadius = 36;
inline constexpr float ButtonDepth = 14;
inline constexpr float TopBarHeight = 132;
inline constexpr float HeaderHeight = 128;

// Motion, in seconds
inline constexpr double Quick = 0.15;
inline constexpr double Smooth = 0.3;
inline constexpr double PopupExit = 0.45;

// A box in one of the shades.
constexpr BoxStyle Surface(const Shade& shade, float radius, float border = 0, float shadow = 0) {
  return {.top = shade.Top,
          .bottom = shade.Bottom,
          .radius = radius,
          .border = border,
          .borderColor = shade.Edge,
          .shadow = shadow,
          .shine = 1};
}

// The same, but sunken.
constexpr BoxStyle Inset(const Shade& shade, float radius, float border = 0) {
  BoxStyle style = Surface(shade, radius, border);
  style.shine = -0.3f;
  return style;
}

}  // namespace Engine::Theme
