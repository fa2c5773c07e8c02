#pragma once

#include "app/device/chapter.h"

// The player of a story quits a table. The others stay there, and the player may come back to them, whatever has become
// of the leave by then: the server may have refused it, or hear of it late, or only after the next login.
class Departures : private Chapter {
public:
    enum class Way { Play, Code, Link, Invitation };

    using Chapter::Chapter;

    void leave();  // if a tap can do it just now
    void leaveWithoutALine();
    void leaveOnADeadLine();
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
};
