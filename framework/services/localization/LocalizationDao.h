#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "framework/KvKit.h"

namespace KvKit {

enum class DatabaseInstance { None, Main };

// The language that the player has chosen: the one row of the database "LocalizationDB".
struct LocalizationDao {
  KvKit::DatabaseInstance DatabaseInstance = KvKit::DatabaseInstance::Main;
  std::string CurrentLanguage;

  static constexpr std::string_view PrimaryKey = "DatabaseInstance";
};
BOOST_DESCRIBE_STRUCT(LocalizationDao, (), (DatabaseInstance, CurrentLanguage))

}  // namespace KvKit
