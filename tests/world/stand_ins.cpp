/*
 * Makes the scenes, dialogs, panels and banner board that the controller gets in tests, and turns
 * the calls on them into lines of text. StandIns::factory() hands out makers, and what they make
 * holds a reference to the same StandIns and writes its calls, events and last data there. So the
 * StandIns must outlive the factory and the nodes made by it. A test acts in the other direction
 * through answer() and pressOk(), which look up the open dialog in the controller and run the
 * answer that the controller left there.
 */
#include "world/stand_ins.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/screens/scenes.h"
#include "controller/screens/screen_factory.h"
#include "engine/scene/layer.h"
#include "platform/device/device_helper.h"
#include "protocol/account/achievements.h"
#include "protocol/social/players.h"
#include "world/stand_in_board.h"

namespace {

std::string written(const std::string& text) { return text; }
// Numbers, enum values cast to int and flags all end up here, because a bool converts to an
// integer but not to a string. So true is noted as "1" and false as "0".
std::string written(std::int64_t number) { return std::to_string(number); }

// Gives a screen its name and the way to the shared notes. It holds a reference and owns nothing.
class NoteTaker {
public:
    NoteTaker(StandIns& notes, std::string name) : notes_(notes), name_(std::move(name)) {}

protected:
    // Joins the arguments in their order and adds one line to the calls. With the name "lobby",
    // note("f", 2, true) gives "lobby.f(2, 1)". Tests compare whole lines, so a change to this
    // format breaks their expected texts.
    template <class... Arguments>
    void note(const char* operation, const Arguments&... arguments) const {
        std::string list;
        // The first exchange returns "" and leaves ", " behind, so the separator stands before the
        // second and later arguments but not before the first. Without arguments the fold is empty
        // and the variable goes unused, hence the attribute.
        [[maybe_unused]] const char* comma = "";
        ((list += std::exchange(comma, ", ") + written(arguments)), ...);
        notes_.calls.push_back(name_ + "." + operation + "(" + list + ")");
    }

    StandIns& notes_;

private:
    // The first part of a note. One class can be made under several names, such as "EnergyStore"
    // and "CoinStore", and the name is then what tells their notes apart.
    const std::string name_;
};

// Joins the three roles of a screen: a layer that can be put into a scene, the interface that the
// controller calls, and the note taker. The constructor comes from NoteTaker, so the layer and the
// interface must be default constructible.
template <class Interface>
class StandIn : public engine::Layer, public Interface, public NoteTaker {
public:
    using NoteTaker::NoteTaker;
};

// What the three scenes share on their way in and out. Derived scenes call this enter() first, so
// the note "lobby.enter()" comes before the notes of what the controller does in reply.
template <class Interface>
class SceneStandIn : public StandIn<Interface> {
public:
    using StandIn<Interface>::StandIn;

    void enter() override {
        engine::Layer::enter();
        this->note("enter");
    }
    // Clears the controller's hold on the dialogs, the panels and the handler while this layer has
    // not left yet. The handler is reset whoever set it, so the old scene has to leave before the
    // next one registers itself in enter(). Leaving is not noted.
    void leave() override {
        controller().dialogs().resetPopUpWhenSwitchingScenes();
        controller().panels().removeAllLayerPtrs();
        controller().screen().setHandler(nullptr);
        engine::Layer::leave();
    }
};

class SplashStandIn final : public SceneStandIn<SplashScreen> {
public:
    using SceneStandIn::SceneStandIn;

