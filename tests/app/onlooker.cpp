#include "app/onlooker.h"

#include <algorithm>
#include <ctime>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/screens/dialog.h"
#include "controller/screens/panel.h"
#include "engine/device/device_clock.h"
#include "shell/incoming_notification_view.h"
#include "table/yarvel_game.h"
#include "widgets/web/web_view_layer.h"

namespace {

constexpr double kSecondsToRead = 1.5;
constexpr double kSecondsOfAFreePlayer = 5;

const engine::Node* nodeOf(const Matter& matter) { return matter.node.get(); }

// Returns the text of the question without its buttons. An empty label stands between them, which leaves two spaces in
// the text.
std::string wordsBeforeButtons(const Matter& question) { return question.text.substr(0, question.text.find("  ")); }

template <class T>
const T* around(const engine::Node* node) {
    for (; node; node = node->parent()) {
        if (const auto* found = engine::as<const T>(node)) return found;
    }
    return nullptr;
}

// Returns whether this text is visible. Does not count a panel that is sliding out, because it is already closed.
bool isOpen(const std::string& sign) {
    const engine::Node* node = sight::find(sign);
    const auto* panel = around<Panel>(node);
    return panel ? panel->isOpen() : node != nullptr;
}

}  // namespace

Onlooker::Onlooker(ScreenWorld& world, const Visitor& visitor)
    : world_(world), visitor_(visitor), lastFrame_(engine::currentTime()) {
    world_.aroundFrames([this](const std::function<void()>& makeFrame) { watch(makeFrame); });
}

Onlooker::~Onlooker() { world_.aroundFrames(nullptr); }

// Expects no text for notices that the game ignores: maintenance and important banners in the lobby, and invitations to
// the table where the player already sits. Banners disappear with their scene, even before they were shown. So the
// expectation of a banner ends with the scene, too.
void Onlooker::expect(const News& news) {
    using enum practice::Surprise;
    const bool isForGames = news.kind == Maintenance || news.kind == ImportantBanner;
    const std::string table = world_.house().person().table;
    const bool isThere = (news.kind == Invitation && table.starts_with("party")) ||
                         (news.kind == TournamentInvitation && table.starts_with("tournament"));
    if (news.sign.empty() || isThere || (isForGames && world_.game().screen().runningLobby())) return;
    const bool endsWithScene = news.kind == Banner || (isForGames && world_.game().screen().runningPlay());
    unread_.push_back({.sign = news.sign, .scene = endsWithScene ? engine::mainLayer() : nullptr});
}

void Onlooker::watch(const std::function<void()>& makeFrame) {
    noteClosedByFinger();
    lookAround();
    const std::vector<Matter> before = open_;
    const std::string circumstancesBefore = circumstances();
    const std::clock_t workBefore = std::clock();  // time of all threads, which does not depend on the load
    makeFrame();
    longestFrame_ = std::max(longestFrame_, static_cast<double>(std::clock() - workBefore) / CLOCKS_PER_SEC);
    if (engine::director().hasEnded()) return;
    lookAround();
    // A question may disappear when the login, the table or the scene changes. The game shows it again later.
    const bool isSettled = world_.game().me().isLoggedIn() && circumstances() == circumstancesBefore;
    if (isSettled && !before.empty()) lookForSweptAway(before);
    const double seconds = engine::currentTime() - std::exchange(lastFrame_, engine::currentTime());
    noteShown(seconds);
    noteWithheld(seconds);
}

// Describes the login, the table, the state of its game, and the scene. A question may disappear when one of them
// changes.
std::string Onlooker::circumstances() const {
    GameController& game = world_.game();
    const YarvelGame* table = game.table().currentGame();
    return std::to_string(game.me().isLoggedIn()) + game.table().currentTableId() +
           std::to_string(table && table->getGameState() >= TABLE_GAME_RESULT) +
           std::to_string(reinterpret_cast<std::uintptr_t>(engine::mainLayer()));
}

