/*
 * Opens, replaces and closes the dialogs, with one slot for each kind. Notices stay open as long
 * as a caller holds them, and the latest one is shown. Questions and one-button messages wait in a
 * queue whose front entry belongs to the open dialog. Other dialogs are opened directly in their
 * slot. closeDialog() and removeDialogAtOnce() both go through releaseDialog(), which empties the
 * slot and lets the queue advance. A timed message or the quit dialog hides the notice below it,
 * so opening or closing one must be followed by updateMessageVisibility().
 */
#include "controller/overlays/dialogs.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/panel_sounds.h"
#include "controller/screens/main_layer_z.h"
#include "controller/screens/scenes.h"
#include "controller/screens/screen_factory.h"
#include "engine/core/main_thread.h"
#include "engine/device/settings.h"
#include "engine/sound/audio.h"
#include "platform/device/game_helper.h"
#include "platform/settings_keys.h"
#include "session/main_app.h"
#include "talk/clock.h"

namespace roles {

// A message that lasts as long as someone holds a shared pointer to it. Dialogs keeps only weak
// pointers, so releasing the last Notice ends the message.
struct NoticeText {
    POPUP_TYPE type;
    std::string text;
    std::function<void()> onEnd;

    // The last holder may let go on another thread, but the dialogs may be changed only on the
    // main thread.
    ~NoticeText() { engine::performOnMainThread(onEnd); }
};

namespace {

// Uses the value of the slot as an index, so the slots must be numbered from 0 to kDialogSlotCount
// - 1.
std::size_t indexOf(DialogSlot slot) { return static_cast<std::size_t>(slot); }

// Saves the file name of an avatar picture, without its folder. Ignores other files. If the path has no folder, saves
// an empty text.
void saveGuestAvatar(const std::string& path) {
    // For "avatars/avtar_3.png", the name starts at position 8, and "avtar_3.png" is saved. An
    // empty path contains no name, so the saved picture stays as it is.
    const std::size_t name = path.find("avtar_");
    if (name == std::string::npos) return;
    engine::settings().setText(keys::kGuestAvatar, name == 0 ? "" : path.substr(name));
}

// Returns the name that the guest has chosen last, even if the server has not confirmed it yet. If the saved name is
// made up, returns the name from the server, because the guest may have chosen that before installing the game again.
std::string latestName(const OwnPlayer& me) {
    // For a player who is not a guest, the saved name counts as empty, so the name from the server
    // is used.
    const std::string saved = me.isLoggedInViaGuest() ? engine::settings().getText(keys::kGuestNickName) : "";
    return saved.empty() || g_mainApp->HasMadeUpGuestName() ? me.getMyName() : saved;
}

}  // namespace

Dialogs::Dialogs(CurrentScreen& screen, OwnPlayer& me, GameConfig& config, const Banners& banners)
    : screen_(screen), me_(me), config_(config), banners_(banners) {
    // Drops everything without asking, so a question from the time of the previous account can no
    // longer be answered.
    me_.SignalAccountChanged.connect([this] { removePopupDialogsIfAny(); });
}

// A slot may still point to a dialog whose node has left the scene. Such a dialog counts as
// closed, so that a new one can take its slot.
Dialog* Dialogs::attachedDialog(DialogSlot slot) const {
    Dialog* dialog = dialogSlots_[indexOf(slot)].get();
    return dialog && dialog->node().parent() ? dialog : nullptr;
}

// An attached dialog may be hidden, for example a notice below a timed message.
Dialog* Dialogs::findVisibleDialog(DialogSlot slot) const {
    Dialog* dialog = attachedDialog(slot);
    return dialog && dialog->node().isVisible() ? dialog : nullptr;
}

void Dialogs::createDialogIfMissing(DialogSlot slot) {
    const auto& makers = screen_.factory().dialogMakers;
    const auto maker = makers.find(slot);
    engine::Node* host = screen_.mainLayer();
    // Leaves the slot unchanged if a dialog is already there, if no main layer exists, or if the
    // factory cannot make this kind. Callers must therefore expect that no dialog is open
    // afterwards.
    if (attachedDialog(slot) || !host || maker == makers.end()) return;
    // This reference keeps the new node alive until the main layer holds it.
    const engine::Ref<engine::Node> node = maker->second();
    dialogSlots_[indexOf(slot)] = engine::as<Dialog>(node);
    host->addChild(node, main_layer_z::kDialog);
}

// Empties the slot before the dialog closes, so that the dialog's handlers may call any function of this class. The
// next dialog in the queue opens later.
Dialog* Dialogs::releaseDialog(DialogSlot slot) {
    Dialog* dialog = findDialog(slot);
    dialogSlots_[indexOf(slot)] = nullptr;
    if (dialog && !dialogQueue_.empty()) {
        // Removes the front entry only if its own dialog closes. If the quit dialog closes
        // instead, the entry was waiting behind it and must stay.
        if (dialogQueue_.front().slot == slot) dialogQueue_.pop_front();
        // Posted, so that the caller can first finish closing the dialog and run the answer
        // handler.
        mainThread_.post([this] { showFirstQueuedDialog(); });
    }
    return dialog;
}

void Dialogs::closeDialog(DialogSlot slot) {
    Dialog* dialog = releaseDialog(slot);
    if (!dialog) return;
    // The dialog may be closing from within one of its own handlers. This reference keeps its node
    // alive until the function returns.
    const engine::Ref<engine::Node> held = &dialog->node();
    dialog->removeDialogWithAnimation();
    updateMessageVisibility();
}

// These two slots have closing steps of their own, such as a sound or saving the guest's name,
// which closeDialog() would skip.
void Dialogs::dismissDialog(DialogSlot slot) {
    if (slot == DialogSlot::Info) return removeInfoDialog();
    if (slot == DialogSlot::EditGuestName) return removeEditGuestNameDialog();
    closeDialog(slot);
}

// Does not update the visibility of the notice. Its caller removes the dialogs in all slots, so no
// notice is left to show.
void Dialogs::removeDialogAtOnce(DialogSlot slot) {
    Dialog* dialog = releaseDialog(slot);
    if (!dialog) return;
    const engine::Ref<engine::Node> held = &dialog->node();
    held->removeFromParent();
}

// The message closes when the caller releases the returned Notice, so a caller that ignores the
// result closes it again. Returns null on the splash screen.
Notice Dialogs::showMessageDialog(POPUP_TYPE type, const std::string& text) {
    if (screen_.runningSplash()) return nullptr;
    for (const auto& known : notices_) {
        // Callers with the same type and text share one notice. It stays until the last of them
        // has released it.
        if (Notice same = known.lock(); same && same->type == type && same->text == text) return same;
    }
    // make_shared() builds the notice in place. A temporary copy would call onEnd when it is
    // destroyed.
    const Notice notice =
        std::make_shared<NoticeText>(type, text, mainThread_.bindToOwner([this] { showLatestNotice(); }));
    notices_.push_back(notice);
    showLatestNotice();
    return notice;
}

// Removes ended notices only from the back of the list. With A, B and C, releasing B leaves C on
// the screen. Releasing C then removes the entries of both C and B, and A appears again.
void Dialogs::showLatestNotice() {
    Notice latest;
    while (!notices_.empty() && !(latest = notices_.back().lock())) notices_.pop_back();
    if (!latest) return closeDialog(DialogSlot::Message);
    if (auto* dialog = openDialog<MessageDialog>(DialogSlot::Message)) dialog->setMessage(latest->type, latest->text);
    updateMessageVisibility();
}

// Callers may still hold their notices, but these are no longer shown. Showing the same text again
// creates a new notice.
void Dialogs::clearNotices() {
    notices_.clear();
    closeDialog(DialogSlot::Message);
}

void Dialogs::updateMessageVisibility() {
    if (Dialog* message = findDialog(DialogSlot::Message)) {
        // Hides the notice instead of closing it, so that it can reappear when the other dialog
        // closes.
        message->node().setVisible(!findDialog(DialogSlot::TimedMessage) && !findDialog(DialogSlot::Quit));
    }
}

void Dialogs::showMessageDialogWithTimeout(POPUP_TYPE type, const std::string& text, int seconds) {
    if (screen_.runningSplash()) return;
    if (auto* dialog = openDialog<MessageDialog>(DialogSlot::TimedMessage)) {
        dialog->setMessage(type, text);
        // Compares the clock with the end instead of counting frame time, because no frames run while the player uses
        // another app.
        const std::uint64_t end = talk_base::Time() + std::uint64_t{1000} * seconds;
        // With 3 seconds at a clock time of 10000 ms, the end is 13000 ms. The first check at or
        // after that time closes the dialog, even if the app was paused in between.
        closeDialogWhenIrrelevant(DialogSlot::TimedMessage, [end] { return talk_base::Time() < end; });
    }
    updateMessageVisibility();
}

void Dialogs::showError(const std::string& text, int displaySeconds) {
    if (text.empty()) return;
    const PlayScreen* play = screen_.runningPlay();
    // While the questions are on the screen, the error appears as a banner, so no dialog covers
    // them. Once the result is shown, a dialog is used.
    if (play && !play->isResultShown()) return banners_.showError(text, displaySeconds);
    showMessageDialogWithTimeout(POPUP_TYPE::Error, text, displaySeconds);
}

void Dialogs::removeMessageDialogWithTimeout() { closeDialog(DialogSlot::TimedMessage); }

void Dialogs::closeDialogWhenIrrelevant(DialogSlot slot, RelevanceCheck isRelevant) {
    Dialog* dialog = findDialog(slot);
    if (!dialog) return;
    // The check is scheduled on the dialog's own node, so it belongs to this dialog and not to the
    // slot.
    dialog->node().schedule("subject", 0, [this, slot, isRelevant = std::move(isRelevant)] {
        if (!isRelevant()) closeDialog(slot);
    });
}

void Dialogs::askForConfirmation(POPUP_TYPE type, const std::string& text, const std::string& positiveCaption,
                                 const std::string& negativeCaption, AnswerHandler onAnswer,
                                 RelevanceCheck isRelevant) {
    enqueueDialog(
        {DialogSlot::Input, type, text, positiveCaption, negativeCaption, std::move(onAnswer), std::move(isRelevant)});
}

void Dialogs::showOkMessage(const std::string& text, std::function<void()> onPress,
                            const std::string& buttonPictureName) {
    const AnswerHandler onAnswer = onPress ? AnswerHandler(std::move(onPress)) : nullptr;
    // The picture name travels in the field for the positive caption, which
    // showFirstQueuedDialog() passes to showOneButtonPopup().
    enqueueDialog({DialogSlot::OneButton, POPUP_TYPE::OneButton, text, buttonPictureName, "", onAnswer, nullptr});
}

// An entry with the same slot and text replaces the known one and keeps its place in the queue.
// The new handlers count, and the old ones are not called.
void Dialogs::enqueueDialog(QueuedDialog dialog) {
    const auto same = std::ranges::find_if(dialogQueue_, [&](const QueuedDialog& known) {
        return known.slot == dialog.slot && known.text == dialog.text;
    });
    if (same == dialogQueue_.end()) {
        dialogQueue_.push_back(std::move(dialog));
    } else {
        // If the dialog is already open, replaces it with a new dialog. The button captions may have changed, and a new
        // dialog ignores taps for a moment, so a tap on the old captions has no effect.
        Dialog* open = same == dialogQueue_.begin() ? findDialog(dialog.slot) : nullptr;
        // Removes only the node. closeDialog() would also remove the queue entry that `same`
        // refers to. Without a parent, the old dialog counts as closed, so showFirstQueuedDialog()
        // can open the new one.
        if (open) open->node().removeFromParent();
        *same = std::move(dialog);
    }
    showFirstQueuedDialog();
}

// Opens the front entry unless a question, a one-button message or the quit dialog is open. The
// entry stays in the queue until its dialog closes, because the answer handler and the relevance
// check read it from there.
void Dialogs::showFirstQueuedDialog() {
    for (const DialogSlot open : {DialogSlot::Input, DialogSlot::OneButton, DialogSlot::Quit}) {
        if (findDialog(open)) return;
    }
    while (!dialogQueue_.empty() && !dialogQueue_.front().isStillRelevant()) dialogQueue_.pop_front();
    if (dialogQueue_.empty()) return;
    const QueuedDialog& first = dialogQueue_.front();
    auto* dialog = openDialog<MessageDialog>(first.slot);
    // If no dialog can be opened, drops the entry without an answer, so that it does not block the
    // queue.
    if (!dialog) return dialogQueue_.pop_front();
    dialog->setMessage(first.type, first.text);
    const auto onAnswer = [this](bool positive) { onQueuedDialogAnswered(positive); };
    if (first.slot == DialogSlot::OneButton) {
        dialog->showOneButtonPopup(onAnswer, first.positive);
    } else {
        dialog->showPositiveNegativeButtons(onAnswer, first.positive, first.negative);
    }
    closeDialogWhenIrrelevant(first.slot, [this] { return dialogQueue_.front().isStillRelevant(); });
}

void Dialogs::onQueuedDialogAnswered(bool positive) {
    // A copy, because closeDialog() removes the entry from the queue.
    const QueuedDialog answered = dialogQueue_.front();
    closeDialog(answered.slot);
    // Checks the relevance again, because it may have changed since the last check. The answer is
    // then ignored. The dialog is already closed here, so the handler may open another one.
    if (answered.isStillRelevant() && answered.onAnswer) answered.onAnswer(positive);
}

void Dialogs::removeQueuedDialogs(const std::function<bool(const QueuedDialog&)>& shouldRemove) {
    // The front entry may have an open dialog, which must close together with it. If the entry is
    // still waiting behind the quit dialog, closeDialog() finds nothing, and erase_if() removes
    // the entry.
    if (!dialogQueue_.empty() && shouldRemove(dialogQueue_.front())) closeDialog(dialogQueue_.front().slot);
    std::erase_if(dialogQueue_, shouldRemove);
}

// Counts the open dialog as well as the waiting ones. Without a type, any entry counts.
bool Dialogs::hasPendingDialog(std::optional<POPUP_TYPE> type) const {
    return std::ranges::any_of(dialogQueue_, [&](const QueuedDialog& dialog) { return !type || dialog.type == *type; });
}

void Dialogs::removeInputDialog(std::optional<POPUP_TYPE> type) {
    removeQueuedDialogs([&](const QueuedDialog& dialog) {
        return dialog.slot == DialogSlot::Input && (!type || dialog.type == *type);
    });
}

void Dialogs::removePopupOneButton() {
    removeQueuedDialogs([](const QueuedDialog& dialog) { return dialog.slot == DialogSlot::OneButton; });
}

// Bypasses the queue, which waits until this dialog is closed. If the dialog is already open, it
// keeps its first text and handler.
void Dialogs::askToQuit(std::function<void()> onConfirmed, const RelevanceCheck& isRelevant, const std::string& text) {
    if (findDialog(DialogSlot::Quit)) return;
    auto* dialog = openDialog<MessageDialog>(DialogSlot::Quit);
    if (!dialog) return;
    dialog->setMessage(POPUP_TYPE::Confirm, text);
    const auto onAnswer = [this, onConfirmed = std::move(onConfirmed)](bool sure) {
        const auto whenSure = onConfirmed;  // closing the dialog may destroy this lambda and its captures
        closeDialog(DialogSlot::Quit);
        if (sure) whenSure();
    };
    dialog->showPositiveNegativeButtons(onAnswer, "Yes", "No");
    if (isRelevant) closeDialogWhenIrrelevant(DialogSlot::Quit, isRelevant);
    updateMessageVisibility();
}

void Dialogs::showloginDialog(bool flag, const std::string& text) {
    auto* dialog = openDialog<LoginDialog>(DialogSlot::Login);
    if (!dialog) return;
    const std::optional<LoginDetailsStruct>& details = config_.configValues().loginDetails;
    // Passes null if the configuration has no login details.
    dialog->showLoginPopupButtons(details ? &*details : nullptr, flag, text);
}

void Dialogs::showEditGuestNameDialog() {
    if (me_.getMineInfo()) createDialogIfMissing(DialogSlot::EditGuestName);
}

// A blank name means that the guest keeps the previous one. If that is "Ann" and no picture is
// chosen, nothing is sent. With a new picture, the vCard contains "Ann" and that picture.
void Dialogs::removeEditGuestNameDialog(const std::string& name, const std::string& avatarPath) {
    if (!findDialog(DialogSlot::EditGuestName)) return;
    // Set even if the guest has changed nothing. Closing the slot with closeDialog() does not set
    // it.
    engine::settings().setBool(keys::kFirstTimeGuestUser, true);
    const bool isBlank = GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(name);
    const std::string previousName = latestName(me_);
    const std::string nickname = isBlank ? previousName : name;
    if (nickname != previousName || !avatarPath.empty()) {
        // Saves the name first, because each login publishes the saved name. So the name is not lost if the connection
        // is lost.
        if (me_.isLoggedInViaGuest()) engine::settings().setText(keys::kGuestNickName, nickname);
        // Sends the saved picture again, because a vCard without a picture would remove the picture that other players
        // see.
        me_.setVcard(nickname, avatarPath.empty() ? engine::settings().getText(keys::kGuestAvatar) : avatarPath);
    }
    saveGuestAvatar(avatarPath);
    closeDialog(DialogSlot::EditGuestName);
}

void Dialogs::setFriendListLoading(bool loading) {
    // Remembers the state, so that refreshEnergyInviteDialog() can also apply it to a dialog that
    // opens later.
    isFriendListLoading_ = loading;
    refreshEnergyInviteDialog();
}

void Dialogs::refreshEnergyInviteDialog() {
    auto* dialog = findDialog<EnergyInviteDialog>(DialogSlot::EnergyByInvite);
    if (dialog) dialog->showOrHideLoadingIcon(isFriendListLoading_);
}

void Dialogs::removeInfoDialog() {
    if (findDialog(DialogSlot::Info)) {
        closeDialog(DialogSlot::Info);
        engine::playEffect(kPanelCloseSound);
    }
    // Runs even if no info dialog was open, but the sound above plays only if one was.
    if (CallBackHandler* handler = screen_.currentHandler()) handler->showMainPlayerHolder();
}

void Dialogs::removeSessionDialogs() {
    removePartyDialog();
    removeLoginDialog();
    removeInfoDialog();
    clearNotices();
    removeMessageDialogWithTimeout();
    removePopupOneButton();
    removeGetEnergyByInviteDialog();
    removePromotionsDialog();
}

void Dialogs::resetPopUpWhenSwitchingScenes() {
    removeSessionDialogs();
    // Closes the dialog directly, so a name that the guest has typed is not saved.
    closeDialog(DialogSlot::EditGuestName);
    removeInputDialog();
    closeDialog(DialogSlot::Quit);
    removePartyInfoDialog();
}

// Clears the queue first. releaseDialog() then finds it empty and does not post the opening of a
// next dialog. The handlers of the dropped questions are not called.
void Dialogs::removePopupDialogsIfAny() {
    notices_.clear();
    dialogQueue_.clear();
    for (int slot = 0; slot < kDialogSlotCount; ++slot) removeDialogAtOnce(static_cast<DialogSlot>(slot));
}

void Dialogs::showPromotionDialog(const std::string& pictureUrl, const std::string& link) {
    auto* dialog = openDialog<PromotionDialog>(DialogSlot::Promotions);
    if (dialog) dialog->showPromotionDialog(pictureUrl, link);
}

}  // namespace roles
