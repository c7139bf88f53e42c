#include "game/characters/avatars/screens/AvatarCustomizationUI.h"

#include <utility>

#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/characters/avatars/AvatarAnalytics.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/avatars/AvatarViewer.h"
#include "game/characters/avatars/screens/AvatarPopups.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/popups/screens/NoCurrencyPopup.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

static AvatarModel& Model() { return GameServices::GetService<AvatarController>().Model; }

void AvatarCustomizationUI::Started() {
  GameServices::GetService<BgmManager>().PlayCue(BGMFiles::Avatar);
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { HandleBack(); });
  busy->Changed.Listen(*this, [this](bool isBusy) { saveButton->Interactable = !isBusy; });
  busy->LockChanged.Listen(*this, [this](bool isLocked) { backButton->Interactable = !isLocked; });
  backButton->Clicked.Listen(*this, [this] { HandleBack(); });
  editNameButton->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    ShowPopup(SceneNameConstants::EditPlayerNameUI);
  });
  saveButton->Clicked.Listen(*this, [this] {
    KvApp::Audio().PlaySound("sfx_button_select");
    Save();
  });
  categories->CategoryChanged.Listen(*this, [this](AvatarSlotCategory category) { ShowCategory(category); });
  colors->ColorSelected.Listen(*this, [this](Color color) { SetAvatarColor(color); });
  categoryAreaUI->OnItemClicked.Listen(*this, [this](CategorySlotItem& card) { OnItemClicked(card); });
  categoryAreaUI->OnBuyClicked.Listen(*this, [this](CategorySlotItem& card) { BuyAvatarItem(card); });

  if (!KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_AVATAR_ONBOARDING, false))
    ShowPopup(SceneNameConstants::AvatarOnboardingScene);
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_AVATAR_ONBOARDING, true);
  categories->StartAt(currentCategory);
  LoadAvatar();
}

void AvatarCustomizationUI::Destroyed() { GameServices::GetService<BgmManager>().StopCue(); }

// An avatar that can't be loaded is not replaced by another one: the router says that the connection is lost.
Task<> AvatarCustomizationUI::LoadAvatar() {
  wardrobe->Interactable = saveButton->Interactable = false;
  const std::optional<std::string> json = co_await Model().LoadAvatarData();
  if (!json) co_return GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  if (const auto saved = AvatarDocument::Parse(*json))
    draft = AvatarDraft(*saved);
  else
    KvDebug::LogWarning("Avatar data not found.");
  Model().SetupAvatarAnalyticsInfo();
  wardrobe->Interactable = saveButton->Interactable = true;
  loadingSpinner->GetObject().SetActive(false);
  OnSlotChanged();
  ShowCategory(currentCategory);
}

void AvatarCustomizationUI::ShowCategory(AvatarSlotCategory category) {
  if (draft.EndPreview(currentCategory)) OnSlotChanged();
  currentCategory = category;
  colors->Setup(Model().GetCategoryColor(category), draft.GetColor(category));
  categoryAreaUI->ShowCategory(category, draft.GetPart(category));
}

void AvatarCustomizationUI::OnSlotChanged() {
  avatarViewer->SetPicture(
      std::make_shared<const Picture>(DrawAvatar(draft.Shown(), ReferenceCamera(AvatarImageSize::FULL))));
  const std::string part = draft.GetPart(currentCategory);
  Model().UpdateAvatarAnalyticsCache(currentCategory, part, AvatarModel::GetAvatarItemCurrencyType(part),
                                     draft.HasNewPart(currentCategory), draft.GetColor(currentCategory),
                                     draft.HasNewColor(currentCategory));
}

void AvatarCustomizationUI::OnItemClicked(CategorySlotItem& card) {
  card.SetShowingDetails(!card.IsShowingDetails());
  if (!card.IsSelected()) {
    draft.SetPart(currentCategory, card.Item().Config.Asset, !card.Item().Owned);
    categoryAreaUI->Select(&card);
  } else if (draft.RemovePart(currentCategory)) {
    categoryAreaUI->Select(nullptr);
    colors->Setup(Model().GetCategoryColor(currentCategory), draft.GetColor(currentCategory));
  }
  OnSlotChanged();
  avatarViewer->GetObject().Get<Animator>()->SetTrigger("Pop");
}

void AvatarCustomizationUI::SetAvatarColor(Color color) {
  draft.SetColor(currentCategory, color);
  OnSlotChanged();
}

Task<> AvatarCustomizationUI::BuyAvatarItem(Ref<CategorySlotItem> card) {
  if (busy->IsSet()) co_return;
  const Subscription buying = busy->Hold();
  const Subscription waiting = card->buyButton->ShowWaiting();
  const AvatarItemConfig item = card->Item().Config;
  if (item.PriceType == "ads" || item.PriceType == "iap")
    co_return KvDebug::LogError(
        Format("Buying the avatar item {0} with \"{1}\" is not implemented", item.Id, item.PriceType));
  if (!co_await Purchase(item)) {
    KvApp::Audio().PlaySound("sfx_avatars_not_enougth_money_popup");
    ShowPurchaseFailure(Price::FromConfig(item.PriceType, item.Price));
    co_return;
  }
  KvApp::Audio().PlaySound("sfx_avatars_buy_skin");
  if (const auto category = EnumValue<AvatarSlotCategory>(item.Category)) draft.KeepPart(*category, item.Asset);
  if (card) card->SetOwned();  // the player may have gone to another slot
}

Task<bool> AvatarCustomizationUI::Purchase(AvatarItemConfig item) {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances || !CanAfford(item, *balances)) co_return false;
  co_return co_await Model().PurchaseAvatarItem(item.Id) == AvatarItemPurchaseError::NoError;
}

void AvatarCustomizationUI::HandleBack() {
  KvApp::Audio().PlaySound("sfx_button_back");
  draft.HasChanges() ? void(AskToSave()) : LeaveForLobby();
}

Task<> AvatarCustomizationUI::AskToSave() {
  const auto answer = co_await ShowPopup<AvatarQuitAnswer>(SceneNameConstants::PopupAvatarQuitConfirmation);
  if (answer == AvatarQuitAnswer::Save) Save();
  if (answer == AvatarQuitAnswer::Discard) LeaveForLobby();
}

// The server and the pictures are the photo booth's task, which goes on if the router takes this screen away.
Task<> AvatarCustomizationUI::Save() {
  const Subscription saving = busy->Hold();
  touchLocked->GetObject().SetActive(true);
  LogAvatarCustomization(Model().GetColorCache());
  co_await GameServices::GetService<AvatarPhotoBoothView>().SaveMyself(draft.ToSave().ToJson(JsonLayout::Indented));
  co_await System<Scenes>().Load(SceneNameConstants::Lobby);
}

void AvatarCustomizationUI::LeaveForLobby() {
  if (!std::exchange(isClosing, true)) System<Scenes>().Load(SceneNameConstants::Lobby);
}

}  // namespace Gavelon
