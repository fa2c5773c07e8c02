/*
 * Runs a quiz game with a common pot as a chain of timed phases: introduction, bidding, choice of
 * categories, then questions and reveals in turn, and finally the results. A step enters its phase
 * and uses scheduleNextStep to set the one that follows, while answers and departures can bring
 * the next reveal forward. Stakes enter the pot in payStakeIntoPot and leave it through payWinners
 * or refundStakes. After the results, the same table gathers the remaining players for another
 * game. Derived tables change prices, limits and preparations by overriding methods.
 */
#include "practice/tables/pot_table.h"

#include <algorithm>
#include <utility>

#include "practice/state/catalogue.h"
#include "practice/tables/extra_rounds.h"
#include "practice/tables/scoring.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr std::int64_t ticket_value = 100;
constexpr std::int64_t coins_per_tap = 50;
constexpr std::int64_t consolation_per_trophy = 50;
constexpr std::size_t categories_on_offer = 6;
constexpr int max_seats = 8;  // including late players
// The limit itself is still allowed. The sixth missed question in a row removes the player.
constexpr int max_consecutive_missed_questions = 5;

// The pace of the game. The clients get some of these times, and show them as countdowns.
constexpr Millis introduction_time = seconds(4);
constexpr Millis bidding_time = seconds(15);
constexpr Millis bidding_grace = seconds(1);
constexpr Millis choosing_time = seconds(6);
constexpr Millis first_answer_time_limit = seconds(17);
constexpr Millis extra_round_duration = seconds(8);
constexpr Millis pause_after_last_answer = seconds(2);
constexpr Millis reveal_time = seconds(5);
constexpr Millis results_time = seconds(15);
constexpr Millis decision_grace = seconds(2);  // for players who decide at the last moment whether to play again
constexpr Millis late_description_delay = seconds(12);
constexpr Millis time_to_accept = seconds(2);

Xml describePlayerName(const Seat& seat) {
    return makeElement("player",
                       {{"playerid", seat.id()}, {"playername", seat.account->name}, {"level", seat.account->level()}});
}

}  // namespace

// Counts everyone present, including those who only watch, so a table can accept more people than
// may play from the start.
bool PotTable::acceptsPlayers() const {
    return phase() != Phase::Results && std::ranges::count_if(seats_, &Seat::isPresent) < max_seats;
}

std::int64_t PotTable::ticketPrice() const { return ticket_value; }

// The server pays the part of the ticket that the player does not. At a free party it adds the
// full 100 coins per player, so the pot is as large as at a table with paid tickets.
std::int64_t PotTable::serverTicketShare() const { return ticket_value - ticketPrice(); }

// A player with 30 coins pays 30 for a ticket of 100, and still takes part.
std::int64_t PotTable::affordableTicketPrice(const Seat& seat) const {
    return std::min(ticketPrice(), seat.account->coins);
}

int PotTable::playerCount() { return static_cast<int>(seatsWhere(&Seat::isPlaying).size()); }

// Until the stakes are collected, a new player can still bid. A player who joins after that, or when the table is full,
// gets the state Late, or Out if the player has already lost.
void PotTable::onPlayerJoining(Seat& seat) {
    // Relies on the order of the phases: those declared before Choosing come before the stakes are
    // collected.
    if (phase() < Phase::Choosing && playerCount() <= maxPlayers()) return;
    seat.state = Seat::State::Late;
    // A late player starts with as many letters as the worst player has, so joining late gives no
    // advantage. With the complete word, the player is out at once.
    seat.penalty_letter_count = std::max(seat.penalty_letter_count, highestPenaltyLetterCount());
    if (seat.penalty_letter_count == std::ssize(penalty_word)) seat.state = Seat::State::Out;
}

void PotTable::onPlayerJoined(Seat& seat) {
    announcePlayer(seat, &seat);
    if (phase() == Phase::Gathering) onWaitingPlayersChanged();
    // Continues a game that startInMiddleOfGame has left waiting without a next step. The exchange
    // clears the flag, so later arrivals do not restart the timer.
    if (seat.isPerson() && std::exchange(waits_for_person_, false))
        scheduleNextStep(reveal_time, [this] { askNextQuestionOrFinishGame(); });
}

