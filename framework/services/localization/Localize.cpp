#include "framework/services/localization/Localize.h"

#include <iterator>

#include "engine/assets/Assets.h"
#include "engine/core/Object.h"
#include "engine/core/Runtime.h"

namespace KvKit {

void BaseLocalize::Created() {
  Localization::OnLocalizationLanguageChange().Listen(*this, [this] { OnLocalizationLanguageChange(); });
}

void BaseLocalize::SetKey(std::string newKey) {
  key = std::move(newKey);
  if (!key.empty()) Localize(Localization::Get(key));
}

void BaseLocalize::InsertValues(std::vector<std::string> multipleValues) {
  substitutionValues.insert(substitutionValues.end(), std::make_move_iterator(multipleValues.begin()),
                            std::make_move_iterator(multipleValues.end()));
  LocalizeAgain();
}

void BaseLocalize::Show(std::string newKey, std::vector<std::string> values) {
  key = std::move(newKey);
  substitutionValues = std::move(values);
  LocalizeAgain();
}

std::string BaseLocalize::TextIn(std::string_view language) const {
  const std::string& text = Localization::GetIn(language, key);
  if (substitutionValues.empty()) return text;
  return FormatAll(text, std::vector<FormatValue>(substitutionValues.begin(), substitutionValues.end()));
}

void BaseLocalize::LocalizeAgain() {
  if (key.empty()) return;
  if (substitutionValues.empty())
    Localize(Localization::Get(key));
  else
    Localize(Localization::GetAndFormat(key, substitutionValues));
}

void TextLocalize::Created() {
  BaseLocalize::Created();
  OnLocalizationLanguageChange();  // it may have changed since the scene was built
}

void TextLocalize::OnLocalizationLanguageChange() {
  if (const std::string* text = Target(); text && *text == shown) LocalizeAgain();
}

void TextLocalize::Localize(const std::string& value) {
  std::string* text = Target();
  if (text && *text != value) *text = value;
  shown = value;
}

std::string* TextLocalize::Target() const {
  if (auto* label = GetObject().Get<Label>()) return &label->Style.text;
  if (auto* input = GetObject().Get<TextInput>()) return &input->PlaceholderStyle.text;
  return nullptr;
}

void ImageLocalize::Started() {
  hasStarted = true;
  LocalizeAgain();
}

void ImageLocalize::Localize(const std::string& value) {
  if (!hasStarted || value.empty()) return;
  loadTextureRoutine.Stop();
  loadTextureRoutine = LoadTexture(value);
}

Task<> ImageLocalize::LoadTexture(std::string path) {
  if (!System<Assets>().HasPicture(path)) co_return;  // the image keeps what it shows
  const PicturePtr picture = co_await System<Assets>().LoadPicture(std::move(path));
  if (auto* image = GetObject().Get<Image>(); image && picture) image->SetPicture(picture);
}

namespace {

template <class L>
void ShowOn(Widget& widget, std::string_view key, std::vector<std::string> values) {
  Object& object = widget.GetObject();
  L* localize = object.Get<L>();
  if (!localize) localize = &object.Add<L>();
  localize->Show(std::string(key), std::move(values));
}

}  // namespace

void LocalizeWith(Label& label, std::string_view key, std::vector<std::string> values) {
  ShowOn<TextLocalize>(label, key, std::move(values));
}

void LocalizeWith(TextInput& input, std::string_view key, std::vector<std::string> values) {
  ShowOn<TextLocalize>(input, key, std::move(values));
}

void LocalizeWith(Image& image, std::string_view key, std::vector<std::string> values) {
  ShowOn<ImageLocalize>(image, key, std::move(values));
}

}  // namespace KvKit
