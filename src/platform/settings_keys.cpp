#include "platform/settings_keys.h"

#include <algorithm>

namespace keys {
namespace {

// clang-format off
constexpr std::string_view kAllKeys[] = {
    kHasLaunchedBefore, kFirstTimeUser, kFirstTimeGuestUser, kAppLaunch, kCleanExit, kGamesPerSession,
    kQuestionsPerSession, kMusic, kEffect, kVibration, kPushNotification, kAppProfiler, kServerSwitch, kAutoReplay,
    kNearbyCheckBox, kFirstClickLobby, kFirstClickSettings, kFirstClickStore, kFirstTournamentClick, kCoinStoreClicked,
    kEnergyStoreClicked, kLoginClicked, kFreeEnergyClicked, kSetNameClicked, kBiddingTutorialSeen, kLogin, kGuestLogin,
    kGuestNickName, kGuestAvatar, kGoogleUserId, kGoogleReward, kFacebookReward, kFacebookUserId, kFacebookAccountId,
    kFacebookName, kFacebookExpiration, kFacebookRefresh, kFacebookLoginType, kUseTls, kConfigured, kUser, kPassword,
    kGoogleToken, kFacebookToken, kPaidUser, kFirstPurchase, kPurchaseWithinMonth, kEnergyRechargeTime, kTableId,
    kVideoLoaded, kOptionPressed, kPowerUpsUsed, kPdmsAdded, kSplashLogoUrl, kNextLaunchPage, kNextLaunchPageShown,
    kFaqUrl, kTutorialUrl, kConditionsUrl, kTermsUrl, kShareUrl, kShareImageUrl, kShareHomeText, kShareHomeSubject,
    kSharePartyText, kSharePartySubject, kShareResultText, kShareResultSubject, kFactsFile, kLegendsFile,
    kPendingPartyCode, kPendingPublicJoin, kPendingCreateParty, kPendingCoinStore, kPendingEnergyStore, kPendingPowerUpStore,
    kPendingEnergySku, kPendingCoinSku, kPendingFacebookLogin, kPendingGoogleLogin, kPendingExternalUrl, kPendingInternalUrl,
    kPendingWindow, kUniqueIdentifier, kInstallNotified, kKeysUrl, kEventsUrl, kCanMigrateGuest,
};
// clang-format on

}  // namespace

bool isReservedKey(std::string_view key) {
    if (key.starts_with(kRatingPrefix) || key.ends_with(kPictureTimeSuffix)) return true;
    return std::find(std::begin(kAllKeys), std::end(kAllKeys), key) != std::end(kAllKeys);
}

}  // namespace keys