void PotTable::announcePlayer(const Seat& seat, const Seat* excluded_seat) {
    sendToAll(describePlayer(makeQuery("yarvel:iq:playeradd", {{"total", seatsWhere(&Seat::isPresent).size()}}), seat),
              excluded_seat);
}

void PotTable::announceAllPlayers() {
    for (const auto seat : seatsWhere(&Seat::isPresent)) announcePlayer(*seat);
}

void PotTable::addInvitedPlayer(const Account& host, Account& invited_player) {
    server_state_.connections.push(host,
                                   makeQuery("yarvel:iq:broadcast:invitationreply",
                                             {{"playerid", invited_player.id}, {"invitation_reply", "accepted"}}),
                                   id());
    addPlayer(invited_player);
}

void PotTable::inviteRobot(const Account& host, Account& robot) {
    if (phase() != Phase::Gathering) return;
    // Both conditions are checked again after the delay, because the places may be taken or the
    // robot may have a seat elsewhere. The lambda keeps references, so both accounts must still
    // exist then.
    scheduleInPhase(time_to_accept, [this, &host, &robot] {
        if (playerCount() < maxPlayers() && !server_state_.robots.is_seated(robot)) addInvitedPlayer(host, robot);
    });
}

Xml PotTable::makePlayerLeftMessage(const Seat& seat) {
    return makeQuery("yarvel:iq:updateseat", {{"leave", seat.id()}});
}

void PotTable::onPlayerLeft(Seat& seat, LeaveMode mode) {
    sendToAll(makePlayerLeftMessage(seat));
    // Takes the bids out before the bidding closes, so that a player who has left does not
    // influence the choice of categories.
    bidding_.withdrawBids(seat.id());
    if (phase() == Phase::Gathering) return onWaitingPlayersChanged();
    if (phase() == Phase::Results || !isGameRunning()) return;

    // If this was the last player present, the pot is paid out at once. This must precede the next
    // lines, which overwrite the outcomes that the payment relies on.
    if (seatsWhere(&Seat::isPresent).empty()) payWinners();
    // The game normally continues after a player has left. So the results that this player receives show the state of
    // the other players, such as "playing", instead of their rank.
    const auto players = rankedSeats();
    for (const auto player : players) player->outcome = {.type = player->stateName()};
    // The leaving player gets the last place. If five players took part, that is position 5.
    seat.outcome = {.position = static_cast<int>(players.size()), .type = "left"};
    if (mode == LeaveMode::WithResult) {
        sendGameResults(seat);
    } else if (seat.took_part) {
        updatePlayerStatistics(seat);
    }
    // The others may have been waiting for this player's answer alone, so the time of the reveal
    // is computed again.
    if (phase() == Phase::Asking) scheduleAnswerReveal();
}

// Returns what the player actually paid, as recorded by payStakeIntoPot. The server's share of the
// tickets is not part of it. Seats of players who have left are included while they are in the
// list.
void PotTable::refundStakes() {
    for (auto& seat : seats_)
        server_state_.ledger.payFromPot(pot_, *seat.account, seat.paid_ticket_coins + seat.paid_bid_coins, "refund");
}

void PotTable::addGameTypeDetails(Xml& table_info, const Seat& viewer) {
    // In a running game, the number of the last round is the number of questions. The size of the
    // list would be too high, because extra rounds repeat a number.
    const auto questions =
        isGameRunning() ? rounds_.back().number : server_state_.options.gameplay.max_questions_per_game;
    table_info.add({{"money", viewer.account->coins},
                    {"maxplayers", maxPlayers()},
                    {"ticketcost", ticketPrice()},
                    {"maxnumofquestions", questions},
                    {"timeout", timeToNextStep()}});
    for (const auto seat : seatsWhere(&Seat::isPresent)) table_info.add({describePlayer(makeElement("player"), *seat)});
    if (phase() == Phase::Bidding) table_info.add({describeBidding(makeElement("categorys"), viewer)});
}

