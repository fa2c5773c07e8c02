/*
 * Replaces the game's scenes, dialogs and panels with layers that draw nothing themselves and
 * write down what the controller asks of them. `makeScreenFactory` gives the controller a maker
 * for each kind of screen, and everything made this way refers back to one `FakeScreens`. Most
 * methods add a line such as "lobby.updateChips()" to `calls`, and data such as lists is also
 * stored in a field for the test to read. The scenes do report to the controller when they enter
 * and leave, so its flow from scene to scene really runs. Tests answer dialogs through the
 * functions at the end.
 */
#include "world/fake_screens.h"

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
#include "world/fake_banner_board.h"

namespace {

// These two overloads cover the arguments that are recorded. Truth values and `int` convert to the
// integer overload, so `true` is written as 1.
std::string toText(const std::string& text) { return text; }
std::string toText(std::int64_t number) { return std::to_string(number); }

// Adds calls to the shared log in the form "name.operation(first, second)". It keeps a reference,
// so the `FakeScreens` must outlive every screen made from it.
class CallRecorder {
public:
    CallRecorder(FakeScreens& screens, std::string name) : screens_(screens), name_(std::move(name)) {}

protected:
    template <class... Arguments>
    void recordCall(const char* operation, const Arguments&... arguments) const {
        std::string list;
        // The first argument gets the empty text and each later one ", ", since the exchange
        // returns the old value. The attribute is for calls without arguments, where the line
        // below expands to nothing.
        [[maybe_unused]] const char* comma = "";
        ((list += std::exchange(comma, ", ") + toText(arguments)), ...);
        screens_.calls.push_back(name_ + "." + operation + "(" + list + ")");
    }

    // Open to derived classes, which store the data they are given here as well.
    FakeScreens& screens_;

private:
    const std::string name_;
};

// Combines a node for the stage, the interface the controller uses and the recorder. The
// constructor comes from `CallRecorder`, so the interface must have a default constructor.
template <class Interface>
class FakeScreen : public engine::Layer, public Interface, public CallRecorder {
public:
    using CallRecorder::CallRecorder;
};

// Common behaviour of the scenes: entering is recorded, and leaving detaches the controller from
// everything that belonged to the scene.
template <class Interface>
class FakeScene : public FakeScreen<Interface> {
public:
    using FakeScreen<Interface>::FakeScreen;

    void onEnterStage() override {
        engine::Layer::onEnterStage();
        // The base class depends on the template parameter, so the name is not found without
        // `this->`.
        this->recordCall("enter");
    }
    void onLeaveStage() override {
        // The dialogs, panels and the handler belong to the scene that is leaving, so the
        // controller has to forget them now. An old scene must leave before the next one enters,
        // or this would clear the handler that the new scene has just set.
        controller().dialogs().resetPopUpWhenSwitchingScenes();
        controller().panels().removeAllLayerPtrs();
        controller().screen().setHandler(nullptr);
        engine::Layer::onLeaveStage();
    }
};

class FakeSplashScene final : public FakeScene<SplashScreen> {
public:
    using FakeScene::FakeScene;

    // Starts the game's flow: after registering for later changes it reports the present state of
    // the network once, since the listener alone would stay silent until something changes. The
    // listener captures nothing and asks for the controller at each call, so it does not depend on
    // the life of this scene.
    void onEnterStage() override {
        FakeScene::onEnterStage();
        quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
        device.SetNetworkChangeListener(
            [](bool online) { controller().navigation().OnNetworkConnectivityChanged(online); });
        controller().navigation().OnNetworkConnectivityChanged(device.IsNetworkAvailable());
    }
    // Moves on to the game selection at once, without any transition.
    void switchScene() override {
        recordCall(__func__);
        controller().navigation().showGameSelection();
    }
};

// What the lobby and the play scene have in common. The using-declaration at the end makes
// `recordCall` visible without `this->` here and in the derived scenes.
template <class Interface>
class FakeTableScene : public FakeScene<Interface> {
public:
    using FakeScene<Interface>::FakeScene;