    void enter() override {
        SceneStandIn::enter();
        quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
        // The listener is set before the current state is asked, so a change between the two steps
        // is not lost. It captures nothing, so it does not depend on this scene and may still be
        // called when the splash has gone.
        device.SetNetworkChangeListener(
            [](bool online) { controller().navigation().OnNetworkConnectivityChanged(online); });
        // Reports the state at the start, so the controller need not wait for a first change.
        controller().navigation().OnNetworkConnectivityChanged(device.IsNetworkAvailable());
    }
    // Moves on at once, with no animation to wait for. The note comes first, so it stands before
    // those that the change of scene causes.
    void switchScene() override {
        note(__func__);
        controller().navigation().showGameSelection();
    }
};

// What the lobby and the play scene have in common. The using declaration at the end is needed
// because the base depends on the template parameter: without it, the compiler would not find an
// unqualified note() here.
template <class Interface>
class TableSceneStandIn : public SceneStandIn<Interface> {
public:
    using SceneStandIn<Interface>::SceneStandIn;

    // Stored as a record and not noted as a call, so count() and heard() cannot find it. Both
    // scenes append to the same list, which keeps the order across a change of scene.
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override { this->notes_.events.push_back(event); }
    // Of the record just the id is noted.
    void showAchievementUnlocked(const AchievementsInfoStruct& reached) override { note(__func__, reached.id); }
    void updateAvatarForID(const std::string& playerId) override { note(__func__, playerId); }
    void activatePlayer(const std::string& playerId) override { note(__func__, playerId); }
    void reSyncGame() override { note(__func__); }
    void showMainPlayerHolder() override { note(__func__); }
    void settingsStatusChangedFor(const std::string& setting) override { note(__func__, setting); }
    void showWebView(const std::string& url) override { note(__func__, url); }

protected:
    using NoteTaker::note;
};

// Keeps one piece of state, the current menu, which changes at once when the controller asks for
// it. The other requests are just noted.
class LobbyStandIn final : public TableSceneStandIn<LobbyScreen> {
public:
    using TableSceneStandIn::TableSceneStandIn;

    void enter() override {
        TableSceneStandIn::enter();
        // The handler is registered before the lobby reports that it is ready, so that calls made
        // in reply to onLobbyReady() can already reach this scene.
        controller().screen().setHandler(this);
        controller().navigation().onLobbyReady();
        // Fills in the menu just when nothing has chosen one yet. If onLobbyReady() has led to
        // startGame(), for example, the menu is MatchMaking by now and must stay so.
        if (menu_ == MenuType::None) menu_ = MenuType::GameSelection;
        // Comes last, so that a deep link finds a lobby with a handler and a menu, and what it
        // selects is not overwritten by the default above.
        controller().deepLinks().processDeeplinksIfAny();
    }
    MenuType getCurrentMenu() const override { return menu_; }
    bool isAtRest() const override { return isGameSeletionMenu(); }
    void scrollToMenu(MenuType menu) override {
        // The menu is noted as the number of its enum value, so a new value in the middle of
        // MenuType would change the expected texts.
        note(__func__, static_cast<int>(menu));
        menu_ = menu;
    }
    // The flag is noted but makes no difference here: "lobby.startGame(0)" and
    // "lobby.startGame(1)" both lead to MatchMaking. The menu stays there until another call
    // changes it.
    void startGame(bool showNow) override {
        note(__func__, showNow);
        menu_ = MenuType::MatchMaking;
    }
    void resetBackToGameSelection() override {
        note(__func__);
        menu_ = MenuType::GameSelection;
    }
    void removeResult() override { note(__func__); }
    void animateOutTransitionalClouds() override { note(__func__); }
    void removeTouchDisableLayer() override { note(__func__); }
    void updateChips() override { note(__func__); }
    void refreshPlayerAvatar() override { note(__func__); }
    void updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override {
        note(__func__, playerId, picturePath, pictureUrl);
    }
    void refreshFromGameConfig() override { note(__func__); }
    void deselectMenuItems(int tag, bool pressed) override { note(__func__, tag, pressed); }
    void showFBButton(bool loggedIn) override { note(__func__, loggedIn); }
    void configureRewardsButtons(bool rewardedVideo, bool freeEnergy) override {
        note(__func__, rewardedVideo, freeEnergy);
    }
    void enableRewardedVideoButton() override { note(__func__); }
    void updateTournamentButton() override { note(__func__); }
    void updateTournamentPromoButton() override { note(__func__); }
    void updateRelearningButton() override { note(__func__); }
    void AnimateHTHButton(bool show) override { note(__func__, show); }
    void disableEnableHTHButton(bool enabled) override { note(__func__, enabled); }
    void showAlertExcalmation(bool show) override { note(__func__, show); }
    void updatePartyName(const std::string& name) override { note(__func__, name); }
    void updatePartyStartTime(const std::string& seconds) override { note(__func__, seconds); }
    void unschedulePartyTimer() override { note(__func__); }
    void setNearbyCheckBox(bool ticked) override { note(__func__, ticked); }
    void animateChatButton() override { note(__func__); }
    void turnChatExcalmationOff() override { note(__func__); }
    void onShareClosed() override { note(__func__); }
    void notifyTournamentRegistration(const std::string& text) override { note(__func__, text); }
    void notifyVcardInfoToWebView(const std::string& text) override { note(__func__, text); }

private:
    // None means that no menu has been chosen. It lasts until enter() or an earlier call sets one.
    MenuType menu_ = MenuType::None;
};

class PlayStandIn final : public TableSceneStandIn<PlayScreen> {
public:
    using TableSceneStandIn::TableSceneStandIn;

