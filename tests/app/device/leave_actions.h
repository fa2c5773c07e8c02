#pragma once

#include "app/device/story_part.h"

// Makes the player of a story leave a table. The other players stay, and the player may return to them. By then, the
// server may have rejected the leave request. It may also get the request late, or only after the next login.
class LeaveActions : private StoryPart {
public:
    enum class ReturnMethod { Play, Code, Link, Invitation };

    using StoryPart::StoryPart;

    void leave();  // Does nothing if no tap can do it now.
    void leaveWhileOffline();
    void leaveOnDeadConnection();
    void leaveAndReturnBy(ReturnMethod method);
    // During a game, these accept an invitation or follow a link, and leave before that has taken effect.
    void quitAfterInvitation();
    void quitAfterLink();

private:
    const char* openLeaveQuestion();  // Returns the name of the button that leaves the table.
    bool isInPlay() const;
    bool joinTableWithOthers(ReturnMethod method);
    void enableSeatFaults();
    void returnTo(const practice::PlayerInfo& seat, ReturnMethod method);
    void acceptInvitationTo(const practice::PlayerInfo& seat);
    void cutConnectionAtRandom();
};
