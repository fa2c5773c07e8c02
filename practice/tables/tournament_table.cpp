#include "practice/tables/tournament_table.h"

#include <algorithm>

#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr int opponents = 9;
constexpr int leaders_shown = 3;
constexpr Millis pace = seconds(22);
constexpr Millis time_for_last_look = seconds(5);

}  // namespace

TournamentTable::TournamentTable(House& house, const Tournament& tournament)
    : Table(house, "tournament"), tournament_(tournament) {
    drawRounds({.count = lengthOfList()});
}

void TournamentTable::furnish() {
    for (int robot = 0; robot < opponents; ++robot) admitRobot();
}

void TournamentTable::onSittingDown(Seat& seat) { seat.took_part = true; }

void TournamentTable::onSeated(Seat& seat) {
    if (!seat.isPerson()) return;
    announceMedia();
    next(seconds(house_.options.shape.tournament_wait) + notice_time, [this] { begin(); });
}

void TournamentTable::onRejoined(Seat& seat) {
    if (isInPlay()) without_list_.insert(seat.id());
}

void TournamentTable::onLeft(Seat& seat, Leaving how) {
    if (!isInPlay() || how != Leaving::Asked) return;
    seat.outcome = {.place = placeOf(seat), .type = "left"};
    tellResults(seat);
}

void TournamentTable::onAnswer(Seat& seat, const Round& round, const std::string& text) { record(seat, round, text); }

void TournamentTable::describeMode(Xml& info, const Seat& viewer) {
    info.add({{"money", viewer.account->coins},
              {"maxnumofquestions", rounds_.size()},
              {"tournament_id", tournament_.id},
              {"entry_key", tournament_.id},
              {"tournament_name", tournament_.name},
              {"playerrank", placeOf(viewer)},
              {"questionasked", viewer.last_round},
              {"questioncorrect", viewer.rightAnswers()},
              describePlayer(group("player"), viewer)});
}

void TournamentTable::begin() {
    auto list = query("yarvel:iq:questionlist", {{"fresh_list", true}, {"scheduled_question_time", pace}});
    for (auto& round : rounds_) {
        round.opens = now() + (round.number - 1) * pace;
        round.closes = round.opens + question_time;
        list.add({describeRound(group("question_list"), round)});
    }
    tellAll(list);
    ask(0);
}

void TournamentTable::ask(std::size_t index) {
    enter(Phase::Asking);
    current_ = index;
    noteAsked(round());
    for (const auto seat : seats(&Seat::plays)) {
        seat->may_answer_again = false;
        if (without_list_.contains(seat->id())) tell(*seat, describeRound(query("yarvel:iq:question"), round()));
        if (!seat->isPerson()) planRobotAnswer(*seat);
    }
    next(question_time + answer_grace, [this] { reveal(); });
}

void TournamentTable::reveal() {
    enter(Phase::Revealing);
    for (const auto seat : seats(&Seat::plays)) seat->last_round = round().number;
    if (current_ + 1 == rounds_.size()) {
        next(time_for_last_look, [this] { finish(); });
    } else {
        next(round().opens + pace - now(), [this] { ask(current_ + 1); });
    }
    for (const auto seat : people()) tellRoundResult(*seat, describeStanding(*seat));
}

Xml TournamentTable::describeStanding(const Seat& seat) {
    const auto left = std::ssize(rounds_) - round().number;
    return query("yarvel:iq:broadcast:tourroundresult",
                 {{"tableid", id()},
                  {"correctans", round().question->right},
                  {"time_left", left == 0 ? "FINISHED" : std::to_string(left) + " TO GO"},
                  {"marquee", ranked().front()->account->name + " leads " + tournament_.name},
                  group("player", {{"answercorrect", seat.verdictOn(round())},
                                   {"num_questions_asked", round().number},
                                   {"num_correct_answer", seat.rightAnswers()},
                                   {"total_players", seats_.size()},
                                   {"your_rank", placeOf(seat)}}),
                  describeLeaders()});
}

Xml TournamentTable::describeLeaders() {
    auto board = group("mini_leaderboard", {{"title1", "topPlayer"}, {"data_title", "TIME"}, {"data_title2", "RIGHT"}});
    int place = 0;
    for (const auto seat : ranked()) {
        if (++place > leaders_shown) break;
        board.add({group("player_data", {{"playername", seat->account->name},
                                         {"rank", place},
                                         {"time", wholeSeconds(seat->thinkingTime())},
                                         {"no_correct_ans", seat->rightAnswers()},
                                         {"totalans", round().number}})});
    }
    return board;
}

// Keeps the seats for a while, so that players can still see the result after a lost connection. A player who closes
// the result gives up the seat.
void TournamentTable::finish() {
    enter(Phase::Results);
    int place = 0;
    for (const auto seat : ranked()) {
        seat->outcome = outcomeOfPlace(++place);
        if (seat->outcome.trophies == 0 || !seat->isHere()) continue;
        seat->outcome.coins = tournament_.best_prize >> (place - 1);
        house_.ledger.grant(*seat->account, seat->outcome.coins, "prize");
    }
    for (const auto seat : people()) {
        for (const auto& round : rounds_) remember(*seat->account, *round.question, seat->answerTo(round));
        tellResults(*seat);
    }
    next(seconds(60), [this] { close(); });
}

Xml TournamentTable::resultsFor(Seat& seat) {
    const auto page = "/result?tournament=" + tournament_.id + "&place=" + std::to_string(seat.outcome.place) +
                      "&players=" + std::to_string(seats_.size()) + "&right=" + std::to_string(seat.rightAnswers()) +
                      "&asked=" + std::to_string(seat.last_round) + "&prize=" + std::to_string(seat.outcome.coins);
    return describeResults(seat, ranked()).add({{"result_link", house_.address(page)}, {"timeout", 0}});
}

std::vector<Seat*> TournamentTable::ranked() {
    auto field = seats([](const Seat&) { return true; });
    rank(field);
    return field;
}

int TournamentTable::placeOf(const Seat& seat) {
    const auto field = ranked();
    return static_cast<int>(std::find(field.begin(), field.end(), &seat) - field.begin()) + 1;
}

}  // namespace practice