    // Events are kept as whole objects in their own list and do not appear in `calls`.
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override { this->screens_.events.push_back(event); }
    // Only the id is recorded, so a test cannot see the other data of the achievement in the log.
    void showAchievementUnlocked(const AchievementsInfoStruct& reached) override { recordCall(__func__, reached.id); }
    void updateAvatarForID(const std::string& playerId) override { recordCall(__func__, playerId); }
    void activatePlayer(const std::string& playerId) override { recordCall(__func__, playerId); }
    void reSyncGame() override { recordCall(__func__); }
    void showMainPlayerHolder() override { recordCall(__func__); }
    void settingsStatusChangedFor(const std::string& setting) override { recordCall(__func__, setting); }
    void showWebView(const std::string& url) override { recordCall(__func__, url); }

protected:
    using CallRecorder::recordCall;
};

// A lobby whose whole state is the current menu. The methods that switch menus change it, and the
// remaining ones are just recorded.
class FakeLobbyScene final : public FakeTableScene<LobbyScreen> {
public:
    using FakeTableScene::FakeTableScene;

    void onEnterStage() override {
        FakeTableScene::onEnterStage();
        // The handler is set first, so that the controller can already reach this scene while it
        // handles `onLobbyReady`.
        controller().screen().setHandler(this);
        controller().navigation().onLobbyReady();
        // `onLobbyReady` may already have chosen a menu, for example through `scrollToMenu`. The
        // default applies only if it has not.
        if (menu_ == MenuType::None) menu_ = MenuType::GameSelection;
        // Comes last, so a deep link finds a lobby with a handler and a menu.
        controller().deepLinks().processDeeplinksIfAny();
    }
    MenuType getCurrentMenu() const override { return menu_; }
    bool isIdleAtGameSelection() const override { return isGameSeletionMenu(); }
    void scrollToMenu(MenuType menu) override {
        // The menu is logged as the number of its enum value, so inserting a value before it
        // changes the expected text in tests.
        recordCall(__func__, static_cast<int>(menu));
        menu_ = menu;
    }
    void startGame(bool showNow) override {
        // `showNow` does not affect the menu: the scene switches to matchmaking in both cases.
        recordCall(__func__, showNow);
        menu_ = MenuType::MatchMaking;
    }
    void resetBackToGameSelection() override {
        recordCall(__func__);
        menu_ = MenuType::GameSelection;
    }
    void removeResultScreen() override { recordCall(__func__); }
    void animateOutTransitionalClouds() override { recordCall(__func__); }
    void removeTouchDisableLayer() override { recordCall(__func__); }
    void updateChips() override { recordCall(__func__); }
    void refreshPlayerAvatar() override { recordCall(__func__); }
    void updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override {
        recordCall(__func__, playerId, picturePath, pictureUrl);
    }
    void refreshFromGameConfig() override { recordCall(__func__); }
    void deselectMenuItems(int tag, bool pressed) override { recordCall(__func__, tag, pressed); }
    void showFBButton(bool loggedIn) override { recordCall(__func__, loggedIn); }
    void configureRewardsButtons(bool rewardedVideo, bool freeEnergy) override {
        recordCall(__func__, rewardedVideo, freeEnergy);
    }
    void enableRewardedVideoButton() override { recordCall(__func__); }
    void updateTournamentButton() override { recordCall(__func__); }
    void updateTournamentPromoButton() override { recordCall(__func__); }
    void updateRelearningButton() override { recordCall(__func__); }
    void AnimateHTHButton(bool show) override { recordCall(__func__, show); }
    void disableEnableHTHButton(bool enabled) override { recordCall(__func__, enabled); }
    void showAlertExcalmation(bool show) override { recordCall(__func__, show); }
    void updatePartyName(const std::string& name) override { recordCall(__func__, name); }
    void updatePartyStartTime(const std::string& seconds) override { recordCall(__func__, seconds); }
    void unschedulePartyTimer() override { recordCall(__func__); }
    void setNearbyCheckBox(bool ticked) override { recordCall(__func__, ticked); }
    void animateChatButton() override { recordCall(__func__); }
    void turnChatExcalmationOff() override { recordCall(__func__); }
    void onShareClosed() override { recordCall(__func__); }
    void notifyTournamentRegistration(const std::string& text) override { recordCall(__func__, text); }
    void notifyVcardInfoToWebView(const std::string& text) override { recordCall(__func__, text); }

private:
    // `None` means that no menu has been chosen yet, which is what `onEnterStage` tests.
    MenuType menu_ = MenuType::None;
};

// A play scene without a state of its own. Whether the result is displayed comes from
// `FakeScreens::isResultShown`, which a test can set at any moment.
class FakePlayScene final : public FakeTableScene<PlayScreen> {
public:
    using FakeTableScene::FakeTableScene;

