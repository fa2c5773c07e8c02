#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "app/simulated_player.h"
#include "engine/core/object.h"
#include "practice/game_records.h"
#include "screens/screen_world.h"

// A notice of the server, and the text by which it is found on the screen. The text is empty if there is none.
struct ServerNotice {
    practice::ServerEvent kind;
    std::string visibleText;
};

// An item that waits for the player: a dialog with buttons, an open panel or a page.
struct OpenItem {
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
class FrameObserver {
public:
    FrameObserver(ScreenWorld& world, const SimulatedPlayer& player);
    ~FrameObserver();
    FrameObserver(const FrameObserver&) = delete;

    const std::vector<OpenItem>& openItems() const { return openItems_; }
    bool wasAsked(const std::string& player, std::string_view partOfQuestion) const;  // Includes all earlier questions.

    void expectNotice(const ServerNotice& notice);
    void clearExpectedNotices() { unreadNotices_.clear(); }
    const std::string& firstError() const { return firstError_; }        // empty if there is none
    double longestFrameSeconds() const { return longestFrameSeconds_; }  // processor time

private:
    struct UnreadNotice {
        std::string visibleText;
        bool isShown = false;
        double shownSeconds = 0;
        bool isBanner = false;
        const engine::Node* scene = nullptr;  // The notice disappears with this scene, if it is set.
    };

    void observeFrame(const std::function<void()>& makeFrame);
    void updateOpenItems();
    std::vector<OpenItem> findOpenItems() const;
    void recordOwner(OpenItem& item);
    std::string describeContext() const;
    void checkForReplacedQuestion(const std::vector<OpenItem>& before);
    void removeClosedNotices();
    void updateShownNotices(double seconds);
    void checkForWithheldNotice(double seconds);

    ScreenWorld& world_;
    const SimulatedPlayer& player_;
    std::vector<OpenItem> openItems_;
    std::map<std::string, std::set<std::string>> askedQuestions_;  // texts by player
    std::vector<UnreadNotice> unreadNotices_;
    // The time for which an expected notice is missing, although the player is idle in the lobby.
    double missingNoticeSeconds_ = 0;
    std::string firstError_;
    double lastFrameTime_;
    std::string context_;  // the result of describeContext() after the last frame
    double longestFrameSeconds_ = 0;
};
