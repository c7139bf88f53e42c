#pragma once

#include <map>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Random.h"
#include "game/characters/avatars/AvatarDocument.h"

namespace Gavelon {

class AvatarModel;

struct AvatarRandomSettings {
  bool isRandomJson = true;      // take a ready-made avatar from assets/RandomAvatars/, or else assemble one
  int randomEnemiesAmount = 30;  // the number of ready-made avatars

  // For the assembly: the chance in percent that a slot gets a part. A slot that isn't listed always gets one.
  std::map<AvatarSlotCategory, int> showProbability = {
      {AvatarSlotCategory::Head, 30},          {AvatarSlotCategory::FacialHair, 30},
      {AvatarSlotCategory::Hair, 90},          {AvatarSlotCategory::FaceAccessory, 30},
      {AvatarSlotCategory::BodyAccessory, 30}, {AvatarSlotCategory::Tattoo, 10},
  };
};

// Makes random avatars for one request to the photo booth. No ready-made avatar repeats until all have been used.
class CharacterRandomizer : public Owner {
 public:
  CharacterRandomizer(AvatarModel& avatarModel, AvatarRandomSettings chosen, Random& generator)
      : model(avatarModel), settings(std::move(chosen)), random(generator) {}

  // An avatar for the player wears only parts that the player owns.
  Task<AvatarDocument> Randomize(bool isPlayer);

 private:
  Task<AvatarDocument> RandomizeJson();
  int TakeUnusedIndex();
  Task<AvatarDocument> RandomizeParts(bool isPlayer);
  bool RollDice(AvatarSlotCategory category);
  void RandomizeColor(AvatarDocument& avatar);

  AvatarModel& model;
  AvatarRandomSettings settings;
  Random& random;
  std::vector<int> unusedIndexes;
};

}  // namespace Gavelon
