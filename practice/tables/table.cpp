/*
 * Runs what the kinds of table have in common: seating players, passing their requests on, timing
 * the phases and building the messages. A request goes through handleRequest() and handleAnswer()
 * to the onAnswer() of the derived class, which can store the answer with recordAnswer(). Delayed
 * work depends on two tokens, one for the phase and one for the next step, and lapses when its
 * token is replaced. The seats are in a list, so pointers to them stay valid while others join or
 * leave. Pointers to rounds last only until createRounds() runs again.
 */
#include "practice/tables/table.h"

#include <algorithm>
#include <utility>

#include "practice/state/achievements.h"
#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr double right_poll_probability = 0.85;
constexpr int max_question_list_length = 10;
constexpr int min_robot_coins = 2000;

// Only the lifetime of the token matters. Its value is not read.
std::shared_ptr<void> newTimerToken() { return std::make_shared<bool>(); }

}  // namespace

Table::Table(ServerState& state, std::string type)
    : server_state_(state), game_type_(std::move(type)), phase_timer_token_(newTimerToken()) {
    assignNewId();
}

void Table::assignNewId() { id_ = game_type_ + "-" + server_state_.createId() + "@" + game_domain; }

// In the phases Introducing and Choosing, returns the name of a state in which the client waits for the categories or
// the next question.
std::string Table::stateName() const {
    // The index is the value of Phase, so the names must follow the order of that enum.
    constexpr const char* names[] = {"wait_for_players", "bid_on_category",          "broadcast_bid", "ask_question",
                                     "handle_answers",   "handle_question_feedback", "results"};
    return names[static_cast<int>(phase_)];
}

// The pointer refers to an element of rounds_. recordAnswer() compares its address to recognize
// the open round.
const Round* Table::answerableRound() const {
    return phase_ == Phase::Asking ? &rounds_[current_round_index_] : nullptr;
}

Seat* Table::seatOf(const Account& account) {
    for (auto& seat : seats_) {
        // Once the game has begun, the seats of players who left stay in the list, so a matching
        // account is not enough.
        if (seat.account == &account && seat.isPresent()) return &seat;
    }
    return nullptr;
}

std::vector<std::string> Table::otherPlayerIds(const Account& account) const {
    std::vector<std::string> ids;
    for (const auto& seat : seats_) {
        if (seat.account != &account && seat.isPresent()) ids.push_back(seat.id());
    }
    return ids;
}

int Table::highestPenaltyLetterCount() const {
    int worst = 0;
    for (const auto& seat : seats_) worst = std::max(worst, seat.isPlaying() ? seat.penalty_letter_count : 0);
    return worst;
}

void Table::addPlayer(Account& account) {
    // Tops up a robot before it sits down, so that the hooks for joining already see the result.
    if (account.isRobot() && account.coins < min_robot_coins)
        server_state_.ledger.grant(account, min_robot_coins, "allowance");
    // Also finds the seat of a player who has left, so that an account does not get two seats in
    // the list.
    auto seat = std::ranges::find(seats_, &account, &Seat::account);
    if (seat == seats_.end()) seat = seats_.emplace(seat);
    // A player who left and sits down again gets a new seat, but keeps the penalty letters and the coins paid into the
    // pot.
    *seat = {.account = &account,
             .penalty_letter_count = seat->penalty_letter_count,
             .paid_ticket_coins = seat->paid_ticket_coins,
             .paid_bid_coins = seat->paid_bid_coins};
    // The order matters: this hook runs before the energy is taken and the table description is
    // sent, and onPlayerJoined() runs after both.
    onPlayerJoining(*seat);
    if (seat->isPerson()) {
        // Brings the energy up to date before confirmSeat() spends some of it.
        account.updateEnergy(now());
        confirmSeat(*seat, SeatEvent::Kind::SatDown);
    }
    onPlayerJoined(*seat);
}

void Table::confirmSeat(Seat& seat, SeatEvent::Kind kind) {
    // Keeps the amount that was really taken, because freeSeat() may have to give it back.
    seat.paid_energy = seat.account->spendEnergy(energyCost());
    server_state_.recordSeatEvent(*seat.account, id_, kind, seat.paid_energy);
    server_state_.sendCoinsEnergyAndLevel(*seat.account);
    sendTableInfo(seat);
}

void Table::addRobot() { addPlayer(server_state_.robots.findOrCreateIdleRobot()); }

