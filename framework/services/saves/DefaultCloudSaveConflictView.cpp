#include "framework/services/saves/DefaultCloudSaveConflictView.h"

#include "engine/core/PlatformInfo.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"

namespace KvKit {

// Dates follow the device's language, if the game has texts for it.
static const std::string& DateTimePattern() {
  constexpr std::string_view key = "CloudSaveDateTimePattern";
  const std::string& ofDevice = Localization::GetIn(System<PlatformInfo>().Language, key);
  return ofDevice.empty() ? Localization::Get(key) : ofDevice;
}

void DefaultCloudSaveResolveConflictPopup::ShowInformation(const SaveFileHeader& local, const SaveFileHeader& remote) {
  LocalInformation->SetText(SetInformation(local));
  RemoteInformation->SetText(SetInformation(remote));
}

std::string DefaultCloudSaveResolveConflictPopup::SetInformation(const SaveFileHeader& saveHeader) const {
  return saveHeader.UtcTimestamp.ToLocal().Format(DateTimePattern());
}

void DefaultCloudSaveConfirmConflictPopup::Show(std::function<void()> restoreAction, std::function<void()> closeAction,
                                                const std::string& saveName) {
  GetObject().SetActive(true);
  Localize(*ConfirmDescriptionText, ConfirmDescription, saveName);
  ConfirmButton->Clicked.Clear();
  ConfirmButton->Clicked.Listen(*this, std::move(restoreAction));
  ConfirmButton->Clicked.Listen(*this, std::move(closeAction));
}

void DefaultCloudSaveConflictView::Started() {
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { HandleBackKey(); });
}

void DefaultCloudSaveConflictView::HandleBackKey() { ConfirmPopup->IsActive() ? Back() : Cancel(); }

void DefaultCloudSaveConflictView::Show() {
  GetObject().SetActive(true);
  Back();
}

void DefaultCloudSaveConflictView::SelectLocal() {
  SelectSave([solver = Solver] { solver->SelectLocal(); }, Localization::Get("CloudSaveLocal"));
}

void DefaultCloudSaveConflictView::SelectRemote() {
  SelectSave([solver = Solver] { solver->SelectRemote(); }, Localization::Get("CloudSaveRemote"));
}

void DefaultCloudSaveConflictView::SelectSave(std::function<void()> action, const std::string& saveName) {
  ConflictPopup->Hide();
  ConfirmPopup->Show(std::move(action), [this] { Close(); }, saveName);
}

void DefaultCloudSaveConflictView::Back() {
  ConfirmPopup->Hide();
  ConflictPopup->Show();
}

void DefaultCloudSaveConflictView::Cancel() {
  Solver->Cancel();
  Close();
}

void DefaultCloudSaveConflictView::Close() {
  GetObject().SetActive(false);  // it is destroyed only at the end of the frame, and must not be reused until then
  GetObject().Destroy();
}

}  // namespace KvKit
