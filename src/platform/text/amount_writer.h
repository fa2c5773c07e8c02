#pragma once

#include <string>

// Replaces the function that formats amounts of coins as text. By default, the Java side formats them. Tests without
// Java need this, because otherwise every amount is shown as "0". nullptr restores the default. Main thread only.
using AmountWriter = std::string (*)(const std::string& digits);
void setAmountWriter(AmountWriter writer);
