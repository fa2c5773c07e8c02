/*
 * Turns the calls of the public interface into work on the state that Works holds. Queries of the
 * game's state run inside look() and return copies, while changes run inside perform(), or inside
 * change() if they concern one person. Only server(), address() and deployment() use works_
 * directly on the calling thread. Times are seconds on the outside and milliseconds on the inside,
 * and are converted here. Most setters first alter the account and then tell the client.
 */
#include "practice/game.h"

#include <utility>

#include "practice/desks/surprises.h"
#include "practice/text.h"
#include "practice/web/stand_ins.h"
#include "practice/works.h"

namespace practice {

Game::Game(GameOptions options) : works_(std::make_unique<Works>(nullptr, std::move(options))) {}

Game::Game(Server& server, GameOptions options) : works_(std::make_unique<Works>(&server, std::move(options))) {}

// Defined here, where Works is a complete type. The header only declares it, and std::unique_ptr
// could not delete it there.
Game::~Game() = default;

Server& Game::server() { return works_->server; }

std::vector<DeploymentValue> Game::deployment() const {
    const auto port = std::to_string(works_->server.port());
    std::vector<DeploymentValue> values = {
        {"server", "host", "localhost"},       {"server", "port", port},
        {"server", "plain_host", "localhost"}, {"server", "plain_port", port},
        {"server", "extra_roots", testRoot()}, {"domains", "game", game_domain},
    };
    for (const auto host : {"content", "share", "analytics", "install", "facebook_pictures"}) {
        values.push_back({"hosts", host, ""});
    }
    values.push_back({"pages", "store", address("/store")});
    values.push_back({"keys", "offer_wall", address(stand_ins_path)});
    return values;
}

std::string Game::address(std::string_view path) const { return works_->house.address(path); }

double Game::now() const {
    // The agenda counts milliseconds: 1500 there is 1.5 here.
    return works_->look([&] { return works_->house.agenda.now() / 1000.0; });
}

void Game::advance(double span) {
    // The clock is read and moved in the same piece of work, so that an advance by another thread
    // cannot come between the two steps.
    works_->server.perform([&] { works_->advanceTo(works_->house.agenda.now() + seconds(span)); });
}

void Game::advanceTo(double time) {
    works_->server.perform([&] { works_->advanceTo(seconds(time)); });
}

// A client that has read all messages may still be preparing a request. So this function returns only when no new
// request has arrived in two successive rounds of its loop.
void Game::settle() {
    const auto count_heard = [&] { return works_->look([&] { return works_->heard().size(); }); };
    auto heard = count_heard();
    // Example: 7 stanzas were heard at first. A round that counts 7 again makes quiet_turns 1. If
    // the eighth arrives in the next round, quiet_turns falls back to 0, and two more rounds that
    // both count 8 are needed.
    for (int quiet_turns = 0; quiet_turns < 2;) {
        // Only the list of lines is made inside look(). catchUp() runs afterwards on the calling
        // thread, so that the game can go on answering in the meantime.
        for (const auto line : works_->look([&] { return works_->house.post.lines(); })) line->catchUp();
        // Stores the new count in `heard` and returns the count of the previous round.
        const auto before = std::exchange(heard, count_heard());
        quiet_turns = heard == before ? quiet_turns + 1 : 0;
    }
}

std::vector<Element> Game::heard(std::string_view topic) const {
    return works_->look([&] {
        std::vector<Element> found;
        for (const auto& stanza : works_->heard()) {
            if (concerns(stanza, topic)) found.push_back(stanza);
        }
        return found;
    });
}

std::vector<Element> Game::told(std::string_view topic) const {
    return works_->look([&] {
        StreamReader reader;
        // This element is never closed. Each push is thus parsed as a child of one long stream,
        // and the reader returns it as an element of its own.
        reader.feed("<pushes>");
        std::vector<Element> found;
        for (const auto& markup : works_->house.post.pushed()) {
            // A search in the text spares the parsing of pushes that cannot match. It also finds
            // the topic in a push's content, so namesTopic() checks the namespace below. An empty
            // topic is found in every text and passes both tests.
            if (markup.find(topic) == markup.npos) continue;
            for (auto& query : reader.feed(markup)) {
                if (topic.empty() || namesTopic(query.space, topic)) found.push_back(std::move(query));
            }
        }
        return found;
    });
}

void Game::forget() {
    works_->server.perform([&] { works_->forget(); });
}

void Game::overrule(std::string_view topic, std::function<void(Player&, const Element&)> rule) {
    // The topic and the rule can be captured by reference, because perform() returns only after
    // the work is done.
    works_->server.perform([&] { works_->overrule(topic, std::move(rule)); });
}

void Game::answerOnce(std::string_view topic, std::string fields) {
    // The rule runs after this call has returned, so it owns its copy of the fields. The reply
    // takes its namespace from the request, because `topic` may be just the end of one, such as
    // "jointable".
    overrule(topic, [fields = std::move(fields)](Player& line, const Element& request) {
        line.answer(request, query(request["query"].space).addMarkup(fields).markup());
    });
}

void Game::refuseOnce(std::string_view topic, std::string error) {
    // Owns its text and copies the request's namespace for the same reasons as the rule in
    // answerOnce().
    overrule(topic, [error = std::move(error)](Player& line, const Element& request) {
        line.refuse(request, refusal(request["query"].space, error));
    });
}

void Game::setMood(const Mood& mood) {
    works_->server.perform([&] { works_->moods.set(mood); });
}

std::vector<RudeDeed> Game::rudeDeeds() const {
    return works_->look([&] { return works_->moods.deeds(); });
}

int Game::postponed() const {
    return works_->look([&] { return works_->moods.postponed() + works_->house.post.onTheWay(); });
}

void Game::setDelays(double longest, std::uint64_t seed) {
    works_->server.perform([&] { works_->house.post.setDelays(seconds(longest), seed); });
}

void Game::setPace(int bytes_per_second) {
    works_->server.perform([&] { works_->setPace(bytes_per_second); });
}

void Game::cutShort() {
    works_->server.perform([&] { works_->cutShort(); });
}

std::vector<Download> Game::downloads() const {
    return works_->look([&] { return works_->downloads(); });
}

int Game::online() const {
    return works_->look([&] { return static_cast<int>(works_->house.post.lines().size()); });
}

Person Game::person(std::string_view who) const {
    return works_->look([&] {
        auto& account = works_->person(who);
        // Brings the energy up to the present time before it is copied below. Otherwise the record
        // could show an older amount.
        account.growEnergy(works_->house.agenda.now());
        const auto table = works_->hall.tableOf(account);
        // Without a table there is no seat either. The record then has empty strings for both and
        // an empty list of others.
        const auto seat = table ? table->seatOf(account) : nullptr;
        return Person{
            .id = account.id,
            .name = account.name,
            .online = works_->house.post.isOnline(account),
            .coins = account.coins,
            .energy = account.energy,
            .level = account.level(),
            .power_ups = account.power_ups,
            .will_be_deleted = account.deletion_due != 0,
            .may_inherit = account.is_new && account.is_asked_to_inherit,
            .heir = account.heir,
            .table = table ? table->id() : "",
            .table_state = table ? table->stateName() : "",
            .party_code = table ? table->code() : "",
            .state = seat ? seat->stateName() : "",
            .letters = seat ? seat->word() : "",
            .others = table ? table->othersThan(account) : std::vector<std::string>(),
        };
    });
}

void Game::setCoins(std::int64_t coins, std::string_view who) {
    works_->change(who, [&](Account& person) {
        works_->house.ledger.setBalance(person, coins, "test");
        // tellMoney() is given only the person, so it must come after the change to have the new
        // balance to send.
        works_->house.tellMoney(person);
    });
}

void Game::setEnergy(int energy, std::string_view who) {
    works_->change(who, [&](Account& person) {
        person.energy = energy;
        // Growth counts from this moment on, and not from a time before the new amount was set.
        person.energy_since = works_->house.agenda.now();
        works_->house.tellMoney(person);
    });
}

void Game::setUnlimitedEnergy(bool unlimited, std::string_view who) {
    works_->change(who, [&](Account& person) {
        person.has_unlimited_energy = unlimited;
        works_->house.tellMoney(person);
    });
}

void Game::setPowerUps(std::string_view kind, int count, std::string_view who) {
    works_->change(who, [&](Account& person) {
        // at() throws std::out_of_range for an unknown kind, so a misspelled name does not add a
        // new entry.
        person.power_ups.at(std::string(kind)) = count;
        works_->house.tellPowerUps(person);
    });
}

void Game::setFaces(std::string_view picture) {
    // The picture is encoded once, while the capture is initialized, and then copied to each
    // robot. Accounts that are created later are not touched.
    works_->server.perform([&, photo = encodeBase64(picture)] {
        for (auto& [id, account] : works_->house.accounts.all()) {
            if (account.isRobot()) account.photo = photo;
        }
    });
}

void Game::setExperience(int xp, std::string_view who) {
    works_->change(who, [&](Account& person) {
        person.xp = xp;
        works_->house.tellMoney(person);
    });
}

std::vector<LedgerEntry> Game::ledger() const {
    return works_->look([&] { return works_->house.ledger.entries(); });
}

std::vector<SeatEntry> Game::seatings() const {
    return works_->look([&] { return works_->house.seatings; });
}

void Game::shape(const Shape& shape) {
    works_->server.perform([&] { works_->house.options.shape = shape; });
}

std::optional<OpenQuestion> Game::question(std::string_view who) const {
    // The return type is written out because `return {}` gives the compiler nothing to deduce it
    // from.
    return works_->look([&]() -> std::optional<OpenQuestion> {
        const auto& person = works_->person(who);
        const auto table = works_->hall.tableOf(person);
        const auto round = table ? table->openRound() : nullptr;
        // Covers both a person without a table and a table without an open round. Below this line
        // `table` cannot be null.
        if (!round) return {};
        const auto& question = *round->question;
        // Copies all fields, since the round may be gone when the caller reads them. The question
        // needs at least one wrong answer, because the first is taken. A media file "a.png"
        // becomes "/art/a.png".
        return OpenQuestion{.id = round->id,
                            .number = round->number,
                            .kind = question.kind(),
                            .text = question.text,
                            .options = round->options,
                            .media = question.media.empty() ? "" : "/art/" + question.media,
                            .right = question.right,
                            .wrong = question.wrong.front(),
                            .awaits_answer = table->seatOf(person)->awaits(*round)};
    });
}

void Game::send(Surprise surprise, std::string_view who) {
    works_->change(who, [&](Account& person) { spring(surprise, works_->house, works_->hall, person); });
}

void Game::push(std::string_view space, std::string_view fields, std::string_view who) {
    works_->change(who, [&](Account& person) {
        const auto table = works_->hall.tableOf(person);
        works_->house.post.push(person, query(space).addMarkup(fields), table ? table->id() : game_domain);
    });
}

void Game::cutLine(std::string_view who) { send(Surprise::CutLine, who); }

}  // namespace practice
