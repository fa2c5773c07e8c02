/*
 * Supplies the robot players and their random choices. The constructor creates one robot for each
 * character, and more follow when no idle one is left. The order in robots_ matters: the first
 * friend_count robots are the friends, and only the rest are searched for an idle player.
 * is_seated must be set before the first search, as calling an empty std::function throws an
 * exception.
 */
#include "practice/state/robots.h"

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

Robots::Robots(Accounts& accounts, RandomSource& random, const GameplaySettings& settings)
    : accounts_(accounts), random_(random), settings_(settings) {
    for (std::size_t count = 0; count < std::size(characters); ++count) addRobot();
}

// When all characters are in use, the next robot gets the first character again, with a number behind the name.
Account& Robots::addRobot() {
    const auto& [name, wins, losses] = characters[robots_.size() % std::size(characters)];
    const auto namesakes = robots_.size() / std::size(characters);
    // With twelve characters and twelve robots, the index is 12 % 12 = 0 and namesakes is 1, so
    // the next robot is Pixel2.
    const auto number = namesakes > 0 ? std::to_string(namesakes + 1) : "";
    const int games = wins + losses;
    // The figures follow from the wins and losses: Pixel, with 42 and 30, gets 13500 coins and
    // 2880 XP.
    const int coins = 3000 + 250 * wins;
    // robots_ stores the address of the account, so the account must not move in memory
    // afterwards.
    robots_.push_back(&accounts_.add({
        .id = toLowerCase(name) + number + "@" + robot_domain,
        .name = name + number,
        .coins = coins,
        .highest_balance = coins,
        .xp = 40 * games,
        .trophies = 3 * wins,
        .wins = wins,
        .losses = losses,
        .asked_question_counts = {{"Science", 9 * games}},
        .right_answer_counts = {{"Science", 6 * games}},
    }));
    return *robots_.back();
}

std::vector<Account*> Robots::friends() const { return {robots_.begin(), robots_.begin() + friend_count}; }

Account& Robots::findOrCreateIdleRobot() {
    std::vector<Account*> others(robots_.begin() + friend_count, robots_.end());
    // Without the shuffle, the search would return the idle robot that was created first.
    random_.shuffle(others);
    const auto idle = std::ranges::find_if(others, [this](const Account* robot) { return !is_seated(*robot); });
    return idle == others.end() ? addRobot() : **idle;
}

Millis Robots::randomAnswerTime() {
    return random_.between(seconds(settings_.min_robot_answer_seconds), seconds(settings_.max_robot_answer_seconds));
}

std::string Robots::chooseAnswer(const Question& question) {
    return random_.trueWithProbability(settings_.robot_right_answer_probability)
               ? question.right_answer
               : random_.pickOne(question.wrong_answers);
}

std::string Robots::randomEmoticon() {
    return settings_.robots_send_emoticons && random_.trueWithProbability(emoticon_likelihood)
               ? std::to_string(random_.between(1, 4))
               : "";
}

}  // namespace practice
