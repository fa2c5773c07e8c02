#include "controller/overlays/news.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/screens/scenes.h"
#include "controller/screens/screen_factory.h"

namespace roles {
namespace {

constexpr char kTurn[] = "turn";

}  // namespace

News::News(const CurrentScreen& screen, const CurrentTable& table, OwnPlayer& me, Dialogs& dialogs, Panels& panels)
    : screen_(screen), table_(table), dialogs_(dialogs), panels_(panels) {
    panels.watchGivingWay([this](const engine::Node& layer) { putBack(layer); });
    me.SignalLoggedOut.connect([this] {
        // Does not close the guest name dialog, because the typed name would be lost.
        Dialog* name = dialogs_.findDialog(DialogSlot::EditGuestName);
        if (!name || latest_.layer.get() != &name->node()) takeAway();
    });
    me.SignalAccountChanged.connect([this] {
        waiting_.clear();
        latest_ = {};
    });
}

void News::tell(std::string subject, Opening open) {
    if (latest_.subject == subject && isOpen(latest_)) return;
    std::erase_if(waiting_, [&subject](const Piece& piece) { return piece.subject == subject; });
    waiting_.push_back({std::move(subject), std::move(open), nullptr});
    timers_.every(kTurn, 0, [this] { takeTurn(); });
    takeTurn();
}

void News::takeTurn() {
    if (!isPlayerHome()) return takeAway();
    if (!OwnPlayer::isLoggedIn() || table_.seat().isOnWay() || dialogs_.isAsked() || !panels_.openLayers().empty() ||
        screen_.factory().pageAddress())
        return;
    // Nothing is open, so the player has closed the latest pop-up. Clears `latestPopUp_`, because otherwise the same
    // panel would count as a pop-up when the player opens it with its button.
    latest_ = {};
    if (waiting_.empty()) return timers_.stop(kTurn);
    latest_ = std::move(waiting_.front());
    waiting_.pop_front();
    latest_.open();
    const auto layers = panels_.openLayers();
    latest_.layer = layers.empty() ? nullptr : layers.front();
}

void News::putBack(const engine::Node& layer) {
    if (latest_.layer.get() == &layer) waiting_.push_front(std::exchange(latest_, {}));
}

// Closes the open pop-up and queues it again, for example when the player joins a game. Does nothing if the player has
// already closed the pop-up.
void News::takeAway() {
    if (!isOpen(latest_)) return;
    const engine::Ref<engine::Node> layer = latest_.layer.get();
    putBack(*layer);
    if (auto* panel = engine::as<Panel>(layer)) return panel->animateToShow(false);
    for (int index = 0; index < kDialogSlots; ++index) {
        const auto slot = static_cast<DialogSlot>(index);
        Dialog* dialog = dialogs_.findDialog(slot);
        if (dialog && &dialog->node() == layer.get()) dialogs_.closeDialog(slot);
    }
}

// Returns the open dialogs and panels without the messages that close automatically. Such a message may close while a
// reply is awaited, which must not count as a change of the screen.
std::vector<engine::Node*> News::layersWithoutNotices() const {
    std::vector<engine::Node*> layers = panels_.openLayers();
    for (const DialogSlot notice : {DialogSlot::Message, DialogSlot::TimedMessage}) {
        if (Dialog* dialog = dialogs_.findDialog(notice)) std::erase(layers, &dialog->node());
    }
    return layers;
}

std::function<bool()> News::attention() const {
    std::vector<engine::Weak<engine::Node>> open;
    for (engine::Node* layer : layersWithoutNotices()) open.emplace_back(layer);
    return [this, open, scene = engine::Weak(CurrentScreen::mainLayer()), isAtTable = table_.presence(),
            wasHome = isPlayerHome(), page = screen_.factory().pageAddress()] {
        const auto pageNow = screen_.factory().pageAddress();
        return scene.get() == CurrentScreen::mainLayer() && isAtTable() && (isPlayerHome() || !wasHome) &&
               (!pageNow || pageNow == page) &&
               std::ranges::equal(layersWithoutNotices(), open, {}, {}, &engine::Weak<engine::Node>::get);
    };
}

bool News::isPlayerHome() const {
    const LobbyScreen* lobby = screen_.runningLobby();
    return lobby && lobby->isAtRest() && !table_.currentGame() && !table_.seat().wish;
}

bool News::isOpen(const Piece& piece) const {
    return piece.layer && std::ranges::count(panels_.openLayers(), piece.layer.get()) != 0;
}

}  // namespace roles
