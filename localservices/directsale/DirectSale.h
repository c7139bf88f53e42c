#pragma once

#include <string>

#include "localservices/Transaction.h"

namespace LocalServices {

// The product whose price fits the player's stock: the money would buy about as many coins as the sale pays on top of
// the list prices.
std::string DirectSaleProductOf(const Player& player, const Content& content);

}  // namespace LocalServices