void Table::handleRejoin(Seat& seat) {
    // The table description comes first, so that the client knows the table before it gets a
    // result or a message from the derived class.
    sendTableInfo(seat);
    if (phase_ == Phase::Results) sendToPlayer(seat, makeGameResultMessage(seat));
    onPlayerRejoined(seat);
}

void Table::freeSeat(Seat& seat, LeaveMode mode) {
    // Robots count as other players here, so a person who leaves a robot behind gets no refund.
    // Setting paid_energy to 0 prevents a second refund for the same seat.
    if (phase_ == Phase::Gathering && seat.paid_energy > 0 && otherPlayerIds(*seat.account).empty()) {
        // Refunds the energy, because there is no other player.
        seat.account->energy += std::exchange(seat.paid_energy, 0);
        server_state_.sendCoinsEnergyAndLevel(*seat.account);
    }
    // Must precede onPlayerLeft(), so that the hook no longer finds this seat among those present.
    seat.state = Seat::State::Left;
    onPlayerLeft(seat, mode);
    // Before the game, the seat is deleted here, and the reference to it must not be used
    // afterwards. Later, it stays in the list for the ranking. The phase is read again because the
    // hook may have changed it.
    if (phase_ == Phase::Gathering) seats_.remove_if([](const Seat& other_seat) { return !other_seat.isPresent(); });
    if (!seatsOfPeople().empty()) return;
    // With no people left, the table closes if the game is over or the robots are gone too. A
    // running game with robots continues.
    if (phase_ == Phase::Results || seatsWhere(&Seat::isPresent).empty()) return close();
    // Entering the same phase again cancels its timers, so that the robots wait for the next person.
    if (phase_ == Phase::Gathering) enterPhase(phase_);
}

void Table::removePlayer(Seat& seat, std::string_view reason) {
    auto update = makeQuery("yarvel:iq:tableupdate");
    // The message must be sent before freeSeat(), which may delete the seat.
    sendToPlayer(seat, reason.empty() ? update.addMarkup("<kill/>") : update.add({{"kill", reason}}));
    freeSeat(seat, LeaveMode::WithoutResult);
}

void Table::handleRequest(Seat& seat, const Request& request) {
    const auto& topic = request.topic();
    if (topic == "yarvel:iq:answer") {
        // Confirms receipt even if handleAnswer() then ignores the answer.
        request.accept({{"answer", request.text("answer")}});
        handleAnswer(seat, request.text("id"), request.text("answer"));
    } else if (topic == "yarvel:iq:offlineanswerslist") {
        request.accept();
        // Each answer in the list passes the same checks as a single one, so one that is ignored
        // does not stop the rest.
        for (const auto& data : request.content().children) {
            handleAnswer(seat, data["question_id"].text, data["answer"].text);
        }
    } else if (topic == "yarvel:iq:notifypowerupused") {
        usePowerUp(seat, request);
    } else if (topic == "yarvel:iq:nextround") {
        request.accept();
        // Counts only while the results are shown. The last request decides, and any state other
        // than "online" withdraws the wish to stay.
        if (phase_ == Phase::Results) seat.stays_for_next_game = request.text("player_state") == "online";
    } else {
        request.accept();
    }
}

void Table::handleAnswer(Seat& seat, const std::string& question_id, const std::string& text) {
    const auto round = std::ranges::find(rounds_, question_id, &Round::id);
    // Ignores unknown question ids, players who are not playing, and answers outside the phases
    // Choosing to Revealing. The round need not be the current one, so onAnswer() must expect
    // earlier and later rounds too.
    if (round != rounds_.end() && seat.isPlaying() && isGameRunning()) onAnswer(seat, *round, text);
}

void Table::scheduleRobotAnswer(Seat& seat) {
    const auto delay = server_state_.robots.randomAnswerTime();
    const auto answer = server_state_.robots.chooseAnswer(*currentRound().question);
    // The answer is chosen now, but the round is looked up when the timer fires. Both belong
    // together as long as a change of round goes along with enterPhase(), which cancels this
    // timer.
    scheduleInPhase(delay, [this, &seat, answer] { onAnswer(seat, currentRound(), answer); });
}

bool Table::recordAnswer(Seat& seat, const Round& round, const std::string& text) {
    // A second answer needs an unused second chance and the open round. The comparison is by
    // address, so the caller must pass the element of rounds_, not a copy.
    if (seat.answerTo(round) && !(seat.may_answer_again && &round == answerableRound())) return false;
    seat.may_answer_again = false;
    // Limits the time to the answer period. If a round is open from second 10 to 25, an answer at
    // second 26 counts as 15 seconds, and one at second 9 as 0.
    const auto taken = std::max<Millis>(std::min(now(), round.closing_time) - round.opening_time, 0);
    // Replaces the first answer after a second chance. The time still runs from the opening of the
    // round, so it includes the first attempt.
    seat.answers[round.number] = {.text = text, .is_right = text == round.question->right_answer, .duration = taken};
    return true;
}

