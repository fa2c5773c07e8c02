#pragma once

#include <string_view>

// The keys of the values that the game saves in the settings store. The texts must not be changed, because existing
// settings files contain them. Also add each new key to `kAllKeys` in settings_keys.cpp, because otherwise an alert
// from the server that has the same id could change the value.
namespace keys {

// First use, launches and sessions of the game.
inline constexpr char kHasLaunchedBefore[] = "FIRSTINSTALL";  // saved as true at the first launch
inline constexpr char kFirstTimeUser[] = "FIRSTTIMEUSER";
inline constexpr char kFirstTimeGuestUser[] = "FIRSTTIMEGUESTUSER";
inline constexpr char kAppLaunch[] = "APPLAUNCH";
// false while the game runs in the foreground, so that the next launch can detect a crash
inline constexpr char kCleanExit[] = "FLURRYCRASHKEY";
inline constexpr char kGamesPerSession[] = "GAMEROUNDSPERSESION";
inline constexpr char kQuestionsPerSession[] = "QUESTIONSPERSESSION";

// Settings. The player can change most of them.
inline constexpr char kMusic[] = "MUSIC";
inline constexpr char kEffect[] = "EFFECT";
inline constexpr char kVibration[] = "VIBRATION";
inline constexpr char kPushNotification[] = "PUSH NOTIFICATION";
inline constexpr char kAppProfiler[] = "APP PROFILER";
inline constexpr char kServerSwitch[] = "OFF=SERV37 ON=TS009";
inline constexpr char kAutoReplay[] = "AUTOREPLAYCHECKBOXKEY";
inline constexpr char kNearbyCheckBox[] = "NEARBYCHECKBOXSTATE";

// Flags about screens and buttons.
inline constexpr char kFirstClickLobby[] = "FIRSTCLICKLOBBY";
inline constexpr char kFirstClickSettings[] = "FIRSTCLICKSETTINGS";
inline constexpr char kFirstClickStore[] = "FIRSTCLICKSTORE";
inline constexpr char kFirstTournamentClick[] = "FIRSTTIMETOURNAMENTBTNCLICK";
inline constexpr char kCoinStoreClicked[] = "COINSTORECLICKED";
inline constexpr char kEnergyStoreClicked[] = "ENERGYSTORECLICKED";
inline constexpr char kLoginClicked[] = "LOGINCLICKED";
inline constexpr char kFreeEnergyClicked[] = "GETFREEENERGYCLICKED";
inline constexpr char kSetNameClicked[] = "SETNAMECLICKED";
inline constexpr char kBiddingTutorialSeen[] = "BIDDING TUTORIAL SEEN";

// The player's account and login.
inline constexpr char kLogin[] = "LoginKey";            // selected account: kGuest, kGoogle, kFacebook or ""
inline constexpr char kGuestLogin[] = "GuestLoginKey";  // kGuest, or "" after a login with another account
// true from a guest's login until the player has decided whether another account takes over the guest's winnings
inline constexpr char kCanMigrateGuest[] = "GuestMigrationOpenKey";
inline constexpr char kGuestNickName[] = "GuestNickNameKey";
inline constexpr char kGuestAvatar[] = "GuestAvatarImageKey";
inline constexpr char kGoogleUserId[] = "googleuserid";
inline constexpr char kGoogleReward[] = "GOOGLEREWARDKEY";
inline constexpr char kFacebookReward[] = "FACEBOOKREWARDKEY";
inline constexpr char kFacebookUserId[] = "FB_UserAccountIdKey";
inline constexpr char kFacebookAccountId[] = "FB_AccountIdKey";
inline constexpr char kFacebookName[] = "FB_AccountNameKey";
inline constexpr char kFacebookExpiration[] = "FB_ExpirationDateKey";
inline constexpr char kFacebookRefresh[] = "FB_RefreshDateKey";
inline constexpr char kFacebookLoginType[] = "FB_LoginTypeKey";
inline constexpr char kUseTls[] = "use_tls";
inline constexpr char kConfigured[] = "configured";

// The accounts that kLogin can name.
inline constexpr char kGuest[] = "GUEST";
inline constexpr char kGoogle[] = "google";
inline constexpr char kFacebook[] = "Facebook";

// The following four values are saved in the protected store, not in the settings.
inline constexpr char kUser[] = "user";
inline constexpr char kPassword[] = "pass";
inline constexpr char kGoogleToken[] = "googleauthtoken";
inline constexpr char kFacebookToken[] = "FB_AccessTokenKey";

// Purchases, energy, the current game, and the predefined chat messages.
inline constexpr char kPaidUser[] = "PAIDUSER";
inline constexpr char kFirstPurchase[] = "FIRST_PURCHASE";
inline constexpr char kPurchaseWithinMonth[] = "PURCHASEWITHINMONTH";
inline constexpr char kEnergyRechargeTime[] = "ENERGYRECHAGETIMEKEY";
inline constexpr char kTableId[] = "TABLEIDIOS";
inline constexpr char kVideoLoaded[] = "VIDEOLOADEDKEY";
inline constexpr char kOptionPressed[] = "currentOptionPressedText";
inline constexpr char kPowerUpsUsed[] = "currentPowerUpsUsed";
inline constexpr char kPdmsAdded[] = "Are_Pdms_Added";

// Values from the server's configuration, and whether the page for the next launch has been shown. For a content file,
// the key is the name of the file and the value is its version.
inline constexpr char kSplashLogoUrl[] = "SPLASHSCREENLOGOURL";
inline constexpr char kNextLaunchPage[] = "next_app_launch_webpageUrl";
inline constexpr char kNextLaunchPageShown[] = "next_app_launch_webpageUrl_shown_in_current_session";
inline constexpr char kFaqUrl[] = "FAQ URL";
inline constexpr char kTutorialUrl[] = "SEE TUTORIAL URL";
inline constexpr char kConditionsUrl[] = "TERMS & CONDITIONS URL";
inline constexpr char kTermsUrl[] = "TERMS N CONDITIONS URL";
inline constexpr char kShareUrl[] = "sharevia_url";
inline constexpr char kShareImageUrl[] = "sharevia_image_home_url";
inline constexpr char kShareHomeText[] = "sharevia_home_text";
inline constexpr char kShareHomeSubject[] = "sharevia_home_subject";
inline constexpr char kSharePartyText[] = "sharevia_party_text";
inline constexpr char kSharePartySubject[] = "sharevia_party_subject";
inline constexpr char kShareResultText[] = "sharevia_result_text";
inline constexpr char kShareResultSubject[] = "sharevia_result_subject";
inline constexpr char kFactsFile[] = "interestingFacts.txt";
inline constexpr char kLegendsFile[] = "legends.txt";

// Requests from links that the game has not completed yet. The value is "" if there is no such request.
inline constexpr char kPendingPartyCode[] = "PartyCode";
inline constexpr char kPendingPublicJoin[] = "PublicJoin";
inline constexpr char kPendingCreateParty[] = "createparty";
inline constexpr char kPendingCoinStore[] = "StoreOpen";
inline constexpr char kPendingEnergyStore[] = "StoreEnergyOpen";
inline constexpr char kPendingPowerUpStore[] = "StorePowerUpOpen";
inline constexpr char kPendingEnergySku[] = "esku";
inline constexpr char kPendingCoinSku[] = "csku";
inline constexpr char kPendingFacebookLogin[] = "fb";
inline constexpr char kPendingGoogleLogin[] = "google";
inline constexpr char kPendingExternalUrl[] = "external";
inline constexpr char kPendingInternalUrl[] = "internal";
inline constexpr char kPendingWindow[] = "open_window";

// Values of the device helper and of the analytics.
inline constexpr char kUniqueIdentifier[] = "unique_identifier";
inline constexpr char kInstallNotified[] = "install_notified";
inline constexpr char kKeysUrl[] = "keysUrl";
inline constexpr char kEventsUrl[] = "eventsUrl";

// The keys of the rating prompt begin with kRatingPrefix. The key for the time at which a player's picture must be
// updated is the player's ID, followed by kPictureTimeSuffix.
inline constexpr char kRatingPrefix[] = "kARM";
inline constexpr char kPictureTimeSuffix[] = "_update_time_key";

// Returns true if the key belongs to one of the values above. External texts, such as the IDs of alerts, are also used
// as keys. They must not overwrite these values.
bool isReservedKey(std::string_view key);

}  // namespace keys