    void onEnterStage() override {
        FakeTableScene::onEnterStage();
        // As in the lobby, the handler must be in place before the controller learns that the
        // scene is ready.
        controller().screen().setHandler(this);
        controller().navigation().onPlaySceneReady();
    }
    // The number follows the same flag as `isResultShown`: 3 with a result, otherwise 1.
    int getCurrentMenu() const override { return isResultShown() ? 3 : 1; }
    bool isResultShown() const override { return screens_.isResultShown; }
    bool isRankingVisible() const override { return screens_.isResultShown; }
    void updateChips() override { recordCall(__func__); }
    YarvelPageView* getYarvelPageViewInstance() override { return nullptr; }
    void animateInTransitionalClouds(double) override { recordCall(__func__); }
    void resetButtons() override { recordCall(__func__); }
    void createElementsIfMissing() override { recordCall(__func__); }
    void showOrHideOffLineLayer(bool show) override { recordCall(__func__, show); }
    void refreshPlayerAvatar() override { recordCall(__func__); }
    void updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override {
        recordCall(__func__, playerId, picturePath, pictureUrl);
    }
    void addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) override {
        recordCall(__func__, playerId, emoticon);
    }
    void addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) override {
        recordCall(__func__, playerId, powerUp);
    }
    void deselectResultMenuItems(int tag, bool pressed) override { recordCall(__func__, tag, pressed); }
    void onShareClosed() override { recordCall(__func__); }
};

// Base of the dialogs. It records the moment a dialog enters the stage, and closing takes effect
// immediately.
template <class Interface>
class FakeDialog : public FakeScreen<Interface> {
public:
    using FakeScreen<Interface>::FakeScreen;

    void onEnterStage() override {
        engine::Layer::onEnterStage();
        recordCall("enter");
    }
    // There is no animation to wait for. The removal can destroy the dialog, so a caller must not
    // use it afterwards without holding a reference.
    void removeDialogWithAnimation() override { this->removeFromParent(); }

protected:
    using CallRecorder::recordCall;
};

// Stands in for all dialogs with a message and buttons, and keeps the text, the captions and the
// handler, so that a test can read the question and answer it.
class FakeMessageDialog final : public FakeDialog<MessageDialog> {
public:
    using FakeDialog::FakeDialog;

    static FakeMessageDialog* findInSlot(DialogSlot slot) {
        return controller().dialogs().findDialog<FakeMessageDialog>(slot);
    }
    const std::string& text() const { return text_; }
    const std::string& buttons() const { return buttons_; }
    // Calls a copy of the handler, because the handler may close this dialog and thereby destroy
    // `onAnswer_` while it is still running.
    void press(bool positive) const { AnswerHandler{onAnswer_}(positive); }

