#include "testing/TextFitCheck.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/Runtime.h"
#include "engine/screen/Texts.h"
#include "framework/services/localization/Localize.h"

namespace Testing {

using namespace Engine;
using KvKit::Localization;
using KvKit::TextLocalize;

namespace {

std::string PathOf(const Object& object) {
  return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name : object.Name;
}

// Lays the widget out with the text that it has now.
void ExpectFit(const Widget& widget, const TextStyle& style, std::string_view description) {
  Rect bounds = widget.Bounds();
  if (dynamic_cast<const TextInput*>(&widget)) bounds = TextInput::TextBounds(bounds);
  if (bounds.IsEmpty() || System<ITextMeasurer>().Measure(style, {bounds.width, bounds.height}).Fits) return;
  ADD_FAILURE() << fmt::format("{} doesn't fit \"{}\" ({:.0f} x {:.0f}): \"{:.200}\"", description,
                               PathOf(widget.GetObject()), bounds.width, bounds.height, style.text);
}

// The widget gets each translation for a moment, because its size may depend on its text. The game notices nothing.
void ExpectTranslationsFit(const Widget& widget, TextStyle& style, const TextLocalize& localize) {
  const std::string shown = style.text;
  for (const std::string& language : Localization::Languages()) {
    style.text = localize.TextIn(language);
    if (style.text != shown) ExpectFit(widget, style, fmt::format("\"{}\" in {}", localize.Key(), language));
  }
  style.text = shown;
}

}  // namespace

void TextFitCheck::Check(Widget& widget) {
  const auto isOurs = [](const TextStyle& style) { return style.hasTags && style.shrinksTo < 1; };
  if (auto* label = dynamic_cast<Label*>(&widget); label && isOurs(label->Style)) CheckText(widget, label->Style);
  if (auto* input = dynamic_cast<TextInput*>(&widget)) CheckText(widget, input->PlaceholderStyle);
}

void TextFitCheck::CheckText(Widget& widget, TextStyle& style) {
  const auto* localize = widget.GetObject().Get<TextLocalize>();
  const auto keyAt = [&](const Rect& bounds) {
    return Texts::LayoutHash(style, {bounds.width, bounds.height}).Add(localize ? localize->Key() : "").Value();
  };
  // The first look-up needs no layout.
  if (style.text.empty() || checked.contains(keyAt(widget.LastBounds()))) return;
  if (!checked.insert(keyAt(widget.Bounds())).second) return;
  if (localize && Localization::IsInit() && localize->TextIn(Localization::CurrentLanguage()) == style.text)
    ExpectTranslationsFit(widget, style, *localize);
  ExpectFit(widget, style, "The text");
}

}  // namespace Testing
