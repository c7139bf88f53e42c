#include "localservices/configuration/Content.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <limits>
#include <map>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/data/Text.h"
#include "framework/services/localization/LocalizationFiles.h"
#include "localservices/Services.h"
#include "localservices/chests/Chests.h"

// Checks the game's content: nothing in it may name something that isn't there. Each failure says what to mend.

namespace LocalServices {

using Ids = std::set<std::string>;

static Ids IdsOf(JsonNode list) {
  Ids ids;
  for (const JsonNode entry : list.Items()) {
    EXPECT_TRUE(ids.insert(entry["id"].RequireText()).second) << "twice: " << entry["id"].Text();
  }
  EXPECT_FALSE(ids.empty());
  return ids;
}

static Player Newcomer() {
  Player player;
  Services({}).Transact("a test", [&](const Transaction& all) { player = all.Players.GetOrCreate("newcomer"); });
  return player;
}

struct ContentTest : testing::Test {
  Content content{"localservices/content"};
  KvKit::LocalizationData texts = KvKit::ReadLocalizationFiles(Assets(), "Localization/General");
  std::string location;  // the entry that is being checked

  ContentTest() { content.MoveTo(DateTime(2026, 6, 3, 10, 0, 0, DateTimeKind::Utc)); }

  void ExpectKnown(const Ids& known, const std::string& id, std::string_view kind) {
    EXPECT_TRUE(known.contains(id)) << location << ": there is no " << kind << " \"" << id << "\"";
  }
  void ExpectAllKnown(const Ids& known, JsonNode ids, std::string_view kind) {
    for (const JsonNode id : ids.Items()) ExpectKnown(known, id.Text(), kind);
  }
  void ExpectText(const std::string& key) {
    for (auto& [language, entries] : texts) {
      EXPECT_FALSE(entries[key].empty()) << location << ": no text \"" << key << "\" in " << language;
    }
  }

