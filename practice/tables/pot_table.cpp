#include "practice/tables/pot_table.h"

#include <algorithm>
#include <utility>

#include "practice/house/catalogue.h"
#include "practice/tables/rare_rounds.h"
#include "practice/tables/scoring.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr std::int64_t ticket_value = 100;
constexpr std::int64_t coins_per_tap = 50;
constexpr std::int64_t consolation_per_trophy = 50;
constexpr std::size_t categories_on_offer = 6;
constexpr int most_seats = 8;  // including late players
constexpr int most_misses = 5;

// These times include the client's animations.
constexpr Millis introduction_time = seconds(4);
constexpr Millis bidding_time = seconds(15);
constexpr Millis bidding_grace = seconds(1);
constexpr Millis choosing_time = seconds(6);
constexpr Millis first_question_time = seconds(17);
constexpr Millis extra_time = seconds(8);
constexpr Millis pause_after_last_answer = seconds(2);
constexpr Millis reveal_time = seconds(5);
constexpr Millis results_time = seconds(15);
constexpr Millis way_to_the_lobby = seconds(2);
constexpr Millis time_to_accept = seconds(2);
constexpr Millis offer_delay = seconds(5);

Xml nameOf(const Seat& seat) {
    return group("player",
                 {{"playerid", seat.id()}, {"playername", seat.account->name}, {"level", seat.account->level()}});
}

}  // namespace

bool PotTable::hasRoom() const {
    return phase() != Phase::Results && std::ranges::count_if(seats_, &Seat::isHere) < most_seats;
}

std::int64_t PotTable::ticketPrice() const { return ticket_value; }

std::int64_t PotTable::housesShare() const { return ticket_value - ticketPrice(); }

std::int64_t PotTable::ticketFor(const Seat& seat) const { return std::min(ticketPrice(), seat.account->coins); }

int PotTable::playerCount() { return static_cast<int>(seats(&Seat::plays).size()); }

// Until the stakes are collected, a new player can still bid. A player who joins after that, or when the table is full,
// gets the state Late.
void PotTable::onSittingDown(Seat& seat) {
    if (phase() < Phase::Choosing && playerCount() <= mostPlayers()) return;
    seat.state = Seat::State::Late;
    seat.letters = std::max(seat.letters, worstLetters());
    if (seat.letters == std::ssize(penalty_word)) seat.state = Seat::State::Out;
}

void PotTable::onSeated(Seat& seat) {
    announce(seat, &seat);
    if (phase() == Phase::Gathering) gather();
    if (seat.isPerson() && std::exchange(waits_for_person_, false)) next(reveal_time, [this] { carryOn(); });
}

void PotTable::announce(const Seat& seat, const Seat* except) {
    tellAll(describePlayer(query("yarvel:iq:playeradd", {{"total", seats(&Seat::isHere).size()}}), seat), except);
}

void PotTable::announceAll() {
    for (const auto seat : seats(&Seat::isHere)) announce(*seat);
}

void PotTable::admitGuestOf(const Account& host, Account& guest) {
    house_.post.push(
        host, query("yarvel:iq:broadcast:invitationreply", {{"playerid", guest.id}, {"invitation_reply", "accepted"}}),
        id());
    admit(guest);
}

void PotTable::inviteRobot(const Account& host, Account& robot) {
    if (phase() != Phase::Gathering) return;
    duringPhase(time_to_accept, [this, &host, &robot] {
        if (playerCount() < mostPlayers() && !house_.robots.is_seated(robot)) admitGuestOf(host, robot);
    });
}

Xml PotTable::describeLeaving(const Seat& seat) { return query("yarvel:iq:updateseat", {{"leave", seat.id()}}); }

void PotTable::onLeft(Seat& seat, Leaving how) {
    tellAll(describeLeaving(seat));
    bidding_.withdraw(seat.id());
    if (phase() == Phase::Gathering) return gather();
    if (phase() == Phase::Results || !isInPlay()) return;

    if (seats(&Seat::isHere).empty()) payWinners();
    // The game normally continues after a player has left. So the results that this player receives show the state of
    // the other players, such as "playing", instead of their rank.
    const auto players = ranked();
    for (const auto player : players) player->outcome = {.type = player->stateName()};
    seat.outcome = {.place = static_cast<int>(players.size()), .type = "left"};
    if (how == Leaving::Asked) {
        tellResults(seat);
    } else if (seat.took_part) {
        addToCareer(seat);
    }
    if (phase() == Phase::Asking) timeTheReveal();
}

void PotTable::abandon() {
    for (auto& seat : seats_) house_.ledger.payOut(pot_, *seat.account, seat.ticket + seat.bid, "refund");
}

