#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/visitor.h"
#include "engine/core/object.h"
#include "practice/game_records.h"
#include "screens/screen_world.h"

// A piece of news from the server, and what the screen shows of it: a text, or nothing to be found.
struct News {
    practice::Surprise kind;
    std::string sign;
};

// Sees every frame, where the referee only glances: which news has been read, and which question was swept away by what
// came in its place. What a finger does happens between two frames, so whatever goes within one was not closed by it.
class Onlooker {
public:
    Onlooker(ScreenWorld& world, const Visitor& visitor);
    ~Onlooker();
    Onlooker(const Onlooker&) = delete;

    void expect(const News& news);
    void forgetNews() { unread_.clear(); }

    const std::string& complaint() const { return complaint_; }  // the first, if there is one

private:
    struct Unread {
        std::string sign;
        bool isShown = false;
        double seconds = 0;  // for which it has been
    };
    // Something that waits for the player: a dialog with buttons, an open panel or a page.
    struct Matter {
        engine::Weak<engine::Node> node;
        bool isQuestion;
        std::string text;
    };

    void watch(const std::function<void()>& makeFrame);
    std::vector<Matter> mattersOpen() const;
    std::string circumstances() const;
    void lookForSweptAway(const std::vector<Matter>& before, const std::vector<Matter>& after);
    void noteClosedByFinger();
    void noteShown(double seconds);
    void noteWithheld(double seconds);

    ScreenWorld& world_;
    const Visitor& visitor_;
    std::vector<Unread> unread_;
    double secondsWithheld_ = 0;  // from a player who was free
    std::string complaint_;
    double lastFrame_;
};