void PotTable::handleRequest(Seat& seat, const Request& request) {
    if (request.topic() == "yarvel:iq:bid") {
        if (phase() != Phase::Bidding || !seat.isPlaying()) return request.refuse("The bidding is closed.");
        request.accept();
        Bidding::Bids bids;
        // The amounts are taken as sent. Bidding::placeBids limits them to the balance and drops
        // unknown categories. If a category appears twice, the later amount counts.
        for (const auto& bid : request.content().children) bids[bid["category"].text] = parseNumber(bid["amount"].text);
        placeBids(seat, bids);
    } else if (request.topic() == "yarvel:iq:activatepartyjoin") {
        request.accept();
        handleJoinDecision(seat, request.text("activate") == "true");
    } else {
        Table::handleRequest(seat, request);
    }
}

void PotTable::handleJoinDecision(Seat& seat, bool wants_to_play) {
    const bool undecided = seat.state == Seat::State::Late || seat.state == Seat::State::Watching;
    // Players who are already playing or are out cannot change their state here.
    if (undecided && phase() != Phase::Results) {
        seat.state = wants_to_play ? Seat::State::Playing : Seat::State::Watching;
        if (wants_to_play) seat.penalty_letter_count = std::max(seat.penalty_letter_count, highestPenaltyLetterCount());
        if (wants_to_play && isGameRunning()) {
            // While the categories are being chosen, no question has been asked, so the first one
            // counts. Someone who joins during question 4 is scored from question 5, unless they
            // still answer question 4, as contestants shows.
            seat.first_scored_round = currentRound().number + (phase() == Phase::Choosing ? 0 : 1);
            // The bids were cleared when the bidding closed, so a late player pays for the ticket
            // alone.
            payStakeIntoPot(seat);
            server_state_.sendCoinsEnergyAndLevel(*seat.account);
        }
    }
    // A refusal is not announced. A wish to play is, even if the state did not change, and
    // "activate" then tells whether the player is really playing.
    if (!wants_to_play) return;
    sendToAll(makeQuery("yarvel:iq:broadcast:activatepartyjoin", {{"player", seat.id()},
                                                                  {"activate", seat.isPlaying()},
                                                                  {"player_state", seat.stateName()},
                                                                  {"money", seat.account->coins},
                                                                  {"worststring", seat.penaltyLetters()}}));
}

void PotTable::startGame() {
    enterPhase(Phase::Introducing);
    auto players = makeElement("players");
    std::int64_t tickets = 0;
    for (const auto seat : seatsWhere(&Seat::isPlaying)) {
        players.add({makeElement("player", {{"playerid", seat->id()}, {"ticketcost", affordableTicketPrice(*seat)}})});
        // A preview of the pot, since nothing is collected until closeBidding. With a ticket price
        // of 100, three players with enough coins and one with 30 give 330.
        tickets += affordableTicketPrice(*seat) + serverTicketShare();
    }
    sendToAll(makeQuery("yarvel:iq:broadcast:gameinfo",
                        {{"dmaxplayers", playerCount()},
                         {"maxplayers", maxPlayers()},
                         {"timeout", introduction_time},
                         {"maxnumofquestions", server_state_.options.gameplay.max_questions_per_game},
                         {"ticketcost", ticketPrice()},
                         {"totalpot", tickets},
                         players}));
    scheduleNextStep(introduction_time, [this] { openBidding(); });
}

void PotTable::startInMiddleOfGame() {
    constexpr int played = 3;
    createRounds({.count = played + server_state_.options.gameplay.max_questions_per_game});
    // The third round counts as the current one, at index 2, or the last round if there are fewer.
    // The next question then follows it.
    current_round_index_ = std::min<std::size_t>(played, rounds_.size()) - 1;
    int letters = 0;
    for (auto& seat : seats_) {
        payStakeIntoPot(seat);
        // The letters go 0, 1, 2 and then start again at 0, so three robots have different
        // numbers.
        seat.penalty_letter_count = letters++ % played;
    }
    // If this option is set, there is a 50 % chance that one player has already lost.
    if (server_state_.options.creates_parties_in_rare_states && server_state_.random.trueWithProbability(0.5)) {
        seats_.back().penalty_letter_count = std::ssize(penalty_word);
        seats_.back().state = Seat::State::Out;
    }
    // No next step is scheduled. The game stands still in this phase until onPlayerJoined sees a
    // person.
    enterPhase(Phase::Revealing);
    waits_for_person_ = true;
}

