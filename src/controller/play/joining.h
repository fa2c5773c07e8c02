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

// Joins and leaves tables for the player. Every event, such as a tap, a reply, a message from a table or a login, only
// changes the SeatState and then calls onSeatStateChanged(). That function alone decides what to request from the
// server next, and which notice the player sees. At most one request about the seat is open at a time, because replies
// to several requests could be mixed up. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store);

    // Requests a seat. `type` is "public", "party", "tournament" or "relearning", and `code` is the code of a party or
    // tournament. If `type` is empty, `code` is the id of a table.
    void joinPublicTable(const std::string& type, const std::string& code);
    // Set whether the player wants to play or only to watch at the table that they are joining.
    void setWatchingPlayerStateHTH(bool watching) { choose(!watching); }
    void setJoinPlayerStateHTH(bool joining) { choose(joining); }
    // Leaves the current table and joins the table of the saved link, if there is one. Each new lobby calls this
    // function, too.
    void followLink();

    // Returns to a game that has continued without the player.
    void joinActiveTable(const std::string& tableId);

    // Leaves the table on the screen, or cancels the request for a seat whose notice covers the screen. Keeps any other
    // seat or request. Returns false if the screen shows neither a table nor such a notice.
    bool leave();
    // Leaves this table if it is the current one. Keeps its model until the player is at another table or in the lobby,
    // because the table may still send a result.
    void leaveTable(const std::string& tableId);

private:
    friend class Connection;
    void askForActiveTable();  // called after each login

    friend class DeepLinks;
    Signal SignalNoTable;  // the player has no seat, and no request is open

    friend class Invitations;
    friend class Party;
    // Requests a seat. Returns false if the same seat is already requested, if the player must return to a running game
    // first, or if nobody is logged in.
    bool want(Seat::Wish wish);
    void withdraw(const std::string& tableId);  // the invitation to this table is no longer valid

    friend class TableEvents;
    void leaveGame();                         // called when the model of the current table has left
    void arrive(const std::string& tableId);  // called when the table's model is ready
    void loseSeat(const std::string& tableId);
    void doubtSeat();
    // Leaves the current table, even if the player has just returned to it, and joins the table of the saved link.
    void leaveForLink();
    void turnBack(const std::string& reason, int seconds = 3);

    // Must be called after each change of the seat state. Ignores replies to earlier questions about the seat, and
    // takes the next step.
    void reconsider();
    // Takes the next step unless a reply is pending, and updates the notice.
    void proceed();
    // Takes the first of these steps that applies:
    // - The seat is not confirmed: ask the server where the player sits. The pauses between the requests grow after
    //   failures. A player who has requested another seat waits only a few seconds for the reply.
    // - The player has requested another seat: send the request. If the player still has to return to a running game,
    //   that game has priority instead, because the player may have money at stake there.
    // - The player wants to leave the current seat: give it back.
    // - The screen does not match the seat: show the seat's table, or the lobby if the player has no seat.
    void takeNextStep();
    // Shows, changes or removes the notice that covers the screen. Its text depends on the seat state and on the
    // pending reply. Each new scene needs this call, too.
    void tellPlayer();
    std::string notice() const;

    enum class Due {
        Place,   // the table where the player has a seat
        Entry,   // the table's reply to a player who returns
        Table,   // the description of a table
        Change,  // the reply to a request that takes or gives back a seat; never ignored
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
    int refusals_ = 0;  // failed requests in a row, including missing descriptions of tables
    Notice notice_;
    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
