#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// What is told to a practice::Game and what it tells back.
namespace practice {

// How games go.
struct Shape {
    int robots = 4;             // at a public table, two at most at a party; with none a table waits for people
    double skill = 0.65;        // the share of questions that a robot answers rightly
    double fastest_answer = 3;  // seconds that a robot thinks
    double slowest_answer = 10;
    bool emoticons = true;       // robots send one now and then
    int questions = 15;          // at most; a tournament and a relearning game have no more than ten
    double tournament_wait = 0;  // seconds for which a tournament's players sit there before it is announced
    // Of question, as far as there are any: "text", "image", "audio", "video"; empty for all. "claim" makes texts to
    // which the answer is True or False.
    std::vector<std::string> kinds;
};

struct GameOptions {
    std::uint64_t seed = 1;
    double start_time = 0;    // seconds since 1970; 0 for the machine's clock
    std::string data_folder;  // where accounts are kept; empty for nowhere
    Shape shape;

    // What a new account begins with.
    std::int64_t coins = 5000;
    int energy = 10;
    int power_ups = 3;  // of each kind

    bool eventful = false;  // parties whose host lets the countdown run out, or in which somebody is out already
    bool notices = false;   // the daily bonus, the alerts, the offer and the question of migration come by themselves
    // Fields of the game's configuration that replace ours or are added; an empty one is left out.
    std::map<std::string, std::string> config;
    std::function<void(std::string_view problem)> complain;  // of bad lines and files; the error stream if empty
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
    std::map<std::string, int> power_ups;  // "50-50", "2nd chance", "public poll"
    bool will_be_deleted = false;
    bool may_inherit = false;  // has been asked about a guest's winnings, and not answered
    std::string heir;          // the account that took this guest's winnings last

    // Empty without a seat.
    std::string table;        // its JID
    std::string table_state;  // "wait_for_players", "bid_on_category", "broadcast_bid", "ask_question",
                              // "handle_answers", "handle_question_feedback", "results"
    std::string party_code;
    std::string state;  // "playing"; "yarvel" when out; "not-playing" when late and undecided, then perhaps "watching"
    std::string letters;
    std::vector<std::string> others;  // the other players at the table
};

struct OpenQuestion {
    std::string id;
    int number = 0;
    std::string kind;
    std::string text;
    std::vector<std::string> options;
    std::string media;  // the path of its picture or sound, if it has one
    std::string right;
    std::string wrong;           // one of the others
    bool awaits_answer = false;  // from this person, who plays and has given none
};

// Coins have moved. They lie with a player (the bare JID), in the pot of a table (its JID), or with the "house".
struct LedgerEntry {
    double time = 0;
    std::string from, to;
    std::int64_t coins = 0;
    std::string reason;  // "welcome", "ticket", "bid", "pot", "refund", "prize", "purchase", "bonus" and the like
};

// A person has taken or given up a seat. One whom the server sends away has not given it up.
struct SeatEntry {
    enum class Event { SatDown, PlaysAgain, GaveUp };

    double time = 0;
    std::string person, table;
    Event event = Event::SatDown;
    int energy = 0;  // that it took
};

// What a client has fetched from the web server.
struct Download {
    enum class Fate { UnderWay, Whole, BrokenOff, CutShort };  // by the client, by the server

    double time = 0;   // when it was asked for
    std::string path;  // "/art/owl.png"; all pieces of an archive have the same
    Fate fate = Fate::UnderWay;
};

// What may happen to a request on a bad day.
enum class Rudeness {
    Refuse,        // a request about the person's own seat also costs them the seat
    AnswerLate,    // and what is asked next waits as well
    SendNoTable,   // the seat is granted, but the table closes before it can describe itself
    EndStream,     // and in half of the cases do what was asked
    EndWithError,  // the same
    CloseTable,    // the person's
    PushMoney,
    AnnounceAgain,      // everybody at the person's table, as if they had just come
    DelayResult,        // of the round; the next question is open when it comes
    RepeatResult,       // the same, after it has come in time
    JustRefuse,         // and do nothing; a seat stays what it was
    DoAndRefuse,        // what was asked is done, and the answer is no; a new table may also fail to describe itself
    ChangeTableAtOnce,  // an invitation is accepted, and the old table and the new one speak in the same moment
    DescribeAndClose,   // the new table does both in the same moment
    Ignore,             // there is never an answer; only a mood that names it does so
};
inline constexpr int kinds_of_rudeness = static_cast<int>(Rudeness::Ignore) + 1;

// How the server treats the requests from now on.
struct Mood {
    double rudeness = 0;                // the share of requests that meet with it
    int most = 1;                       // so often; then the server is kind again
    std::vector<Rudeness> kinds;        // empty for all
    bool spares_all_but_seats = false;  // only requests about a seat meet with it
    std::string topic = {};             // only requests about this meet with it, if it is not empty
    double shortest_delay = 1;          // of a late answer, in seconds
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
    Alerts,  // one of each category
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
    StayingPopup,  // until somebody ends it
    Page,
    Maintenance,
    ImportantBanner,
    Inheritance,   // the question about a guest's winnings, from now on at each login until it is answered
    AccountTaken,  // somebody logs in to it elsewhere
    InvitationToGameInPlay,
    SeatTaken,  // the table names the person among those who have left
};

}  // namespace practice