void PotTable::openBidding() {
    enterPhase(Phase::Bidding);
    auto categories = server_state_.question_pool.categories();
    // Shuffled before the list is cut, so the six offered categories differ from game to game. The
    // order also decides between equal bids.
    server_state_.random.shuffle(categories);
    categories.resize(std::min(categories.size(), categories_on_offer));
    bidding_ = Bidding(std::move(categories));
    // Closes one second later than the clients are told, so that bids sent at the last moment
    // still arrive.
    scheduleNextStep(bidding_time + bidding_grace, [this] { closeBidding(); });

    for (const auto seat : seatsOfPeople())
        sendToPlayer(*seat, describeBidding(makeQuery("yarvel:iq:broadcast:bidcategory"), *seat));
    for (const auto seat : seatsWhere(&Seat::isPlaying)) {
        if (seat->isPerson()) continue;
        // The latest robot bids after 12 seconds, before the bidding closes. The delays differ, so
        // the robots do not all bid at once.
        scheduleInPhase(server_state_.random.between(seconds(3), seconds(12)), [this, seat] { placeRobotBids(*seat); });
    }
}

void PotTable::placeRobotBids(const Seat& seat) {
    Bidding::Bids bids;
    for (auto taps = server_state_.random.between(1, 4); taps > 0; --taps) {
        // Several taps can hit the same category and then add up. Three taps might give 100 on one
        // category and 50 on another.
        bids[server_state_.random.pickOne(bidding_.categories())] += coins_per_tap;
    }
    placeBids(seat, bids);
}

void PotTable::placeBids(const Seat& seat, const Bidding::Bids& bids) {
    // Reserves the ticket before the bids. With 250 coins and a ticket of 100, at most 150 can be
    // bid. The broadcast names the player but not the bids.
    bidding_.placeBids(seat.id(), bids, seat.account->coins - affordableTicketPrice(seat));
    sendToAll(makeQuery("yarvel:iq:broadcast:received", {makeElement("bid", {describePlayerName(seat)})}));
}

Xml PotTable::describeBidding(Xml element, const Seat& viewer) const {
    // The countdown leaves out the grace second and stops at 0 during it.
    element.add({{"listlength", bidding_.categories().size()},
                 {"bidvalue", coins_per_tap},
                 {"timeout", std::max<Millis>(timeToNextStep() - bidding_grace, 0)}});
    for (const auto& category : bidding_.categories()) {
        auto row = makeElement("category", {{"name", category}, {"url", server_state_.categoryPictureUrl(category)}});
        // A client that rejoins needs its earlier bid, because it subtracts the bid from the coins in the table
        // description.
        if (const auto bid = bidding_.bidOf(viewer.id(), category)) row.add({{"previous_bid_amt", bid}});
        element.add({row});
    }
    return element;
}

// Also collects the tickets and the bids. The server must not collect them earlier: during the bidding, the client
// itself subtracts them from the coins that the server reports, so they would be subtracted twice.
void PotTable::closeBidding() {
    enterPhase(Phase::Choosing);
    // The stakes must be collected while the bids still exist, and before the message is made,
    // because it reports the total of the pot.
    for (const auto seat : seatsWhere(&Seat::isPlaying)) payStakeIntoPot(*seat);

    const auto winners = bidding_.winningCategories();
    QuestionPreferences preferences{.count = server_state_.options.gameplay.max_questions_per_game};
    auto choice = makeQuery("yarvel:iq:broadcast:finalcategory",
                            {{"totalvalue", pot_.coins}, {"listlength", winners.size()}, {"timeout", choosing_time}});
    for (const auto& [category, coins] : winners) {
        preferences.categories.push_back(category);
        choice.add({makeElement("category", {{"name", category}, {"amount", coins}})});
    }
    // Each person gets a copy of the message with their own balance added. The common message
    // itself stays unchanged.
    for (const auto seat : seatsOfPeople()) sendToPlayer(*seat, Xml(choice).add({{"money", seat->account->coins}}));
    // From here on, totalBidOf returns 0, so someone who joins later is not charged for an old
    // bid.
    bidding_ = {};

    createGameRounds(preferences);
    sendQuestionPictureUrls();
    scheduleNextStep(choosing_time, [this] { askQuestion(0); });
}

