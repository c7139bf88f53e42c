#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/net/Http.h"
#include "framework/KvKit.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// The remote log sink: a log record in the form that the log-intake service accepts. LogManagement publishes every
// record while LogConfig::ShouldSendToLogIntake is set, except those of the source type Logs.
//
// Each record is one request. Nothing is batched, retried or kept for later.
struct LogIntake {
  static constexpr const char* LOG_INTAKE_TEMPLATE = "[{0}][{1}] {2}";

  LogIntake(const LogRecord& record, std::string runIdentifier);

  // The address ends in the client token, so never log it.
  HttpRequest CreateHttpLogMessage() const;
  // Returns whether the service responded with 200. Any other status is logged; a network error is not.
  Task<bool> PublishLog() const;

  std::string ddsource = "KvLogs";
  std::string host;     // identifies the run
  std::string service;  // the app
  std::string status;   // the level
  std::string message;
};
BOOST_DESCRIBE_STRUCT(LogIntake, (), (ddsource, host, service, status, message))

}  // namespace KvKit