void Table::usePowerUp(Seat& seat, const Request& request) {
    const auto& kind = request.text("id");
    const auto owned = seat.account->power_ups.find(kind);
    if (owned == seat.account->power_ups.end() || owned->second < 1) return request.refuse("You have none left.");
    request.accept({{"id", kind}});
    // Remembers that the last one was used during this game, even if the player gets more later.
    if (--owned->second == 0) seat.ran_out_of_power_ups = true;
    server_state_.sendPowerUps(*seat.account);
    // answerableRound() is checked first because currentRound() needs an existing round, and
    // rounds_ may still be empty.
    if (kind == second_chance && answerableRound() && seat.answerTo(currentRound())) onSecondChanceUsed(seat);
}

void Table::relayChatMessage(const Seat& sender, std::string_view text) {
    for (const auto seat : seatsOfPeople()) {
        if (seat != &sender)
            server_state_.connections.sendChatMessage(*seat->account, id_ + "/" + sender.account->user(), text);
    }
}

void Table::enterPhase(Phase phase) {
    phase_ = phase;
    // Dropping the old token makes the weak pointers in the waiting timers expire, so their tasks
    // do nothing when they fire.
    phase_timer_token_ = newTimerToken();
    next_step_timer_token_.reset();
    next_step_time_ = 0;
}

void Table::scheduleNextStep(Millis delay, std::function<void()> task) {
    // Only the latest step survives: if one is scheduled in 5 seconds and then another in 2, the
    // first finds its token expired.
    next_step_timer_token_ = newTimerToken();
    next_step_time_ = now() + delay;
    // The task needs both tokens: this one for the step, and the one that scheduleInPhase()
    // checks. A shared pointer here would keep the token alive and defeat the cancellation.
    scheduleInPhase(delay, [token = std::weak_ptr(next_step_timer_token_), task = std::move(task)] {
        if (!token.expired()) task();
    });
}

void Table::scheduleInPhase(Millis delay, std::function<void()> task) {
    server_state_.scheduler.runAfter(delay, [this, token = std::weak_ptr(phase_timer_token_), task = std::move(task)] {
        // The token must be checked first. It also expires when the table is destroyed, and then
        // is_closed_ must not be read through the dangling pointer.
        if (!token.expired() && !is_closed_) task();
    });
}

// Returns 0 if no step is scheduled or its time has passed.
Millis Table::timeToNextStep() const { return std::max<Millis>(next_step_time_ - now(), 0); }

// The pointers stay valid until freeSeat() deletes the seat, so do not keep them beyond a
// departure.
std::vector<Seat*> Table::seatsWhere(const std::function<bool(const Seat&)>& condition) {
    std::vector<Seat*> found;
    for (auto& seat : seats_) {
        if (condition(seat)) found.push_back(&seat);
    }
    return found;
}

std::vector<Seat*> Table::seatsOfPeople() {
    return seatsWhere([](const Seat& seat) { return seat.isPerson() && seat.isPresent(); });
}

int Table::questionListLength() const {
    return std::min(max_question_list_length, server_state_.options.gameplay.max_questions_per_game);
}

void Table::createRounds(QuestionPreferences preferences) {
    // The server's setting replaces any kinds that the caller has chosen.
    preferences.question_kinds = server_state_.options.gameplay.question_kinds;
    // Avoids questions that any account has had recently, because it is not always known yet who will play.
    for (const auto& [id, player] : server_state_.accounts.all()) {
        // Keeps the latest time for each question. If one player had it at time 100 and another at
        // 300, 300 counts.
        for (const auto& [key, time] : player.question_last_asked_times)
            preferences.question_last_asked_times[key] = std::max(preferences.question_last_asked_times[key], time);
    }
    // Invalidates all pointers and references to earlier rounds.
    rounds_.clear();
    current_round_index_ = 0;
    for (const auto question : server_state_.question_pool.pickQuestions(preferences, server_state_.random)) {
        // Copies the wrong answers, because the question itself must keep its order. The shuffle
        // then puts the right answer in a random place.
        auto options = question->wrong_answers;
        options.push_back(question->right_answer);
        server_state_.random.shuffle(options);
        // The poll is decided once for each round, so all players see the same result. It is right
        // in 85 of 100 cases on average, and otherwise names a random wrong answer.
        const bool public_knows = server_state_.random.trueWithProbability(right_poll_probability);
        // The size is read before the element is added, so the numbers start at 1. The opening and
        // closing times stay 0 and must be set before the round is asked.
        rounds_.push_back({
            .question = question,
            .id = server_state_.createId(),
            .number = static_cast<int>(rounds_.size()) + 1,
            .options = std::move(options),
            .public_poll_answer =
                public_knows ? question->right_answer : server_state_.random.pickOne(question->wrong_answers),
        });
    }
}

