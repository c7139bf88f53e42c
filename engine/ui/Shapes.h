#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/SnapList.h"
#include "engine/ui/Spinner.h"
#include "engine/ui/Stack.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Toggle.h"

// The widgets of the game's theme, ready to use: scenes are written with these functions. Each makes a named object
// below another and returns its widget; the name is how a test taps it, and how other code finds it. In a stack they
// line up by themselves; elsewhere place them with At, Filling, Across and Sized.
//
//   void BuildQuitPopup(Object& root) {
//     auto& popup = root.Add<QuitPopup>();
//     auto& panel = AddPopup(root, "Leave the auction?");
//     AddParagraph(panel, "Message", "Your bids stand until the lot is sold.");
//     auto& buttons = AddRow(panel, "Buttons");
//     popup.Stay = AddButton(buttons, "Stay", "Stay", ButtonKind::Secondary);
//     popup.Leave = AddButton(buttons, "Leave", "Leave");
//   }
namespace Engine {

// What a widget is put into: an object, or another widget's.
struct Under {
  Under(Object& object) : Parent(object) {}
  Under(const Component& component) : Parent(component.GetObject()) {}
  Object& Parent;
};

// A widget of any class, with nothing set.
template <std::derived_from<Widget> W>
W& AddWidget(Under under, std::string name) {
  return under.Parent.AddChild(std::move(name)).Add<W>();
}

// Arrangement
Stack& AddColumn(Under under, std::string name, float spacing = Theme::Gap);  // as high as its children, full width
Stack& AddRow(Under under, std::string name, float height = Theme::ButtonHeight + Theme::ButtonDepth);  // full width
Stack& AddGrid(Under under, std::string name, Vector2 cellSize, float spacing = Theme::Gap);
ScrollView& AddScrollView(Under under, std::string name);
RecyclingList& AddList(Under under, std::string name, const Template& cell, Vector2 cellSize, int columns = 1);
SnapList& AddPages(Under under, std::string name);

// Texts
Label& AddText(Under under, std::string name, const LabelText& text, float size = Theme::Body,
               Color color = Theme::Ink);
Label& AddParagraph(Under under, std::string name, const LabelText& text, Color color = Theme::Ink);  // grows with it
Label& AddTitle(Under under, std::string name, const LabelText& text, Color color = Theme::Ink);
Label& AddLettering(Under under, std::string name, const LabelText& text, float size = Theme::Huge);  // over pictures

// Surfaces and pictures
Image& AddBackground(Under under, std::string_view pictureKey = "backdrop");  // the whole screen, behind everything
Stack& AddPanel(Under under, std::string name = "Panel");                     // cardboard: a column that catches taps
Stack& AddCard(Under under, std::string name);                                // a smaller one, on a panel
Image& AddImage(Under under, std::string name, std::string_view pictureKey = {});

// The title of a panel, on a sign over its upper edge. Call it before the panel is filled.
Label& AddHeader(Under panel, const LabelText& title);

// A dimmed screen with a panel in its middle, as high as what it holds. Returns the panel, a column to fill. The popup
// shows itself; its Animator (root.GetBelow<Animator>()) takes it away at the trigger "Exit", see PopupMotion.
Stack& AddPopup(Under root, const LabelText& title, float width = 920);

// Controls
enum class ButtonKind { Primary, Secondary, Danger, Plain };  // a plain one is a text without a face
Button& AddButton(Under under, std::string name, const LabelText& caption, ButtonKind kind = ButtonKind::Primary);
Button& AddIconButton(Under under, std::string name, std::string_view pictureKey,
                      ButtonKind kind = ButtonKind::Secondary);
Button& AddCloseButton(Under under, std::string name = "Close");  // in the upper right corner
Label& CaptionOf(const Button& button);
Toggle& AddSwitch(Under under, std::string name);
Toggle& AddTab(Under under, std::string name, const LabelText& caption, ToggleGroup& group);
Slider& AddSlider(Under under, std::string name);
TextInput& AddTextInput(Under under, std::string name, std::string_view placeholder, int characterLimit = 0);

// Signs
Slider& AddProgressBar(Under under, std::string name);
Spinner& AddSpinner(Under under, std::string name = "Spinner");
Label& AddBadge(Under under, std::string name, std::string_view text = {});  // on the upper right corner

// A bar along the top of the screen, and a balance in it: an icon with an amount, which is the label it returns.
Stack& AddTopBar(Under under, std::string name = "TopBar");
Label& AddBalance(Under topBar, std::string name, std::string_view pictureKey);

}  // namespace Engine
