#include <boost/json.hpp>
#include <string>
#include <vector>

#include "bench/Report.h"
#include "engine/data/Random.h"
#include "engine/data/Record.h"

namespace {

struct Item {
  std::string id, name, category, rarity;
  int price = 0;
  int amount = 0;
  float weight = 0;
  bool isNew = false;
};
BOOST_DESCRIBE_STRUCT(Item, (), (id, name, category, rarity, price, amount, weight, isNew))

// About the size and the shape of the game's configuration.
std::string ItemsAsJson(int count) {
  Engine::Random random(1);
  std::vector<Item> items;
  for (int i = 0; i < count; ++i) {
    items.push_back({"item_" + std::to_string(i), random.Characters(12), "furniture", "Rare", random.Int(1, 100'000),
                     random.Int(0, 9), random.Float(0, 100), random.Chance(0.5f)});
  }
  return Engine::ToJson(items);
}

}  // namespace

void MeasureData(Report& report) {
  const std::string text = ItemsAsJson(8'000);
  const auto bareParse = [&] { boost::json::parse(text); };
  report.Compare("1 MB of JSON into a tree", 1.0, [&] { Engine::JsonDocument document(text); }, bareParse);
  report.Compare("1 MB of JSON into 8,000 records", 2.0, [&] { Engine::FromJson<std::vector<Item>>(text); }, bareParse);
}
