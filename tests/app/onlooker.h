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

// A notice of the server, and the text by which it is found on the screen. The text is empty if there is none.
struct News {
    practice::Surprise kind;
    std::string sign;
};

// An item that waits for the player: a dialog with buttons, an open panel or a page.
struct Matter {
    engine::Weak<engine::Node> node;
    bool isQuestion;
    std::string text;  // the text when the item opened
    bool isAnswered = false;
    // The account and the table when the item opened, according to the server. If nobody was logged in, they are set
    // after the next login.
    std::string player, table;
};

// Observes every frame, while ConsistencyChecker checks the game only at intervals. Records which items are open and to
// whom they belong, and which notices the player had time to read. Reports a question that was replaced by another item
// before it was answered. The simulated player taps only between frames, so an item that disappears during a frame was
// not closed by the player.
class Onlooker {
public:
    Onlooker(ScreenWorld& world, const Visitor& visitor);
    ~Onlooker();
    Onlooker(const Onlooker&) = delete;

    const std::vector<Matter>& mattersOpen() const { return open_; }
    bool wasAsked(const std::string& player, std::string_view about) const;  // Includes all earlier questions.

    void expect(const News& news);
    void forgetNews() { unread_.clear(); }
    const std::string& complaint() const { return complaint_; }  // empty if there is none
    double longestFrame() const { return longestFrame_; }        // processor time

private:
    struct Unread {
        std::string sign;
        bool isShown = false;
        double seconds = 0;
        bool isBanner = false;
        const engine::Node* scene = nullptr;  // The notice disappears with this scene, if it is set.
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
    std::map<std::string, std::set<std::string>> asked_;  // texts by player
    std::vector<Unread> unread_;
    // The time for which an expected notice is missing, although the player is idle in the lobby.
    double secondsWithheld_ = 0;
    std::string complaint_;
    double lastFrame_;
    double longestFrame_ = 0;
};