    POPUP_TYPE getPopUpType() const override { return type_; }
    // Logs the text but not the type, which is available through `getPopUpType`.
    void setMessage(POPUP_TYPE type, const std::string& text) override {
        recordCall(__func__, text);
        type_ = type;
        text_ = text;
    }
    // Changes the text without a log entry, so a test finds the new text through `dialogText` and
    // not in `calls`.
    void setMessageLabel(const std::string& text) override { text_ = text; }
    void showPositiveNegativeButtons(AnswerHandler onAnswer, const std::string& positive,
                                     const std::string& negative) override {
        onAnswer_ = std::move(onAnswer);
        // Both captions go into one text, so "Yes" and "No" become "Yes|No".
        buttons_ = positive + "|" + negative;
    }
    // The caption is dropped and `buttons_` stays as it was. The handler goes into the same field
    // as that of a question, so the later of the two calls decides what `press` runs.
    void showOneButtonPopup(AnswerHandler onPress, const std::string&) override { onAnswer_ = std::move(onPress); }

private:
    POPUP_TYPE type_ = POPUP_TYPE::Message;
    std::string text_;
    std::string buttons_;
    AnswerHandler onAnswer_;
};

class FakeLoginDialog final : public FakeDialog<LoginDialog> {
public:
    using FakeDialog::FakeDialog;
    // The login details are left out of the record, which contains the flag and the text, such as
    // "login.showLoginPopupButtons(0, Hello)".
    void showLoginPopupButtons(const LoginDetailsStruct*, bool onlyTells, const std::string& text) override {
        recordCall(__func__, onlyTells, text);
    }
};

class FakeProfileDialog final : public FakeDialog<ProfileDialog> {
public:
    using FakeDialog::FakeDialog;
    // The player is reduced to the id in the log.
    void updateProfileInfo(const YarvelPlayerStruct& player) override { recordCall(__func__, player.playerId); }
    void updateProfileScrollView() override { recordCall(__func__); }
};

class FakePartyDialog final : public FakeDialog<PartyDialog> {
public:
    using FakeDialog::FakeDialog;
    void setNearbySearchEnabled(bool enabled) override { recordCall(__func__, enabled); }
};

class FakePartyInfoDialog final : public FakeDialog<PartyInfoDialog> {
public:
    using FakeDialog::FakeDialog;
    void setNearbyCheckBox(bool ticked) override { recordCall(__func__, ticked); }
};

class FakeEnergyInviteDialog final : public FakeDialog<EnergyInviteDialog> {
public:
    using FakeDialog::FakeDialog;
    void showOrHideLoadingIcon(bool show) override { recordCall(__func__, show); }
};

class FakeGuestNameDialog final : public FakeDialog<GuestNameDialog> {
public:
    using FakeDialog::FakeDialog;
    void refreshPlayerAvatar() override { recordCall(__func__); }
};

class FakePromotionDialog final : public FakeDialog<PromotionDialog> {
public:
    using FakeDialog::FakeDialog;
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link) override {
        recordCall(__func__, pictureUrl, link);
    }
};

// A panel whose visibility is its state: `animateToShow` switches it at once, and `isOpen` reads
// it back. Tests therefore need no waiting time between opening and checking.
template <class Interface>
class FakePanel : public FakeScreen<Interface> {
public:
    using FakeScreen<Interface>::FakeScreen;

    void animateToShow(bool show) override {
        this->recordCall(__func__, show);
        this->setVisible(show);
    }
    bool isOpen() const override { return this->isVisible(); }
};

// Replaces the stores for energy, coins and power-ups, because the interface of the energy store includes those of the
// others.
class FakeStorePanel final : public FakePanel<EnergyStorePanel> {
public:
    using FakePanel::FakePanel;
    void setProductList(SharedProducts given) override {
        recordCall(__func__);
        // The paywall writes to the same field, so it holds the list that was set last by any of
        // these panels. The log entry tells which panel received it.
        screens_.products = given;
    }
    void setTapJoyStatus(bool offerWall) override { recordCall(__func__, offerWall); }
    void showInventory() override { recordCall(__func__); }
    void setRemainingTime(std::int64_t nextRefill) override { recordCall(__func__, nextRefill); }
};

