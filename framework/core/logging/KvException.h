/*
 * Carries a status code and an optional cause along with the message, so that a catcher can choose
 * by the code what to do and still reach the underlying exception.
 */
#pragma once

#include <exception>
#include <stdexcept>
#include <string>

#include "engine/data/Enum.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class KvStatusCode {
  UNDEFINED,
  OK,
  ERROR_NO_INTERNET,
  ERROR_OPERATION,
  OPERATION_CANCELLED,
  FILE_NOT_FOUND,
};
BOOST_DESCRIBE_ENUM(KvStatusCode, UNDEFINED, OK, ERROR_NO_INTERNET, ERROR_OPERATION, OPERATION_CANCELLED,
                    FILE_NOT_FOUND)

// The exception of the framework's operations.
class KvException : public std::runtime_error {
 public:
  KvException(const std::string& message, KvStatusCode code, std::exception_ptr inner = nullptr)
      : std::runtime_error(message), errorCode(code), innerException(std::move(inner)) {}

  KvStatusCode ErrorCode() const { return errorCode; }
  const std::exception_ptr& InnerException() const { return innerException; }

 private:
  KvStatusCode errorCode;
  // Null when no cause was given, so check it before std::rethrow_exception, which requires a
  // non-null pointer.
  std::exception_ptr innerException;
};

}  // namespace KvKit
