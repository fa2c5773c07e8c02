#pragma once

#include "app/device/chapter.h"

// Makes the player of a story leave a table. The other players stay, and the player may return to them. By then, the
// server may have rejected the leave request. It may also get the request late, or only after the next login.
class Departures : private Chapter {
public:
    enum class Way { Play, Code, Link, Invitation };

    using Chapter::Chapter;

    void leave();  // Does nothing if no tap can do it now.
    void leaveWithoutALine();
    void leaveOnADeadLine();
    void comeBackBy(Way way);
    // During a game, these accept an invitation or follow a link, and leave before that has taken effect.
    void quitAfterInvitation();
    void quitAfterLink();

private:
    const char* reachForTheExit();  // Returns the name of the button that leaves the table.
    bool isInPlay() const;
    bool joinOthers(Way way);
    void meetTrouble();
    void returnTo(const practice::Person& seat, Way way);
    void acceptInvitationTo(const practice::Person& seat);
    void cutLineAtTimes();
};
