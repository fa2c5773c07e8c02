#pragma once

#include <string>

// Amounts of coins are written by the Java side, and read "0" without it. A test that has no Java puts a writer of its
// own in that place, for both forms; null takes it away again. Main thread only.
using AmountWriter = std::string (*)(const std::string& digits);
void setAmountWriter(AmountWriter writer);
