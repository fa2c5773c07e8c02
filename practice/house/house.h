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

// Returns the text of a file in practice/content.
std::string contentFile(std::string_view name);
// Returns a picture, sound or film that the build has created from art/, or nullopt if there is no such file.
std::optional<std::string> artFile(std::string_view name);
// Returns a drawn portrait if the person has not sent a photo.
std::string photoOf(const Account& account);

inline const std::string photo_path = "/photo/";

// The state that tables, request handlers and web pages share. Used only on the server's thread.
class House {
public:
    explicit House(GameOptions given);
    House(const House&) = delete;

    // Returns an id that is never used again, not even after a restart, because clients remember the ids of questions
    // and alerts.
    std::string freshId();
    std::string address(std::string_view path) const { return site + std::string(path); }
    std::string artAddress(std::string_view name) const { return address("/art/") + std::string(name); }
    std::string categoryPicture(std::string_view category) const;
    std::string pictureOf(const Account& account) const;

    // Sends the person's coins, level, energy, points and trophies. Always sends all of them, because the client treats
    // a missing field as empty.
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
