#pragma once

#include <string>
#include <vector>

#include "app/device/story_part.h"

// Makes the player of a story follow a link or an invitation to another table at a bad moment: the player does not know
// yet at which table they sit, is offline, or is changing the screen. The player often tries to leave as well.
class InvitationActions : private StoryPart {
public:
    using StoryPart::StoryPart;

    void inviteAtRandomMoment();

private:
    struct Moment {
        const char* name;
        bool (InvitationActions::*reach)();
    };
    static const std::vector<Moment> kMoments;

    bool reachSplash();  // Restarts the program during a game.
    bool missGameStart();
    bool reachSearch();  // The game searches for the table whose start the player has missed.
    bool reachResult();
    bool reachOpponentSearch();
    bool reachOpponentSearchWithLateTable();

    bool isAtParty() const;         // Returns whether the game shows the party to which the player is called.
    bool followLinkOrInvitation();  // Returns true if it leads to a party.
    bool acceptInvitation();
    void tryToLeave();
    bool returnToLobby();
    void delayRepliesAbout(const char* topic, double seconds);
};
