#include "practice/tables/rare_rounds.h"

namespace practice {
namespace {

// The client shows this advertisement only if the device's ad network provides none.
const Question advertisement{
    .category = "Advertisement",
    .text = "Owl Post delivers by night. Interested?",
    .wrong = {"Maybe later", "No, thanks", "I have an owl"},
    .media = "advertisement.png",
};

const Question survey{
    .category = "Survey",
    .text = "How do you like the questions?",
    .wrong = {"Too easy", "Just right", "Too hard"},
};

Round extraRound(House& house, const Question& question, std::string extra) {
    return {
        .question = &question,
        .id = house.freshId(),
        .number = 1,
        .options = question.wrong,
        .extra = std::move(extra),
    };
}

}  // namespace

void addRareRounds(std::vector<Round>& rounds, House& house) {
    rounds.insert(rounds.begin() + 1, {extraRound(house, advertisement, "ad"), extraRound(house, survey, "survey")});
}

}  // namespace practice
