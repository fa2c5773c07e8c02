#include "practice/tables/table.h"

#include <algorithm>
#include <utility>

#include "practice/house/achievements.h"
#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr double wisdom_of_the_public = 0.85;
constexpr int longest_list = 10;
constexpr int robot_reserve = 2000;
constexpr Millis treasure_time = seconds(4.5);

std::shared_ptr<void> newToken() { return std::make_shared<bool>(); }

}  // namespace

Table::Table(House& house, std::string type)
    : house_(house),
      type_(std::move(type)),
      id_(type_ + "-" + house.freshId() + "@" + game_domain),
      phase_token_(newToken()) {}

// In the phases Introducing and Choosing, returns the name of the state that comes next, because a client that rejoins
// cannot restore these two phases.
std::string Table::stateName() const {
    constexpr const char* names[] = {"wait_for_players", "bid_on_category",          "broadcast_bid", "ask_question",
                                     "handle_answers",   "handle_question_feedback", "results"};
    return names[static_cast<int>(phase_)];
}

const Round* Table::openRound() const { return phase_ == Phase::Asking ? &rounds_[current_] : nullptr; }

Seat* Table::seatOf(const Account& account) {
    for (auto& seat : seats_) {
        if (seat.account == &account && seat.isHere()) return &seat;
    }
    return nullptr;
}

std::vector<std::string> Table::othersThan(const Account& account) const {
    std::vector<std::string> ids;
    for (const auto& seat : seats_) {
        if (seat.account != &account && seat.isHere()) ids.push_back(seat.id());
    }
    return ids;
}

int Table::worstLetters() const {
    int worst = 0;
    for (const auto& seat : seats_) worst = std::max(worst, seat.plays() ? seat.letters : 0);
    return worst;
}

void Table::admit(Account& account) {
    if (account.isRobot() && account.coins < robot_reserve) house_.ledger.grant(account, robot_reserve, "allowance");
    auto seat = std::ranges::find(seats_, &account, &Seat::account);
    if (seat == seats_.end()) seat = seats_.emplace(seat);
    // A player who left and sits down again gets a new seat, but keeps the penalty letters and the coins paid into the
    // pot.
    *seat = {.account = &account, .letters = seat->letters, .ticket = seat->ticket, .bid = seat->bid};
    onSittingDown(*seat);
    if (seat->isPerson()) {
        account.growEnergy(now());
        beginSearch(*seat, SeatEntry::Event::SatDown);
    }
    onSeated(*seat);
}

void Table::beginSearch(Seat& seat, SeatEntry::Event event) {
    seat.energy = seat.account->spendEnergy(energyCost());
    house_.noteSeat(*seat.account, id_, event, seat.energy);
    house_.tellMoney(*seat.account);
    tellTable(seat);
}

void Table::admitRobot() { admit(house_.robots.stranger()); }

void Table::rejoin(Seat& seat) {
    tellTable(seat);
    if (phase_ == Phase::Results) tell(seat, resultsFor(seat));
    onRejoined(seat);
}

void Table::leave(Seat& seat, Leaving how) {
    if (phase_ == Phase::Gathering && seat.energy > 0 && othersThan(*seat.account).empty()) {
        // Refunds the energy, because no other player has joined.
        seat.account->energy += std::exchange(seat.energy, 0);
        house_.tellMoney(*seat.account);
    }
    seat.state = Seat::State::Left;
    onLeft(seat, how);
    if (phase_ == Phase::Gathering) seats_.remove_if([](const Seat& any) { return !any.isHere(); });
    if (!people().empty()) return;
    if (phase_ == Phase::Results || seats(&Seat::isHere).empty()) return close();
    // Entering the same phase again cancels its timers, so that the robots wait for the next person.
    if (phase_ == Phase::Gathering) enter(phase_);
}

void Table::dismiss(Seat& seat, std::string_view why) {
    tell(seat, query("yarvel:iq:tableupdate", {{"kill", why}}));
    leave(seat, Leaving::Quietly);
}

void Table::hear(Seat& seat, const Request& request) {
    const auto& topic = request.topic();
    if (topic == "yarvel:iq:answer") {
        request.grant({{"answer", request.text("answer")}});
        takeAnswer(seat, request.text("id"), request.text("answer"));
    } else if (topic == "yarvel:iq:offlineanswerslist") {
        request.grant();
        for (const auto& data : request.content().children) {
            takeAnswer(seat, data["question_id"].text, data["answer"].text);
        }
    } else if (topic == "yarvel:iq:notifypowerupused") {
        usePowerUp(seat, request);
    } else if (topic == "yarvel:iq:nextround") {
        request.grant();
        if (phase_ == Phase::Results) seat.stays = request.text("player_state") == "online";
    } else {
        request.grant();
    }
}

