#include "game/characters/avatars/CharacterRandomizer.h"

#include "engine/assets/Assets.h"
#include "framework/core/logging/KvDebug.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPartCatalog.h"

namespace Gavelon {

Task<AvatarDocument> CharacterRandomizer::Randomize(bool isPlayer) {
  if (settings.isRandomJson) co_return co_await RandomizeJson();
  AvatarDocument avatar = co_await RandomizeParts(isPlayer);
  RandomizeColor(avatar);
  co_return avatar;
}

Task<AvatarDocument> CharacterRandomizer::RandomizeJson() {
  const std::string path = AvatarController::GetEnemyJsonAssetPath(TakeUnusedIndex());
  const std::optional<std::string> json = co_await System<Assets>().LoadText(path);
  if (const auto avatar = json.and_then(AvatarDocument::Parse)) co_return *avatar;
  KvDebug::LogError(Format("The avatar {0} can't be read", path), "CharacterRandomizer", SourceTypes::Game);
  co_return System<AvatarPartCatalog>().DefaultAvatar();
}

int CharacterRandomizer::TakeUnusedIndex() {
  if (unusedIndexes.empty())
    for (int index = 1; index <= settings.randomEnemiesAmount; ++index) unusedIndexes.push_back(index);
  const int index = random.Pick(unusedIndexes);
  std::erase(unusedIndexes, index);
  return index;
}

Task<AvatarDocument> CharacterRandomizer::RandomizeParts(bool isPlayer) {
  const auto& catalog = System<AvatarPartCatalog>();
  AvatarDocument avatar = catalog.DefaultAvatar();
  for (const auto& [category, pack] : catalog.Packs()) {
    std::vector<std::string> candidates = pack.parts;
    if (isPlayer) candidates = co_await model.GetOwnedCategoryItems(category);
    avatar.SetPart(category, !candidates.empty() && RollDice(category) ? random.Pick(candidates) : "");
  }
  co_return avatar;
}

bool CharacterRandomizer::RollDice(AvatarSlotCategory category) {
  const auto probability = settings.showProbability.find(category);
  return probability == settings.showProbability.end() || random.Int(0, 100) < probability->second;
}

void CharacterRandomizer::RandomizeColor(AvatarDocument& avatar) {
  using enum AvatarSlotCategory;
  for (const auto slot : {BodySkin, Armor, BodyAccessory, FaceAccessory})
    avatar.SetColor(slot, random.Pick(model.GetCategoryColor(slot)));
  const Color hair = random.Pick(model.GetCategoryColor(Hair));
  for (const auto slot : {Hair, FacialHair, Face}) avatar.SetColor(slot, hair);
}

}  // namespace Gavelon
