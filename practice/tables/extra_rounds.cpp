/*
 * Builds rounds that have no right answer and puts them into an existing list of rounds. An extra
 * round repeats the number of the round before it, so the numbering of the real questions does not
 * change.
 */
#include "practice/tables/extra_rounds.h"

namespace practice {
namespace {

// The client shows this advertisement only if no ad of the device's ad network is ready.
const Question advertisement{
    .category = "Advertisement",
    .text = "Owl Post delivers by night. Interested?",
    .wrong_answers = {"Maybe later", "No, thanks", "I have an owl"},
    .media_file = "advertisement.png",
};

const Question survey{
    .category = "Survey",
    .text = "How do you like the questions?",
    .wrong_answers = {"Too easy", "Just right", "Too hard"},
};

// The round keeps a pointer to the question, so the question must outlive it. The constants above
// do.
Round makeExtraRound(ServerState& state, const Question& question, std::string extra, const Round& previous) {
    return {
        .question = &question,
        .id = state.createId(),
        .number = previous.number,
        .options = question.wrong_answers,
        .extra_round_kind = std::move(extra),
    };
}

}  // namespace

void addExtraRounds(std::vector<Round>& rounds, ServerState& state) {
    // Needs at least one round. Rounds 1, 2 become 1, advertisement, survey, 2.
    rounds.insert(rounds.begin() + 1, {makeExtraRound(state, advertisement, "ad", rounds.front()),
                                       makeExtraRound(state, survey, "survey", rounds.front())});
}

void addFinalSurvey(std::vector<Round>& rounds, ServerState& state) {
    rounds.push_back(makeExtraRound(state, survey, "survey", rounds.back()));
}

}  // namespace practice