void PotTable::describeMode(Xml& info, const Seat& viewer) {
    const auto questions = isInPlay() ? rounds_.back().number : house_.options.shape.questions;
    info.add({{"money", viewer.account->coins},
              {"maxplayers", mostPlayers()},
              {"ticketcost", ticketPrice()},
              {"maxnumofquestions", questions},
              {"timeout", timeToNext()}});
    for (const auto seat : seats(&Seat::isHere)) info.add({describePlayer(group("player"), *seat)});
    if (phase() == Phase::Bidding) info.add({describeBidding(group("categorys"), viewer)});
}

void PotTable::hear(Seat& seat, const Request& request) {
    if (request.topic() == "yarvel:iq:bid") {
        if (phase() != Phase::Bidding || !seat.plays()) return request.refuse("The bidding is closed.");
        request.grant();
        Bidding::Bids bids;
        for (const auto& bid : request.content().children) bids[bid["category"].text] = numberIn(bid["amount"].text);
        placeBids(seat, bids);
    } else if (request.topic() == "yarvel:iq:activatepartyjoin") {
        request.grant();
        activate(seat, request.text("activate") == "true");
    } else {
        Table::hear(seat, request);
    }
}

// Announces the decision even if the player does not want to play. Otherwise the player's client would ask again in
// every round.
void PotTable::activate(Seat& seat, bool plays) {
    const bool undecided = seat.state == Seat::State::Late || seat.state == Seat::State::Watching;
    if (undecided && phase() != Phase::Results) {
        seat.state = plays ? Seat::State::Playing : Seat::State::Watching;
        if (plays) seat.letters = std::max(seat.letters, worstLetters());
        if (plays && isInPlay()) {
            seat.first_round = round().number + (phase() == Phase::Choosing ? 0 : 1);
            collectStakes(seat);
            house_.tellMoney(*seat.account);
        }
    }
    tellAll(query("yarvel:iq:broadcast:activatepartyjoin", {{"player", seat.id()},
                                                            {"activate", seat.plays()},
                                                            {"player_state", seat.stateName()},
                                                            {"money", seat.account->coins},
                                                            {"worststring", seat.word()}}));
}

void PotTable::begin() {
    enter(Phase::Introducing);
    auto players = group("players");
    std::int64_t tickets = 0;
    for (const auto seat : seats(&Seat::plays)) {
        players.add({group("player", {{"playerid", seat->id()}, {"ticketcost", ticketFor(*seat)}})});
        tickets += ticketFor(*seat) + housesShare();
    }
    tellAll(query("yarvel:iq:broadcast:gameinfo", {{"dmaxplayers", playerCount()},
                                                   {"maxplayers", mostPlayers()},
                                                   {"timeout", introduction_time},
                                                   {"maxnumofquestions", house_.options.shape.questions},
                                                   {"ticketcost", ticketPrice()},
                                                   {"totalpot", tickets},
                                                   players}));
    next(introduction_time, [this] { openBidding(); });
}

void PotTable::beginInTheMiddle() {
    constexpr int played = 3;
    drawRounds({.count = played + house_.options.shape.questions});
    current_ = std::min<std::size_t>(played, rounds_.size()) - 1;
    int letters = 0;
    for (auto& seat : seats_) {
        collectStakes(seat);
        seat.letters = letters++ % played;
    }
    // If this option is set, there is a 50 % chance that one player has already lost.
    if (house_.options.eventful && house_.chance.happens(0.5)) {
        seats_.back().letters = std::ssize(penalty_word);
        seats_.back().state = Seat::State::Out;
    }
    enter(Phase::Revealing);
    waits_for_person_ = true;
}

void PotTable::openBidding() {
    enter(Phase::Bidding);
    auto categories = house_.questions.categories();
    house_.chance.shuffle(categories);
    categories.resize(std::min(categories.size(), categories_on_offer));
    bidding_ = Bidding(std::move(categories));
    next(bidding_time + bidding_grace, [this] { closeBidding(); });

    for (const auto seat : people()) tell(*seat, describeBidding(query("yarvel:iq:broadcast:bidcategory"), *seat));
    for (const auto seat : seats(&Seat::plays)) {
        if (seat->isPerson()) continue;
        duringPhase(house_.chance.between(seconds(3), seconds(12)), [this, seat] { placeRobotBids(*seat); });
    }
}

void PotTable::placeRobotBids(const Seat& seat) {
    Bidding::Bids bids;
    for (auto taps = house_.chance.between(1, 4); taps > 0; --taps) {
        bids[house_.chance.oneOf(bidding_.categories())] += coins_per_tap;
    }
    placeBids(seat, bids);
}

