#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The types of the parameters and return values of GameServer.
namespace practice {

// Settings for the games at the tables.
struct GameplaySettings {
    // The maximum number of robots that join a public table by themselves. At most two of them join a party in this
    // way. Without robots, a game at such a table begins only when a second person has joined.
    int robot_count = 4;
    double robot_right_answer_probability = 0.65;
    double min_robot_answer_seconds = 3;
    double max_robot_answer_seconds = 10;
    bool robots_send_emoticons = true;
    int max_questions_per_game = 15;            // Tournaments and relearning games have at most ten.
    double tournament_start_delay_seconds = 0;  // added to the normal waiting time
    // The kinds of question that the games prefer: "text", "image", "audio" or "video". An empty list means no
    // preference. If the list contains "claim", all questions are True/False questions.
    std::vector<std::string> question_kinds;
};

// Differences between game servers that all follow the protocol. A client must work with each combination.
struct ServerVariant {
    // Sends the reply to a request a moment after the pushes that the request has caused.
    bool replies_after_pushes = false;
    // Replies to requests for a seat from the address of the game server, which does not tell the table. Otherwise the
    // table itself replies.
    bool hides_table_in_seat_replies = false;
    // Names the table of a person only while a game is running there. So a person who logs in again before or after a
    // game loses the seat. After a game, the table also takes longer to describe the next one.
    bool returns_only_to_running_games = false;
    // Sends the questions of public games and parties in lists.
    bool sends_question_lists = false;
    // Leaves out fields without a value, and lists without entries.
    bool omits_empty_elements = false;
    // Moves the players of a public game to a new table for their next game.
    bool changes_table_after_game = false;
    // Refuses a Google token after it has been used for one to three logins. The client must then get a new token from
    // Google.
    bool expires_google_tokens = false;
};

struct GameOptions {
    std::uint64_t seed = 1;
    double unix_start_time = 0;  // 0 means the current time.
    std::string data_folder;     // If this is empty, the accounts are not saved.
    GameplaySettings gameplay;
    ServerVariant variant;

    // The initial values of a new account.
    std::int64_t initial_coins = 5000;
    int initial_energy = 10;    // A Google account gets 20 more.
    int initial_power_ups = 3;  // of each kind

    // Creates some parties whose countdown has already run out, or in which a player has already lost.
    bool creates_parties_in_rare_states = false;
    // Automatically sends some notifications, such as the daily bonus and special offers.
    bool sends_automatic_notifications = false;
    // Keeps all closed connections, and the records that GameServer::clearHistory() deletes. Only tests need them, and
    // they would fill the memory in a long run. This must be true if messages or requests are delayed, because these
    // may still use a closed connection.
    bool keeps_history = true;
    // Fields that are added to the game's configuration or replace its default values. An empty text removes the field.
    std::map<std::string, std::string> config;
    // Receives a message about each problem with the question file or the accounts file. By default, the server writes
    // these messages to standard error.
    std::function<void(std::string_view problem)> report_problem;
};

struct DeploymentValue {
    std::string section, name, value;
};

struct PlayerInfo {
    std::string id;  // the bare JID
    std::string name;
    bool online = false;
    std::int64_t coins = 0;
    int energy = 0;
    int level = 0;
    std::map<std::string, int> power_ups;  // by kind: "50-50", "2nd chance", "public poll"
    bool is_deletion_scheduled = false;
    // The person has been asked whether to migrate a guest account, and has not answered yet.
    bool has_migration_offer = false;
    // The account to which this guest account was migrated last.
    std::string migration_target_id;

    // The following fields are empty if the person has no seat.
    std::string table;        // the JID of the table
    std::string table_state;  // "wait_for_players", "bid_on_category", "broadcast_bid", "ask_question",
                              // "handle_answers", "handle_question_feedback", "results"
    std::string party_code;
    // "playing"; "yarvel" if the person has six penalty letters and has lost; "not-playing" if the person joined too
    // late or at a full table, and has not decided yet whether to play; "watching" if the person has decided not to
    // play.
    std::string state;
    std::string penalty_letters;
    std::vector<std::string> other_player_ids;  // the JIDs of the other players
};

struct CurrentQuestion {
    std::string id;
    int number = 0;
    std::string kind;
    std::string text;
    std::vector<std::string> options;
    std::string media_url_path;  // the URL path of the picture or sound; empty if there is none
    std::string right_answer;
    std::string wrong_answer;  // one of the wrong options
    bool player_needs_to_answer = false;
};

// A transfer of coins. `from` and `to` are the bare JID of a player, the JID of a table for its pot, or "house" for the
// server itself.
struct LedgerEntry {
    double time = 0;
    std::string from, to;
    std::int64_t coins = 0;
    std::string reason;  // such as "welcome", "ticket", "bid", "pot", "refund", "prize", "purchase" or "bonus"
};

// Recorded when a person takes a seat, plays again or gives up the seat, but not when the server removes the person.
struct SeatEvent {
    enum class Kind { SatDown, PlaysAgain, GaveUpSeat };

