#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/accounts.h"
#include "practice/house/agenda.h"
#include "practice/house/chance.h"
#include "practice/house/ledger.h"
#include "practice/house/post.h"
#include "practice/house/questions.h"
#include "practice/house/robots.h"

namespace practice {

// A text of practice/content, and a picture or sound that the build has made from art/.
std::string contentFile(std::string_view name);
std::optional<std::string> artFile(std::string_view name);
std::string photoOf(const Account& account);  // as Base64; a drawn portrait if the person has sent none

inline const std::string photo_path = "/photo/";

// What tables, desks and pages all work with. It lives on the server's thread, like they do.
class House {
public:
    explicit House(GameOptions given);
    House(const House&) = delete;

    // Clients remember the ids of questions and alerts beyond their own end, so none may come again in a later run.
    std::string freshId();
    std::string address(std::string_view path) const { return site + std::string(path); }
    std::string artAddress(std::string_view name) const { return address("/art/") + std::string(name); }
    std::string categoryPicture(std::string_view category) const;
    std::string pictureOf(const Account& account) const;  // its address

    // The client takes a missing field for an empty one, so this is always all that a person has.
    void tellMoney(Account& person, std::optional<int> shown_level = {});
    void tellPowerUps(Account& person);
    void noteSeat(const Account& person, const std::string& table, SeatEntry::Event event, int energy = 0);

    GameOptions options;
    std::string site;  // "http://127.0.0.1:port"
    Agenda agenda;
    Chance chance;
    Ledger ledger;
    std::vector<SeatEntry> seatings;
    Accounts accounts;
    Robots robots;
    const Questions questions;
    Post post;

private:
    const Millis start_;
    int ids_ = 0;
};

}  // namespace practice
