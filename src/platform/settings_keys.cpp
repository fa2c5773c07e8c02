#include "platform/settings_keys.h"

#include <algorithm>

namespace keys {
namespace {

// clang-format off
constexpr std::string_view kAll[] = {
    kFirstInstall, kFirstTimeUser, kFirstTimeGuestUser, kAppLaunch, kLeftCleanly, kGamesPerSession,
    kQuestionsPerSession, kMusic, kEffect, kVibration, kPushNotification, kAppProfiler, kServerSwitch, kAutoReplay,
    kNearbyCheckBox, kFirstClickLobby, kFirstClickSettings, kFirstClickStore, kFirstTournamentClick, kCoinStoreClicked,
    kEnergyStoreClicked, kLoginClicked, kFreeEnergyClicked, kSetNameClicked, kBiddingTutorialSeen, kLogin, kGuestLogin,
    kGuestNickName, kGuestAvatar, kGoogleUserId, kGoogleReward, kFacebookReward, kFacebookUserId, kFacebookAccountId,
    kFacebookName, kFacebookExpiration, kFacebookRefresh, kFacebookLoginType, kUseTls, kConfigured, kUser, kPassword,
    kGoogleToken, kFacebookToken, kPaidUser, kFirstPurchase, kPurchaseWithinMonth, kEnergyRechargeTime, kTableId,
    kVideoLoaded, kOptionPressed, kPowerUpsUsed, kPdmsAdded, kSplashLogoUrl, kNextLaunchPage, kNextLaunchPageShown,
    kFaqUrl, kTutorialUrl, kConditionsUrl, kTermsUrl, kShareUrl, kShareImageUrl, kShareHomeText, kShareHomeSubject,
    kSharePartyText, kSharePartySubject, kShareResultText, kShareResultSubject, kFactsFile, kLegendsFile,
    kParkedPartyCode, kParkedPublicJoin, kParkedCreateParty, kParkedCoinStore, kParkedEnergyStore, kParkedPowerUpStore,
    kParkedEnergySku, kParkedCoinSku, kParkedFacebookLogin, kParkedGoogleLogin, kParkedExternalUrl, kParkedInternalUrl,
    kParkedWindow, kUniqueIdentifier, kInstallNotified, kKeysUrl, kEventsUrl,
};
// clang-format on

}  // namespace

bool isOwnKey(std::string_view text) {
    if (text.starts_with(kRatingPrefix) || text.ends_with(kPictureTimeSuffix)) return true;
    return std::find(std::begin(kAll), std::end(kAll), text) != std::end(kAll);
}

}  // namespace keys
