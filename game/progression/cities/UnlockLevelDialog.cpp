#include "game/progression/cities/UnlockLevelDialog.h"

#include <algorithm>

namespace Gavelon {

static const std::vector<UnlockLevelDialog> Dialogs = {
    {2, "Bosses/coral", {"LevelDialog_2_1", "LevelDialog_2_2"}},
    {5, "Bosses/grist", {"LevelDialog_5_1", "LevelDialog_5_2"}},
    {8, "Bosses/brine", {"LevelDialog_8_1", "LevelDialog_8_2"}},
    {12, "Bosses/rivet", {"LevelDialog_12_1", "LevelDialog_12_2"}},
    {16, "Bosses/moth", {"LevelDialog_16_1", "LevelDialog_16_2"}},
    {20, "Bosses/plush", {"LevelDialog_20_1", "LevelDialog_20_2"}},
    {25, "Bosses/clatter", {"LevelDialog_25_1", "LevelDialog_25_2"}},
};

const UnlockLevelDialog* FindUnlockLevelDialog(int rank) {
  const auto found = std::ranges::find(Dialogs, rank, &UnlockLevelDialog::Rank);
  return found == Dialogs.end() ? nullptr : &*found;
}

}  // namespace Gavelon