    void enter() override {
        TableSceneStandIn::enter();
        // As in the lobby, the handler has to be in place before the controller hears that the
        // scene is ready.
        controller().screen().setHandler(this);
        controller().navigation().onPlayReady();
    }
    // Follows the flag that the test sets: 3 while playShowsResult is true, otherwise 1. The flag
    // is read at each call, so a test can switch it while the scene is running.
    int getCurrentMenu() const override { return showsResult() ? 3 : 1; }
    bool showsResult() const override { return notes_.playShowsResult; }
    void updateChips() override { note(__func__); }
    // There is no page view in this scene, so callers have to cope with null.
    YarvelPageView* getYarvelPageViewInstance() override { return nullptr; }
    // The number is left out of the note, so the expected text is
    // "play.animateInTransitionalClouds()" whatever was passed.
    void animateInTransitionalClouds(double) override { note(__func__); }
    void resetButtons() override { note(__func__); }
    void createElementsIfMissing() override { note(__func__); }
    void showOrHideOffLineLayer(bool show) override { note(__func__, show); }
    void refreshPlayerAvatar() override { note(__func__); }
    void updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override {
        note(__func__, playerId, picturePath, pictureUrl);
    }
    void addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) override {
        note(__func__, playerId, emoticon);
    }
    void addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) override {
        note(__func__, playerId, powerUp);
    }
    void deselectResultMenuItems(int tag, bool pressed) override { note(__func__, tag, pressed); }
    void onShareClosed() override { note(__func__); }
};

// Common base of the dialogs. Its enter() leaves a note such as "login.enter()", which shows that
// the dialog was really put on display and not just made.
template <class Interface>
class DialogStandIn : public StandIn<Interface> {
public:
    using StandIn<Interface>::StandIn;

    void enter() override {
        engine::Layer::enter();
        note(__func__);
    }
    // Goes at once instead of after an animation, so a test need not wait for the slot to become
    // free.
    void removeDialogWithAnimation() override { this->removeFromParent(); }

protected:
    using NoteTaker::note;
};

// Remembers its text, its buttons and the answer to run, so that a test can read the dialog and
// press a button. It serves five slots under the one name "dialog", so a note does not tell which
// slot was used.
class MessageDialogStandIn final : public DialogStandIn<MessageDialog> {
public:
    using DialogStandIn::DialogStandIn;

