#include "framework/services/saves/CloudSaveConflictScreen.h"

#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/saves/DefaultCloudSaveConflictView.h"

namespace KvKit {

namespace {

using View = DefaultCloudSaveConflictView;

void OnClick(Button& button, View& view, void (View::*action)()) {
  button.Clicked.Listen(view, [&view, action] { (view.*action)(); });
}

// Returns the label that describes the save.
Label& AddSaveCard(Stack& row, View& view, const std::string& name, std::string_view picture, void (View::*select)()) {
  Stack& card = AddCard(row, name).Filling();
  AddText(card, "Name", Localized("CloudSave" + name), Theme::Heading).Across(Anchor::Top, 70).Style.weight =
      FontWeight::Bold;
  AddImage(card, "Picture", picture).Sized(220, 220);
  Label& information = AddText(card, "Information", "", Theme::Small).Across(Anchor::Top, 70);
  OnClick(AddButton(card, "Keep", Localized("CloudSaveKeep")), view, select);
  return information;
}

void AddConflictPopup(Stack& panel, View& view) {
  Stack& column = AddColumn(panel, "Conflict");
  auto& popup = column.GetObject().Add<DefaultCloudSaveResolveConflictPopup>();
  AddParagraph(column, "Description", Localized("CloudSaveConflictDescription"));
  Stack& saves = AddRow(column, "Saves", 610);
  popup.LocalInformation = AddSaveCard(saves, view, "Local", "saves/device", &View::SelectLocal);
  popup.RemoteInformation = AddSaveCard(saves, view, "Remote", "saves/cloud", &View::SelectRemote);
  OnClick(AddButton(column, "Cancel", Localized("ButtonCancel"), ButtonKind::Plain), view, &View::Cancel);
  view.ConflictPopup = popup;
}

// Its buttons lie below those of the first step, so that a double tap confirms nothing.
void AddConfirmPopup(Stack& panel, View& view) {
  Stack& column = AddColumn(panel, "Confirmation", Theme::Margin + Theme::Gap);
  auto& popup = column.GetObject().Add<DefaultCloudSaveConfirmConflictPopup>();
  AddImage(column, "Picture", "warning").Sized(360, 360);
  popup.ConfirmDescription = "CloudSaveConfirmDescription";
  popup.ConfirmDescriptionText = AddParagraph(column, "Description", "");
  popup.ConfirmDescriptionText->Style.size = Theme::Heading;
  Stack& buttons = AddRow(column, "Buttons");
  OnClick(AddButton(buttons, "Back", Localized("CloudSaveBack"), ButtonKind::Secondary), view, &View::Back);
  popup.ConfirmButton = AddButton(buttons, "Confirm", Localized("CloudSaveKeep"), ButtonKind::Danger);
  view.ConfirmPopup = popup;
}

// Both steps share one panel, so that the dimming doesn't flicker between them.
void BuildView(Object& root) {
  root.Add<Widget>().Filling().LiftedTo = Layer::Popup;
  View& view = root.Add<View>();
  Stack& panel = AddPopup(root, Localized("CloudSaveConflictTitle"), 980);
  AddConflictPopup(panel, view);
  AddConfirmPopup(panel, view);
}

const Template ViewTemplate{"CloudSaveConflictView", BuildView};

// A view destroys itself after a choice, so the solver's next request needs a new one.
View& OpenView(CloudSaveConflictManualSolver& solver) {
  Object& root = solver.GetObject();
  if (!root.Children().empty() && root.Children().back()->IsSelfActive()) return *root.Children().back()->Get<View>();
  View& view = *Instantiate(ViewTemplate, &root).Get<View>();
  view.Solver = solver;
  return view;
}

void BuildScreen(Object& root) {
  auto& solver = root.Add<CloudSaveConflictManualSolver>();
  solver.ShowSaveInformationRequested.Listen(solver,
                                             [&solver](const SaveFileHeader& local, const SaveFileHeader& remote) {
                                               OpenView(solver).ConflictPopup->ShowInformation(local, remote);
                                             });
  solver.ShowPopupRequested.Listen(solver, [&solver] { OpenView(solver).Show(); });
}

}  // namespace

const Template CloudSaveConflictScreen{"CloudSaveConflictScreen", BuildScreen};

}  // namespace KvKit