void Table::takeAnswer(Seat& seat, const std::string& question, const std::string& text) {
    const auto round = std::ranges::find(rounds_, question, &Round::id);
    if (round != rounds_.end() && seat.plays() && isInPlay()) onAnswer(seat, *round, text);
}

void Table::planRobotAnswer(Seat& seat) {
    const auto delay = house_.robots.thinkingTime();
    const auto answer = house_.robots.answerTo(*round().question);
    duringPhase(delay, [this, &seat, answer] { onAnswer(seat, round(), answer); });
}

bool Table::record(Seat& seat, const Round& round, const std::string& text) {
    if (seat.answerTo(round) && !(seat.may_answer_again && &round == openRound())) return false;
    seat.may_answer_again = false;
    const auto taken = std::max<Millis>(std::min(now(), round.closes) - round.opens, 0);
    seat.answers[round.number] = {.text = text, .right = text == round.question->right, .time = taken};
    return true;
}

void Table::usePowerUp(Seat& seat, const Request& request) {
    const auto& kind = request.text("id");
    const auto owned = seat.account->power_ups.find(kind);
    if (owned == seat.account->power_ups.end() || owned->second < 1) return request.refuse("You have none left.");
    request.grant({{"id", kind}});
    if (--owned->second == 0) seat.ran_out_of_power_ups = true;
    house_.tellPowerUps(*seat.account);
    if (kind == second_chance && openRound() && seat.answerTo(round())) onSecondChance(seat);
}

void Table::relayChat(const Seat& sender, std::string_view text) {
    for (const auto seat : people()) {
        if (seat != &sender) house_.post.chat(*seat->account, id_ + "/" + sender.account->user(), text);
    }
}

void Table::enter(Phase phase) {
    phase_ = phase;
    phase_token_ = newToken();
    next_token_.reset();
    next_due_ = 0;
}

void Table::next(Millis delay, std::function<void()> deed) {
    next_token_ = newToken();
    next_due_ = now() + delay;
    duringPhase(delay, [token = std::weak_ptr(next_token_), deed = std::move(deed)] {
        if (!token.expired()) deed();
    });
}

void Table::duringPhase(Millis delay, std::function<void()> deed) {
    house_.agenda.after(delay, [this, token = std::weak_ptr(phase_token_), deed = std::move(deed)] {
        if (!token.expired() && !closed_) deed();
    });
}

Millis Table::timeToNext() const { return std::max<Millis>(next_due_ - now(), 0); }

std::vector<Seat*> Table::seats(const std::function<bool(const Seat&)>& wanted) {
    std::vector<Seat*> found;
    for (auto& seat : seats_) {
        if (wanted(seat)) found.push_back(&seat);
    }
    return found;
}

std::vector<Seat*> Table::people() {
    return seats([](const Seat& seat) { return seat.isPerson() && seat.isHere(); });
}

int Table::lengthOfList() const { return std::min(longest_list, house_.options.shape.questions); }

void Table::drawRounds(QuestionWish wish) {
    wish.kinds = house_.options.shape.kinds;
    // Avoids questions that any account has had recently, because it is not always known yet who will play.
    for (const auto& [id, player] : house_.accounts.all()) {
        for (const auto& [key, time] : player.asked) wish.asked[key] = std::max(wish.asked[key], time);
    }
    rounds_.clear();
    current_ = 0;
    for (const auto question : house_.questions.draw(wish, house_.chance)) {
        auto options = question->wrong;
        options.push_back(question->right);
        house_.chance.shuffle(options);
        const bool public_knows = house_.chance.happens(wisdom_of_the_public);
        rounds_.push_back({
            .question = question,
            .id = house_.freshId(),
            .number = static_cast<int>(rounds_.size()) + 1,
            .options = std::move(options),
            .polled = public_knows ? question->right : house_.chance.oneOf(question->wrong),
        });
    }
}

void Table::noteAsked(const Round& round) {
    for (const auto seat : people()) seat->account->asked[round.question->key] = now();
}

void Table::tell(const Seat& seat, const Xml& query) { house_.post.push(*seat.account, query, id_); }

void Table::tellAll(const Xml& query, const Seat* except) {
    for (const auto seat : people()) {
        if (seat != except) tell(*seat, query);
    }
}

void Table::tellTable(const Seat& seat) {
    auto& person = *seat.account;
    if (std::exchange(person.misses_table, false)) return;
    auto info = query("yarvel:iq:tableinfo", {{"name", id_.substr(0, id_.find('@'))},
                                              {"type", type_},
                                              {"tablestate", stateName()},
                                              {"playercount", seats(&Seat::isHere).size()},
                                              {"energy", person.energy}});
    for (const auto& kind : power_up_kinds) {
        info.add({group("powerup", {{"id", kind}, {"enable", true}, {"count", person.power_ups[kind]}})});
    }
    if (phase_ == Phase::Asking || phase_ == Phase::Revealing) {
        info.add({describeRound(group("question", {{"totaltimeout", round().closes - round().opens}}), round())});
    }
    describeMode(info, seat);
    tell(seat, info);
}