    // Returns null when the slot holds no dialog, and the callers check for that. It is meant for
    // the slots that factory() fills with this class; the others hold dialogs of different
    // classes.
    static MessageDialogStandIn* in(DialogSlot slot) {
        return controller().dialogs().findDialog<MessageDialogStandIn>(slot);
    }
    const std::string& text() const { return text_; }
    const std::string& buttons() const { return buttons_; }
    // Runs a copy of the answer. The answer may close this dialog and so destroy onAnswer_, and a
    // function must not be destroyed while it runs. One of the two methods that show buttons must
    // have stored an answer before.
    void press(bool positive) const { Answer{onAnswer_}(positive); }

    POPUP_TYPE getPopUpType() const override { return type_; }
    void setMessage(POPUP_TYPE type, const std::string& text) override {
        // Notes the text but not the type, which getPopUpType() tells.
        note(__func__, text);
        type_ = type;
        text_ = text;
    }
    // Changes the text without a note: textOf() returns the new text, while the calls still show
    // the one from setMessage().
    void setMessageLabel(const std::string& text) override { text_ = text; }
    void showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                     const std::string& negative) override {
        onAnswer_ = std::move(onAnswer);
        // Both labels go into one string, so a test can check them and their order in a single
        // comparison.
        buttons_ = positive + "|" + negative;
    }
    // The label is dropped and buttons_ stays as it was, so buttons() does not tell anything about
    // this kind of dialog.
    void showOneButtonPopup(Answer onPress, const std::string&) override { onAnswer_ = std::move(onPress); }

private:
    POPUP_TYPE type_ = POPUP_TYPE::Message;
    std::string text_;
    std::string buttons_;
    Answer onAnswer_;
};

class LoginDialogStandIn final : public DialogStandIn<LoginDialog> {
public:
    using DialogStandIn::DialogStandIn;
    // The details are left out of the note; the flag and the text remain, as in
    // "login.showLoginPopupButtons(1, Welcome)".
    void showLoginPopupButtons(const LoginDetailsStruct*, bool onlyTells, const std::string& text) override {
        note(__func__, onlyTells, text);
    }
};

class ProfileDialogStandIn final : public DialogStandIn<ProfileDialog> {
public:
    using DialogStandIn::DialogStandIn;
    // The id stands for the whole record, so changes to other fields of the player do not show in
    // the notes.
    void updateProfileInfo(const YarvelPlayerStruct& player) override { note(__func__, player.playerId); }
    void updateProfileScrollView() override { note(__func__); }
};

class PartyDialogStandIn final : public DialogStandIn<PartyDialog> {
public:
    using DialogStandIn::DialogStandIn;
    void enableNearbySearch(bool enabled) override { note(__func__, enabled); }
};

class PartyInfoDialogStandIn final : public DialogStandIn<PartyInfoDialog> {
public:
    using DialogStandIn::DialogStandIn;
    void setNearbyCheckBox(bool ticked) override { note(__func__, ticked); }
};

class EnergyInviteDialogStandIn final : public DialogStandIn<EnergyInviteDialog> {
public:
    using DialogStandIn::DialogStandIn;
    void showOrHideLoadingIcon(bool show) override { note(__func__, show); }
};

class GuestNameDialogStandIn final : public DialogStandIn<GuestNameDialog> {
public:
    using DialogStandIn::DialogStandIn;
    void refreshPlayerAvatar() override { note(__func__); }
};

class PromotionDialogStandIn final : public DialogStandIn<PromotionDialog> {
public:
    using DialogStandIn::DialogStandIn;
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link) override {
        note(__func__, pictureUrl, link);
    }
};

// Uses the visibility of the layer as the state of the panel. A hidden panel keeps existing and
// can be shown again. Panels without data of their own, such as the settings, use this template
// directly.
template <class Interface>
class PanelStandIn : public StandIn<Interface> {
public:
    using StandIn<Interface>::StandIn;

    void animateToShow(bool show) override {
        this->note(__func__, show);
        // Takes effect at once, so isOpen() is already right when the call returns.
        this->setVisible(show);
    }
    bool isOpen() const override { return this->isVisible(); }
};

