#include "game/characters/avatars/screens/CategoryScrollUI.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Enum.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {

using namespace Theme;

void CategoryScrollUI::AddCategory(AvatarSlotCategory category, std::string_view pictureKey) {
  Widget& page = AddWidget<Widget>(*snap, std::string(EnumName(category)));
  Button& button = AddIconButton(page, "Show", pictureKey).Filling(Tight / 2);
  button.Clicked.Listen(*this, [this, index = static_cast<int>(buttons.size())] {
    KvApp::Audio().PlaySound("sfx_avatars_change_category");
    snap->GoToPage(index);
  });
  buttons.push_back({category, button});
}

void CategoryScrollUI::StartAt(AvatarSlotCategory category) {
  const auto start = std::ranges::find(buttons, category, &CategoryButton::slotCategory);
  current = static_cast<int>(start - buttons.begin());
  snap->GoToPage(current, false);
}

void CategoryScrollUI::Started() {
  snap->Snapped.Listen(*this, [this](int index) { OnSnapped(index); });
  snap->Scrolled.Listen(*this, [this] { ArrangeButtons(); });
  ArrangeButtons();
}

void CategoryScrollUI::OnSnapped(int index) {
  if (std::exchange(current, index) != index) CategoryChanged(buttons[index].slotCategory);
}

// The middle one is the largest, and golden.
void CategoryScrollUI::ArrangeButtons() {
  for (int i = 0; i < std::ssize(buttons); ++i) {
    const float away = std::min(1.0f, std::abs(static_cast<float>(i) - snap->PagePosition()));
    Button& button = *buttons[i].button;
    button.GetObject().Scale = Vector3{1, 1, 1} * (1 - 0.16f * away);
    button.Face = Surface(i == snap->CurrentPage() ? Amber : Teal, ButtonRadius, 5);
  }
}

CategoryScrollUI& AddCategoryScroll(WidgetParent parent, float height) {
  SnapList& snap = AddPages(parent, "Categories").Across(Anchor::Top, height);
  snap.PageWidth = height;
  auto& categories = snap.GetObject().Add<CategoryScrollUI>();
  categories.snap = snap;
  return categories;
}

}  // namespace Gavelon
