#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// An entry of the table of levels as the server would send it, and the two numbers that are kept of it.
using YarvelLevelStruct = std::array<std::string, 6>;
struct YarvelLevel {
    int first = 0;
    int second = 0;
};

namespace roles {

class LevelTable {
public:
    void OnGetYarvelLevelsListSuccess(const std::vector<YarvelLevelStruct>& levels);
    void OnGetYarvelLevelsListError(const std::string&) {}
    const std::vector<YarvelLevel>& levelsList() const { return levelsList_; }

private:
    std::vector<YarvelLevel> levelsList_;
};

// Amounts are written for the screen by GameHelper.
std::string getChipsInShortFormat(std::int64_t amount);  // the digits alone
inline std::string getChipsInFormat(std::int64_t) { return {}; }

}  // namespace roles