void PotTable::createGameRounds(QuestionPreferences preferences) {
    bool rare = false;
    // The operator evaluates the exchange for each person, so the requests of all seated people
    // are used up, even after the first one was found.
    for (const auto seat : seatsOfPeople()) rare |= std::exchange(seat->account->wants_extra_rounds, false);
    preferences.starts_with_video = rare;
    createRounds(preferences);
    if (rare) addExtraRounds(rounds_, server_state_);
}

void PotTable::payStakeIntoPot(Seat& seat) {
    // Marks the player for the ranking, which also includes those who leave later. The amounts
    // really paid are added to the seat, so that refundStakes can return them.
    seat.took_part = true;
    seat.paid_ticket_coins += server_state_.ledger.payIntoPot(*seat.account, pot_, ticketPrice(), "ticket");
    server_state_.ledger.addToPot(pot_, serverTicketShare(), "ticket");
    seat.paid_bid_coins += server_state_.ledger.payIntoPot(*seat.account, pot_, bidding_.totalBidOf(seat.id()), "bid");
}

void PotTable::askQuestion(std::size_t index) {
    enterPhase(Phase::Asking);
    current_round_index_ = index;
    // The time of the last answer starts at the opening, so it does not refer to the previous
    // question while nobody has answered.
    currentRound().opening_time = last_answer_time_ = now();
    currentRound().closing_time = now() + timeLimitOf(currentRound());
    recordAskedQuestion(currentRound());
    sendCurrentQuestion();
    for (const auto seat : seatsWhere(&Seat::isPlaying)) {
        // A second chance that was left over from the previous question must not delay this
        // reveal.
        seat->may_answer_again = false;
        if (!seat->isPerson()) scheduleRobotAnswer(*seat);
    }
    scheduleAnswerReveal();
}

void PotTable::sendCurrentQuestion() { sendToAll(describeRound(makeQuery("yarvel:iq:question"), currentRound())); }

Millis PotTable::timeLimitOf(const Round& round) const {
    if (round.isExtra()) return extra_round_duration;
    return round.number == 1 ? first_answer_time_limit : answer_time_limit;
}

// Announces only the first answer of each player to a question, and not the one after a second chance.
void PotTable::onAnswer(Seat& seat, const Round& round, const std::string& text) {
    // Must be determined before recordAnswer, which stores the answer.
    const bool first = !seat.answerTo(round);
    // Drops answers to a round other than the open one, answers to extra rounds, and those that
    // recordAnswer rejects. None of them affects the time of the reveal.
    if (&round != answerableRound() || round.isExtra() || !recordAnswer(seat, round, text)) return;
    if (first) {
        const auto& answer = *seat.answerTo(round);
        const auto player = describePlayerName(seat).add({{"correct", answer.is_right}, {"time", answer.duration}});
        sendToAll(makeQuery("yarvel:iq:processanswer", {makeElement("answer", {player})}));
    }
    last_answer_time_ = now();
    scheduleAnswerReveal();
}

void PotTable::onSecondChanceUsed(Seat& seat) {
    Table::onSecondChanceUsed(seat);
    // The player may now answer again, so a reveal that was due shortly after the last answer has
    // to be computed anew.
    scheduleAnswerReveal();
}

void PotTable::scheduleAnswerReveal() {
    // An extra round has no right answer, so the game continues without revealing one.
    if (currentRound().isExtra())
        return scheduleNextStep(currentRound().closing_time - now(), [this] { askNextQuestionOrFinishGame(); });
    const bool all_answered = std::ranges::all_of(
        contestants(), [this](const Seat* seat) { return seat->answerTo(currentRound()) && !seat->may_answer_again; });
    auto due = currentRound().closing_time + answer_grace_period;
    // If the last missing answer comes after 6 seconds, the reveal follows at 8, instead of at the
    // end of the time limit and the grace period.
    if (all_answered) due = std::min(due, last_answer_time_ + pause_after_last_answer);
    scheduleNextStep(due - now(), [this] { revealAnswer(); });
}