class FakePaywallPanel final : public FakePanel<PaywallPanel> {
public:
    using FakePanel::FakePanel;
    void setProductList(SharedProducts given, const PaywallInfoStruct&) override {
        recordCall(__func__);
        screens_.products = given;
    }
};

class FakeRelearningPopupPanel final : public FakePanel<RelearningPopupPanel> {
public:
    using FakePanel::FakePanel;
    // Neither argument is stored, so a test can see that the data was set but not what it
    // contained.
    void setData(const RelearningGameplayPopupStruct&, SharedProducts) override { recordCall(__func__); }
};

class FakeRelearningPanel final : public FakePanel<RelearningPanel> {
public:
    using FakePanel::FakePanel;
    void setData(const RelearningStruct&, bool showChanges, bool celebrate) override {
        // Records the two flags as 0 or 1. The relearning data itself is not kept.
        recordCall(__func__, showChanges, celebrate);
    }
};

class FakeAchievementsPanel final : public FakePanel<AchievementsPanel> {
public:
    using FakePanel::FakePanel;
    void setList(std::shared_ptr<AchievementsStruct> given) override {
        recordCall(__func__);
        // This shares the list with the controller and does not copy it, so changes the controller
        // makes later are visible to the test as well.
        screens_.achievements = given;
    }
    void refresh() override { recordCall(__func__); }
};

class FakeDailyBonusPanel final : public FakePanel<DailyBonusPanel> {
public:
    using FakePanel::FakePanel;
    void setList(LoyaltyBonusStruct given) override {
        // Logs the number of bonuses, while the complete data goes to `bonus`. The other list
        // panels follow the same pattern of count and content.
        recordCall(__func__, std::ssize(given.dailyBonuses));
        screens_.bonus = given;
    }
    void setTapJoyStatus(bool offerWall) override { recordCall(__func__, offerWall); }
};

class FakeAlertsPanel final : public FakePanel<AlertsPanel> {
public:
    using FakePanel::FakePanel;
    void setList(std::vector<AlertStruct> given) override {
        recordCall(__func__, std::ssize(given));
        screens_.alerts = given;
    }
    // The picture comes before the player here, the reverse of the nearby and invite panels. The
    // log keeps the order of the parameters.
    void updatePicURL(const std::string& pictureUrl, const std::string& playerId) override {
        recordCall(__func__, pictureUrl, playerId);
    }
};

class FakeHeadToHeadPanel final : public FakePanel<HeadToHeadPanel> {
public:
    using FakePanel::FakePanel;
    // Each new list replaces the stored rows, so a test sees the latest one.
    void setList(std::vector<HeadToHeadLayerInfoStruct> given) override {
        recordCall(__func__, std::ssize(given));
        screens_.headToHeadRows = given;
    }
};

class FakeNearbyPanel final : public FakePanel<NearbyPanel> {
public:
    using FakePanel::FakePanel;
    void setList(std::vector<std::string> given) override {
        recordCall(__func__, std::ssize(given));
        screens_.nearbyParties = given;
    }
    void updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) override {
        recordCall(__func__, playerId, pictureUrl);
    }
};

class FakeInvitePanel final : public FakePanel<InvitePanel> {
public:
    using FakePanel::FakePanel;
    void updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) override {
        recordCall(__func__, playerId, pictureUrl);
    }
};

class FakeLeaderBoardPanel final : public FakePanel<LeaderBoardPanel> {
public:
    using FakePanel::FakePanel;
    void setList(const YarvelLeaderBoardInfo& given) override {
        // Counts the friends only. The whole leaderboard is in `leaderBoard`.
        recordCall(__func__, std::ssize(given.friends));
        screens_.leaderBoard = given;
    }
    void updateGlobalLeaderboard() override { recordCall(__func__); }
    void updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) override {
        recordCall(__func__, playerId, pictureUrl);
    }
    void reload() override { recordCall(__func__); }
};