void Table::tellRoundResult(Seat& seat, const Xml& result) {
    const bool is_last = current_ + 1 == rounds_.size();
    const auto telling = is_last ? Seat::Telling::InTime : std::exchange(seat.next_result, Seat::Telling::InTime);
    if (telling != Seat::Telling::Late) tell(seat, result);
    if (telling == Seat::Telling::InTime) return;
    // Sends the delayed result when the next question is probably visible, but hardly anybody has answered it.
    const auto delay = timeToNext() + house_.chance.between(seconds(0.3), seconds(1.5));
    house_.agenda.after(delay, [&post = house_.post, &person = *seat.account, result, table = id_] {
        post.push(person, result, table);
    });
}

void Table::announceMedia() {
    auto links = query("yarvel:iq:imagelink");
    bool any = false;
    for (const auto& round : rounds_) {
        const auto& question = *round.question;
        if (!question.media.ends_with(".png")) continue;
        const auto url = house_.artAddress(question.media);
        auto link = group("questionlink", {{"questionid", round.id}, {"url", url}, {"type", question.kind()}});
        if (!question.film.empty()) link.add({{"video_url", filmOf(round)}});
        links.add({link});
        any = true;
    }
    if (any) tellAll(links);
}

// Sends the coins before the results, because the result screen reads them only once. Sends a new level only after the
// chest animation. Otherwise the result screen would remove the notice about the new level, or the notice would hide
// the winner's chest.
void Table::tellResults(Seat& seat) {
    auto& person = *seat.account;
    const int old_level = person.level();
    if (seat.took_part) addToCareer(seat);
    house_.tellMoney(person, old_level);
    tell(seat, resultsFor(seat));
    if (person.level() != old_level) {
        house_.agenda.after(treasure_time, [&house = house_, &person] { house.tellMoney(person); });
    }
    announceAchievements(house_, person);
}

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
                        {"yarvel", seat.word()}});
}

// Adds the id of the round, because a client does not play the same URL twice in a row.
std::string Table::filmOf(const Round& round) const {
    return house_.artAddress(round.question->film) + "?round=" + round.id;
}

Xml Table::describeRound(Xml element, const Round& round) const {
    const auto& question = *round.question;
    element.add({{"id", round.id},
                 {"questionNumber", round.number},
                 {"type", question.kind()},
                 {"extraques_type", round.isExtra() ? round.extra : "false"},
                 {"topic", question.category},
                 {"class", question.category},
                 {"question", question.text},
                 {"correct_ans", question.right},
                 {"polled_ans", round.polled},
                 {"timeout", std::max<Millis>(round.closes - std::max(now(), round.opens), 0)},
                 {"utc_timeout", wholeSeconds(round.closes)}});
    if (!question.media.empty()) element.add({{"link", house_.artAddress(question.media)}});
    if (!question.film.empty()) element.add({{"video_link", filmOf(round)}});
    if (round.extra == "ad") {
        // If the device's ad network provides an advertisement, the client shows these options below it.
        for (const auto& option : round.options) element.add({group("alternate_option", {{"text", option}})});
    }
    int position = 0;
    for (const auto& option : round.options) element.add({group("option", {{"text", option}, {"pos", ++position}})});
    return element;
}

Xml Table::describeResults(const Seat& seat, const std::vector<Seat*>& ranked) const {
    auto rows = group("allplayers");
    int questions = 0;
    for (const auto row : ranked) {
        questions = std::max(questions, row->last_round);
        rows.add({group("players", {{"otherplayerid", row->id()},
                                    {"otherplayername", row->account->name},
                                    {"otherplayerupdatedmoney", row->account->coins},
                                    {"player_state", row->stateName()},
                                    {"result_type", row->outcome.type},
                                    {"player_trophy", row->outcome.trophies},
                                    {"time", row->thinkingTime()},
                                    {"answer", row->rightAnswers()}})});
    }
    const auto& person = *seat.account;
    return query("yarvel:iq:broadcast:results", {{"playerid", person.id},
                                                 {"playername", person.name},
                                                 {"level", person.level()},
                                                 {"xp", person.xp},
                                                 {"nextxp", person.percentToNextLevel()},
                                                 {"money", person.coins},
                                                 {"energy", person.energy},
                                                 {"table_type", type_},
                                                 {"yarvel", seat.word()},
                                                 {"yourposition", seat.outcome.place},
                                                 {"amountwon", seat.outcome.coins},
                                                 {"boot", seat.ticket},
                                                 {"bidamount", seat.bid},
                                                 {"totalq", questions},
                                                 {"totalcorrect", seat.rightAnswers()},
                                                 {"totaltime", seat.thinkingTime()},
                                                 rows});
}

}  // namespace practice
