#pragma once

#include "app/device/chapter.h"

// News from the server at any moment of a visit: in all scenes, and on the ways between them.
class Interruptions : private Chapter {
public:
    using Chapter::Chapter;

    void bringNews();       // sometimes in the middle of a question to the player
    void tapAsNewsComes();  // on what had been there

private:
    struct Moment {
        const char* name;
        void (Interruptions::*reach)();
    };
    static const std::vector<Moment> kMoments;

    void reachAnyMoment();
    void reachSplash() { life_.reachSplash(); }
    void reachHome();
    void reachGathering() { reachTable("wait_for_players"); }
    void reachBidding() { reachTable("broadcast_bid"); }
    void reachCurtain();
    void reachQuestion() { reachTable("handle_answers"); }
    void reachResult() { reachTable("results"); }
    void reachWayHome();
    void reachTable(const char* state);
    void send(const News& news);
};
