#pragma once

#include <concepts>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Format.h"
#include "framework/KvKit.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// The app's log. Each call makes one record: it is printed on the engine's console behind "KvLogs:" and kept for the
// in-app log view (see LogManagement). The engine's own console messages are recorded too, once each.
//
//   KvDebug::LogError(Format("Offer {0} is unknown", id), "OfferModel", SourceTypes::Game);
//
// Tokens, keys, receipts and personal data never go into a text: name what failed by its id.
class KvDebug {
 public:
  using Where = std::source_location;

  // Whether the build configuration enables debug logs.
  static bool IsDebug();

  static void Log(std::string_view text, std::string_view source = "", SourceTypes type = SourceTypes::Undefined,
                  Where where = Where::current()) {
    Write(LogLevel::Verbose, text, source, type, where);
  }
  // Logs all values as one record if IsDebug(); otherwise the call costs nothing.
  template <class First, class... Rest>
    requires(!std::convertible_to<const First&, std::string_view>)
  static void Log(const First& first, const Rest&... rest) {
    if (IsDebug()) Write(LogLevel::Verbose, TextOf(first) + (TextOf(rest) + ... + ""), "", {}, Where::current());
  }
  // Logs in the given colour ("#31ce3e") instead of the level's.
  static void LogColor(std::string_view text, std::string_view hexColor, std::string_view source = "",
                       Where where = Where::current()) {
    Write(LogLevel::Verbose, text, source, SourceTypes::Undefined, where, hexColor);
  }
  static void LogInfo(std::string_view text, std::string_view source = "", SourceTypes type = SourceTypes::Undefined,
                      Where where = Where::current()) {
    Write(LogLevel::Info, text, source, type, where);
  }
  static void LogWarning(std::string_view text, std::string_view source = "", SourceTypes type = SourceTypes::Undefined,
                         Where where = Where::current()) {
    Write(LogLevel::Warning, text, source, type, where);
  }
  static void LogError(std::string_view text, std::string_view source = "", SourceTypes type = SourceTypes::Undefined,
                       Where where = Where::current()) {
    Write(LogLevel::Error, text, source, type, where);
  }
  static void LogCritical(std::string_view text, std::string_view source = "",
                          SourceTypes type = SourceTypes::Undefined, Where where = Where::current()) {
    Write(LogLevel::Critical, text, source, type, where);
  }
  // Logs an error when the condition doesn't hold, and goes on.
  static void Assert(bool condition, std::string_view text = "Assertion Failed!", std::string_view source = "",
                     SourceTypes type = SourceTypes::Undefined, Where where = Where::current()) {
    if (!condition) Write(LogLevel::Error, text, source, type, where);
  }

  // The last lines of the log view, oldest first.
  static std::vector<std::string> GetLogHistory(int count);
  static void ClearLogHistory();

  // See LogManagement::ReportErrors.
  static void RegisterLogHandler();

 private:
  static void Write(LogLevel level, std::string_view text, std::string_view source, SourceTypes type,
                    const Where& where, std::string_view color = "");

  static std::string TextOf(std::nullptr_t) { return {}; }
  static std::string TextOf(const FormatValue& value) { return value.Text({}); }
};

}  // namespace KvKit