void Table::recordAskedQuestion(const Round& round) {
    // createRounds() reads these times to avoid recent questions in later games.
    for (const auto seat : seatsOfPeople()) seat->account->question_last_asked_times[round.question->key] = now();
}

void Table::sendToPlayer(const Seat& seat, const Xml& query) {
    server_state_.connections.push(*seat.account, query, id_);
}

void Table::sendToAll(const Xml& query, const Seat* excluded_seat) {
    // Robots have no client, so they are left out.
    for (const auto seat : seatsOfPeople()) {
        if (seat != excluded_seat) sendToPlayer(*seat, query);
    }
}

void Table::sendTableInfo(const Seat& seat) {
    auto& person = *seat.account;
    // The flag suppresses a single description and is cleared at once, so the next one is sent
    // again.
    if (std::exchange(person.skips_next_table_info, false)) return;
    // The name is the part of the id before the "@". The player count includes robots.
    auto info = makeQuery("yarvel:iq:tableinfo", {{"name", id_.substr(0, id_.find('@'))},
                                                  {"type", game_type_},
                                                  {"tablestate", stateName()},
                                                  {"playercount", seatsWhere(&Seat::isPresent).size()},
                                                  {"energy", person.energy}});
    for (const auto& kind : power_up_kinds) {
        info.add({makeElement("powerup", {{"id", kind}, {"enable", true}, {"count", person.power_ups[kind]}})});
    }
    // Only in these phases is a question on display. A returning client gets the full length of
    // the round here, and the remaining time from describeRound().
    if (phase_ == Phase::Asking || phase_ == Phase::Revealing) {
        info.add({describeRound(
            makeElement("question", {{"totaltimeout", currentRound().closing_time - currentRound().opening_time}}),
            currentRound())});
    }
    addGameTypeDetails(info, seat);
    sendToPlayer(seat, info);
}

void Table::sendRoundResult(Seat& seat, const Xml& result) {
    // After the last round no further question follows, so its result is not delayed.
    const bool is_last = current_round_index_ + 1 == rounds_.size();
    // Reading the setting also resets it, so a late or double delivery applies to one result only.
    const auto delivery =
        is_last ? Seat::ResultDelivery::OnTime : std::exchange(seat.next_result_delivery, Seat::ResultDelivery::OnTime);
    // Twice passes both this check and the next one, so the result goes out now and again later.
    if (delivery != Seat::ResultDelivery::Late) sendToPlayer(seat, result);
    if (delivery == Seat::ResultDelivery::OnTime) return;
    // Sends the delayed result when the next question is probably visible, but hardly anybody has answered it.
    const auto delay = timeToNextStep() + server_state_.random.between(seconds(0.3), seconds(1.5));
    // Uses the scheduler directly, because scheduleInPhase() would drop the result when the next
    // question changes the phase. The task holds copies of the result and the table id instead of
    // the table, which may be gone by then.
    server_state_.scheduler.runAfter(delay, [&connections = server_state_.connections, &person = *seat.account, result,
                                             table = id_] { connections.push(person, result, table); });
}

void Table::sendQuestionPictureUrls() {
    auto links = makeQuery("yarvel:iq:imagelink");
    bool any = false;
    for (const auto& round : rounds_) {
        const auto& question = *round.question;
        // Announces only questions with a PNG picture. A video is added to such an entry, but does
        // not get one of its own.
        if (!question.media_file.ends_with(".png")) continue;
        const auto url = server_state_.artUrl(question.media_file);
        auto link = makeElement("questionlink", {{"questionid", round.id}, {"url", url}, {"type", question.kind()}});
        if (!question.video_file.empty()) link.add({{"video_url", server_state_.artUrl(question.video_file)}});
        links.add({link});
        any = true;
    }
    // Sends nothing if no question has a picture.
    if (any) sendToAll(links);
}