  // Visits the entries of a section with `location` set.
  void Each(JsonNode list, const std::function<void(JsonNode)>& visit) {
    for (const JsonNode entry : list.Items()) {
      location = std::string(list.Name()) + " " + entry["id"].Text();
      visit(entry);
    }
  }
};

TEST_F(ContentTest, EveryRewardCanBeGiven) {
  Ids balances;
  const Currencies currencies;
  ForEachMember(currencies, [&](std::string_view name, const auto&) { balances.emplace(name); });
  const Ids chests = IdsOf(content["gacha"]["gachaChest"]);
  const Ids characters = IdsOf(content["characters"]);
  const std::map<std::string, Ids> known = {{"currency", balances},
                                            {"city", IdsOf(content["cities"])},
                                            {"character", characters},
                                            {"characterToken", characters},
                                            {"gacha", chests},
                                            {"pawnGacha", chests},
                                            {"item", IdsOf(content["items"])},
                                            {"avatarItem", IdsOf(content["avatarItems"])}};

  const std::function<void(JsonNode)> visit = [&](JsonNode node) {
    if (node["id"].IsText()) location = node["id"].Text();
    if (node["rewardId"]) {
      const std::string type = node["rewardType"].RequireText();
      ASSERT_TRUE(known.contains(type)) << location << ": unknown kind of reward " << type;
      ExpectKnown(known.at(type), node["rewardId"].RequireText(), type);
      EXPECT_GT(node["amount"].RequireInt(), 0) << location;
    }
    for (const auto [name, member] : node.Members()) visit(member);
    for (const JsonNode item : node.Items()) visit(item);
  };
  const JsonDocument all(content.Document());
  visit(all.Root());
}

TEST_F(ContentTest, ItemsAndWhereTheyAreFound) {
  const Ids items = IdsOf(content["items"]);
  const Ids categories = IdsOf(content["categories"]);
  const Ids rarities = IdsOf(content["rarities"]);
  const Ids boxes = IdsOf(content["boxes"]);
  Each(content["items"], [&](JsonNode item) {
    ExpectKnown(categories, item["category"].Text(), "category");
    ExpectKnown(rarities, item["rarity"].Text(), "rarity");
    ExpectKnown(boxes, item["boxType"].Text(), "box");
    EXPECT_GT(item["price"].RequireInt(), 0) << location;
    EXPECT_GT(item["pawnTimerSeconds"].RequireNumber(), 0) << location;
    ExpectText(item["id"].Text());
  });
  const auto auction = [&](JsonNode city) {
    EXPECT_GT(city["availableItems"].Size(), 0u) << location;
    ExpectAllKnown(items, city["availableItems"], "item");
    EXPECT_GT(city["entry"].Size(), 0u) << location;
    EXPECT_LE(city["minimumMoney"].RequireInt(), city["maximumMoney"].RequireInt()) << location;
    EXPECT_LE(city["profitMarginMinimum"].RequireInt(), city["profitMarginMaximum"].RequireInt()) << location;
    ExpectText(city["id"].Text());
  };
  Each(content["cities"], auction);
  Each(content["events"], auction);
}

TEST_F(ContentTest, ANewPlayerCanAffordTheFirstCity) {
  const Player player = Newcomer();
  const JsonNode city = content["cities"][0];
  EXPECT_EQ(player.currencies.cities.front(), city["id"].Text());
  EXPECT_GE(player.currencies.softCurrency, city["minimumMoney"].Int() + city["entry"][0]["amount"].Int());
}

TEST_F(ContentTest, CharactersGrowLevelByLevel) {
  const Ids skills = IdsOf(content["skills"]);
  const auto levels = [&](JsonNode entry) {
    int level = 0;
    for (const JsonNode step : entry["levelProgression"].Items())
      EXPECT_EQ(step["level"].RequireInt(), ++level) << location;
    EXPECT_GT(level, 0) << location;
    ExpectText(entry["name"].Text());
    ExpectText(entry["description"].Text());
  };
  Each(content["characters"], [&](JsonNode character) {
    ExpectAllKnown(skills, character["skills"], "skill");
    levels(character);
  });
  Each(content["skills"], levels);
}

TEST_F(ContentTest, ChestsHoldWhatTheyPromise) {
  const Ids qualities = IdsOf(content["gacha"]["gachaQuality"]);
  Ids names;
  Each(content["gacha"]["gachaChest"], [&](JsonNode chest) {
    EXPECT_GT(chest["rewardQuality"].Size(), 0u) << location;
    ExpectAllKnown(qualities, chest["rewardQuality"], "quality");
    ExpectKnown({"timed", "pawn", "store", "instant"}, chest["type"].Text(), "type");
    ExpectText(chest["nameKey"].Text());
    EXPECT_TRUE(names.insert(chest["nameKey"].Text()).second) << location << ": another chest has its name";
  });
  EXPECT_GT(content["gacha"]["timedRound"].Size(), 0u);
  const Ids chests = IdsOf(content["gacha"]["gachaChest"]);
  Each(content["cities"], [&](JsonNode city) {
    const auto expectVersion = [&](JsonNode chest) {
      ExpectKnown(chests, ChestOfCity(chest.Text(), city["id"].Text(), content), "chest");
    };
    for (const JsonNode chest : content["gacha"]["timedRound"].Items()) expectVersion(chest);
    for (const JsonNode division : content["league"]["divisions"].Items())
      for (const JsonNode prize : division["prizes"].Items())
        if (const JsonNode reward = prize["rewards"][0]; reward["rewardType"].Text() == "gacha")
          expectVersion(reward["rewardId"]);
  });
  Each(content["gacha"]["gachaQuality"], [&](JsonNode quality) {
    double sum = 0;
    for (const JsonNode reward : quality["rewards"].Items()) sum += reward["probability"].RequireNumber();
    EXPECT_LT(std::abs(sum - 1), 0.001) << location << ": the odds add up to " << sum;
  });
}

TEST_F(ContentTest, RanksRiseWithoutGaps) {
  int rank = 0;
  int trophies = -1;
  for (const JsonNode milestone : content["milestonesV2"].Items()) {
    EXPECT_EQ(milestone["rank"].RequireInt(), rank++);
    EXPECT_GT(milestone["trophies"].RequireInt(), trophies) << "rank " << rank - 1;
    trophies = milestone["trophies"].Int();
  }
  const Player player = Newcomer();
  EXPECT_FALSE(player.currencies.cities.empty()) << "the first rank opens a city";
  EXPECT_FALSE(player.profile.selectedCharacter.empty()) << "and brings a character";
}

TEST_F(ContentTest, ARankOpensEachCity) {
  Ids opened;
  for (const JsonNode milestone : content["milestonesV2"].Items())
    for (const JsonNode reward : milestone["rewards"].Items())
      if (reward["rewardType"].Text() == "city") opened.insert(reward["rewardId"].Text());
  EXPECT_EQ(opened, IdsOf(content["cities"]));
}

TEST_F(ContentTest, OffersAndPrices) {
  const Ids priceTypes = {"iap", "ads", "softCurrency", "hardCurrency", "won"};  // in a league: not for sale
  const Ids offers = IdsOf(content["storeItems"]);
  for (const char* section : {"storeItems", "powers", "energySystem", "avatarItems"}) {
    Each(content[section], [&](JsonNode offer) {
      ExpectKnown(priceTypes, offer["priceType"].Text(), "kind of price");
      EXPECT_GE(offer["price"].RequireInt(), 0) << location;
    });
  }
  Ids boxes;
  Each(content["storeItems"], [&](JsonNode offer) {
    for (const char* key : {"titleKey", "descriptionKey"}) {
      if (!offer[key].Text().empty()) ExpectText(offer[key].Text());
    }
    if (offer["type"].Text() == "other")
      EXPECT_TRUE(boxes.insert(offer["rewards"][0]["rewardId"].Text()).second) << location << ": two tiles look alike";
  });
  location = "game";
  ExpectKnown(offers, content["game"]["pawnDirectSaleProductId"].Text(), "offer");

  const JsonDocument values(content.RemoteValues());
  const JsonDocument button(values["LobbyHCAdRemoteConfig"].Text());
  location = "LobbyHCAdRemoteConfig";
  ExpectKnown(offers, button["ProductId"].Text(), "offer");
  for (const char* name : {"RetentionDaysLocalNotification", "ProgressionLocalNotification"}) {
    location = name;
    const JsonDocument notifications(values[name].Text());
    for (const JsonNode notification : notifications.Root().Items()) ExpectText(notification["I2Message"].Text());
  }
}

TEST_F(ContentTest, NamesHaveTexts) {
  for (const char* section : {"categories", "pawnCustomers", "avatarItems"}) {
    Each(content[section], [&](JsonNode entry) { ExpectText(entry["name"].Text()); });
  }
  Each(content["events"], [&](JsonNode event) { ExpectText(event["id"].Text() + "_Description"); });
}

// What things cost by themselves, in the packs that the store has for them.
struct PriceTest : ContentTest {
  static double PriceIn(JsonNode offer, double packSize, double amount) {
    return offer["price"].Int() * std::max(1.0, amount / packSize);
  }
  // Not every character's tokens are sold by themselves. They cost as much as others of their rarity.
  std::string GoodsOf(JsonNode reward) const {
    const JsonNode character = Find(content["characters"], reward["rewardId"].Text());
    return character ? character["rarity"].Text() : reward["rewardId"].Text();
  }
  double GemsFor(const std::string& goods, double amount) const {
    if (goods == "hardCurrency") return amount;
    double gems = std::numeric_limits<double>::infinity();
    const auto compare = [&](JsonNode offer, int packSize) {
      gems = std::min(gems, GemsFor(offer["priceType"].Text(), PriceIn(offer, packSize, amount)));
    };
    for (const JsonNode power : content["powers"].Items())
      if (power["currency"].Text() == goods) compare(power, power["amount"].Int());
    for (const JsonNode offer : content["storeItems"].Items()) {
      const JsonNode rewards = offer["rewards"];
      const bool isPaidInGame = offer["price"].Int() > 0 && offer["priceType"].Text() != "iap";
      if (isPaidInGame && rewards.Size() == 1 && GoodsOf(rewards[0]) == goods)
        compare(offer, rewards[0]["amount"].Int());
    }
    return gems;
  }
  double CentsFor(double gems) const {
    double cents = std::numeric_limits<double>::infinity();
    for (const JsonNode offer : content["storeItems"].Items())
      if (offer["type"].Text() == "hcpack")
        cents = std::min(cents, PriceIn(offer, offer["rewards"][0]["amount"].Int(), gems));
    return cents;
  }
};

TEST_F(PriceTest, ABundleSavesWhatItSays) {
  Each(content["storeItems"], [&](JsonNode offer) {
    const double discount = offer["discount"].Number();
    if (discount == 0) return;
    double gems = 0;
    for (const JsonNode reward : offer["rewards"].Items()) gems += GemsFor(GoodsOf(reward), reward["amount"].Int());
    const std::string currency = offer["priceType"].Text();
    const double price = offer["price"].Int();
    const double saved = 1 - (currency == "iap" ? price / CentsFor(gems) : GemsFor(currency, price) / gems);
    EXPECT_GE(saved, discount) << location;
    EXPECT_LT(saved, discount + 0.1) << location;
  });
}

TEST(Content, AnOfferComesBackAfterSomeWeeks) {
  const DateTime sunday(2026, 6, 7, 23, 59, 59, DateTimeKind::Utc);
  std::string weeks;
  for (int week = 0; week < 6; ++week)
    for (const char* text : {"@week 1/3", "@week 2/3", "@week 3/3"})
      if (IsWeek(text, sunday + TimeSpan::FromDays(7 * week))) weeks += text[6];
  EXPECT_EQ(weeks, "123123");
  EXPECT_NE(IsWeek("@week 1/2", sunday), IsWeek("@week 1/2", sunday + TimeSpan::FromSeconds(1)));
  for (const char* text : {"@today 1/2", "@week 0/2", "@week 3/2", "@week 1/", "@week"})
    EXPECT_THROW(IsWeek(text, sunday), std::invalid_argument) << text;
}

TEST(Content, DatesFollowTheDay) {
  const DateTime sunday(2026, 6, 7, 23, 59, 59, DateTimeKind::Utc);
  EXPECT_EQ(RelativeDate("@today", sunday).ToIso(), "2026-06-07T00:00:00Z");
  EXPECT_EQ(RelativeDate("@today+1d", sunday).ToIso(), "2026-06-08T00:00:00Z");
  EXPECT_EQ(RelativeDate("@week", sunday).ToIso(), "2026-06-01T00:00:00Z");
  EXPECT_EQ(RelativeDate("@week+12d", sunday).ToIso(), "2026-06-13T00:00:00Z");
  for (const char* text : {"@", "@month", "@today+", "@today+d", "@today+1", "@week-1d"}) {
    EXPECT_THROW(RelativeDate(text, sunday), std::invalid_argument) << text;
  }

  Content content("localservices/content");
  content.MoveTo(sunday);
  const JsonNode kept = content["events"][0];
  const std::string before = kept["endDate"].Text();
  content.MoveTo(sunday + TimeSpan::FromSeconds(1));
  EXPECT_NE(content["events"][0]["endDate"].Text(), before);
  EXPECT_EQ(kept["endDate"].Text(), before) << "a node outlives its day";
  for (const JsonNode event : content["events"].Items()) {
    const auto start = DateTime::Parse(event["startDate"].Text());
    const auto end = DateTime::Parse(event["endDate"].Text());
    EXPECT_TRUE(start && end && *start < *end) << event["id"].Text();
  }
}

}  // namespace LocalServices
