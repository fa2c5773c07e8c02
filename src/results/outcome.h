#pragma once

#include <string>
#include <string_view>

// How a game has ended for one player, read from the server's words. No nodes here.

enum class Outcome { Win, RunnerUp, SecondRunnerUp, Draw, Yarvel, Left, Loss };

// A word that is not known is a plain loss.
Outcome outcomeOf(std::string_view resultType);
// 1 to 3 on the podium, else 0.
int placeOf(Outcome outcome);

// "65400" milliseconds read "01:05".
std::string timingText(std::string_view milliseconds);
