/*
 * Reads two numbers from each level entry, and formats amounts without their sign.
 */
#include "controller/spare/wallet_extras.h"

#include "platform/text/read_number.h"

namespace roles {

void LevelTable::OnGetYarvelLevelsListSuccess(const std::vector<YarvelLevelStruct>& levels) {
    for (const YarvelLevelStruct& level : levels) {
        levelsList_.push_back({quobi::readNumber(level[4]), quobi::readNumber(level[5])});
    }
}

// Cutting the sign from the text avoids negating the smallest 64-bit value, which would overflow.
std::string getChipsInShortFormat(std::int64_t amount) { return std::to_string(amount).substr(amount < 0 ? 1 : 0); }

}  // namespace roles
