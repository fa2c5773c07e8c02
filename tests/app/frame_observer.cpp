#include "app/frame_observer.h"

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
constexpr double kMaxIdleSecondsWithoutNotice = 5;

const engine::Node* nodeOf(const OpenItem& item) { return item.node.get(); }

// Returns the text of the question without its buttons. An empty label stands between them, which leaves two spaces in
// the text.
std::string textBeforeButtons(const OpenItem& question) { return question.text.substr(0, question.text.find("  ")); }

// Returns whether this text is visible. Does not count a panel that is sliding out, because it is already closed.
bool isOpen(const std::string& visibleText) {
    const engine::Node* text = on_screen::find(visibleText);
    for (const engine::Node* node = text; node; node = node->parent()) {
        if (const auto* panel = engine::as<const Panel>(node)) return panel->isOpen();
    }
    return text != nullptr;
}

// Finds the banner with this text, even if it has not slid in yet.
const IncomingNotificationView* findBanner(const std::string& text) {
    if (!engine::mainLayer()) return nullptr;
    for (const auto& child : engine::mainLayer()->directChildren()) {
        const auto* view = engine::as<IncomingNotificationView>(child);
        if (view && view->banner().text.find(text) != text.npos) return view;
    }
    return nullptr;
}

}  // namespace

FrameObserver::FrameObserver(ScreenWorld& world, const SimulatedPlayer& player)
    : world_(world), player_(player), lastFrameTime_(engine::unixTime()) {
    world_.setFrameWrapper([this](const std::function<void()>& makeFrame) { observeFrame(makeFrame); });
}

FrameObserver::~FrameObserver() { world_.setFrameWrapper(nullptr); }

// Expects no text for notices that the game ignores: maintenance and important banners in the lobby, and invitations to
// the table where the player already sits. Banners disappear with their scene, even before they were shown. So the
// expectation of a banner ends with the scene, too.
void FrameObserver::expectNotice(const ServerNotice& notice) {
    using enum practice::ServerEvent;
    const bool isForGames = notice.kind == Maintenance || notice.kind == ImportantBanner;
    const std::string table = world_.gameServer().playerInfo().table;
    const bool isThere = (notice.kind == Invitation && table.starts_with("party")) ||
                         (notice.kind == TournamentInvitation && table.starts_with("tournament"));
    if (notice.visibleText.empty() || isThere || (isForGames && world_.game().screen().runningLobby())) return;
    const bool endsWithScene = notice.kind == Banner || (isForGames && world_.game().screen().runningPlay());
    unreadNotices_.push_back(
        {.visibleText = notice.visibleText, .scene = endsWithScene ? engine::mainLayer() : nullptr});
}

void FrameObserver::observeFrame(const std::function<void()>& makeFrame) {
    removeClosedNotices();
    updateOpenItems();
    const std::vector<OpenItem> before = openItems_;
    const std::clock_t workBefore = std::clock();  // time of all threads, which does not depend on the load
    makeFrame();
    longestFrameSeconds_ =
        std::max(longestFrameSeconds_, static_cast<double>(std::clock() - workBefore) / CLOCKS_PER_SEC);
    if (engine::director().hasProgramEnded()) return;
    updateOpenItems();
    // A question may disappear when the login, the table or the scene changes. The game shows it again later.
    const std::string previousContext = std::exchange(context_, describeContext());
    const bool isSettled = world_.game().me().isLoggedIn() && context_ == previousContext;
    if (isSettled && !before.empty()) checkForReplacedQuestion(before);
    const double seconds = engine::unixTime() - std::exchange(lastFrameTime_, engine::unixTime());
    updateShownNotices(seconds);
    checkForWithheldNotice(seconds);
}

// Describes the login, the table, the state of its game, and the scene. A question may disappear when one of them
// changes.
std::string FrameObserver::describeContext() const {
    GameController& game = world_.game();
    const YarvelGame* table = game.table().currentGame();
    return std::to_string(game.me().isLoggedIn()) + game.table().currentTableId() +
           std::to_string(table && table->getGameState() >= TABLE_GAME_RESULT) +
           std::to_string(reinterpret_cast<std::uintptr_t>(engine::mainLayer()));
}

