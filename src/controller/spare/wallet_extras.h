#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// An entry of the level table as the server sends it, and the two numbers of it that LevelTable stores.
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

// GameHelper formats the amounts that the screens show.
std::string getChipsInShortFormat(std::int64_t amount);  // returns only the digits
inline std::string getChipsInFormat(std::int64_t) { return {}; }

}  // namespace roles
