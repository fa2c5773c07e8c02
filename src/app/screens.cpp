/*
 * Fills a ScreenFactory with the functions that create the concrete scenes, panels and dialogs, so
 * the controller can open a screen through the factory. makeScreenFactory passes one factory by
 * reference through a list of add functions, and each of them writes its own slots. No screen is
 * created along the way: a scene or layer comes into being when the controller calls a stored
 * function.
 */
#include "app/screens.h"

#include "dialogs/achievements_layer.h"
#include "dialogs/alert_layer.h"
#include "dialogs/contents/guest_name_pop_up.h"
#include "dialogs/contents/login_pop_up.h"
#include "dialogs/contents/message_pop_up.h"
#include "dialogs/contents/party_info_pop_up.h"
#include "dialogs/contents/party_pop_up.h"
#include "dialogs/contents/promotion_pop_up.h"
#include "dialogs/energy/energy_invite_pop_up.h"
#include "dialogs/profile/profile_pop_up.h"
#include "lobby/parallax_scene.h"
#include "play/game_play_scene.h"
#include "results/relearning/relearning_layer.h"
#include "results/relearning/relearning_popup_layer.h"
#include "shell/application_rating_manager.h"
#include "shell/notification_manager.h"
#include "shell/settings_layer.h"
#include "shell/splash_scene.h"
#include "social/chat_layer.h"
#include "social/head_to_head_challenge_layer.h"
#include "social/invite_layer.h"
#include "social/leader_board_layer.h"
#include "social/nearby_layer.h"
#include "store/coins_purchase_layer.h"
#include "store/daily_bonus_layer.h"
#include "store/energy_purchase_layer.h"
#include "store/paywall_popup_layer.h"
#include "store/power_up_purchase_layer.h"
#include "widgets/web/web_view_layer.h"

// Each of the following functions adds the screens of one module to the factory.
namespace {

void addShell(ScreenFactory& screens) {
    screens.makeSplashScene = SplashScene::createScene;
    screens.panelMakers[PanelKind::Settings] = SettingsLayer::createSettings;
    // Stores the function itself without calling it, so the manager is fetched when the controller
    // asks for the banner board.
    screens.bannerBoard = NotificationManager::getInstance;
    screens.userTapOnRateButton = [](const std::string& message, const std::string& detail) {
        ApplicationRatingManager::getInstance()->userTapOnRateButton(message, detail);
    };
}

void addWidgets(ScreenFactory& screens) {
    screens.openWebView = [](const std::string& url) { openWebView(url); };
    screens.closeWebView = [] {
        // Without an open page, current() returns null and the call does nothing.
        if (WebViewLayer* page = WebViewLayer::current()) page->closeWebView();
    };
    screens.currentPageUrl = [] {
        const WebViewLayer* page = WebViewLayer::current();
        // Without an open page the result is empty. The explicit std::optional gives both branches
        // a common type, to which std::nullopt converts.
        return page ? std::optional(page->currentUrl()) : std::nullopt;
    };
}

void addLobby(ScreenFactory& screens) { screens.makeLobbyScene = ParallaxScene::createScene; }

void addPlay(ScreenFactory& screens) { screens.makePlayScene = &GamePlayScene::createScene; }

void addResults(ScreenFactory& screens) {
    screens.panelMakers[PanelKind::Relearning] = RelearningLayer::createRelearningLayer;
    screens.panelMakers[PanelKind::RelearningPopup] = RelearningPopupLayer::createRelearningPopup;
}

void addDialogs(ScreenFactory& screens) {
    using enum DialogSlot;
    // These five slots share one class, so each maker has to remember its slot: the one stored
    // under Quit calls create with Quit. The slot is captured by value because the loop variable
    // is gone by the time a maker runs.
    for (const DialogSlot slot : {Message, TimedMessage, Input, OneButton, Quit}) {
        screens.dialogMakers[slot] = [slot] { return engine::create<MessagePopUp>(slot); };
    }
    // From here on each slot has a class of its own, so create needs no argument and can be stored
    // directly.
    screens.dialogMakers[Info] = engine::create<ProfilePopUp>;
    screens.dialogMakers[Login] = engine::create<LoginPopUp>;
    screens.dialogMakers[Party] = engine::create<PartyPopUp>;
    screens.dialogMakers[PartyInfo] = engine::create<PartyInfoPopUp>;
    screens.dialogMakers[EnergyByInvite] = engine::create<EnergyInvitePopUp>;
    screens.dialogMakers[EditGuestName] = engine::create<GuestNamePopUp>;
    screens.dialogMakers[Promotions] = engine::create<PromotionPopUp>;
    screens.panelMakers[PanelKind::Alerts] = AlertLayer::createAlert;
    screens.panelMakers[PanelKind::Achievements] = AchievementsLayer::createAchievements;
}

void addSocial(ScreenFactory& screens) {
    screens.panelMakers[PanelKind::Chat] = ChatLayer::createChatLayer;
    screens.panelMakers[PanelKind::Invite] = InviteLayer::createInvite;
    screens.panelMakers[PanelKind::LeaderBoard] = LeaderBoardLayer::createLeaderBoard;
    screens.panelMakers[PanelKind::HeadToHead] = HeadToHeadChallengeLayer::createHeadToHeadLayer;
    screens.panelMakers[PanelKind::Nearby] = NearbyLayer::createNearbyLayer;
}

void addStore(ScreenFactory& screens) {
    screens.panelMakers[PanelKind::CoinStore] = CoinsPurchaseLayer::createCoinPurchase;
    screens.panelMakers[PanelKind::EnergyStore] = EnergyPurchaseLayer::createPurchase;
    screens.panelMakers[PanelKind::PowerUpStore] = PowerUpPurchaseLayer::createPurchase;
    screens.panelMakers[PanelKind::Paywall] = PaywallPopupLayer::createPaywallPopup;
    screens.panelMakers[PanelKind::DailyBonus] = DailyBonusLayer::createDailyBonus;
}

}  // namespace

ScreenFactory makeScreenFactory() {
    ScreenFactory screens;
    // The order does not matter, because no function reads or overwrites a slot of another. A new
    // add function must have the same signature and be listed here, or its slots stay unset.
    for (const auto add : {addShell, addWidgets, addLobby, addPlay, addResults, addDialogs, addSocial, addStore}) {
        add(screens);
    }
    // No stored lambda captures the local factory, so the functions remain valid after it has been
    // returned.
    return screens;
}
