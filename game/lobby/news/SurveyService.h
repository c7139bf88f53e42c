#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class MilestoneProgressionModel;

// The survey that the remote configuration has for the player's rank, if any.
class SurveyService : public Owner {
 public:
  explicit SurveyService(MilestoneProgressionModel& milestones);

  // Makes the rank's survey the current one, and returns whether there is any.
  bool ConfigSurvey(int milestone);
  const std::string& GetCurrentSurveyAddress() const { return surveyAddress; }

  void DisplaySurvey(int milestone);  // in a popup
  Task<> DisplayCurrentSurvey();      // that of the player's rank

  static std::string GetSurveyKey(int milestone);  // "milestone_07_survey_link"

 private:
  MilestoneProgressionModel& progression;
  std::string surveyAddress;
};

}  // namespace Gavelon
