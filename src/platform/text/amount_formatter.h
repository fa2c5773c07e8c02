#pragma once

#include <string>

using AmountFormatter = std::string (*)(const std::string& digits);
// Replaces the function that formats amounts of coins as text. By default, Java formats them. Tests without Java must
// set a function, because otherwise every amount is shown as "0". nullptr restores the default. Main thread only.
void setAmountFormatter(AmountFormatter formatter);