void PotTable::placeBids(const Seat& seat, const Bidding::Bids& bids) {
    bidding_.place(seat.id(), bids, seat.account->coins - ticketFor(seat));
    tellAll(query("yarvel:iq:broadcast:received", {group("bid", {nameOf(seat)})}));
}

Xml PotTable::describeBidding(Xml element, const Seat& viewer) const {
    element.add({{"listlength", bidding_.categories().size()},
                 {"bidvalue", coins_per_tap},
                 {"timeout", std::max<Millis>(timeToNext() - bidding_grace, 0)}});
    for (const auto& category : bidding_.categories()) {
        auto row = group("category", {{"name", category}, {"url", house_.categoryPicture(category)}});
        // A client that rejoins needs its earlier bid, because it subtracts the bid from the coins in the table
        // description.
        if (const auto bid = bidding_.bidOf(viewer.id(), category)) row.add({{"previous_bid_amt", bid}});
        element.add({row});
    }
    return element;
}

// Collects the tickets and the bids. The server must not collect them earlier: during the bidding, the client itself
// subtracts them from the coins that the server reports, so they would be subtracted twice.
void PotTable::closeBidding() {
    enter(Phase::Choosing);
    for (const auto seat : seats(&Seat::plays)) collectStakes(*seat);

    const auto winners = bidding_.winners();
    QuestionWish wish{.count = house_.options.shape.questions};
    auto choice = query("yarvel:iq:broadcast:finalcategory",
                        {{"totalvalue", pot_.coins}, {"listlength", winners.size()}, {"timeout", choosing_time}});
    for (const auto& [category, coins] : winners) {
        wish.categories.push_back(category);
        choice.add({group("category", {{"name", category}, {"amount", coins}})});
    }
    for (const auto seat : people()) tell(*seat, Xml(choice).add({{"money", seat->account->coins}}));
    bidding_ = {};

    drawGame(wish);
    announceMedia();
    next(choosing_time, [this] { ask(0); });
}

void PotTable::drawGame(QuestionWish wish) {
    bool rare = false;
    for (const auto seat : people()) rare |= std::exchange(seat->account->wants_rare_rounds, false);
    wish.film_first = rare;
    drawRounds(wish);
    if (rare) addRareRounds(rounds_, house_);
}

void PotTable::collectStakes(Seat& seat) {
    seat.took_part = true;
    seat.ticket += house_.ledger.stake(*seat.account, pot_, ticketPrice(), "ticket");
    house_.ledger.endow(pot_, housesShare(), "ticket");
    seat.bid += house_.ledger.stake(*seat.account, pot_, bidding_.totalOf(seat.id()), "bid");
}

void PotTable::ask(std::size_t index) {
    enter(Phase::Asking);
    current_ = index;
    round().opens = last_answer_ = now();
    round().closes = now() + (round().isExtra() ? extra_time : index == 0 ? first_question_time : question_time);
    noteAsked(round());
    tellAll(describeRound(query("yarvel:iq:question"), round()));
    for (const auto seat : seats(&Seat::plays)) {
        seat->may_answer_again = false;
        if (!seat->isPerson()) planRobotAnswer(*seat);
    }
    timeTheReveal();
}

// Announces only the first answer of each player, because the client counts these messages to find out whether all have
// answered.
void PotTable::onAnswer(Seat& seat, const Round& round, const std::string& text) {
    const bool first = !seat.answerTo(round);
    if (&round != openRound() || round.isExtra() || !record(seat, round, text)) return;
    if (first) {
        const auto& answer = *seat.answerTo(round);
        const auto player = nameOf(seat).add({{"correct", answer.right}, {"time", answer.time}});
        tellAll(query("yarvel:iq:processanswer", {group("answer", {player})}));
    }
    last_answer_ = now();
    timeTheReveal();
}

void PotTable::onSecondChance(Seat& seat) {
    Table::onSecondChance(seat);
    timeTheReveal();
}

void PotTable::timeTheReveal() {
    // An extra round has no right answer, so the game continues without revealing one.
    if (round().isExtra()) return next(round().closes - now(), [this] { carryOn(); });
    const bool all_answered = std::ranges::all_of(
        contestants(), [this](const Seat* seat) { return seat->answerTo(round()) && !seat->may_answer_again; });
    auto due = round().closes + answer_grace;
    if (all_answered) due = std::min(due, last_answer_ + pause_after_last_answer);
    next(due - now(), [this] { reveal(); });
}

// Returns the players who take part in the current round. A player who has joined during the round takes part only
// after answering the question.
std::vector<Seat*> PotTable::contestants() {
    return seats([this](const Seat& seat) {
        return seat.plays() && (seat.first_round <= round().number || seat.answerTo(round()));
    });
}

