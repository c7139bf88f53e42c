#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "framework/KvKit.h"

// The records of the files in assets/KvShop/. A file may hold "products", "credits" or both.

namespace KvKit {

// An amount of one credit.
struct KvSerialCredit {
  std::string Name;
  double Value = 0;
};
BOOST_DESCRIBE_STRUCT(KvSerialCredit, (), (Name, Value))

// One price in credits.
struct KvCreditBundle {
  std::vector<KvSerialCredit> credits;
};
BOOST_DESCRIBE_STRUCT(KvCreditBundle, (), (credits))

// The credits that exist, with their default balances.
struct KvCreditConfig {
  std::vector<KvSerialCredit> credits;
};
BOOST_DESCRIBE_STRUCT(KvCreditConfig, (), (credits))

enum class KvProductType { KvConsumable, KvNonConsumable, KvSubscription };
BOOST_DESCRIBE_ENUM(KvProductType, KvConsumable, KvNonConsumable, KvSubscription)

// A product's ids in the app stores.
struct KvProductConfigStoreInfo {
  std::string DefaultStoreID;
  std::string AppleStoreID;
  std::string AmazonStoreID;
  std::string GoogleStoreID;

  std::string NativeStoreID() const;  // for the store of this build
  std::string GetStoreID() const;     // that one, or else the default
};
BOOST_DESCRIBE_STRUCT(KvProductConfigStoreInfo, (), (DefaultStoreID, AppleStoreID, AmazonStoreID, GoogleStoreID))

struct KvProductConfigEntry {
  std::string productType = "KvConsumable";  // the name of a KvProductType
  std::string Name;
  std::vector<KvCreditBundle> paymentMethods;  // alternative prices
  std::vector<KvSerialCredit> creditsToReceive;
  std::vector<KvSerialCredit> bonusToReceive;  // not for a restored purchase
  KvProductConfigStoreInfo storeInfo;
  bool hidden = false;
  bool isIap = false;  // sold for real money
};
BOOST_DESCRIBE_STRUCT(KvProductConfigEntry, (),
                      (productType, Name, paymentMethods, creditsToReceive, bonusToReceive, storeInfo, hidden, isIap))

struct KvProductConfig {
  std::vector<KvProductConfigEntry> products;
};
BOOST_DESCRIBE_STRUCT(KvProductConfig, (), (products))

// Both read every file of the folder. One that can't be read is logged and skipped.
std::vector<KvProductConfig> LoadProductConfigs();
std::vector<KvCreditConfig> LoadCreditConfigs();

}  // namespace KvKit
