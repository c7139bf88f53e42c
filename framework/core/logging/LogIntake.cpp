/*
 * Turns a log record into a JSON request for the log intake and tells whether it was accepted. The
 * constructor fixes the fields, and CreateHttpLogMessage adds the address and token that LogConfig
 * holds at that moment. PublishLog hands the request to Post, which waits for the response and
 * judges it.
 */
#include "framework/core/logging/LogIntake.h"

#include <boost/beast/http/status.hpp>

#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Record.h"
#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"

namespace KvKit {

namespace {

constexpr int TimeoutSeconds = 30;

// "Accepted", "NotFound"; the number of a status that has no name.
std::string StatusName(int code) {
  namespace http = boost::beast::http;
  const http::status status = http::int_to_status(static_cast<unsigned>(code));
  return status == http::status::unknown ? std::to_string(code) : Replace(http::obsolete_reason(status), " ", "");
}

// An error page may quote the address that was requested.
std::string WithoutToken(const std::string& text) {
  const std::string& token = LogConfig::Instance().LogIntakeAPIKey;
  // The address holds the token percent-encoded, but a page may quote it decoded, so both forms
  // are masked.
  return token.empty() ? text : Replace(Replace(text, PercentEncode(token), "***"), token, "***");
}

Task<bool> Post(HttpRequest request) {
  const HttpResponse response = co_await System<IHttp>().Send(std::move(request));
  if (response.Status == 200) co_return true;
  // The source type Logs keeps this record from being posted. With another type, a refused post
  // would cause a further post, which could be refused in turn, without end.
  if (!response.IsNetworkError())
    KvDebug::LogError(
        Format("Response Code: {0} Response: {1}", StatusName(response.Status), WithoutToken(response.Body)),
        "LogIntake", SourceTypes::Logs);
  co_return false;
}

}  // namespace

LogIntake::LogIntake(const LogRecord& record, std::string runIdentifier)
    : host(std::move(runIdentifier)),
      service(LogConfig::Instance().ApplicationName),
      status(EnumName(record.Level)),
      message(Format(LOG_INTAKE_TEMPLATE, EnumName(record.SourceType), record.Source, record.Message)) {}

HttpRequest LogIntake::CreateHttpLogMessage() const {
  const LogConfig& config = LogConfig::Instance();
  return {.Method = "POST",
          .Url = config.LogIntakeBaseURL + PercentEncode(config.LogIntakeAPIKey),
          .Headers = {{"Content-Type", "application/json; charset=utf-8"}},
          .Body = ToJson(*this),
          .Timeout = TimeoutSeconds};
}

// Not a coroutine itself: the request is built at once and passed on by value, so the LogIntake
// may be a temporary that is gone before the response arrives.
Task<bool> LogIntake::PublishLog() const { return Post(CreateHttpLogMessage()); }

}  // namespace KvKit
