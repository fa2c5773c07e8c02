#include "app/onlooker.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/screens/dialog.h"
#include "controller/screens/panel.h"
#include "engine/device/device_clock.h"
#include "widgets/web/web_view_layer.h"

namespace {

constexpr double kSecondsToRead = 1.5;
constexpr double kSecondsOfAFreePlayer = 5;

bool holds(const auto& matters, const engine::Node* node) {
    return std::ranges::any_of(matters, [&](const auto& matter) { return matter.node.get() == node; });
}

}  // namespace

Onlooker::Onlooker(ScreenWorld& world, const Visitor& visitor)
    : world_(world), visitor_(visitor), lastFrame_(engine::currentTime()) {
    world_.aroundFrames([this](const std::function<void()>& makeFrame) { watch(makeFrame); });
}

Onlooker::~Onlooker() { world_.aroundFrames(nullptr); }

// The last two say nothing in the lobby.
void Onlooker::expect(const News& news) {
    using enum practice::Surprise;
    const bool isForGames = news.kind == Maintenance || news.kind == ImportantBanner;
    if (news.sign.empty() || (isForGames && world_.game().screen().runningLobby())) return;
    unread_.push_back({news.sign});
}

void Onlooker::watch(const std::function<void()>& makeFrame) {
    noteClosedByFinger();
    const std::vector<Matter> before = mattersOpen();
    const std::string circumstancesBefore = before.empty() ? "" : circumstances();
    makeFrame();
    if (engine::director().hasEnded()) return;
    if (!before.empty() && circumstances() == circumstancesBefore) lookForSweptAway(before, mattersOpen());
    const double seconds = engine::currentTime() - std::exchange(lastFrame_, engine::currentTime());
    noteShown(seconds);
    noteWithheld(seconds);
}

// A question may go with the login, the table or the scene that it was about.
std::string Onlooker::circumstances() const {
    GameController& game = world_.game();
    return std::to_string(game.me().isLoggedIn()) + game.table().currentTableId() +
           std::to_string(reinterpret_cast<std::uintptr_t>(engine::mainLayer()));
}

std::vector<Onlooker::Matter> Onlooker::mattersOpen() const {
    std::vector<Matter> open;
    if (!engine::mainLayer()) return open;
    for (const auto& child : engine::mainLayer()->ownChildren()) {
        const auto* panel = engine::as<Panel>(child);
        const bool isQuestion =
            engine::as<Dialog>(child) && !buttonsOf(*child).empty() && !visitor_.hasAnswered(*child);
        if (isQuestion || (panel && panel->isOpen())) open.push_back({child.get(), isQuestion, textIn(*child)});
    }
    if (WebViewLayer* page = WebViewLayer::current()) open.push_back({page, false, "a page"});
    return open;
}

void Onlooker::lookForSweptAway(const std::vector<Matter>& before, const std::vector<Matter>& after) {
    const auto newcomer =
        std::ranges::find_if(after, [&](const Matter& matter) { return !holds(before, matter.node.get()); });
    const auto question = std::ranges::find_if(
        before, [&](const Matter& matter) { return matter.isQuestion && !holds(after, matter.node.get()); });
    if (newcomer == after.end() || question == before.end() || !complaint_.empty()) return;
    complaint_ = "\"" + newcomer->text + "\" has come in place of the question \"" + question->text + "\"";
}

void Onlooker::noteClosedByFinger() {
    std::erase_if(unread_, [](const Unread& news) { return news.isShown && !sight::find(news.sign); });
}

void Onlooker::noteShown(double seconds) {
    for (Unread& news : unread_) {
        if (news.isShown) news.seconds += seconds;
        news.isShown = sight::find(news.sign) != nullptr;
    }
    std::erase_if(unread_, [](const Unread& news) { return news.seconds >= kSecondsToRead; });
}

void Onlooker::noteWithheld(double seconds) {
    const bool isWithheld = !unread_.empty() && std::ranges::none_of(unread_, &Unread::isShown) && visitor_.isHome();
    secondsWithheld_ = isWithheld ? secondsWithheld_ + seconds : 0;
    if (secondsWithheld_ < kSecondsOfAFreePlayer || !complaint_.empty()) return;
    complaint_ = "the player is free, and has not been shown \"" + unread_.front().sign + "\"";
}
