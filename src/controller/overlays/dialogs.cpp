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
#include "talk/clock.h"

namespace roles {

struct NoticeText {
    POPUP_TYPE type;
    std::string text;
    std::function<void()> onEnd;

    ~NoticeText() { engine::performOnMainThread(onEnd); }
};

namespace {

std::size_t indexOf(DialogSlot slot) { return static_cast<std::size_t>(slot); }

// Saves the picture's file name without its folder.
void rememberGuestAvatar(const std::string& path) {
    const std::size_t name = path.find("avtar_");
    if (name == std::string::npos) return;
    engine::settings().setText(keys::kGuestAvatar, name == 0 ? "" : path.substr(name));
}

}  // namespace

Dialogs::Dialogs(CurrentScreen& screen, OwnPlayer& me, GameConfig& config, const Banners& banners)
    : screen_(screen), me_(me), config_(config), banners_(banners) {
    me_.SignalAccountChanged.connect([this] { removePopupDialogsIfAny(); });
}

Dialog* Dialogs::heldDialog(DialogSlot slot) const {
    Dialog* dialog = dialogSlots_[indexOf(slot)].get();
    return dialog && dialog->node().parent() ? dialog : nullptr;
}

Dialog* Dialogs::findVisibleDialog(DialogSlot slot) const {
    Dialog* dialog = heldDialog(slot);
    return dialog && dialog->node().isVisible() ? dialog : nullptr;
}

void Dialogs::makeDialog(DialogSlot slot) {
    const auto& makers = screen_.factory().dialogs;
    const auto maker = makers.find(slot);
    engine::Node* host = screen_.mainLayer();
    if (heldDialog(slot) || !host || maker == makers.end()) return;
    const engine::Ref<engine::Node> node = maker->second();
    dialogSlots_[indexOf(slot)] = engine::as<Dialog>(node);
    host->addChild(node, main_layer_z::kDialog);
}

// Empties the slot before the dialog closes, so that the dialog's handlers may call any function of this class. The
// next dialog in the queue opens after these handlers have returned.
Dialog* Dialogs::takeDialog(DialogSlot slot) {
    Dialog* dialog = findDialog(slot);
    dialogSlots_[indexOf(slot)] = nullptr;
    if (dialog && !questions_.empty()) {
        if (questions_.front().slot == slot) questions_.pop_front();
        mainThread_.post([this] { showFirstQuestion(); });
    }
    return dialog;
}

void Dialogs::closeDialog(DialogSlot slot) {
    Dialog* dialog = takeDialog(slot);
    if (!dialog) return;
    const engine::Ref<engine::Node> held = &dialog->node();
    dialog->removeDialogWithAnimation();
    showMessageUnlessCovered();
}

void Dialogs::dismissDialog(DialogSlot slot) {
    if (slot == DialogSlot::Info) return removeInfoDialog();
    if (slot == DialogSlot::EditGuestName) return removeEditGuestNameDialog();
    closeDialog(slot);
}

void Dialogs::dropDialog(DialogSlot slot) {
    Dialog* dialog = takeDialog(slot);
    if (!dialog) return;
    const engine::Ref<engine::Node> held = &dialog->node();
    held->removeFromParent();
}

Notice Dialogs::showMessageDialog(POPUP_TYPE type, const std::string& text) {
    if (screen_.runningSplash()) return nullptr;
    for (const auto& known : notices_) {
        if (Notice same = known.lock(); same && same->type == type && same->text == text) return same;
    }
    const Notice notice = std::make_shared<NoticeText>(type, text, mainThread_.guard([this] { showLatestNotice(); }));
    notices_.push_back(notice);
    showLatestNotice();
    return notice;
}

void Dialogs::showLatestNotice() {
    Notice latest;
    while (!notices_.empty() && !(latest = notices_.back().lock())) notices_.pop_back();
    if (!latest) return closeDialog(DialogSlot::Message);
    if (auto* dialog = openDialog<MessageDialog>(DialogSlot::Message)) dialog->setMessage(latest->type, latest->text);
    showMessageUnlessCovered();
}

void Dialogs::forgetNotices() {
    notices_.clear();
    closeDialog(DialogSlot::Message);
}

void Dialogs::showMessageUnlessCovered() {
    if (Dialog* message = findDialog(DialogSlot::Message)) {
        message->node().setVisible(!findDialog(DialogSlot::TimedMessage));
    }
}

void Dialogs::showMessageDialogWithTimeout(POPUP_TYPE type, const std::string& text, int seconds) {
    if (screen_.runningSplash()) return;
    if (auto* dialog = openDialog<MessageDialog>(DialogSlot::TimedMessage)) {
        dialog->setMessage(type, text);
        // Uses the clock and not a scheduled function, because no frames run while the player uses another app.
        const std::uint64_t end = talk_base::Time() + std::uint64_t{1000} * seconds;
        closeWithout(DialogSlot::TimedMessage, [end] { return talk_base::Time() < end; });
    }
    showMessageUnlessCovered();
}

void Dialogs::showError(const std::string& text, int seconds) {
    if (text.empty()) return;
    const PlayScreen* play = screen_.runningPlay();
    if (play && !play->showsResult()) return banners_.showError(text, seconds);
    showMessageDialogWithTimeout(POPUP_TYPE::Error, text, seconds);
}

void Dialogs::removeMessageDialogWithTimeout() { closeDialog(DialogSlot::TimedMessage); }

void Dialogs::closeWithout(DialogSlot slot, Subject subject) {
    Dialog* dialog = findDialog(slot);
    if (!dialog) return;
    dialog->node().schedule("subject", 0, [this, slot, subject = std::move(subject)] {
        if (!subject()) closeDialog(slot);
    });
}

void Dialogs::confirm(POPUP_TYPE type, const std::string& text, const std::string& positive,
                      const std::string& negative, Answer onAnswer, Subject subject) {
    ask({DialogSlot::Input, type, text, positive, negative, std::move(onAnswer), std::move(subject)});
}

void Dialogs::acknowledge(const std::string& text, std::function<void()> onPress, const std::string& buttonFrame) {
    const Answer onAnswer = onPress ? Answer(std::move(onPress)) : nullptr;
    ask({DialogSlot::OneButton, POPUP_TYPE::OneButton, text, buttonFrame, "", onAnswer, nullptr});
}

void Dialogs::ask(Question question) {
    const auto same = std::ranges::find_if(
        questions_, [&](const Question& known) { return known.slot == question.slot && known.text == question.text; });
    if (same == questions_.end()) {
        questions_.push_back(std::move(question));
    } else {
        // If the dialog is already open, replaces it with a new dialog. The button captions may have changed, and a new
        // dialog ignores taps for a moment, so a tap on the old captions has no effect.
        Dialog* open = same == questions_.begin() ? findDialog(question.slot) : nullptr;
        if (open) open->node().removeFromParent();
        *same = std::move(question);
    }
    showFirstQuestion();
}

void Dialogs::showFirstQuestion() {
    for (const DialogSlot open : {DialogSlot::Input, DialogSlot::OneButton, DialogSlot::Quit}) {
        if (findDialog(open)) return;
    }
    while (!questions_.empty() && !questions_.front().isDue()) questions_.pop_front();
    if (questions_.empty()) return;
    const Question& first = questions_.front();
    auto* dialog = openDialog<MessageDialog>(first.slot);
    if (!dialog) return questions_.pop_front();
    dialog->setMessage(first.type, first.text);
    const auto onAnswer = [this](bool positive) { answer(positive); };
    if (first.slot == DialogSlot::OneButton) {
        dialog->showOneButtonPopup(onAnswer, first.positive);
    } else {
        dialog->showPositiveNegativeButtons(onAnswer, first.positive, first.negative);
    }
    closeWithout(first.slot, [this] { return questions_.front().isDue(); });
}

void Dialogs::answer(bool positive) {
    const Question answered = questions_.front();
    closeDialog(answered.slot);
    if (answered.isDue() && answered.onAnswer) answered.onAnswer(positive);
}

void Dialogs::removeQuestions(const std::function<bool(const Question&)>& which) {
    if (!questions_.empty() && which(questions_.front())) closeDialog(questions_.front().slot);
    std::erase_if(questions_, which);
}

bool Dialogs::isAsked(std::optional<POPUP_TYPE> type) const {
    return std::ranges::any_of(questions_, [&](const Question& question) { return !type || question.type == *type; });
}

void Dialogs::removeInputDialog(std::optional<POPUP_TYPE> type) {
    removeQuestions([&](const Question& question) {
        return question.slot == DialogSlot::Input && (!type || question.type == *type);
    });
}

void Dialogs::removePopupOneButton() {
    removeQuestions([](const Question& question) { return question.slot == DialogSlot::OneButton; });
}

void Dialogs::askToQuit(std::function<void()> quit, const Subject& subject, const std::string& text) {
    if (findDialog(DialogSlot::Quit)) return;
    auto* dialog = openDialog<MessageDialog>(DialogSlot::Quit);
    if (!dialog) return;
    dialog->setMessage(POPUP_TYPE::Confirm, text);
    const auto onAnswer = [this, quit = std::move(quit)](bool sure) {
        const auto whenSure = quit;  // closing the dialog destroys this lambda and its captures
        closeDialog(DialogSlot::Quit);
        if (sure) whenSure();
    };
    dialog->showPositiveNegativeButtons(onAnswer, "Yes", "No");
    if (subject) closeWithout(DialogSlot::Quit, subject);
}

void Dialogs::showloginDialog(bool flag, const std::string& text) {
    auto* dialog = openDialog<LoginDialog>(DialogSlot::Login);
    if (!dialog) return;
    const std::optional<LoginDetailsStruct>& details = config_.configValues().loginDetails;
    dialog->showLoginPopupButtons(details ? &*details : nullptr, flag, text);
}

void Dialogs::showEditGuestNameDialog() {
    if (me_.getMineInfo()) makeDialog(DialogSlot::EditGuestName);
}

void Dialogs::removeEditGuestNameDialog(const std::string& name, const std::string& avatarPath) {
    if (!findDialog(DialogSlot::EditGuestName)) return;
    engine::settings().setBool(keys::kFirstTimeGuestUser, true);
    const bool isBlank = GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(name);
    const std::string nickname = isBlank ? me_.getMyName() : name;
    if (nickname != me_.getMyName() || !avatarPath.empty()) {
        // Saves the name first, because each login publishes the saved name. So the name is not lost if the connection
        // is lost.
        if (me_.isLoggedInViaGuest()) engine::settings().setText(keys::kGuestNickName, nickname);
        // Sends the saved picture again, because a vCard without a picture would remove the picture that other players
        // see.
        me_.setVcard(nickname, avatarPath.empty() ? engine::settings().getText(keys::kGuestAvatar) : avatarPath);
    }
    rememberGuestAvatar(avatarPath);
    closeDialog(DialogSlot::EditGuestName);
}

void Dialogs::setInvitesLoading(bool loading) {
    inviteLoadingFlags_ = loading;
    refreshInvites();
}

void Dialogs::refreshInvites() {
    auto* dialog = findDialog<EnergyInviteDialog>(DialogSlot::EnergyByInvite);
    if (dialog) dialog->showOrHideLoadingIcon(inviteLoadingFlags_);
}

void Dialogs::removeInfoDialog() {
    if (findDialog(DialogSlot::Info)) {
        closeDialog(DialogSlot::Info);
        engine::playEffect(kPanelCloseSound);
    }
    if (CallBackHandler* handler = screen_.currentHandler()) handler->showMainPlayerHolder();
}

void Dialogs::removeDialogsOfSession() {
    removePartyDialog();
    removeLoginDialog();
    removeInfoDialog();
    forgetNotices();
    removeMessageDialogWithTimeout();
    removePopupOneButton();
    removeGetEnergyByInviteDialog();
    removePromotionsDialog();
}

void Dialogs::resetPopUpWhenSwitchingScenes() {
    removeDialogsOfSession();
    closeDialog(DialogSlot::EditGuestName);
    removeInputDialog();
    closeDialog(DialogSlot::Quit);
    removePartyInfoDialog();
}

void Dialogs::removePopupDialogsIfAny() {
    notices_.clear();
    questions_.clear();
    for (int slot = 0; slot < kDialogSlots; ++slot) dropDialog(static_cast<DialogSlot>(slot));
}

void Dialogs::showPromotionDialog(const std::string& pictureUrl, const std::string& link) {
    auto* dialog = openDialog<PromotionDialog>(DialogSlot::Promotions);
    if (dialog) dialog->showPromotionDialog(pictureUrl, link);
}

}  // namespace roles