void PotTable::reveal() {
    enter(Phase::Revealing);
    const auto judged = contestants();
    dealLetters(round(), judged);
    next(reveal_time, [this] { carryOn(); });
    const auto result = describeReveal(judged);
    for (const auto seat : people()) tellRoundResult(*seat, result);

    for (const auto seat : judged) {
        if (!seat->isPerson()) {
            if (const auto emoticon = house_.robots.emoticon(); !emoticon.empty()) relayChat(*seat, emoticon);
            continue;
        }
        const auto answer = seat->answerTo(round());
        remember(*seat->account, *round().question, answer);
        // Questions that a player misses while offline do not count, so that the player keeps the seat.
        seat->misses = answer || !house_.post.isOnline(*seat->account) ? 0 : seat->misses + 1;
    }
    for (const auto seat : people()) {
        if (seat->misses > most_misses) dismiss(*seat, "You have missed too many questions.");
    }
}

Xml PotTable::describeReveal(const std::vector<Seat*>& judged) {
    const auto fastest = fastestRight(round(), judged);
    auto rows = group("claim");
    for (const auto seat : judged) {
        const auto answer = seat->answerTo(round());
        rows.add({nameOf(*seat).add({{"answercorrect", seat->verdictOn(round())},
                                     {"yarvel", seat->word()},
                                     {"roundwinner", seat == fastest},
                                     {"time", answer ? answer->time : 0}})});
    }
    return query("yarvel:iq:broadcast:roundresult", {rows,
                                                     {"questionid", round().id},
                                                     {"correctans", round().question->right},
                                                     {"fastest", fastest ? fastest->id() : "false"},
                                                     {"time_saved", 0},
                                                     {"survey_next", false}});
}

void PotTable::carryOn() {
    if (playerCount() > 1 && current_ + 1 < rounds_.size()) return ask(current_ + 1);
    finish();
}

std::vector<Seat*> PotTable::ranked() {
    auto players = seats([](const Seat& seat) { return seat.took_part; });
    rank(players);
    return players;
}

void PotTable::payWinners() {
    const auto players = ranked();
    decideOutcomes(players, pot_.coins);
    for (const auto seat : players) {
        house_.ledger.payOut(pot_, *seat->account, seat->outcome.coins, "pot");
        // If all players have left, the best of them still wins. This sends the new balance to the winner.
        if (seat->outcome.coins > 0 && !seat->isHere()) house_.tellMoney(*seat->account);
    }
}

// Gives coins to the second and third place, because the client also shows them a chest, which should not be empty.
void PotTable::consoleRunnersUp() {
    for (const auto seat : ranked()) {
        if (seat->outcome.place == 1 || seat->outcome.trophies == 0) continue;
        seat->outcome.coins = consolation_per_trophy * seat->outcome.trophies;
        house_.ledger.grant(*seat->account, seat->outcome.coins, "prize");
    }
}

void PotTable::finish() {
    enter(Phase::Results);
    payWinners();
    consoleRunnersUp();
    if (people().empty()) return close();
    onFinished();
    next(results_time + way_to_the_lobby, [this] { playAgain(); });
    for (const auto seat : people()) {
        tellResults(*seat);
        if (!seat->ran_out_of_power_ups || !house_.options.notices) continue;
        duringPhase(offer_delay, [this, seat] { sendOffer(house_, *seat->account); });
    }
}

Xml PotTable::resultsFor(Seat& seat) {
    const auto countdown = phase() == Phase::Results ? std::max<Millis>(timeToNext() - way_to_the_lobby, 0) : 0;
    auto rows = ranked();
    if (!seat.took_part) rows.push_back(&seat);
    return describeResults(seat, rows)
        .add({{"timeout", wholeSeconds(countdown)}, {"utc_timeout", countdown ? wholeSeconds(now() + countdown) : 0}});
}

// Keeps the seats of the players who play again. Their clients have returned to the lobby, and wait there for the next
// game without requesting a new seat.
void PotTable::playAgain() {
    for (const auto seat : people()) {
        auto& person = *seat->account;
        person.growEnergy(now());
        if (!seat->stays || !house_.post.isOnline(person) || !person.hasEnergyFor(energyCost())) {
            seat->state = Seat::State::Left;
        }
    }
    if (people().empty()) return close();

    enter(Phase::Gathering);
    rounds_.clear();
    seats_.remove_if([](const Seat& seat) { return !seat.isHere(); });
    for (auto& seat : seats_) seat = {.account = seat.account};
    reopen();
    for (const auto seat : people()) beginSearch(*seat, SeatEntry::Event::PlaysAgain);
    gather();
}

}  // namespace practice
