#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/IconLabel.h"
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

// The widgets of the game's theme, ready to use: scenes are written with these functions. Each adds a named child to
// a parent and returns its widget; tests and other code find it by that name. A stack lays out its children itself;
// elsewhere, place them with At, Filling, Across and Sized.
//
//   void BuildQuitPopup(Object& root) {
//     auto& popup = root.Add<QuitPopup>();
//     auto& panel = AddPopup(root, "Leave the game?");
//     AddParagraph(panel, "Message", "Your progress has been saved.");
//     auto& buttons = AddRow(panel, "Buttons");
//     popup.Stay = AddButton(buttons, "Stay", "Stay", ButtonKind::Secondary);
//     popup.Leave = AddButton(buttons, "Leave", "Leave");
//   }
namespace Engine {

// The parent of a new widget: an object, or the object of a component.
struct WidgetParent {
  WidgetParent(Object& parent) : object(parent) {}
  WidgetParent(const Component& component) : object(component.GetObject()) {}
  Object& object;
};

// A widget of any class, with its default values.
template <std::derived_from<Widget> W>
W& AddWidget(WidgetParent parent, std::string name) {
  return parent.object.AddChild(std::move(name)).Add<W>();
}

// Layout
Stack& AddColumn(WidgetParent parent, std::string name,
                 float spacing = Theme::Gap);  // as high as its children, full width
Stack& AddRow(WidgetParent parent, std::string name,
              float height = Theme::ButtonHeight + Theme::ButtonDepth);  // full width
Stack& AddGrid(WidgetParent parent, std::string name, Vector2 cellSize, float spacing = Theme::Gap);
ScrollView& AddScrollView(WidgetParent parent, std::string name);
RecyclingList& AddList(WidgetParent parent, std::string name, const Template& cell, Vector2 cellSize, int columns = 1);
SnapList& AddPages(WidgetParent parent, std::string name);

// Texts
Label& AddText(WidgetParent parent, std::string name, const LabelText& text, float size = Theme::Body,
               Color color = Theme::Ink);
Label& AddParagraph(WidgetParent parent, std::string name, const LabelText& text,
                    Color color = Theme::Ink);  // grows with its text
Label& AddTitle(WidgetParent parent, std::string name, const LabelText& text, Color color = Theme::Ink);
Label& AddOutlinedText(WidgetParent parent, std::string name, const LabelText& text,
                       float size = Theme::Huge);  // over pictures
// As wide as the icon and the text together. The key may be empty.
IconLabel& AddIconLabel(WidgetParent parent, std::string name, std::string_view pictureKey, const LabelText& text,
                        float size = Theme::Body, Color color = Theme::Ink);

// Surfaces and pictures
Image& AddBackground(WidgetParent parent,
                     std::string_view pictureKey = "backdrop");    // the whole screen, behind everything
Stack& AddPanel(WidgetParent parent, std::string name = "Panel");  // cardboard: a column that catches taps
Stack& AddCard(WidgetParent parent, std::string name);             // a smaller one, on a panel
Image& AddImage(WidgetParent parent, std::string name, std::string_view pictureKey = {});

// The title of a panel, on a sign over its upper edge. Call it before the panel is filled.
Label& AddHeader(WidgetParent panel, const LabelText& title);

// A dimmed screen with a centred panel as high as its content. Returns the panel, a column to fill. The popup fades in
// by itself, and fades out on the trigger "Exit" of its Animator (root.GetInChildren<Animator>()); see PopupMotion.
Stack& AddPopup(WidgetParent root, const LabelText& title, float width = 920);
// The layer that darkens the screen behind a panel of AddPopup.
Widget& DimOf(Stack& popupPanel);

// Controls
enum class ButtonKind { Primary, Secondary, Danger, Plain };  // a plain one is a text without a face
Button& AddButton(WidgetParent parent, std::string name, const LabelText& caption,
                  ButtonKind kind = ButtonKind::Primary);
Button& AddIconButton(WidgetParent parent, std::string name, std::string_view pictureKey,
                      ButtonKind kind = ButtonKind::Secondary);
Button& AddCloseButton(WidgetParent parent, std::string name = "Close");  // in the upper right corner
Label& CaptionOf(const Button& button);
Toggle& AddSwitch(WidgetParent parent, std::string name);
Toggle& AddTab(WidgetParent parent, std::string name, const LabelText& caption, ToggleGroup& group);
Slider& AddSlider(WidgetParent parent, std::string name);
TextInput& AddTextInput(WidgetParent parent, std::string name, std::string_view placeholder, int characterLimit = 0);

// Indicators
Slider& AddProgressBar(WidgetParent parent, std::string name);
Spinner& AddSpinner(WidgetParent parent, std::string name = "Spinner");
Label& AddBadge(WidgetParent parent, std::string name, std::string_view text = {});  // on the upper right corner

// A bar along the top of the screen, and an icon with an amount to put into it. AddBalance returns the amount's label,
// which is empty until the amount is known.
Stack& AddTopBar(WidgetParent parent, std::string name = "TopBar");
Label& AddBalance(WidgetParent topBar, std::string name, std::string_view pictureKey);

}  // namespace Engine