// Replaces the stores for energy, coins and power-ups, because the interface of the energy store includes those of the
// others.
class EnergyStorePanelStandIn final : public PanelStandIn<EnergyStorePanel> {
public:
    using PanelStandIn::PanelStandIn;
    // The stores and the paywall write to the same products, so the test sees those of whichever
    // panel was given some last. The name in the note tells which one it was.
    void setProductList(SharedProducts given) override {
        note(__func__);
        notes_.products = given;
    }
    void setTapJoyStatus(bool offerWall) override { note(__func__, offerWall); }
    void showInventory() override { note(__func__); }
    // Noted as the plain number that was passed, without any conversion to a time that is left.
    void setRemainingTime(std::int64_t nextRefill) override { note(__func__, nextRefill); }
};

class PaywallPanelStandIn final : public PanelStandIn<PaywallPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setProductList(SharedProducts given, const PaywallInfoStruct&) override {
        note(__func__);
        notes_.products = given;
    }
};

class RelearningPopupPanelStandIn final : public PanelStandIn<RelearningPopupPanel> {
public:
    using PanelStandIn::PanelStandIn;
    // Nothing is kept here, not even the products: StandIns::products still holds what a store or
    // the paywall was given before.
    void setData(const RelearningGameplayPopupStruct&, SharedProducts) override { note(__func__); }
};

class RelearningPanelStandIn final : public PanelStandIn<RelearningPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setData(const RelearningStruct&, bool showChanges, bool celebrate) override {
        note(__func__, showChanges, celebrate);
    }
};

class AchievementsPanelStandIn final : public PanelStandIn<AchievementsPanel> {
public:
    using PanelStandIn::PanelStandIn;
    // Shares the object with the caller instead of copying it, so later changes to the same object
    // are visible to the test too.
    void setList(std::shared_ptr<AchievementsStruct> given) override {
        note(__func__);
        notes_.achievements = given;
    }
    void refresh() override { note(__func__); }
};

class DailyBonusPanelStandIn final : public PanelStandIn<DailyBonusPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setList(LoyaltyBonusStruct given) override {
        // The note has the number of days and the record itself goes to the notes' bonus: five
        // days give "DailyBonus.setList(5)".
        note(__func__, std::ssize(given.days));
        notes_.bonus = given;
    }
    void setTapJoyStatus(bool offerWall) override { note(__func__, offerWall); }
};

class AlertsPanelStandIn final : public PanelStandIn<AlertsPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setList(std::vector<AlertStruct> given) override {
        note(__func__, std::ssize(given));
        notes_.alerts = given;
    }
    // Takes the picture before the player, while the nearby, invite and leader board panels take
    // the player first. All are strings, so swapped arguments compile and show up just in the
    // order within the note.
    void updatePicURL(const std::string& pictureUrl, const std::string& playerId) override {
        note(__func__, pictureUrl, playerId);
    }
};

class HeadToHeadPanelStandIn final : public PanelStandIn<HeadToHeadPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setList(std::vector<HeadToHeadLayerInfoStruct> given) override {
        // An empty list is noted as "HeadToHead.setList(0)", so a test can tell it from a list
        // that was not sent.
        note(__func__, std::ssize(given));
        notes_.headToHeadRows = given;
    }
};

class NearbyPanelStandIn final : public PanelStandIn<NearbyPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setList(std::vector<std::string> given) override {
        note(__func__, std::ssize(given));
        notes_.nearbyParties = given;
    }
    void updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) override {
        note(__func__, playerId, pictureUrl);
    }
};

class InvitePanelStandIn final : public PanelStandIn<InvitePanel> {
public:
    using PanelStandIn::PanelStandIn;
    void updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) override {
        note(__func__, playerId, pictureUrl);
    }
};

