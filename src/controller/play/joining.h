#pragma once

#include <functional>
#include <optional>
#include <string>

#include "controller/base/notice.h"
#include "controller/base/seat.h"
#include "controller/base/signal.h"
#include "controller/role.h"

namespace roles {

class Navigation;
class Store;

// Takes the player to a table and away from it. Whatever happens, be it a tap, an answer, a table's word or a login,
// only changes the Seat and then calls reconsider(). That decides what the server is asked next and what the player is
// told meanwhile; nothing else does either. At most one request about the seat is on its way, so no answer is taken for
// another one's. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store);

    // `type` is "public", "party", "tournament" or "relearning", and `code` names a party or a tournament. Without a
    // type it names a table.
    void joinPublicTable(const std::string& type, const std::string& code);
    // What the player means to do at the table that they are on the way to.
    void setWatchingPlayerStateHTH(bool watching) { choose(!watching); }
    void setJoinPlayerStateHTH(bool joining) { choose(joining); }
    // To the table of the stored link, if there is one, from wherever the player is. Each new lobby calls this, too.
    void followLink();

    // Back into a game that has gone on without the player.
    void joinActiveTable(const std::string& tableId);

    // The player wants to go from what the screen shows: the table, or the way whose notice covers it. Any other seat
    // or way stays theirs. False when there was neither.
    bool leave();
    // Only from this table, if it is the current one. Its model stays until the player is elsewhere: it may still hear
    // a result.
    void leaveTable(const std::string& tableId);

private:
    friend class Connection;
    void askForActiveTable();  // after each login

    friend class DeepLinks;
    Signal SignalNoTable;  // the player is at rest, without a seat

    friend class Invitations;
    friend class Party;
    // False when the player is on that way already, when a seat that they wait to be shown goes first, or when nobody
    // is logged in.
    bool want(Seat::Wish wish);
    void withdraw(const std::string& tableId);  // an invitation to it

    friend class TableEvents;
    void leaveGame();                         // the current table's model has left
    void arrive(const std::string& tableId);  // its model is there
    void loseSeat(const std::string& tableId);
    void doubtSeat();
    void leaveForLink();  // also from a table that they have just come back to
    void turnBack(const std::string& reason, int seconds = 3);

    // After each change of the seat: what the server was asked about it before does not count any more.
    void reconsider();
    // Nothing while an answer is due. Else
    // 1. if it is not certain where the player sits: ask, after refusals ever more seldom. A player who wants to sit
    //    elsewhere waits for the answer for some seconds only;
    // 2. if they want another seat: ask for it, unless they wait to be shown the one that they have. That goes first,
    //    whichever came first: there may be stakes on its table;
    // 3. if they have quit the one that they have: give it back;
    // 4. if they do not sit where the screen shows them: take them to their seat or, without one, home.
    void proceed();
    void takeNextStep();
    // What they are told follows from the seat, and from whether its table has let them in. Each new scene asks anew.
    void tellPlayer();
    std::string notice() const;

    enum class Due {
        Place,   // where the player sits
        Entry,   // the table's word to a player who comes back
        Table,   // its description
        Change,  // the answer to a request for a seat, or to give one back: it always counts
    };
    struct Awaited {
        Due what;
        quobi::MainThreadLink link = {};
    };
    template <class Task, class Build, class OnReply>
    void ask(Due due, Build build, OnReply onReply);
    void awaitTable();

    void choose(bool plays);
    void endWish();
    void askForSeat(const Seat::Wish& asked);
    void replyGameChallange(const Seat::Wish& asked);
    bool onSeatGranted(const Seat::Wish& asked, const std::string& tableId);
    bool onSeatRefused(const Seat::Wish& asked);
    void OnJoinPublicTableError(const std::string& error);
    void offerEnergy();

    void checkSeat();
    void askWhereTheySit();
    void onPlaceTold(const std::string& tableId);
    void giveWayToGame();
    void giveUpSeat();
    void giveSeatBack();
    void awaitNextGame();

    void beginReturn();
    void bePatient();
    void endPatience();
    void giveUpReturn();
    void enterTable();
    bool isShown() const;
    bool isUnseen() const;
    void waitForLobby();
    void goHome();
    void rest();

    Seat& seat_;
    std::optional<Awaited> awaited_;
    int refusals_ = 0;  // in a row, and silences, until the player is at rest
    Notice notice_;
    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