// Returns the players who take part in the current round. A player who has joined during the round takes part only
// after answering the question.
std::vector<Seat*> PotTable::contestants() {
    return seatsWhere([this](const Seat& seat) {
        return seat.isPlaying() && (seat.first_scored_round <= currentRound().number || seat.answerTo(currentRound()));
    });
}

void PotTable::revealAnswer() {
    enterPhase(Phase::Revealing);
    // Fixed before the letters are assigned. A player who gets the last letter now would otherwise
    // drop out of contestants and be missing from the result of this round.
    const auto judged_seats = contestants();
    assignPenaltyLetters(currentRound(), judged_seats);
    scheduleNextStep(timeToNextQuestion(), [this] { askNextQuestionOrFinishGame(); });
    const auto result = makeRoundResultMessage(judged_seats);
    for (const auto seat : seatsOfPeople()) sendRoundResult(*seat, result);
    onAnswerRevealed();

    for (const auto seat : judged_seats) {
        if (!seat->isPerson()) {
            if (const auto emoticon = server_state_.robots.randomEmoticon(); !emoticon.empty())
                relayChatMessage(*seat, emoticon);
            continue;
        }
        const auto answer = seat->answerTo(currentRound());
        // The histories and missed questions concern people only, so robots have been skipped
        // above.
        updateQuestionHistory(*seat->account, *currentRound().question, answer);
        // The count begins again while a player is offline, so that the player keeps the seat.
        seat->consecutive_missed_questions =
            answer || !server_state_.connections.isOnline(*seat->account) ? 0 : seat->consecutive_missed_questions + 1;
    }
    // Removes players in a separate loop, after the bookkeeping for this round is finished for
    // everyone.
    for (const auto seat : seatsOfPeople()) {
        if (seat->consecutive_missed_questions > max_consecutive_missed_questions)
            removePlayer(*seat, "You have missed too many questions.");
    }
}

Millis PotTable::timeToNextQuestion() const { return reveal_time; }

bool PotTable::isSurveyNext() const {
    return current_round_index_ + 1 < rounds_.size() && rounds_[current_round_index_ + 1].extra_round_kind == "survey";
}

Xml PotTable::makeRoundResultMessage(const std::vector<Seat*>& contestants) {
    // May be null if nobody was right. The message then says "false" instead of an id, and no row
    // is marked as the winner.
    const auto fastest = findFastestRightAnswer(currentRound(), contestants);
    auto rows = makeElement("claim");
    for (const auto seat : contestants) {
        const auto answer = seat->answerTo(currentRound());
        rows.add({describePlayerName(*seat).add({{"answercorrect", seat->answerStatus(currentRound())},
                                                 {"yarvel", seat->penaltyLetters()},
                                                 {"roundwinner", seat == fastest},
                                                 {"time", answer ? answer->duration : 0}})});
    }
    return makeQuery("yarvel:iq:broadcast:roundresult", {rows,
                                                         {"questionid", currentRound().id},
                                                         {"correctans", currentRound().question->right_answer},
                                                         {"fastest", fastest ? fastest->id() : "false"},
                                                         {"time_saved", 0},
                                                         {"survey_next", isSurveyNext()}});
}

void PotTable::askNextQuestionOrFinishGame() {
    // With one player left, the game ends even if there are more questions. Watching and late
    // players do not count, because playerCount looks at those who are playing.
    if (playerCount() > 1 && current_round_index_ + 1 < rounds_.size()) return askQuestion(current_round_index_ + 1);
    finishGame();
}

std::vector<Seat*> PotTable::rankedSeats() {
    // Includes players who have left or are out, as long as they paid a stake. Those who only
    // watched are not ranked.
    auto players = seatsWhere([](const Seat& seat) { return seat.took_part; });
    sortByRank(players);
    return players;
}

