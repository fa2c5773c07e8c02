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
// only changes the Seat and then calls proceed(), which decides what the server is asked next. At most one request
// about the seat is on its way, so no answer is taken for another one's. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store);

    // `type` is "public", "party", "tournament" or "relearning", and `code` names a party or a tournament. Without a
    // type it names a table.
    void joinPublicTable(const std::string& type, const std::string& code);
    // What the player means to do at the table that they are on the way to.
    void setWatchingPlayerStateHTH(bool watching) { choose(!watching); }
    void setJoinPlayerStateHTH(bool joining) { choose(joining); }
    // To the table of the stored link, if there is one and the lobby runs: each new lobby calls this.
    void followLink();
    void leaveForLink();  // also from another table

    // Back into a game that has gone on without the player.
    void joinActiveTable(const std::string& tableId);

    // From the table and from the way to one. False when the player was nowhere.
    bool leave();
    // From this one, if it is the current one. Its model stays until the player is elsewhere: it may still hear a
    // result.
    void leaveTable(const std::string& tableId);

    // The server may be taking or giving back energy with a seat: its last figure does not count.
    bool isSeatChanging() const { return change_.has_value(); }

private:
    friend class Connection;
    void askForActiveTable();      // after each login
    void say(const char* notice);  // until the way has come further
    Signal SignalNoTable;          // the player is at rest, without a seat

    friend class Invitations;
    friend class Party;
    // False when the player is on that way already, or nobody is logged in.
    bool want(Seat::Wish wish, const char* notice = nullptr);
    void withdraw(const std::string& tableId);  // an invitation to it

    friend class TableEvents;
    void leaveGame(const std::string& tableId);  // the model has left
    // What was wanted of the table, which has described itself. Its model is made next, and then proceed() called.
    std::optional<Seat::Wish> arrive(const std::string& tableId);
    void loseSeat(const std::string& tableId);
    void doubtSeat();
    void endWay();
    // 1. While nobody is logged in, or an answer is due: nothing.
    // 2. The player wants another seat: ask for it.
    // 3. It is not certain where they sit: ask for the active table, after refusals ever more seldom.
    // 4. They have quit the seat that they have: leave it.
    // 5. They sit where the screen shows them: all is done. Else take them to their seat or, without one, home.
    void proceed();

    using Answer = std::optional<quobi::MainThreadLink>;
    template <class Task, class Build, class OnReply>
    void ask(Answer& answer, Build build, OnReply onReply);
    void wait(const char* name, float seconds, std::function<void()> then);

    void choose(bool plays);
    void joinLinkedTable();
    void askForSeat(const Seat::Wish& asked);
    void replyGameChallange(const Seat::Wish& asked);
    bool onSeatGranted(const Seat::Wish& asked, const std::string& tableId);
    bool onSeatRefused(const Seat::Wish& asked);
    void OnJoinPublicTableError(const std::string& error);
    void offerEnergy();

    void checkSeat();
    void askWhereTheySit();
    void enterTable();
    void awaitTable();
    void awaitNextGame();

    void quit();
    void dropWish();
    void leaveSeat();
    void sendLeave(const std::string& tableId);  // without waiting for its turn, or for the answer
    void OnPlayerLeaveTableSuccess(const std::string& tableId) const;
    void OnPlayerLeaveTableError(const std::string& tableId) const;

    bool isShown() const;
    void waitForLobby();
    void goHome();
    void rest();

    Answer change_;     // to a request that may change the seat
    Answer question_;   // to any other, or a pause: a new aim drops it
    int refusals_ = 0;  // in a row, and silences, until the player is at rest
    Notice notice_;
    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
