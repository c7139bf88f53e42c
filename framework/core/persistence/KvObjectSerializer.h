#pragma once

#include <string>
#include <string_view>

#include "framework/KvKit.h"
#include "framework/core/persistence/LibraryDatabase.h"

namespace KvKit {

// Described records stored under a key: as JSON texts, in rows of the table KvObjectToDisk.
//
//   KvObjectSerializer::SerializeAndSave("_KvRealWorldClocks", clocks);
//   auto clocks = KvObjectSerializer::LoadOrDefault<RealWorldClocks>("_KvRealWorldClocks");
//
// Rules:
// - Members keep their names; enumerations are numbers, null members are written. Reading is lenient: see Record.h.
// - A missing key, and a stored null, read as a new T.
// - A stored text that doesn't fit T throws a JsonError. Start-up code should call LoadOrDefault(), so that one bad
//   object can't stop every start.
class KvObjectSerializer {
 public:
  template <class T>
  static void SerializeAndSave(std::string_view key, const T& object) {
    LibraryDatabase::Instance().InsertData(KvObjectToDisk{std::string(key), ToJson(object)});
  }

  template <class T>
  static T LoadAndDeserialize(std::string_view key) {
    const auto row = LibraryDatabase::Instance().LoadById<KvObjectToDisk>(key);
    return row && row->data != "null" ? FromJson<T>(std::string_view(row->data)) : T{};
  }

  // As LoadAndDeserialize(), but an object that can't be read is logged and counts as missing.
  template <class T>
  static T LoadOrDefault(std::string_view key) {
    try {
      return LoadAndDeserialize<T>(key);
    } catch (const std::runtime_error& error) {
      KvDebug::LogError(Format("The stored object {0} can't be read: {1}", key, error.what()), "KvObjectSerializer");
      return T{};
    }
  }
};

}  // namespace KvKit
