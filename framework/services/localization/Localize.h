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

// Localized widgets. They take the key of a text, and arguments for its placeholders {0}, {1} ..., and update at once
// when the player chooses another language.
//
//   auto& panel = AddPopup(root, Localized("QuitTitle"));                   // wherever a widget takes a LabelText
//   popup.Leave = AddButton(buttons, "Leave", Localized("ButtonLeave"));
//   popup.Price = AddText(panel, "Price", Localized("PriceOf", 250));
//
//   Localize(*popup.Price, "PriceOf", newPrice);                            // later: the key, the values or both
//   Localize(CaptionOf(*popup.Leave), "ButtonClose");
//   Localize(AddImage(root, "Logo"), "LogoPicture");                        // the text is the picture's key
//
// The server can add things that the game has no texts for:
//
//   AddTitle(card, "Name", LocalizedOr(event.Id, event.Name));              // the text of the id, or else the name
//
// A label stops following the language when other code sets its text.

namespace KvKit {

// Holds the key, its arguments, and the language subscription.
class BaseLocalize : public Component {
 public:
  const std::string& Key() const { return key; }
  void SetKey(std::string newKey);  // shows the text without filling its placeholders

  // These append to the current values.
  void InsertValue(std::string substitutionValue) { InsertValues({std::move(substitutionValue)}); }
  void InsertValues(std::vector<std::string> multipleValues);
  void ClearValues() { Show(std::move(key), {}); }

  // Replaces the key and all values.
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

// Sets the text of its object's label, or the placeholder of its text input.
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

// Shows the picture whose key is the text. A new key cancels the previous load; a missing picture is ignored.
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

inline LabelText LocalizedOr(std::string_view key, std::string_view otherwise) {
  return Localization::Contains(key) ? Localized(key) : LabelText(otherwise);
}

}  // namespace KvKit