class LeaderBoardPanelStandIn final : public PanelStandIn<LeaderBoardPanel> {
public:
    using PanelStandIn::PanelStandIn;
    void setList(const YarvelLeaderBoardInfo& given) override {
        note(__func__, std::ssize(given.leaders));
        // A copy of the whole record, although the note has just the number of leaders.
        notes_.leaderBoard = given;
    }
    void updateGlobalLeaderboard() override { note(__func__); }
    void updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) override {
        note(__func__, playerId, pictureUrl);
    }
    void reload() override { note(__func__); }
};

class ChatPanelStandIn final : public PanelStandIn<ChatPanel> {
public:
    using PanelStandIn::PanelStandIn;
    // Replaces the chat, while addChatMessage() appends to it. After a list of three and one more
    // message, the test finds four entries.
    void setList(std::vector<GameMessageStruct> given) override {
        note(__func__, std::ssize(given));
        notes_.chat = given;
    }
    void addChatMessage(GameMessageStruct message) override {
        note(__func__, message.content);
        notes_.chat.push_back(message);
    }
    // A fixed text that the player seems to have typed. It stays the same after clearText(), so a
    // test has to look for the note to see that the field was cleared.
    std::string getChatLayerText() const override { return "typed"; }
    void clearText() override { note(__func__); }
    void enableChatEditBox(bool enabled) override { note(__func__, enabled); }
    void openKeyboard() override { note(__func__); }
    void closeKeyboard() override { note(__func__); }
};

// Returns a maker, not a scene: each call of it creates a new layer in a new scene. The name is
// kept as a pointer, so it must outlive the maker, as a string literal does.
template <class MainLayer>
ScreenFactory::SceneMaker sceneOf(StandIns& notes, const char* name) {
    return [&notes, name] { return engine::create<engine::Scene>(engine::create<MainLayer>(notes, name)); };
}

// Like sceneOf(), but for a node that is put into a scene that exists already.
template <class Made>
ScreenFactory::NodeMaker madeAs(StandIns& notes, const char* name) {
    return [&notes, name] { return engine::create<Made>(notes, name); };
}

}  // namespace

// The board just stores the reference, and it is the last member, so the lists it writes to are
// constructed before it.
StandIns::StandIns() : board_(std::make_unique<Board>(*this)) {}

// Defined here because Board is incomplete in the header, and the unique_ptr needs the complete
// type to delete it.
StandIns::~StandIns() = default;

