#pragma once

#include <string_view>

// The names under which the game keeps things in the settings store, spelled as stored files have them.
namespace keys {

// Launches.
inline constexpr char kFirstInstall[] = "FIRSTINSTALL";  // true once a launch has run
inline constexpr char kFirstTimeUser[] = "FIRSTTIMEUSER";
inline constexpr char kFirstTimeGuestUser[] = "FIRSTTIMEGUESTUSER";
inline constexpr char kAppLaunch[] = "APPLAUNCH";
inline constexpr char kLeftCleanly[] = "FLURRYCRASHKEY";  // false while the game runs in the foreground
inline constexpr char kGamesPerSession[] = "GAMEROUNDSPERSESION";
inline constexpr char kQuestionsPerSession[] = "QUESTIONSPERSESSION";

// The player's choices.
inline constexpr char kMusic[] = "MUSIC";
inline constexpr char kEffect[] = "EFFECT";
inline constexpr char kVibration[] = "VIBRATION";
inline constexpr char kPushNotification[] = "PUSH NOTIFICATION";
inline constexpr char kAppProfiler[] = "APP PROFILER";
inline constexpr char kServerSwitch[] = "OFF=SERV37 ON=TS009";
inline constexpr char kAutoReplay[] = "AUTOREPLAYCHECKBOXKEY";
inline constexpr char kNearbyCheckBox[] = "NEARBYCHECKBOXSTATE";

// What the player has seen and tapped.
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

// Who plays.
inline constexpr char kLogin[] = "LoginKey";            // kGuest, kGoogle, kFacebook or ""
inline constexpr char kGuestLogin[] = "GuestLoginKey";  // kGuest until another account has been let in, then ""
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

// The values of kLogin and kGuestLogin.
inline constexpr char kGuest[] = "GUEST";
inline constexpr char kGoogle[] = "google";
inline constexpr char kFacebook[] = "Facebook";

// These four are keys of the protected store.
inline constexpr char kUser[] = "user";
inline constexpr char kPassword[] = "pass";
inline constexpr char kGoogleToken[] = "googleauthtoken";
inline constexpr char kFacebookToken[] = "FB_AccessTokenKey";

// Purchases and play.
inline constexpr char kPaidUser[] = "PAIDUSER";
inline constexpr char kFirstPurchase[] = "FIRST_PURCHASE";
inline constexpr char kPurchaseWithinMonth[] = "PURCHASEWITHINMONTH";
inline constexpr char kEnergyRechargeTime[] = "ENERGYRECHAGETIMEKEY";
inline constexpr char kTableId[] = "TABLEIDIOS";
inline constexpr char kVideoLoaded[] = "VIDEOLOADEDKEY";
inline constexpr char kOptionPressed[] = "currentOptionPressedText";
inline constexpr char kPowerUpsUsed[] = "currentPowerUpsUsed";
inline constexpr char kPdmsAdded[] = "Are_Pdms_Added";

// From the server's configuration. A content file's name is the key of its version.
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

// What a link asked for before the game was ready; "" when nothing waits.
inline constexpr char kParkedPartyCode[] = "PartyCode";
inline constexpr char kParkedPublicJoin[] = "PublicJoin";
inline constexpr char kParkedCreateParty[] = "createparty";
inline constexpr char kParkedCoinStore[] = "StoreOpen";
inline constexpr char kParkedEnergyStore[] = "StoreEnergyOpen";
inline constexpr char kParkedPowerUpStore[] = "StorePowerUpOpen";
inline constexpr char kParkedEnergySku[] = "esku";
inline constexpr char kParkedCoinSku[] = "csku";
inline constexpr char kParkedFacebookLogin[] = "fb";
inline constexpr char kParkedGoogleLogin[] = "google";
inline constexpr char kParkedExternalUrl[] = "external";
inline constexpr char kParkedInternalUrl[] = "internal";
inline constexpr char kParkedWindow[] = "open_window";

// Of the device bridge and of analytics.
inline constexpr char kUniqueIdentifier[] = "unique_identifier";
inline constexpr char kInstallNotified[] = "install_notified";
inline constexpr char kKeysUrl[] = "keysUrl";
inline constexpr char kEventsUrl[] = "eventsUrl";

// Two families: the rating prompt's keys begin so, and that of a player's picture ends so.
inline constexpr char kRatingPrefix[] = "kARM";
inline constexpr char kPictureTimeSuffix[] = "_update_time_key";

// Some texts from outside serve as keys, such as the ids of alerts. One of which this is true must not.
bool isOwnKey(std::string_view text);

}  // namespace keys
