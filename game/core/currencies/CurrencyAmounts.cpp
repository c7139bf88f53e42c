#include "game/core/currencies/CurrencyAmounts.h"

#include <algorithm>
#include <utility>

#include "engine/data/Format.h"

namespace Gavelon {

namespace {

struct Balance {
  std::string_view id;
  int CurrencyAmounts::* amount;
  int SerializedCurrencies::* sent;
};

using Amounts = CurrencyAmounts;
using Sent = SerializedCurrencies;

// In the order of the analytics events.
constexpr Balance Balances[] = {
    {Amounts::SoftCurrencyString, &Amounts::SoftCurrency, &Sent::softCurrency},
    {Amounts::HardCurrencyString, &Amounts::HardCurrency, &Sent::hardCurrency},
    {Amounts::TrophiesString, &Amounts::Trophies, &Sent::trophies},
    {Amounts::RankString, &Amounts::Rank, &Sent::rank},
    {Amounts::StorageSlotsString, &Amounts::StorageSlots, &Sent::storageSlots},
    {Amounts::StorageSlotsTemporaryString, &Amounts::StorageSlotsTemporary, &Sent::storageSlotsTemporary},
    {Amounts::HaulSlotsTemporaryString, &Amounts::HaulSlotsTemporary, &Sent::haulSlotsTemporary},
    {Amounts::CalculatorPowerString, &Amounts::CalculatorPower, &Sent::calculatorPower},
    {Amounts::StopPowerString, &Amounts::StopPower, &Sent::stopPower},
    {Amounts::EnergyString, &Amounts::Energy, &Sent::energy},
};

}  // namespace

CurrencyAmounts::CurrencyAmounts(SerializedCurrencies currencies)
    : Cities(std::move(currencies.cities)), AvatarItems(std::move(currencies.avatarItems)) {
  for (const Balance& balance : Balances) this->*balance.amount = currencies.*balance.sent;
}

int* CurrencyAmounts::Find(std::string_view id) {
  const auto* found = std::ranges::find(Balances, id, &Balance::id);
  return found == std::end(Balances) ? nullptr : &(this->*found->amount);
}

std::vector<BalanceChange> CurrencyAmounts::GetDelta(const CurrencyAmounts& before) const {
  std::vector<BalanceChange> changes;
  for (const auto& [id, amount, sent] : Balances)
    changes.emplace_back(std::string(id), this->*amount, this->*amount - before.*amount);
  return changes;
}

std::string ToString(const SerializedCurrencies& currencies) {
  std::string text = Format(
      "trophies={0} softCurrency={1} hardCurrency={2} storageSlots={3} rank={4} storageSlotsTemporary={5} "
      "haulSlotsTemporary={6} calculatorPower{7}stopPower={8} energy={9}",
      currencies.trophies, currencies.softCurrency, currencies.hardCurrency, currencies.storageSlots, currencies.rank,
      currencies.storageSlotsTemporary, currencies.haulSlotsTemporary, currencies.calculatorPower, currencies.stopPower,
      currencies.energy);
  const auto add = [&](const char* name, const std::vector<std::string>& ids) {
    if (!ids.empty()) text += name;
    for (const std::string& id : ids) text += id + ",";
  };
  add(" cities=", currencies.cities);
  add(" avatarItems=", currencies.avatarItems);
  return text;
}

}  // namespace Gavelon
