#pragma once

#include "app/device/story_part.h"

// Sends notices of the server at random moments of a story: in all scenes, and while the scene changes.
class NoticeActions : private StoryPart {
public:
    using StoryPart::StoryPart;

    void sendNotices();          // The question about quitting may be open at that time.
    void tapWhileNoticeOpens();  // Taps a button that the notice has just covered.

private:
    struct Moment {
        const char* name;
        void (NoticeActions::*reach)();
    };
    static const std::vector<Moment> kMoments;

    void reachAnyMoment();
    void reachSplash() { routine_.restartToSplash(); }
    void reachLobby();
    void reachWaitingTable() { reachTableState("wait_for_players"); }
    void reachBidding() { reachTableState("broadcast_bid"); }
    void reachSceneChange();
    void reachQuestion() { reachTableState("handle_answers"); }
    void reachResult() { reachTableState("results"); }
    void reachReturnToLobby();
    void reachTableState(const char* state);
    void send(const ServerNotice& notice);
};