class FakeChatPanel final : public FakePanel<ChatPanel> {
public:
    using FakePanel::FakePanel;
    // Replaces the conversation, while `addChatMessage` appends to it. Together they keep
    // `chatMessages` equal to what the panel would contain.
    void setList(std::vector<GameMessageStruct> given) override {
        recordCall(__func__, std::ssize(given));
        screens_.chatMessages = given;
    }
    void addChatMessage(GameMessageStruct message) override {
        recordCall(__func__, message.content);
        screens_.chatMessages.push_back(message);
    }
    // A fixed text plays the part of the player's input. `clearText` is recorded but does not
    // change it.
    std::string getChatLayerText() const override { return "typed"; }
    void clearText() override { recordCall(__func__); }
    void enableChatEditBox(bool enabled) override { recordCall(__func__, enabled); }
    void openKeyboard() override { recordCall(__func__); }
    void closeKeyboard() override { recordCall(__func__); }
};

// Returns a function that builds a new scene around a new main layer at each call. It captures the
// bare pointer `name`, so the text must live as long as the function does, as string literals do.
template <class MainLayer>
ScreenFactory::SceneMaker sceneMaker(FakeScreens& screens, const char* name) {
    return [&screens, name] { return engine::create<engine::Scene>(engine::create<MainLayer>(screens, name)); };
}

// The same for dialogs and panels, which are made without a scene around them.
template <class Made>
ScreenFactory::NodeMaker nodeMaker(FakeScreens& screens, const char* name) {
    return [&screens, name] { return engine::create<Made>(screens, name); };
}

}  // namespace

// The board receives a reference to an object that is still being constructed. That works because
// its constructor only stores the reference.
FakeScreens::FakeScreens() : bannerBoard_(std::make_unique<FakeBannerBoard>(*this)) {}

// Defined in this file because deleting the board through a smart pointer needs its complete type,
// which `fake_banner_board.h` provides here.
FakeScreens::~FakeScreens() = default;

