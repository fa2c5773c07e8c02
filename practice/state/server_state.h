#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "practice/game_records.h"
#include "practice/state/accounts.h"
#include "practice/state/connection_registry.h"
#include "practice/state/ledger.h"
#include "practice/state/question_pool.h"
#include "practice/state/random_source.h"
#include "practice/state/robots.h"
#include "practice/state/scheduler.h"

namespace practice {

// Returns the text of a file in practice/content.
std::string readContentFile(std::string_view name);
// Returns a picture, sound or film that the build has created from art/, or nullopt if there is no such file.
std::optional<std::string> readArtFile(std::string_view name);
// Returns a drawn portrait if the person has not sent a photo.
std::string photoAsBase64(const Account& account);

inline const std::string photo_path = "/photo/";

// The state that tables, request handlers and web pages share. Only url() may be called outside the server's thread.
class ServerState {
public:
    explicit ServerState(GameOptions game_options);
    ServerState(const ServerState&) = delete;

    // Returns a new id. It contains the server's start time, because clients remember the alerts of earlier runs by
    // their ids.
    std::string createId();
    std::string url(std::string_view path) const { return base_url + std::string(path); }
    std::string artUrl(std::string_view name) const { return url("/art/") + std::string(name); }
    std::string categoryPictureUrl(std::string_view category) const;
    std::string photoUrl(const Account& account) const;

    // Sends the person's coins, level, energy, points and trophies.
    void sendCoinsEnergyAndLevel(Account& person);
    void sendPowerUps(Account& person);
    void recordSeatEvent(const Account& person, const std::string& table_id, SeatEvent::Kind kind, int energy_cost = 0);

    GameOptions options;
    std::string base_url;  // "http://127.0.0.1:port"
    Scheduler scheduler;
    RandomSource random;
    Ledger ledger;
    std::vector<SeatEvent> seat_events;
    std::map<std::string, int> remaining_token_logins;  // by Google token
    Accounts accounts;
    Robots robots;
    const QuestionPool question_pool;
    ConnectionRegistry connections;

private:
    const Millis start_time_;
    int created_id_count_ = 0;
};

}  // namespace practice
