#pragma once

#include <any>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Theme.h"
#include "game/Gavelon.h"
#include "game/core/scenes/WithRecord.h"

namespace Gavelon {

// The answer of a popup that closed itself without giving another one.
struct PopupClosed {};

// The base of all popups. A popup is a scene of its own, registered in Layer::Popup. The back key and the OK button
// close it: it plays its exit animation and then unloads its scene. From the moment it starts to close, nothing in its
// scene reacts to taps, so nothing is answered or bought twice.
//
//   void BuildQuitPopup(Object& root) {
//     auto& popup = root.Add<BasicPopup>();
//     Stack& panel = AddPopup(root, Localized("QuitTitle"));
//     popup.okButton = AddButton(panel, "Stay", Localized("ButtonStay"));
//     AddButton(panel, "Quit", Localized("ButtonQuit")).Clicked.Listen(popup, [&] { popup.CloseWith(Choice::Quit); });
//   }
//
//   if (co_await ShowPopup<Choice>("QuitPopup") == Choice::Quit) Quit();
class BasicPopup : public Component {
 public:
  Ref<Button> okButton;             // optional; closes the popup
  bool ShouldHandleBackKey = true;  // whether the back key closes the popup; it never reaches what lies below

  void Started() override;

  // Of all the calls that close a popup, only the first one counts.
  void ClosePopup();  // plays the back sound and closes
  void Close() { CloseWith(PopupClosed{}); }
  void CloseWith(std::any answer);  // ShowPopup returns the answer to the opener

  // Opens the popup's scene and returns its answer when the scene has gone; empty if it never gave one. Use ShowPopup.
  static Task<std::any> Show(std::string sceneName, Scenes::BeforeBuild beforeBuild);

 protected:
  // Override this to notify others of the closing: await Leave, notify them, and end with RemoveScene.
  virtual Task<> DoClose();
  Task<> Leave(double seconds = Theme::PopupExit);  // plays the exit animation
  void RemoveScene();

  virtual void HandleBackKey();

 private:
  bool IsClosing() const { return givenAnswer->has_value(); }

  std::shared_ptr<std::any> givenAnswer = std::make_shared<std::any>();  // shared, because it is read after the unload
};

namespace PopupDetail {

template <class Answer>
Task<std::optional<Answer>> AnswerAs(Task<std::any> showing) {
  const std::any answer = co_await showing;
  if (!answer.has_value()) co_return std::nullopt;
  if constexpr (std::same_as<Answer, PopupClosed>) co_return PopupClosed{};  // the opener doesn't ask for the answer
  if (const auto* typed = std::any_cast<Answer>(&answer)) co_return *typed;
  if (answer.type() == typeid(PopupClosed)) co_return std::nullopt;
  throw std::logic_error("The popup's answer is not of the type that ShowPopup was called with");
}

}  // namespace PopupDetail

// Opens a popup, waits until its scene has gone, and returns the value that it passed to CloseWith. The result is empty
// if the popup closed without an answer, or was taken away by a load such as the router's. Without an answer type, the
// result is empty only if the popup was taken away.
//
//   const std::optional<Pack> pack = co_await ShowPopup<Pack>("PopupBuyMorePowers", PowerOffer{powerId});
//   if (!co_await ShowPopup("SeasonPopup")) co_return;   // it was taken away before the player closed it
//
// The record reaches the popup through the signal board: see WithRecord.
template <class Answer = PopupClosed>
Task<std::optional<Answer>> ShowPopup(std::string sceneName) {
  return PopupDetail::AnswerAs<Answer>(BasicPopup::Show(std::move(sceneName), nullptr));
}

template <class Answer = PopupClosed, class Record>
Task<std::optional<Answer>> ShowPopup(std::string sceneName, Record record) {
  return PopupDetail::AnswerAs<Answer>(BasicPopup::Show(std::move(sceneName), WithRecord(std::move(record))));
}

}  // namespace Gavelon