void Table::sendGameResults(Seat& seat) {
    // The statistics come first, because the result message shows the new experience and level,
    // and the achievements are checked last. The outcome must be set by now. Call this once per
    // seat and game, or the game counts twice; handleRejoin() therefore builds only the message
    // again.
    if (seat.took_part) updatePlayerStatistics(seat);
    sendToPlayer(seat, makeGameResultMessage(seat));
    server_state_.sendCoinsEnergyAndLevel(*seat.account);
    unlockReachedAchievements(server_state_, *seat.account);
}

// Takes the element by value and returns it extended, so the caller chooses its name and may add
// attributes beforehand.
Xml Table::describePlayer(Xml element, const Seat& seat) const {
    const auto& account = *seat.account;
    return element.add({{"playerid", account.id},
                        {"playername", account.name},
                        {"playerlevel", account.level()},
                        {"playermoney", account.coins},
                        {"playerxp", account.xp},
                        {"playertotalwin", account.wins},
                        {"playertotalloss", account.losses},
                        {"player_state", seat.stateName()},
                        {"yarvel", seat.penaltyLetters()}});
}

Xml Table::describeRound(Xml element, const Round& round) const {
    const auto& question = *round.question;
    // The remaining time does not exceed the answer period, even before the opening. For a round
    // from second 10 to 25, it is 15 at second 8, 5 at second 20 and 0 at second 26.
    element.add({{"id", round.id},
                 {"questionNumber", round.number},
                 {"type", question.kind()},
                 {"extraques_type", round.isExtra() ? round.extra_round_kind : "false"},
                 {"topic", question.category},
                 {"class", question.category},
                 {"question", question.text},
                 {"correct_ans", question.right_answer},
                 {"polled_ans", round.public_poll_answer},
                 {"timeout", std::max<Millis>(round.closing_time - std::max(now(), round.opening_time), 0)},
                 {"utc_timeout", wholeSeconds(round.closing_time)}});
    if (!question.media_file.empty()) element.add({{"link", server_state_.artUrl(question.media_file)}});
    if (!question.video_file.empty()) element.add({{"video_link", server_state_.artUrl(question.video_file)}});
    if (round.extra_round_kind == "ad") {
        // If the device's ad network provides an advertisement, the client shows these options below it.
        for (const auto& option : round.options) element.add({makeElement("alternate_option", {{"text", option}})});
    }
    // Positions start at 1 and follow the shuffled order in the round, so all players see the same
    // arrangement.
    int position = 0;
    for (const auto& option : round.options)
        element.add({makeElement("option", {{"text", option}, {"pos", ++position}})});
    return element;
}

Xml Table::describeResults(const Seat& seat, const std::vector<Seat*>& ranked_seats) const {
    auto rows = makeElement("allplayers");
    int questions = 0;
    for (const auto row : ranked_seats) {
        // The highest scored round of any player is the number of questions in the game, since
        // players who dropped out stopped earlier.
        questions = std::max(questions, row->last_scored_round);
        // The rows keep the order of ranked_seats, so sort the seats and assign the outcomes
        // before this call.
        rows.add({makeElement("players", {{"otherplayerid", row->id()},
                                          {"otherplayername", row->account->name},
                                          {"otherplayerupdatedmoney", row->account->coins},
                                          {"player_state", row->stateName()},
                                          {"result_type", row->outcome.type},
                                          {"player_trophy", row->outcome.trophies},
                                          {"time", row->totalAnswerTime()},
                                          {"answer", row->rightAnswerCount()}})});
    }
    const auto& person = *seat.account;
    // These attributes describe the recipient alone, so each player needs a separate message. The
    // rows for all players follow as a child element.
    return makeQuery("yarvel:iq:broadcast:results", {{"playerid", person.id},
                                                     {"playername", person.name},
                                                     {"level", person.level()},
                                                     {"xp", person.xp},
                                                     {"nextxp", person.levelProgressPercent()},
                                                     {"money", person.coins},
                                                     {"energy", person.energy},
                                                     {"table_type", game_type_},
                                                     {"yarvel", seat.penaltyLetters()},
                                                     {"yourposition", seat.outcome.position},
                                                     {"amountwon", seat.outcome.coins},
                                                     {"boot", seat.paid_ticket_coins},
                                                     {"bidamount", seat.paid_bid_coins},
                                                     {"totalq", questions},
                                                     {"totalcorrect", seat.rightAnswerCount()},
                                                     {"totaltime", seat.totalAnswerTime()},
                                                     rows});
}

}  // namespace practice