void FrameObserver::updateOpenItems() {
    const std::vector<OpenItem> known = std::exchange(openItems_, findOpenItems());
    for (OpenItem& item : openItems_) {
        const auto before = std::ranges::find(known, nodeOf(item), nodeOf);
        if (before != known.end()) item = *before;
        item.isAnswered = item.isQuestion && player_.hasAnswered(*item.node);
        if (item.player.empty() && world_.gameServer().onlinePlayerCount() > 0) recordOwner(item);
    }
}

std::vector<OpenItem> FrameObserver::findOpenItems() const {
    std::vector<OpenItem> found;
    if (!engine::mainLayer()) return found;
    for (const auto& child : engine::mainLayer()->directChildren()) {
        const auto* panel = engine::as<Panel>(child);
        const bool isQuestion = engine::as<Dialog>(child) && !enabledButtonCenters(*child).empty();
        if (isQuestion || (panel && panel->isOpen())) found.push_back({child.get(), isQuestion, collectTexts(*child)});
    }
    if (WebViewLayer* page = WebViewLayer::current()) found.push_back({page, false, "a page"});
    return found;
}

void FrameObserver::recordOwner(OpenItem& item) {
    const practice::PlayerInfo person = world_.gameServer().playerInfo();
    item.player = person.id;
    item.table = person.table;
    if (item.isQuestion) askedQuestions_[person.id].insert(item.text);
}

bool FrameObserver::wasAsked(const std::string& player, std::string_view partOfQuestion) const {
    const auto questions = askedQuestions_.find(player);
    return questions != askedQuestions_.end() && std::ranges::any_of(questions->second, [&](const std::string& text) {
               return text.find(partOfQuestion) != text.npos;
           });
}

void FrameObserver::checkForReplacedQuestion(const std::vector<OpenItem>& before) {
    const auto isIn = [](const std::vector<OpenItem>& items, const OpenItem& item) {
        return std::ranges::count(items, nodeOf(item), nodeOf) != 0;
    };
    const auto newcomer =
        std::ranges::find_if(openItems_, [&](const OpenItem& item) { return !item.isAnswered && !isIn(before, item); });
    const auto question = std::ranges::find_if(
        before, [&](const OpenItem& item) { return item.isQuestion && !item.isAnswered && !isIn(openItems_, item); });
    if (newcomer == openItems_.end() || question == before.end() || !firstError_.empty()) return;
    if (textBeforeButtons(*newcomer) == textBeforeButtons(*question)) return;  // The same question was asked again.
    firstError_ = "\"" + newcomer->text + "\" has replaced the unanswered question \"" + question->text + "\"";
}

void FrameObserver::removeClosedNotices() {
    std::erase_if(unreadNotices_, [](const UnreadNotice& news) { return news.isShown && !isOpen(news.visibleText); });
}

void FrameObserver::updateShownNotices(double seconds) {
    for (UnreadNotice& news : unreadNotices_) {
        if (news.isShown) news.shownSeconds += seconds;
        news.isShown = on_screen::find(news.visibleText) != nullptr;
        const auto* banner = findBanner(news.visibleText);
        if (!banner && !news.isShown) continue;
        news.isBanner = banner != nullptr;
        news.scene = banner && !banner->banner().persist ? engine::mainLayer() : nullptr;
    }
    // Banners disappear when the login ends, and most other texts when their scene ends.
    const bool isLoggedIn = world_.game().me().isLoggedIn();
    std::erase_if(unreadNotices_, [isLoggedIn](const UnreadNotice& news) {
        return news.shownSeconds >= kSecondsToRead || (news.isBanner && !isLoggedIn) ||
               (news.scene && news.scene != engine::mainLayer());
    });
}

void FrameObserver::checkForWithheldNotice(double seconds) {
    const bool isWithheld = !unreadNotices_.empty() && std::ranges::none_of(unreadNotices_, &UnreadNotice::isShown) &&
                            player_.isIdleInLobby() && world_.gameServer().pendingMessageCount() == 0;
    missingNoticeSeconds_ = isWithheld ? missingNoticeSeconds_ + seconds : 0;
    if (missingNoticeSeconds_ < kMaxIdleSecondsWithoutNotice || !firstError_.empty()) return;
    firstError_ = "the player is free, but this notice is not shown: \"" + unreadNotices_.front().visibleText + "\"";
}
