#include "game/ads/Aurvex.h"

#include <utility>

#include "engine/core/Console.h"

namespace Aurvex {

AurvexException::AurvexException(std::string code, const std::string& message, std::string placementId,
                                 std::exception_ptr inner)
    : std::runtime_error(message),
      Code(std::move(code)),
      PlacementId(std::move(placementId)),
      Inner(std::move(inner)) {}

std::string AurvexException::ToString() const {
  std::string text = "AurvexException " + Code + ": " + what();
  if (!InternalCode.empty()) text += " (" + InternalCode + ")";
  if (Inner) text += " (" + Engine::Describe(Inner) + ")";
  return text;
}

void Ads::Initialize(IMediator& mediator) {
  mediator.OnInitialized.Listen(*this, [this] {
    initialized = true;
    OnInitialized();
  });
  mediator.OnInitializeFailed.Listen(*this, [this](const AurvexException& error) {
    initialized = false;
    OnInitializeFailed(error);
  });
  try {
    mediator.Initialize();
  } catch (const std::exception&) {
    AurvexException error(AurvexErrors::MediatorInitializationProgrammingError, "Unexpected initialization error.", {},
                          std::current_exception());
    error.Context = &mediator;
    OnInitializeFailed(error);
  }
}

}  // namespace Aurvex
