/*
 * Runs one tournament as a chain of timed steps. The arrival of a person schedules startGame,
 * after which askQuestion and revealAnswer alternate until finishGame sets the places, pays the
 * prizes and schedules the closing. startGame fixes the opening times of all rounds in advance,
 * and the later steps follow these times. Ranks are not stored during play: rankedSeats sorts the
 * seats anew whenever a message needs them, and outcomes are written when the game ends or a
 * player leaves.
 */
#include "practice/tables/tournament_table.h"

#include <algorithm>

#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr int opponents = 9;
constexpr int leaders_shown = 3;
// Counts from one opening to the next, so it must be longer than the answer time and the grace
// period together, or revealAnswer would have no time left to wait.
constexpr Millis question_interval = seconds(22);
constexpr Millis delay_before_results = seconds(5);

}  // namespace

TournamentTable::TournamentTable(ServerState& state, const Tournament& tournament)
    : Table(state, "tournament"), tournament_(tournament) {
    createRounds({.count = questionListLength()});
}

void TournamentTable::addRobots() {
    for (int robot = 0; robot < opponents; ++robot) addRobot();
}

void TournamentTable::onPlayerJoining(Seat& seat) { seat.took_part = true; }

void TournamentTable::onPlayerJoined(Seat& seat) {
    if (!seat.isPerson()) return;
    sendQuestionPictureUrls();
    scheduleNextStep(seconds(server_state_.options.gameplay.tournament_start_delay_seconds) + time_to_first_question,
                     [this] { startGame(); });
}

void TournamentTable::onPlayerRejoined(Seat& seat) {
    // Before the start there is nothing to repair, because startGame sends the list to everyone.
    // During the game, the separate questions begin with the next askQuestion.
    if (isGameRunning()) players_without_question_list_.insert(seat.id());
}

void TournamentTable::onPlayerLeft(Seat& seat, LeaveMode mode) {
    if (!isGameRunning() || mode != LeaveMode::WithResult) return;
    // The position is that at the moment of leaving. It must be stored before sendGameResults,
    // because makeGameResultMessage reads it from the outcome.
    seat.outcome = {.position = positionOf(seat), .type = "left"};
    sendGameResults(seat);
}

void TournamentTable::onAnswer(Seat& seat, const Round& round, const std::string& text) {
    recordAnswer(seat, round, text);
}

void TournamentTable::addGameTypeDetails(Xml& table_info, const Seat& viewer) {
    const bool has_scores = viewer.last_scored_round > 0;  // Until then, all players share the first rank.
    table_info.add({{"money", viewer.account->coins},
                    {"maxnumofquestions", rounds_.size()},
                    {"tournament_id", tournament_.id},
                    {"entry_key", tournament_.id},
                    {"tournament_name", tournament_.name},
                    {"playerrank", has_scores ? positionOf(viewer) : 1},
                    {"questionasked", viewer.last_scored_round},
                    {"questioncorrect", viewer.rightAnswerCount()},
                    describePlayer(makeElement("player"), viewer)});
}

void TournamentTable::startGame() {
    auto list =
        makeQuery("yarvel:iq:questionlist", {{"fresh_list", true}, {"scheduled_question_time", question_interval}});
    for (auto& round : rounds_) {
        // Round numbers start at 1, so round 1 opens at once and round 3 opens 2 * 22 = 44 seconds
        // later.
        round.opening_time = now() + (round.number - 1) * question_interval;
        round.closing_time = round.opening_time + answer_time_limit;
        list.add({describeRound(makeElement("question_list"), round)});
    }
    sendToAll(list);
    askQuestion(0);
}

void TournamentTable::askQuestion(std::size_t index) {
    enterPhase(Phase::Asking);
    current_round_index_ = index;
    recordAskedQuestion(currentRound());
    for (const auto seat : seatsWhere(&Seat::isPlaying)) {
        seat->may_answer_again = false;
        if (players_without_question_list_.contains(seat->id()))
            sendToPlayer(*seat, describeRound(makeQuery("yarvel:iq:question"), currentRound()));
        if (!seat->isPerson()) scheduleRobotAnswer(*seat);
    }
    // The grace period lets answers that are still on their way count before the result is shown.
    scheduleNextStep(answer_time_limit + answer_grace_period, [this] { revealAnswer(); });
}