void Onlooker::lookAround() {
    const std::vector<Matter> known = std::exchange(open_, findMatters());
    for (Matter& matter : open_) {
        const auto before = std::ranges::find(known, nodeOf(matter), nodeOf);
        if (before != known.end()) matter = *before;
        matter.isAnswered = matter.isQuestion && visitor_.hasAnswered(*matter.node);
        if (matter.player.empty() && world_.house().online() > 0) noteOwner(matter);
    }
}

std::vector<Matter> Onlooker::findMatters() const {
    std::vector<Matter> found;
    if (!engine::mainLayer()) return found;
    for (const auto& child : engine::mainLayer()->ownChildren()) {
        const auto* panel = engine::as<Panel>(child);
        const bool isQuestion = engine::as<Dialog>(child) && !buttonsOf(*child).empty();
        if (isQuestion || (panel && panel->isOpen())) found.push_back({child.get(), isQuestion, textIn(*child)});
    }
    if (WebViewLayer* page = WebViewLayer::current()) found.push_back({page, false, "a page"});
    return found;
}

void Onlooker::noteOwner(Matter& matter) {
    const practice::Person person = world_.house().person();
    matter.player = person.id;
    matter.table = person.table;
    if (matter.isQuestion) asked_[person.id].insert(matter.text);
}

bool Onlooker::wasAsked(const std::string& player, std::string_view about) const {
    const auto questions = asked_.find(player);
    return questions != asked_.end() && std::ranges::any_of(questions->second, [&](const std::string& text) {
               return text.find(about) != text.npos;
           });
}

void Onlooker::lookForSweptAway(const std::vector<Matter>& before) {
    const auto isIn = [](const std::vector<Matter>& matters, const Matter& matter) {
        return std::ranges::count(matters, nodeOf(matter), nodeOf) != 0;
    };
    const auto newcomer =
        std::ranges::find_if(open_, [&](const Matter& matter) { return !matter.isAnswered && !isIn(before, matter); });
    const auto question = std::ranges::find_if(
        before, [&](const Matter& matter) { return matter.isQuestion && !matter.isAnswered && !isIn(open_, matter); });
    if (newcomer == open_.end() || question == before.end() || !complaint_.empty()) return;
    if (wordsBeforeButtons(*newcomer) == wordsBeforeButtons(*question)) return;  // The same question was asked again.
    complaint_ = "\"" + newcomer->text + "\" has come in place of the question \"" + question->text + "\"";
}

void Onlooker::noteClosedByFinger() {
    std::erase_if(unread_, [](const Unread& news) { return news.isShown && !isOpen(news.sign); });
}

void Onlooker::noteShown(double seconds) {
    for (Unread& news : unread_) {
        if (news.isShown) news.seconds += seconds;
        const engine::Node* sign = sight::find(news.sign);
        news.isShown = sign != nullptr;
        if (!sign) continue;
        const auto* banner = around<IncomingNotificationView>(sign);
        news.isBanner = banner != nullptr;
        news.scene = banner && !banner->banner().persist ? engine::mainLayer() : nullptr;
    }
    // Banners disappear when the login ends, and most other texts when their scene ends.
    const bool isLoggedIn = world_.game().me().isLoggedIn();
    std::erase_if(unread_, [isLoggedIn](const Unread& news) {
        return news.seconds >= kSecondsToRead || (news.isBanner && !isLoggedIn) ||
               (news.scene && news.scene != engine::mainLayer());
    });
}

void Onlooker::noteWithheld(double seconds) {
    const bool isWithheld = !unread_.empty() && std::ranges::none_of(unread_, &Unread::isShown) && visitor_.isHome() &&
                            world_.house().postponed() == 0;
    secondsWithheld_ = isWithheld ? secondsWithheld_ + seconds : 0;
    if (secondsWithheld_ < kSecondsOfAFreePlayer || !complaint_.empty()) return;
    complaint_ = "the player is free, and has not been shown \"" + unread_.front().sign + "\"";
}
