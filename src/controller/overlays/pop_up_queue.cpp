#include "controller/overlays/pop_up_queue.h"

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
#include "engine/device/settings.h"
#include "platform/settings_keys.h"

namespace roles {
namespace {

constexpr char kOpenTimer[] = "turn";

}  // namespace

PopUpQueue::PopUpQueue(const CurrentScreen& screen, const CurrentTable& table, OwnPlayer& me, Dialogs& dialogs,
                       Panels& panels)
    : screen_(screen), table_(table), dialogs_(dialogs), panels_(panels) {
    panels.setLayerClosingHandler([this](const engine::Node& layer) { requeuePopUpOf(layer); });
    me.SignalLoggedOut.connect([this] {
        // Does not close the guest name dialog, because the typed name would be lost.
        Dialog* name = dialogs_.findDialog(DialogSlot::EditGuestName);
        if (!name || latestPopUp_.layer.get() != &name->node()) suspendOpenPopUp();
    });
    me.SignalAccountChanged.connect([this] {
        waitingPopUps_.clear();
        latestPopUp_ = {};
    });
}

void PopUpQueue::openWhenPlayerIsFree(std::string key, OpenFunction open) {
    enqueue({.key = std::move(key), .open = std::move(open)});
}

void PopUpQueue::openAfterGame(std::string key, OpenFunction open) {
    enqueue({.key = std::move(key), .open = std::move(open), .mayOpenAtResult = true});
}

void PopUpQueue::enqueue(PopUp popUp) {
    if (latestPopUp_.key == popUp.key && isOpen(latestPopUp_)) {
        latestPopUp_.open = std::move(popUp.open);
        return;
    }
    std::erase_if(waitingPopUps_, [&popUp](const PopUp& other) { return other.key == popUp.key; });
    waitingPopUps_.push_back(std::move(popUp));
    timers_.runEvery(kOpenTimer, 0, [this] { openNextPopUp(); });
    openNextPopUp();
}

void PopUpQueue::openNextPopUp() {
    if (!isPlayerAtGameSelection()) {
        suspendOpenPopUp();
        return openPopUpAtResult();
    }
    if (!OwnPlayer::isLoggedIn() || table_.seatState().isJoiningOrReturningToTable() || dialogs_.hasPendingDialog() ||
        !panels_.getOpenLayers().empty() || screen_.factory().currentPageUrl())
        return;
    // The player has followed a link to the party dialog, which opens once they have left their table. It would replace
    // a pop-up that opens now. But if the game still tries to return to a silent table, that can take long.
    const bool isPartyDialogWaiting = !engine::settings().getText(keys::kPendingCreateParty).empty();
    if (isPartyDialogWaiting && !table_.seatState().wantsToReturn()) return;
    // Nothing is open, so the latest pop-up is closed. Clears `latestPopUp_`, because otherwise the same panel would
    // count as a pop-up when the player opens it with its button.
    latestPopUp_ = {};
    if (waitingPopUps_.empty()) return timers_.stop(kOpenTimer);
    latestPopUp_ = std::move(waitingPopUps_.front());
    waitingPopUps_.pop_front();
    latestPopUp_.open();
    const auto layers = panels_.getOpenLayers();
    latestPopUp_.layer = layers.empty() ? nullptr : layers.front();
}

void PopUpQueue::openPopUpAtResult() {
    const PlayScreen* play = screen_.runningPlay();
    const auto popUp = std::ranges::find_if(waitingPopUps_, &PopUp::mayOpenAtResult);
    if (!play || !play->isRankingVisible() || popUp == waitingPopUps_.end()) return;
    // Without a current game, the lobby may replace the result screen at any moment, which would close the message.
    if (!table_.currentGame()) return;
    const OpenFunction open = std::move(popUp->open);
    waitingPopUps_.erase(popUp);
    open();
}

void PopUpQueue::requeuePopUpOf(const engine::Node& layer) {
    if (latestPopUp_.layer.get() == &layer) waitingPopUps_.push_front(std::exchange(latestPopUp_, {}));
}

// Closes the dialog or panel that this queue has opened, and queues it again, for example when the player joins a game.
// Does nothing if no such dialog or panel is open.
void PopUpQueue::suspendOpenPopUp() {
    if (!isOpen(latestPopUp_)) return;
    const engine::Ref<engine::Node> layer = latestPopUp_.layer.get();
    requeuePopUpOf(*layer);
    if (auto* panel = engine::as<Panel>(layer)) return panel->animateToShow(false);
    for (int index = 0; index < kDialogSlotCount; ++index) {
        const auto slot = static_cast<DialogSlot>(index);
        Dialog* dialog = dialogs_.findDialog(slot);
        if (dialog && &dialog->node() == layer.get()) dialogs_.closeDialog(slot);
    }
}

// Returns the open dialogs and panels without the messages that close automatically. Such a message may close while a
// reply is awaited, which must not count as a change of the screen.
std::vector<engine::Node*> PopUpQueue::getOpenLayersExceptMessages() const {
    std::vector<engine::Node*> layers = panels_.getOpenLayers();
    for (const DialogSlot notice : {DialogSlot::Message, DialogSlot::TimedMessage}) {
        if (Dialog* dialog = dialogs_.findDialog(notice)) std::erase(layers, &dialog->node());
    }
    return layers;
}

std::function<bool()> PopUpQueue::makeScreenUnchangedCheck() const {
    std::vector<engine::Weak<engine::Node>> open;
    for (engine::Node* layer : getOpenLayersExceptMessages()) open.emplace_back(layer);
    return [this, open, scene = engine::Weak(CurrentScreen::mainLayer()), isAtTable = table_.makeSameTableCheck(),
            wasAtGameSelection = isPlayerAtGameSelection(), page = screen_.factory().currentPageUrl()] {
        const auto pageNow = screen_.factory().currentPageUrl();
        return scene.get() == CurrentScreen::mainLayer() && isAtTable() &&
               (isPlayerAtGameSelection() || !wasAtGameSelection) && (!pageNow || pageNow == page) &&
               std::ranges::equal(getOpenLayersExceptMessages(), open, {}, {}, &engine::Weak<engine::Node>::get);
    };
}

bool PopUpQueue::isPlayerAtGameSelection() const {
    const LobbyScreen* lobby = screen_.runningLobby();
    return lobby && lobby->isIdleAtGameSelection() && !table_.currentGame() && !table_.seatState().requestedSeat;
}

bool PopUpQueue::isOpen(const PopUp& popUp) const {
    return popUp.layer && std::ranges::count(panels_.getOpenLayers(), popUp.layer.get()) != 0;
}

}  // namespace roles
