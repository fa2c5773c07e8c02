/*
 * Keeps a cast of robot accounts and draws at random how long a robot thinks, what it answers and
 * whether it shows an emoticon. The constructor creates one account per character, and stranger()
 * adds another when no robot outside the friends is idle. The order of creation matters, because
 * friends() takes the front of the list and stranger() searches the rest. is_seated must be set
 * before stranger() is called, because calling an empty std::function throws.
 */
#include "practice/house/robots.h"

#include <algorithm>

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

Robots::Robots(Accounts& accounts, Chance& chance, const Shape& shape)
    : accounts_(accounts), chance_(chance), shape_(shape) {
    for (std::size_t count = 0; count < std::size(characters); ++count) bring();
}

// When all characters are in use, the next robot gets the first character again, with a number behind the name.
Account& Robots::bring() {
    const auto& [name, wins, losses] = characters[all_.size() % std::size(characters)];
    // The 13th robot, for example, finds 12 in the list: index 12 % 12 = 0 and 12 / 12 = 1
    // namesake, so it becomes "Pixel2".
    const auto namesakes = all_.size() / std::size(characters);
    const auto number = namesakes > 0 ? std::to_string(namesakes + 1) : "";
    const int games = wins + losses;
    // 42 wins, for example, give 3000 + 250 * 42 = 13500 coins.
    const int coins = 3000 + 250 * wins;
    // The list keeps the address of the account, so the account must stay in place after it is
    // added.
    all_.push_back(&accounts_.add({
        .id = lowerCase(name) + number + "@" + robot_domain,
        .name = name + number,
        .coins = coins,
        .most_coins = coins,
        .xp = 40 * games,
        .trophies = 3 * wins,
        .wins = wins,
        .losses = losses,
        .seen = {{"Science", 9 * games}},
        .known = {{"Science", 6 * games}},
    }));
    return *all_.back();
}

std::vector<Account*> Robots::friends() const { return {all_.begin(), all_.begin() + friend_count}; }

Account& Robots::stranger() {
    std::vector<Account*> others(all_.begin() + friend_count, all_.end());
    // find_if() takes the first idle robot, so the shuffle is what makes the choice random.
    chance_.shuffle(others);
    const auto idle = std::ranges::find_if(others, [this](const Account* robot) { return !is_seated(*robot); });
    return idle == others.end() ? bring() : **idle;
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
