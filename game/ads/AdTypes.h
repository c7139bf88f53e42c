#pragma once

#include "engine/data/Enum.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The names are stored with the show counters, and sent to the analytics in lower case.
enum class AdTypes { Interstitial, Rewarded, Banner, Native };
BOOST_DESCRIBE_ENUM(AdTypes, Interstitial, Rewarded, Banner, Native)

}  // namespace Gavelon
