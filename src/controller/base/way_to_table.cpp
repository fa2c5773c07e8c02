/*
 * Tracks a request for a seat from asked() through granted() or refused() to ended(), and keeps a
 * set of tables whose messages no longer concern the player. Step numbers tie an answer to its
 * request, so a late one can be recognised. Tables are stored in the set by bare id, with ""
 * standing for the unknown table of a request that was given up.
 */
#include "controller/base/way_to_table.h"

#include "talk/jid.h"

namespace roles {

std::string WayToTable::bareId(const std::string& table) { return buzz::Jid(table).BareJid().Str(); }

WayToTable::State WayToTable::state() const {
    // A wish hides isReturning_, which refused() leaves set, so a refused player is returning
    // again.
    if (wish_) return seat_.empty() ? State::Asked : State::Granted;
    return isReturning_ ? State::Returning : State::None;
}

bool WayToTable::leadsTo(const Wish& other) const { return wish_ && isSame(*wish_, other); }

bool WayToTable::isBehind(const std::string& table) const {
    return hasLeft(table) || (wish_ && seat_ != table && bareId(wish_->insteadOf) == bareId(table));
}

void WayToTable::asked(Wish wish) {
    // Must precede refused(), which clears givenUp_, wish_ and seat_. If request 4 was given up
    // and the same seat is asked for again, it keeps number 4, so the late answer still counts.
    wish.request = hasGivenUp(wish) ? givenUp_->request : step_ + 1;
    // If the player has seat A, asks for B and then for C before an answer, C still replaces A.
    wish.insteadOf = state() == State::Asked ? wish_->insteadOf : seat_;
    refused();
    released("");
    wish_ = std::move(wish);
}

bool WayToTable::answered(const Wish& asked) {
    if (givenUp_ && givenUp_->request == asked.request) {
        givenUp_.reset();
        released("");
    }
    return state() == State::Asked && wish_->request == asked.request;
}

void WayToTable::granted(const std::string& table) {
    seat_ = table;
    released(table);
}

void WayToTable::refused() {
    ++step_;
    notice_ = nullptr;
    wish_.reset();
    givenUp_.reset();
    seat_.clear();
}

void WayToTable::returning(const std::string& table) {
    refused();
    isReturning_ = true;
    seat_ = table;
}

WayToTable::Wish WayToTable::ended() {
    Wish wish = wish_.value_or(Wish{});
    refused();
    isReturning_ = false;
    return wish;
}

void WayToTable::givenUp(Wish unanswered) {
    // Call this after ended(), because refused() resets givenUp_.
    givenUp_ = std::move(unanswered);
    left("");
}

void WayToTable::replaced(const std::string& table) { wish_->insteadOf = table; }
void WayToTable::left(const std::string& table) { left_.insert(bareId(table)); }
void WayToTable::released(const std::string& table) { left_.erase(bareId(table)); }

void WayToTable::seated(const std::string& table) {
    // The mark is taken out first, since the next line would erase it unnoticed. From {"", A},
    // seated(C) leads to {C}: the seat came from the abandoned request. From {A, B}, seated(B)
    // leaves {B}.
    const bool isGivenUp = left_.erase("") > 0;
    std::erase_if(left_, [id = bareId(table)](const std::string& one) { return one != id; });
    if (isGivenUp && !table.empty()) left(table);
}

}  // namespace roles