void PotTable::payWinners() {
    const auto players = rankedSeats();
    assignOutcomes(players, pot_.coins);
    for (const auto seat : players) {
        // The outcomes must be assigned first, because they hold the coins that each player
        // receives from the pot.
        server_state_.ledger.payFromPot(pot_, *seat->account, seat->outcome.coins, "pot");
        // If all players have left, the best of them still wins. This sends the new balance to the winner.
        if (seat->outcome.coins > 0 && !seat->isPresent()) server_state_.sendCoinsEnergyAndLevel(*seat->account);
    }
}

// Gives coins to the players in second and third place who are still playing.
void PotTable::payConsolationPrizes() {
    for (const auto seat : rankedSeats()) {
        // Skips the first place, whose outcome already holds the coins from the pot. A player with
        // 2 trophies gets 100 coins, which the server grants in addition to the pot.
        if (seat->outcome.position == 1 || seat->outcome.trophies == 0) continue;
        seat->outcome.coins = consolation_per_trophy * seat->outcome.trophies;
        server_state_.ledger.grant(*seat->account, seat->outcome.coins, "prize");
    }
}

void PotTable::finishGame() {
    enterPhase(Phase::Results);
    payWinners();
    payConsolationPrizes();
    // The winners are paid before the table closes, so robots that finish a game alone are settled
    // too.
    if (seatsOfPeople().empty()) return close();
    onGameFinished();
    // Set before the results are sent, because their countdown is derived from the time to the
    // next step.
    scheduleNextStep(results_time + decision_grace, [this] { openTableForNextGame(); });
    for (const auto seat : seatsOfPeople()) {
        sendGameResults(*seat);
        if (seat->ran_out_of_power_ups && server_state_.options.sends_automatic_notifications)
            sendSpecialOffer(server_state_, *seat->account);
    }
}

Xml PotTable::makeGameResultMessage(Seat& seat) {
    // Right after the game, 17 seconds remain and the client is told 15. Someone who leaves in the
    // middle of a game gets 0, which stands for no countdown.
    const auto countdown = phase() == Phase::Results ? std::max<Millis>(timeToNextStep() - decision_grace, 0) : 0;
    auto rows = rankedSeats();
    // A person who only watched is not ranked, but their own results still need a row for them.
    if (!seat.took_part) rows.push_back(&seat);
    return describeResults(seat, rows)
        .add({{"timeout", wholeSeconds(countdown)}, {"utc_timeout", countdown ? wholeSeconds(now() + countdown) : 0}});
}

// Keeps the seats of the players who play again. Their clients have returned to the lobby, and wait there for the next
// game without requesting a new seat.
void PotTable::openTableForNextGame() {
    for (const auto seat : seatsOfPeople()) {
        auto& person = *seat->account;
        // Energy that has grown back during the game counts for the next one, so it is updated
        // before the check.
        person.updateEnergy(now());
        if (!seat->stays_for_next_game || !server_state_.connections.isOnline(person) ||
            !person.hasEnergyFor(energyCost())) {
            // Marks the seat first. The list is cleaned further down, so seats are not removed
            // while this loop still uses them.
            seat->state = Seat::State::Left;
        }
    }
    if (seatsOfPeople().empty()) return close();

    enterPhase(Phase::Gathering);
    rounds_.clear();
    seats_.remove_if([](const Seat& seat) { return !seat.isPresent(); });
    // Starts with a fresh seat that keeps nothing but the account. Letters, payments, the state
    // and the decision to stay are back at their defaults.
    for (auto& seat : seats_) seat = {.account = seat.account};
    const bool is_late = server_state_.options.variant.returns_only_to_running_games;
    // The delay belongs to the gathering phase. Without the option it is 0, but the rest still
    // runs as a scheduled step.
    scheduleInPhase(is_late ? late_description_delay : 0, [this] { startWaitingForNextGame(); });
}

void PotTable::startWaitingForNextGame() {
    // Comes first, so that a derived table can set up the new game, such as its owner and
    // countdown, before the seats are confirmed to the clients.
    prepareNextGame();
    pot_.table = id();  // may be new
    for (const auto seat : seatsOfPeople()) confirmSeat(*seat, SeatEvent::Kind::PlaysAgain);
    onWaitingPlayersChanged();
}

}  // namespace practice