ScreenFactory StandIns::factory() {
    ScreenFactory made;
    made.splash = sceneOf<SplashStandIn>(*this, "splash");
    made.lobby = sceneOf<LobbyStandIn>(*this, "lobby");
    made.play = sceneOf<PlayStandIn>(*this, "play");
    using enum DialogSlot;
    // These five differ in their slot but not in class or name. To tell them apart, a test asks
    // textOf() for the slot.
    for (const DialogSlot slot : {Message, TimedMessage, Input, OneButton, Quit}) {
        made.dialogs[slot] = madeAs<MessageDialogStandIn>(*this, "dialog");
    }
    made.dialogs[Info] = madeAs<ProfileDialogStandIn>(*this, "profile");
    made.dialogs[Login] = madeAs<LoginDialogStandIn>(*this, "login");
    made.dialogs[Party] = madeAs<PartyDialogStandIn>(*this, "party");
    made.dialogs[PartyInfo] = madeAs<PartyInfoDialogStandIn>(*this, "partyInfo");
    made.dialogs[EnergyByInvite] = madeAs<EnergyInviteDialogStandIn>(*this, "energyByInvite");
    made.dialogs[EditGuestName] = madeAs<GuestNameDialogStandIn>(*this, "guestName");
    made.dialogs[Promotions] = madeAs<PromotionDialogStandIn>(*this, "promotion");
    // The three stores share one class and differ by name.
    made.panels = {
        {PanelKind::EnergyStore, madeAs<EnergyStorePanelStandIn>(*this, "EnergyStore")},
        {PanelKind::CoinStore, madeAs<EnergyStorePanelStandIn>(*this, "CoinStore")},
        {PanelKind::Achievements, madeAs<AchievementsPanelStandIn>(*this, "Achievements")},
        {PanelKind::LeaderBoard, madeAs<LeaderBoardPanelStandIn>(*this, "LeaderBoard")},
        {PanelKind::Settings, madeAs<PanelStandIn<Panel>>(*this, "Settings")},
        {PanelKind::Invite, madeAs<InvitePanelStandIn>(*this, "Invite")},
        {PanelKind::DailyBonus, madeAs<DailyBonusPanelStandIn>(*this, "DailyBonus")},
        {PanelKind::Alerts, madeAs<AlertsPanelStandIn>(*this, "Alerts")},
        {PanelKind::Chat, madeAs<ChatPanelStandIn>(*this, "Chat")},
        {PanelKind::Nearby, madeAs<NearbyPanelStandIn>(*this, "Nearby")},
        {PanelKind::HeadToHead, madeAs<HeadToHeadPanelStandIn>(*this, "HeadToHead")},
        {PanelKind::Relearning, madeAs<RelearningPanelStandIn>(*this, "Relearning")},
        {PanelKind::RelearningPopup, madeAs<RelearningPopupPanelStandIn>(*this, "RelearningPopup")},
        {PanelKind::Paywall, madeAs<PaywallPanelStandIn>(*this, "Paywall")},
        {PanelKind::PowerUpStore, madeAs<EnergyStorePanelStandIn>(*this, "PowerUpStore")},
    };
    // Lends the board that the StandIns owns. It is the same one at each call, so the list of
    // banners does not start anew with a new scene.
    made.banners = [this] { return board_.get(); };
    made.closeWebView = [this] { calls.push_back("closeWebView()"); };
    made.openWebView = [this](const std::string& url) { calls.push_back("openWebView(" + url + ")"); };
    // Looked up at each call, so a test can set the address after the factory was made. The empty
    // string, which is the default, means that there is no address.
    made.pageAddress = [this] { return pageAddress.empty() ? std::nullopt : std::optional(pageAddress); };
    made.userTapOnRateButton = [this](const std::string& message, const std::string& detail) {
        calls.push_back("userTapOnRateButton(" + message + ", " + detail + ")");
    };
    return made;
}

// Clears just these two lists. The banners, the data of the panels and the settings of the test
// stay, so a test can forget the start of the game and go on from there.
void StandIns::forget() {
    calls.clear();
    events.clear();
}

// Compares whole lines: "lobby.startGame" does not match "lobby.startGame(0)".
int StandIns::count(const std::string& call) const {
    return static_cast<int>(std::count(calls.begin(), calls.end(), call));
}

std::string StandIns::textOf(DialogSlot slot) const {
    // Also gives "" for an open dialog that has not got a text yet.
    const auto* dialog = MessageDialogStandIn::in(slot);
    return dialog ? dialog->text() : "";
}

std::string StandIns::buttons() const {
    // Looks in the Input slot alone, which is also the default slot of answer().
    const auto* dialog = MessageDialogStandIn::in(DialogSlot::Input);
    return dialog ? dialog->buttons() : "";
}

void StandIns::answer(bool positive, DialogSlot slot) const {
    const auto* dialog = MessageDialogStandIn::in(slot);
    // On failure this reports the error and returns from this function, so null is not used below.
    // The calling test goes on, though. The macro needs a function that returns void.
    ASSERT_TRUE(dialog) << "no question is open";
    dialog->press(positive);
}

void StandIns::pressOk() const {
    const auto* dialog = MessageDialogStandIn::in(DialogSlot::OneButton);
    ASSERT_TRUE(dialog) << "no dialog with one button is open";
    // A single button counts as the positive answer.
    dialog->press(true);
}
