#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// YarvelLevelStruct is an entry of the level table as the server sends it. LevelTable stores only two numbers of each
// entry, as a YarvelLevel.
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

// These are unused, because GameHelper formats the amounts that the screens show.
std::string getChipsInShortFormat(std::int64_t amount);  // returns "1500" for 1500 and for -1500
inline std::string getChipsInFormat(std::int64_t) { return {}; }

}  // namespace roles
