#pragma once

#include "app/device/chapter.h"

// Sends notices of the server at random moments of a story: in all scenes, and while the scene changes.
class Interruptions : private Chapter {
public:
    using Chapter::Chapter;

    void bringNews();       // The question about quitting may be open at that time.
    void tapAsNewsComes();  // Taps a button that the notice has just covered.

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
