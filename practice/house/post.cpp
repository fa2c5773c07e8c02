/*
 * Finds the line of a person and sends messages over it, at once or after the delay of their
 * sender. Pushes and chats look up the line first and then hand the sending to `carry`, which may
 * put it on the agenda. Waiting messages hold a plain pointer to their line, so the line has to
 * exist until they have run.
 */
#include "practice/house/post.h"

#include <algorithm>
#include <utility>

#include "practice/player.h"

namespace practice {

bool Post::connect(const Account& person, Player& line) {
    // This check comes first, because `oust` would otherwise end the very connection that is being
    // registered.
    if (const auto known = lines_.find(person.id); known != lines_.end() && known->second == &line) return false;
    // Must run before the new line is stored, since it finds the old one through `lines_`.
    oust(person);
    lines_[person.id] = &line;
    return true;
}

void Post::oust(const Account& person) {
    if (const auto line = lineOf(person)) line->endWithError("conflict");
}

void Post::cut(const Account& person) {
    if (const auto line = lineOf(person)) line->drop();
}

std::vector<Player*> Post::lines() const {
    std::vector<Player*> standing;
    for (const auto& [id, line] : lines_) {
        if (!line->gone()) standing.push_back(line);
    }
    return standing;
}

void Post::push(const Account& to, const Xml& query, std::string_view from) {
    const auto line = lineOf(to);
    if (!line) return;
    // The push is recorded now, even if it arrives later. Markup and sender are copied into the
    // function, because the caller's text may be gone by then.
    carry(from, [line, markup = pushed_.emplace_back(query.markup()), from = std::string(from)] {
        line->push(markup, from);
    });
}

void Post::chat(const Account& to, std::string_view from, std::string_view text) {
    const auto line = lineOf(to);
    if (!line) return;
    const auto message = group("message", {{"body", text}}).set("type", "chat").set("from", from).set("to", to.id);
    // The part after the slash is left out, so "room/anna" and "room/ben" share one delay and keep
    // their order.
    carry(from.substr(0, from.find('/')), [line, markup = message.markup()] { line->send(markup); });
}

void Post::forget() {
    pushed_.clear();
    for (const auto line : lines()) line->forget();
}

void Post::setDelays(Millis longest, std::uint64_t seed) {
    longest_delay_ = longest;
    chance_ = Chance(seed);
    // `busy_until` stays as it is, so that messages sent after this call cannot overtake those
    // still on the way.
    for (auto& [sender, road] : roads_) road.delay = chance_.between(0, longest);
}

void Post::carry(std::string_view sender, std::function<void()> words) {
    auto found = roads_.find(sender);
    if (found == roads_.end()) {
        if (longest_delay_ == 0) return words();
        found = roads_.emplace(sender, Road{chance_.between(0, longest_delay_)}).first;
    }
    auto& road = found->second;
    const auto now = agenda_.now();
    // Not when both times are equal: a message due at this very moment may still be waiting on the
    // agenda, and this one would overtake it.
    if (road.delay == 0 && road.busy_until < now) return words();
    // With a delay of 300, a message sent at 1000 arrives at 1300. If the delay then drops to 50,
    // one sent at 1100 would arrive at 1150, but the maximum holds it until 1300, behind the
    // first.
    road.busy_until = std::max(road.busy_until, now + road.delay);
    ++on_the_way_;
    agenda_.after(road.busy_until - now, [this, words = std::move(words)] {
        --on_the_way_;
        words();
    });
}

Player* Post::lineOf(const Account& account) const {
    const auto found = lines_.find(account.id);
    // A line that has gone stays in the map but counts as offline.
    return found == lines_.end() || found->second->gone() ? nullptr : found->second;
}

}  // namespace practice
