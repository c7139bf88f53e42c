#pragma once

#include <string_view>

#include "engine/data/Json.h"
#include "game/Gavelon.h"

namespace Gavelon {

// One section of the configuration document: its path, and which repository it fills. A new section is a new row
// of the table in game/config.cpp, and a record that reads itself.
struct ConfigSection {
  // The step of the loading sequence that reads it, and the step's name. Rows are ordered by step, and a step may have
  // several. Step 1 is the download itself. Each step shows the text LoadingMessage_Config_N: a new step needs one.
  int step;
  std::string_view stepName;

  std::string_view path;  // "cities"; "gacha/gachaChest" is inside "gacha"
  struct {
    bool keepsFirst = false;  // later documents don't change it any more
    bool isOptional = false;  // the document may lack the first member of the path; else that is logged
  } rules;

  std::string_view record;  // its type's name, for the log
  void (*registerRepository)();
  bool (*isFilled)();
  void (*read)(JsonNode section);  // into the repository; an absent list leaves it as it was
};

// Fills the section's repository from the configuration document.
void ReadSection(const ConfigSection& section, const JsonDocument& document);

}  // namespace Gavelon
