#include "practice/house/post.h"

#include "practice/player.h"

namespace practice {

bool Post::connect(const Account& person, Player& line) {
    if (const auto known = lines_.find(person.id); known != lines_.end() && known->second == &line) return false;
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
    if (const auto line = lineOf(to)) line->push(pushed_.emplace_back(query.markup()), from);
}

void Post::chat(const Account& to, std::string_view from, std::string_view text) {
    const auto line = lineOf(to);
    if (!line) return;
    line->send(group("message", {{"body", text}}).set("type", "chat").set("from", from).set("to", to.id).markup());
}

void Post::forget() {
    pushed_.clear();
    for (const auto line : lines()) line->forget();
}

Player* Post::lineOf(const Account& account) const {
    const auto found = lines_.find(account.id);
    return found == lines_.end() || found->second->gone() ? nullptr : found->second;
}

}  // namespace practice
