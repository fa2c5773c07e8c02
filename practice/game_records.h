#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The settings that GameServer takes, and the data that it returns about players, coins, downloads and faults.
namespace practice {

// Settings for the games at the tables.
struct Shape {
    // The number of robots at a public table. A party has at most two robots. Without robots, a game begins only when a
    // second person has joined.
    int robots = 4;
    double skill = 0.65;
    double fastest_answer = 3;
    double slowest_answer = 10;
    bool emoticons = true;
    int questions = 15;          // Tournaments and relearning games have at most ten.
    double tournament_wait = 0;  // added to the normal waiting time
    // The kinds of question that the games prefer: "text", "image", "audio" or "video". An empty list means no
    // preference. If the list contains "claim", all questions are True/False questions.
    std::vector<std::string> kinds;
};

struct GameOptions {
    std::uint64_t seed = 1;
    double start_time = 0;    // 0 means the current time.
    std::string data_folder;  // If this is empty, the accounts are not saved.
    Shape shape;

    // The initial values of a new account.
    std::int64_t coins = 5000;
    int energy = 10;
    int power_ups = 3;  // of each kind

    // Creates some parties whose countdown has already run out, or in which a player has already lost.
    bool eventful = false;
    // Automatically sends the daily bonus, alerts, special offers, and the offer to migrate a guest account.
    bool notices = false;
    // Fields that are added to the game's configuration or replace its default values. An empty text removes the field.
    std::map<std::string, std::string> config;
    // Receives a message about each problem with the question file or the accounts file. By default, the server writes
    // these messages to standard error.
    std::function<void(std::string_view problem)> complain;
};

struct DeploymentValue {
    std::string section, name, value;
};

struct Person {
    std::string id;  // the bare JID
    std::string name;
    bool online = false;
    std::int64_t coins = 0;
    int energy = 0;
    int level = 0;
    std::map<std::string, int> power_ups;  // by kind: "50-50", "2nd chance", "public poll"
    bool will_be_deleted = false;
    // The person has been asked whether to migrate a guest account, and has not answered yet.
    bool may_inherit = false;
    // The account to which this guest account was migrated last.
    std::string heir;

    // The following fields are empty if the person has no seat.
    std::string table;        // the JID of the table
    std::string table_state;  // "wait_for_players", "bid_on_category", "broadcast_bid", "ask_question",
                              // "handle_answers", "handle_question_feedback", "results"
    std::string party_code;
    // "playing"; "yarvel" if the person has six penalty letters and has lost; "not-playing" if the person came late and
    // has not decided yet whether to play; "watching" if the person has decided not to play.
    std::string state;
    std::string letters;
    std::vector<std::string> others;  // the JIDs of the other players
};

struct OpenQuestion {
    std::string id;
    int number = 0;
    std::string kind;
    std::string text;
    std::vector<std::string> options;
    std::string media;  // the URL path of the picture or sound; empty if there is none
    std::string right;
    std::string wrong;           // one of the wrong options
    bool awaits_answer = false;  // The person is playing and has not answered yet.
};

// A transfer of coins. `from` and `to` are the bare JID of a player, the JID of a table for its pot, or "house" for the
// server itself.
struct LedgerEntry {
    double time = 0;
    std::string from, to;
    std::int64_t coins = 0;
    std::string reason;  // such as "welcome", "ticket", "bid", "pot", "refund", "prize", "purchase" or "bonus"
};

// Recorded when a person takes or gives up a seat, but not when the server removes a person from a table.
struct SeatEntry {
    enum class Event { SatDown, PlaysAgain, GaveUp };

    double time = 0;
    std::string person, table;
    Event event = Event::SatDown;
    int energy = 0;
};

// A file or page that a client has requested from the web server.
struct Download {
    // Truncated means that the server has deliberately sent only half of the file.
    enum class Fate { UnderWay, Whole, BrokenOff, CutShort };

    double time = 0;   // the time of the request
    std::string path;  // the URL path without the parameters, such as "/art/owl.png"
    Fate fate = Fate::UnderWay;
};

// The faults that the server can inject when it handles a request.
enum class Rudeness {
    // Refuses the request. If the person has asked to leave a table or to return to it, also frees the person's seat at
    // that table.
    Refuse,
    // Delays the reply. The replies to the person's next requests wait, too, so that the order stays the same.
    AnswerLate,
    // Accepts a request for a seat, but gives the person no seat. So the client never receives a table description.
    SendNoTable,
    // Ends the XMPP stream. In half of the cases the request is still executed.
    EndStream,
    // Ends the XMPP stream with an error. In half of the cases the request is still executed.
    EndWithError,
    // Tells the person that the table has closed, before the request is answered.
    CloseTable,
    PushMoney,
    // Announces all players at the person's table again, as if they had just joined.
    AnnounceAgain,
    // Sends the result of the current round too late, shortly after the server has sent the next question.
    DelayResult,
    // Sends the result of the current round twice: on time, and again shortly after the server has sent the next
    // question.
    RepeatResult,
    // Refuses the request and changes nothing. The person keeps the seat.
    JustRefuse,
    // Executes the request, but replies with a refusal. If the person has requested a seat, the table description is
    // also missing in half of the cases.
    DoAndRefuse,
    // Accepts an invitation without the usual pause, so that messages of the old and the new table arrive together.
    ChangeTableAtOnce,
    // Grants a seat, but the new table closes immediately after its description.
    DescribeAndClose,
    // Never replies. The server injects this fault only if FaultMode::faults contains it.
    Ignore,
};
inline constexpr int kinds_of_rudeness = static_cast<int>(Rudeness::Ignore) + 1;

// Determines which requests get a fault from now on, and which fault they get.
struct Mood {
    double rudeness = 0;                // the probability that a request gets a fault
    int most = 1;                       // After this number of faults, the server works normally.
    std::vector<Rudeness> kinds;        // An empty list means all faults except IgnoreRequest.
    bool spares_all_but_seats = false;  // Only requests about a seat get a fault.
    std::string topic = {};             // If this is set, only requests with this topic get a fault.
    double shortest_delay = 1;          // for Fault::DelayReply
    double longest_delay = 10;
    std::uint64_t seed = 1;
};

struct RudeDeed {
    double time = 0;
    Rudeness kind = Rudeness::Refuse;
    std::string topic;  // of the request
    bool is_about_seat = false;
};

enum class Surprise {
    Invitation,
    InvitationWithdrawn,
    TournamentInvitation,
    Alerts,  // one alert of each category
    DailyBonus,
    Offer,
    Achievement,
    Banner,
    Popup,
    RateUs,
    BuyCoins,
    FriendComesOrGoes,
    AccountDeletion,
    TableClosed,
    CutLine,
    StayingPopup,  // stays until the player closes it
    Page,
    Maintenance,
    ImportantBanner,
    // Offers to migrate a guest account. The server repeats the offer at each login until the person answers.
    Inheritance,
    AccountTaken,  // Another device logs in to the same account.
    InvitationToGameInPlay,
    SeatTaken,  // The table announces that the person has left.
};

}  // namespace practice
