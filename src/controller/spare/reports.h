#pragma once

#include <cstdint>
#include <string>

#include "controller/base/analytics.h"

enum class QbCallState;

// The `getRange...` functions return the range in which a count lies, such as "10-19".
namespace roles {

void sendEventsToSingularOrAppsFlyer(const std::string& name, const Analytics::Parameters& parameters);

std::string getRangeForEnergy(int energy);
std::string getRangeForChips(std::int64_t chips);
std::string getRangeForBidding(std::int64_t bid);
std::string getRangeForPlayersSelectedForFreeEnergy(int players);
std::string getRangeForNoOfPlayers(int players);
std::string getRangeForHTHPlayers(int players);
std::string getRangeForQuestionsPerSession(int questions);
std::string getRangeForQuestions(int questions);

// Stops the sound when a phone call begins, and resumes the music when it ends.
void onCallStateChange(QbCallState state);

}  // namespace roles
