#pragma once

#include "app/device/life.h"
#include "app/referee.h"
#include "app/visitor.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// The player of a story quits a table. The others stay there, and the player may come back to them, whatever has become
// of the leave by then: the server may have refused it, or hear of it late, or only after the next login.
class Departures {
public:
    enum class Way { Play, Code, Link, Invitation };

    Departures(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice, Life& life)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice), life_(life) {}

    void leave();  // if a tap can do it just now
    void leaveWithoutALine();
    void comeBackBy(Way way);
    // In a game, which the player quits before anything has come of it.
    void quitAfterInvitation();
    void quitAfterLink();

private:
    const char* reachForTheExit();  // the button that leaves
    bool isInPlay() const;
    bool joinOthers(Way way);
    void meetTrouble();
    void returnTo(const practice::Person& seat, Way way);
    void acceptInvitationTo(const practice::Person& seat);
    void cutLineAtTimes();

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
    Life& life_;
};
