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
    screens.splash = SplashScene::createScene;
    screens.panels[PanelKind::Settings] = SettingsLayer::createSettings;
    screens.banners = NotificationManager::getInstance;
    screens.userTapOnRateButton = [](const std::string& message, const std::string& detail) {
        ApplicationRatingManager::getInstance()->userTapOnRateButton(message, detail);
    };
}

void addWidgets(ScreenFactory& screens) {
    screens.openWebView = [](const std::string& url) { openWebView(url); };
    screens.closeWebView = [] {
        if (WebViewLayer* page = WebViewLayer::current()) page->closeWebView();
    };
    screens.pageAddress = [] {
        const WebViewLayer* page = WebViewLayer::current();
        return page ? std::optional(page->address()) : std::nullopt;
    };
}

void addLobby(ScreenFactory& screens) { screens.lobby = ParallaxScene::createScene; }

void addPlay(ScreenFactory& screens) { screens.play = &GamePlayScene::createScene; }

void addResults(ScreenFactory& screens) {
    screens.panels[PanelKind::Relearning] = RelearningLayer::createRelearningLayer;
    screens.panels[PanelKind::RelearningPopup] = RelearningPopupLayer::createRelearningPopup;
}

void addDialogs(ScreenFactory& screens) {
    using enum DialogSlot;
    for (const DialogSlot slot : {Message, TimedMessage, Input, OneButton, Quit}) {
        screens.dialogs[slot] = [slot] { return engine::create<MessagePopUp>(slot); };
    }
    screens.dialogs[Info] = engine::create<ProfilePopUp>;
    screens.dialogs[Login] = engine::create<LoginPopUp>;
    screens.dialogs[Party] = engine::create<PartyPopUp>;
    screens.dialogs[PartyInfo] = engine::create<PartyInfoPopUp>;
    screens.dialogs[EnergyByInvite] = engine::create<EnergyInvitePopUp>;
    screens.dialogs[EditGuestName] = engine::create<GuestNamePopUp>;
    screens.dialogs[Promotions] = engine::create<PromotionPopUp>;
    screens.panels[PanelKind::Alerts] = AlertLayer::createAlert;
    screens.panels[PanelKind::Achievements] = AchievementsLayer::createAchievements;
}

void addSocial(ScreenFactory& screens) {
    screens.panels[PanelKind::Chat] = ChatLayer::createChatLayer;
    screens.panels[PanelKind::Invite] = InviteLayer::createInvite;
    screens.panels[PanelKind::LeaderBoard] = LeaderBoardLayer::createLeaderBoard;
    screens.panels[PanelKind::HeadToHead] = HeadToHeadChallengeLayer::createHeadToHeadLayer;
    screens.panels[PanelKind::Nearby] = NearbyLayer::createNearbyLayer;
}

void addStore(ScreenFactory& screens) {
    screens.panels[PanelKind::CoinStore] = CoinsPurchaseLayer::createCoinPurchase;
    screens.panels[PanelKind::EnergyStore] = EnergyPurchaseLayer::createPurchase;
    screens.panels[PanelKind::PowerUpStore] = PowerUpPurchaseLayer::createPurchase;
    screens.panels[PanelKind::Paywall] = PaywallPopupLayer::createPaywallPopup;
    screens.panels[PanelKind::DailyBonus] = DailyBonusLayer::createDailyBonus;
}

}  // namespace

ScreenFactory gameScreens() {
    ScreenFactory screens;
    for (const auto add : {addShell, addWidgets, addLobby, addPlay, addResults, addDialogs, addSocial, addStore}) {
        add(screens);
    }
    return screens;
}
