#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "framework/services/localization/Localization.h"

// Widgets that speak the player's language. They are given a key of the game's texts, and values for its places {0},
// {1} ...; when the player chooses another language, they change at once.
//
//   auto& panel = AddPopup(root, Localized("QuitTitle"));                   // wherever a widget is made with a text
//   popup.Leave = AddButton(buttons, "Leave", Localized("ButtonLeave"));
//   popup.Price = AddText(panel, "Price", Localized("PriceOf", 250));
//
//   Localize(*popup.Price, "PriceOf", newPrice);                            // later: the key, the values or both
//   Localize(CaptionOf(*popup.Leave), "ButtonClose");
//   Localize(AddImage(root, "Logo"), "LogoPicture");                        // the text is the picture's key
//
// A label whose text somebody sets otherwise keeps that one.

namespace KvKit {

// What all of them share: the key, its values, and the ear for the language.
class BaseLocalize : public Component {
 public:
  const std::string& Key() const { return key; }
  void SetKey(std::string newKey);  // shows its text as it stands, without the values

  // Values are added to those that are there.
  void InsertValue(std::string substitutionValue) { InsertValues({std::move(substitutionValue)}); }
  void InsertValues(std::vector<std::string> multipleValues);
  void ClearValues() { Show(std::move(key), {}); }

  // The key and all its values at once.
  void Show(std::string newKey, std::vector<std::string> values);

  // The key's text in any language, with the values filled in.
  std::string TextIn(std::string_view language) const;

  void Created() override;

 protected:
  virtual void Localize(const std::string& value) = 0;  // puts a text into the widget
  virtual void OnLocalizationLanguageChange() { LocalizeAgain(); }
  void LocalizeAgain();

 private:
  std::string key;
  std::vector<std::string> substitutionValues;
};

// Writes the label of its object, or what stands in its empty text input.
class TextLocalize final : public BaseLocalize {
 public:
  void Created() override;

 protected:
  void Localize(const std::string& value) override;
  void OnLocalizationLanguageChange() override;

 private:
  std::string* Target() const;
  std::string shown;
};

// Shows the picture whose key is the text. A new one ends the load of the one before; a missing one changes nothing.
class ImageLocalize final : public BaseLocalize {
 public:
  void Started() override;

 protected:
  void Localize(const std::string& value) override;

 private:
  Task<> LoadTexture(std::string path);

  Task<> loadTextureRoutine;
  bool hasStarted = false;
};

void LocalizeWith(Label& label, std::string_view key, std::vector<std::string> values);
void LocalizeWith(TextInput& input, std::string_view key, std::vector<std::string> values);
void LocalizeWith(Image& image, std::string_view key, std::vector<std::string> values);

template <class W, class... Values>
W& Localize(W& widget, std::string_view key, const Values&... values) {
  LocalizeWith(widget, key, {FormatValue(values).Text({})...});
  return widget;
}

template <class... Values>
LabelText Localized(std::string_view key, const Values&... values) {
  return LabelText([key = std::string(key), all = std::vector<std::string>{FormatValue(values).Text({})...}](
                       Label& label) { LocalizeWith(label, key, all); });
}

}  // namespace KvKit