void TournamentTable::revealAnswer() {
    enterPhase(Phase::Revealing);
    // A seat that is no longer playing keeps the number of its last round, which
    // makeGameResultMessage reports as the questions asked.
    for (const auto seat : seatsWhere(&Seat::isPlaying)) seat->last_scored_round = currentRound().number;
    if (current_round_index_ + 1 == rounds_.size()) {
        scheduleNextStep(delay_before_results, [this] { finishGame(); });
    } else {
        // Measures from the planned opening, so late steps do not add up. If the round opened at
        // 44 seconds and it is now 60, the wait is 66 - 60 = 6 seconds.
        scheduleNextStep(currentRound().opening_time + question_interval - now(),
                         [this] { askQuestion(current_round_index_ + 1); });
    }
    for (const auto seat : seatsOfPeople()) sendRoundResult(*seat, makeRoundResultMessage(*seat));
}

Xml TournamentTable::makeRoundResultMessage(const Seat& seat) {
    // Counts the rounds after this one: with 10 rounds, round 7 gives "3 TO GO".
    const auto left = std::ssize(rounds_) - currentRound().number;
    return makeQuery("yarvel:iq:broadcast:tourroundresult",
                     {{"tableid", id()},
                      {"correctans", currentRound().question->right_answer},
                      {"time_left", left == 0 ? "FINISHED" : std::to_string(left) + " TO GO"},
                      {"marquee", rankedSeats().front()->account->name + " leads " + tournament_.name},
                      makeElement("player", {{"answercorrect", seat.answerStatus(currentRound())},
                                             {"num_questions_asked", currentRound().number},
                                             {"num_correct_answer", seat.rightAnswerCount()},
                                             {"total_players", seats_.size()},
                                             {"your_rank", positionOf(seat)}}),
                      describeLeaders()});
}

Xml TournamentTable::describeLeaders() {
    auto board =
        makeElement("mini_leaderboard", {{"title1", "topPlayer"}, {"data_title", "TIME"}, {"data_title2", "RIGHT"}});
    int position = 0;
    for (const auto seat : rankedSeats()) {
        if (++position > leaders_shown) break;
        board.add({makeElement("player_data", {{"playername", seat->account->name},
                                               {"rank", position},
                                               {"time", wholeSeconds(seat->totalAnswerTime())},
                                               {"no_correct_ans", seat->rightAnswerCount()},
                                               {"totalans", currentRound().number}})});
    }
    return board;
}

// Keeps the seats for a while, so that players can still see the result after a lost connection. A player who closes
// the result gives up the seat.
void TournamentTable::finishGame() {
    enterPhase(Phase::Results);
    int position = 0;
    for (const auto seat : rankedSeats()) {
        // All seats get an outcome here, before the loop below sends the first result, because
        // describeResults receives the whole field.
        seat->outcome = outcomeForPosition(++position);
        // Absent winners keep their place but get no coins.
        if (seat->outcome.trophies == 0 || !seat->isPresent()) continue;
        // Each place gets half of the one before: a first prize of 1000 gives 1000, 500 and 250.
        // Odd amounts are rounded down.
        seat->outcome.coins = tournament_.first_prize >> (position - 1);
        server_state_.ledger.grant(*seat->account, seat->outcome.coins, "prize");
    }
    for (const auto seat : seatsOfPeople()) {
        for (const auto& round : rounds_) updateQuestionHistory(*seat->account, *round.question, seat->answerTo(round));
        sendGameResults(*seat);
    }
    scheduleNextStep(seconds(60), [this] { close(); });
}

// The outcome must be set before this is called, because the place and the prize in the link come
// from it.
Xml TournamentTable::makeGameResultMessage(Seat& seat) {
    const auto page =
        "/result?tournament=" + tournament_.id + "&place=" + std::to_string(seat.outcome.position) +
        "&players=" + std::to_string(seats_.size()) + "&right=" + std::to_string(seat.rightAnswerCount()) +
        "&asked=" + std::to_string(seat.last_scored_round) + "&prize=" + std::to_string(seat.outcome.coins);
    return describeResults(seat, rankedSeats()).add({{"result_link", server_state_.url(page)}, {"timeout", 0}});
}

std::vector<Seat*> TournamentTable::rankedSeats() {
    auto field = seatsWhere([](const Seat&) { return true; });
    sortByRank(field);
    return field;
}

int TournamentTable::positionOf(const Seat& seat) {
    const auto field = rankedSeats();
    // Adds 1 because places start at 1. The seat must belong to this table: for one that is not in
    // the field, find returns the end, and 10 seats would give place 11.
    return static_cast<int>(std::find(field.begin(), field.end(), &seat) - field.begin()) + 1;
}

}  // namespace practice
