#include "practice/house/robots.h"

#include "practice/text.h"

namespace practice {
namespace {

constexpr int friend_count = 3;
constexpr double emoticon_likelihood = 0.15;

struct Character {
    const char* name;
    int wins, losses;
};

constexpr Character characters[] = {
    {"Pixel", 42, 30},  {"Bolt", 17, 25}, {"Sprocket", 5, 9}, {"Gizmo", 61, 38},  {"Widget", 9, 14},  {"Rivet", 28, 41},
    {"Dynamo", 35, 22}, {"Servo", 3, 6},  {"Tinker", 21, 19}, {"Piston", 12, 33}, {"Nimbus", 50, 47}, {"Quark", 1, 2},
};

}  // namespace

Robots::Robots(Accounts& accounts, Chance& chance, const Shape& shape) : chance_(chance), shape_(shape) {
    for (const auto& [name, wins, losses] : characters) {
        const int games = wins + losses;
        const int coins = 3000 + 250 * wins;
        all_.push_back(&accounts.add({
            .id = lowerCase(name) + "@" + robot_domain,
            .name = name,
            .coins = coins,
            .most_coins = coins,
            .xp = 40 * games,
            .trophies = 3 * wins,
            .wins = wins,
            .losses = losses,
            .seen = {{"Science", 9 * games}},
            .known = {{"Science", 6 * games}},
        }));
    }
}

std::vector<Account*> Robots::friends() const { return {all_.begin(), all_.begin() + friend_count}; }

std::vector<Account*> Robots::strangers() {
    std::vector<Account*> others(all_.begin() + friend_count, all_.end());
    chance_.shuffle(others);
    return others;
}

Millis Robots::thinkingTime() {
    return chance_.between(seconds(shape_.fastest_answer), seconds(shape_.slowest_answer));
}

std::string Robots::answerTo(const Question& question) {
    return chance_.happens(shape_.skill) ? question.right : chance_.oneOf(question.wrong);
}

std::string Robots::emoticon() {
    return shape_.emoticons && chance_.happens(emoticon_likelihood) ? std::to_string(chance_.between(1, 4)) : "";
}

}  // namespace practice
