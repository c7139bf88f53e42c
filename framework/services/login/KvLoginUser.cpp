#include "framework/services/login/KvLoginUser.h"

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/EngineStore.h"

namespace KvKit {

static void FlushStore() {
  if (const auto written = System<EngineStore>().Flush(); !written) LogError(written.error().Text);
}

void KvLoginUser::Save() const {
  auto& store = System<EngineStore>();
  store.SetText(ID_KEY, Id);
  store.SetText(PICTURE_URL_KEY, PictureUrl);
  store.SetText(NAME_KEY, Name);
  store.SetInt(PROVIDER_KEY, static_cast<int>(Provider));
  store.SetText(USER_ID_KEY, UserId);
  FlushStore();
}

KvLoginUser KvLoginUser::Load() {
  const auto& store = System<EngineStore>();
  const auto provider = static_cast<Providers>(store.Int(PROVIDER_KEY));
  return {{store.Text(ID_KEY), store.Text(PICTURE_URL_KEY), store.Text(NAME_KEY)},
          EnumName(provider).empty() ? Providers::None : provider,
          store.Text(USER_ID_KEY),
          ""};
}

void KvLoginUser::Clear() {
  for (const char* key : {ID_KEY, PICTURE_URL_KEY, NAME_KEY, PROVIDER_KEY, USER_ID_KEY})
    System<EngineStore>().Delete(key);
  FlushStore();
}

}  // namespace KvKit
