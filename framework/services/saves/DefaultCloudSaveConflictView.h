#pragma once

#include <functional>
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/services/saves/CloudSaveConflictManualSolver.h"

// The components of the conflict screen. CloudSaveConflictScreen.cpp lays it out.

namespace KvKit {

// The first step: shows both saves.
class DefaultCloudSaveResolveConflictPopup : public Component {
 public:
  Ref<Label> LocalInformation;
  Ref<Label> RemoteInformation;

  void Show() { GetObject().SetActive(true); }
  void Hide() { GetObject().SetActive(false); }
  void ShowInformation(const SaveFileHeader& local, const SaveFileHeader& remote);

 protected:
  // The text that describes a save: by default its local date and time.
  virtual std::string SetInformation(const SaveFileHeader& saveHeader) const;
};

// The second step: the player confirms the choice.
class DefaultCloudSaveConfirmConflictPopup final : public Component {
 public:
  std::string ConfirmDescription;  // the key of a text in which {0} is the name of the save
  Ref<Button> ConfirmButton;
  Ref<Label> ConfirmDescriptionText;

  // A tap on the button runs both actions, in this order.
  void Show(std::function<void()> restoreAction, std::function<void()> closeAction, const std::string& saveName);
  void Hide() { GetObject().SetActive(false); }
};

// Switches between the two steps, and passes the confirmed choice to the solver. The back key goes one step back.
class DefaultCloudSaveConflictView final : public Component {
 public:
  Ref<CloudSaveConflictManualSolver> Solver;
  Ref<DefaultCloudSaveResolveConflictPopup> ConflictPopup;
  Ref<DefaultCloudSaveConfirmConflictPopup> ConfirmPopup;

  void Started() override;

  void Show();
  void SelectLocal();
  void SelectRemote();
  void SelectSave(std::function<void()> action, const std::string& saveName);
  void Back();
  void Cancel();  // cancels the solver's request, and closes
  void Close();

 private:
  void HandleBackKey();
};

}  // namespace KvKit
