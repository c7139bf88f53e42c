#pragma once

#include <stdexcept>
#include <string>

namespace LocalServices {

// Thrown to reject a request; the transaction is rolled back. The first three digits of the code are the HTTP status.
struct Refusal : std::runtime_error {
  Refusal(int code, const std::string& title) : std::runtime_error(title), Code(code) {}
  int Code;

  // Codes that the game looks for in the body of a response.
  static constexpr int RequiredUpdate = 40004;
  static constexpr int Maintenance = 40099;
  static constexpr int NotEnoughCurrency = 42259;
  static constexpr int InvalidReceipt = 42257;
};

}  // namespace LocalServices
