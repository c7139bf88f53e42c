#pragma once

#include "game/core/analytics/AnalyticsService.h"

namespace Gavelon {

// Where a player with these balances stands among the configured milestones and cities.
CareerProperties CareerOf(const CurrencyAmounts& balances);

}  // namespace Gavelon