// Fills in the makers and callbacks for the controller. All of them refer to this object, which
// must therefore outlive the factory and its copies.
ScreenFactory FakeScreens::makeScreenFactory() {
    ScreenFactory screens;
    screens.makeSplashScene = sceneMaker<FakeSplashScene>(*this, "splash");
    screens.makeLobbyScene = sceneMaker<FakeLobbyScene>(*this, "lobby");
    screens.makePlayScene = sceneMaker<FakePlayScene>(*this, "play");
    using enum DialogSlot;
    // These five slots share one class and the name "dialog", so `calls` does not tell them apart.
    // `dialogText` does, since it takes the slot.
    for (const DialogSlot slot : {Message, TimedMessage, Input, OneButton, Quit}) {
        screens.dialogMakers[slot] = nodeMaker<FakeMessageDialog>(*this, "dialog");
    }
    screens.dialogMakers[Info] = nodeMaker<FakeProfileDialog>(*this, "profile");
    screens.dialogMakers[Login] = nodeMaker<FakeLoginDialog>(*this, "login");
    screens.dialogMakers[Party] = nodeMaker<FakePartyDialog>(*this, "party");
    screens.dialogMakers[PartyInfo] = nodeMaker<FakePartyInfoDialog>(*this, "partyInfo");
    screens.dialogMakers[EnergyByInvite] = nodeMaker<FakeEnergyInviteDialog>(*this, "energyByInvite");
    screens.dialogMakers[EditGuestName] = nodeMaker<FakeGuestNameDialog>(*this, "guestName");
    screens.dialogMakers[Promotions] = nodeMaker<FakePromotionDialog>(*this, "promotion");
    // The three stores use the same class and differ in the recorded name. The settings need no
    // method beyond those of a panel, so the template itself serves for them.
    screens.panelMakers = {
        {PanelKind::EnergyStore, nodeMaker<FakeStorePanel>(*this, "EnergyStore")},
        {PanelKind::CoinStore, nodeMaker<FakeStorePanel>(*this, "CoinStore")},
        {PanelKind::Achievements, nodeMaker<FakeAchievementsPanel>(*this, "Achievements")},
        {PanelKind::LeaderBoard, nodeMaker<FakeLeaderBoardPanel>(*this, "LeaderBoard")},
        {PanelKind::Settings, nodeMaker<FakePanel<Panel>>(*this, "Settings")},
        {PanelKind::Invite, nodeMaker<FakeInvitePanel>(*this, "Invite")},
        {PanelKind::DailyBonus, nodeMaker<FakeDailyBonusPanel>(*this, "DailyBonus")},
        {PanelKind::Alerts, nodeMaker<FakeAlertsPanel>(*this, "Alerts")},
        {PanelKind::Chat, nodeMaker<FakeChatPanel>(*this, "Chat")},
        {PanelKind::Nearby, nodeMaker<FakeNearbyPanel>(*this, "Nearby")},
        {PanelKind::HeadToHead, nodeMaker<FakeHeadToHeadPanel>(*this, "HeadToHead")},
        {PanelKind::Relearning, nodeMaker<FakeRelearningPanel>(*this, "Relearning")},
        {PanelKind::RelearningPopup, nodeMaker<FakeRelearningPopupPanel>(*this, "RelearningPopup")},
        {PanelKind::Paywall, nodeMaker<FakePaywallPanel>(*this, "Paywall")},
        {PanelKind::PowerUpStore, nodeMaker<FakeStorePanel>(*this, "PowerUpStore")},
    };
    // Passes on a plain pointer. The board stays the property of this object, and its records
    // survive a change of scene.
    screens.bannerBoard = [this] { return bannerBoard_.get(); };
    screens.closeWebView = [this] { calls.push_back("closeWebView()"); };
    screens.openWebView = [this](const std::string& url) { calls.push_back("openWebView(" + url + ")"); };
    // An empty `pageUrl` stands for no open page. Opening or closing a page through the callbacks
    // above does not change it, so a test sets it itself.
    screens.currentPageUrl = [this] { return pageUrl.empty() ? std::nullopt : std::optional(pageUrl); };
    screens.userTapOnRateButton = [this](const std::string& message, const std::string& detail) {
        calls.push_back("userTapOnRateButton(" + message + ", " + detail + ")");
    };
    return screens;
}

// Empties the two logs and leaves banners, lists and other stored data alone, so a test can
// concentrate on what happens after this point.
void FakeScreens::clearRecords() {
    calls.clear();
    events.clear();
}

// Compares the complete text, including the arguments: "lobby.startGame(1)" does not count
// "lobby.startGame(0)".
int FakeScreens::callCount(const std::string& call) const {
    return static_cast<int>(std::count(calls.begin(), calls.end(), call));
}

// Returns an empty text both when the slot has no dialog and when its dialog has no text.
std::string FakeScreens::dialogText(DialogSlot slot) const {
    const auto* dialog = FakeMessageDialog::findInSlot(slot);
    return dialog ? dialog->text() : "";
}

// Looks in the input slot only, and the result has the form "positive|negative".
std::string FakeScreens::questionButtons() const {
    const auto* dialog = FakeMessageDialog::findInSlot(DialogSlot::Input);
    return dialog ? dialog->buttons() : "";
}

void FakeScreens::answerQuestion(bool isPositive, DialogSlot slot) const {
    const auto* dialog = FakeMessageDialog::findInSlot(slot);
    // A failed assertion leaves only this function. The test is marked as failed but continues
    // after the call, and the missing dialog is not used.
    ASSERT_TRUE(dialog) << "no dialog with a question is open";
    dialog->press(isPositive);
}

void FakeScreens::pressOk() const {
    const auto* dialog = FakeMessageDialog::findInSlot(DialogSlot::OneButton);
    ASSERT_TRUE(dialog) << "no dialog with one button is open";
    // A dialog with one button has no negative answer, so its handler receives `true`.
    dialog->press(true);
}