    double time = 0;
    std::string person, table;
    Kind kind = Kind::SatDown;
    int energy_cost = 0;
};

// A request that a client has sent to the web server.
struct Download {
    // Truncated means that the server has deliberately sent only half of the file.
    enum class Status { InProgress, Complete, ClosedByClient, Truncated };

    double time = 0;   // the time of the request
    std::string path;  // the URL path without the parameters, such as "/art/owl.png"
    Status status = Status::InProgress;
};

// The faults that the server can inject when it handles a request.
enum class Fault {
    // Refuses the request. If the person has asked to leave a table or to return to it, also frees the person's seat.
    RefuseAndFreeSeat,
    // Executes the request later, unless the connection has ended by then. The person's next requests to the same
    // recipient wait, too, so that the order stays the same.
    DelayRequest,
    // Accepts a request for a seat, but gives the person no seat and frees the current one. So the client never
    // receives a table description.
    AcceptWithoutSeat,
    // Ends the XMPP stream. In half of the cases the request is still executed.
    EndStream,
    // Ends the XMPP stream with an error. In half of the cases the request is still executed.
    EndStreamWithError,
    // Removes the person from the table as if the table had closed, and then handles the request.
    CloseTable,
    GrantCoins,
    // Announces all players at the person's table again, as if they had just joined.
    AnnouncePlayersAgain,
    // Sends the result of the current round too late, shortly after the next question has begun. Has no effect in the
    // last round.
    DelayRoundResult,
    // Sends the result of the current round twice: on time, and again shortly after the next question has begun. Has no
    // effect in the last round.
    RepeatRoundResult,
    // Refuses the request and changes nothing. Unlike with RefuseAndFreeSeat, the person always keeps the seat.
    RefuseWithoutEffect,
    // Executes the request, but replies with a refusal. If the person has requested a seat, the table description is
    // also missing in half of the cases.
    ExecuteButRefuse,
    // Accepts an invitation. The old table notifies the person of the removal only after the new table has sent its
    // description, or never.
    DelayRemovalNotice,
    // Grants a seat. Immediately after the table description, removes the person as if the table had closed. Has no
    // effect if the person gets the seat later.
    CloseNewTable,
    // Ignores the request and never replies. The server injects this fault only if FaultMode::faults contains it.
    IgnoreRequest,
};
inline constexpr int fault_kind_count = static_cast<int>(Fault::IgnoreRequest) + 1;

// Determines which requests get a fault from now on, and which fault they get.
struct FaultMode {
    double probability = 0;                   // the probability that a request gets a fault
    int max_count = 1;                        // After this number of faults, the server works normally.
    std::vector<Fault> faults;                // An empty list means all faults except IgnoreRequest.
    bool affects_only_seat_requests = false;  // Only requests about a seat get a fault.
    std::string topic = {};                   // If this is set, only requests with this XML namespace get a fault.
    double min_request_delay_seconds = 1;     // for Fault::DelayRequest
    double max_request_delay_seconds = 10;
    std::uint64_t seed = 1;
};

struct InjectedFault {
    double time = 0;
    Fault fault = Fault::RefuseAndFreeSeat;
    std::string topic;  // of the request
    bool is_seat_request = false;
};

enum class ServerEvent {
    Invitation,
    InvitationWithdrawn,
    TournamentInvitation,
    Alerts,  // one alert of each category
    DailyBonus,
    SpecialOffer,
    Achievement,
    Banner,
    Popup,
    RateUs,
    BuyCoins,
    FriendPresenceChange,
    AccountDeletion,
    TableClosed,
    ConnectionLost,
    PersistentPopup,  // stays until the player closes it
    WebPage,
    Maintenance,
    ImportantBanner,
    // Offers to migrate a guest account. The server repeats the offer at each login until the person answers.
    GuestMigrationOffer,
    LoginElsewhere,  // Ends the stream as if another device had logged in to the same account.
    InvitationToRunningGame,
    RemovalFromTable,  // Frees the person's seat, and announces that the person has left.
};

}  // namespace practice
