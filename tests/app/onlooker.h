#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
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

// Something that waits for the player: a dialog with buttons, an open panel or a page.
struct Matter {
    engine::Weak<engine::Node> node;
    bool isQuestion;
    std::string text;  // as it was when it opened
    bool isAnswered = false;
    // The account and the table at which it has opened, by the server's books. Without a login, the next one tells.
    std::string player, table;
};

// Sees every frame, where the referee only glances: what is open, and whose it is; which news has been read; and which
// question was swept away by what came in its place. What a finger does happens between two frames, so whatever goes
// within one was not closed by it.
class Onlooker {
public:
    Onlooker(ScreenWorld& world, const Visitor& visitor);
    ~Onlooker();
    Onlooker(const Onlooker&) = delete;

    const std::vector<Matter>& mattersOpen() const { return open_; }
    bool wasAsked(const std::string& player, std::string_view about) const;  // ever

    void expect(const News& news);
    void forgetNews() { unread_.clear(); }
    const std::string& complaint() const { return complaint_; }  // the first, if there is one
    double longestFrame() const { return longestFrame_; }        // in seconds of work

private:
    struct Unread {
        std::string sign;
        bool isShown = false;
        double seconds = 0;  // for which it has been
        bool isBanner = false;
        const engine::Node* scene = nullptr;  // with which it goes, if it does
    };

    void watch(const std::function<void()>& makeFrame);
    void lookAround();
    std::vector<Matter> findMatters() const;
    void noteOwner(Matter& matter);
    std::string circumstances() const;
    void lookForSweptAway(const std::vector<Matter>& before);
    void noteClosedByFinger();
    void noteShown(double seconds);
    void noteWithheld(double seconds);

    ScreenWorld& world_;
    const Visitor& visitor_;
    std::vector<Matter> open_;
    std::map<std::string, std::set<std::string>> asked_;  // by player
    std::vector<Unread> unread_;
    double secondsWithheld_ = 0;  // from a player who was free
    std::string complaint_;
    double lastFrame_;
    double longestFrame_ = 0;
};
