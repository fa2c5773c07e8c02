/*
 * Answers short questions about the own player, the clock and advertisements by asking the
 * controller or the current game, and copes with there being no current game.
 */
#include "play/table_facts.h"

#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/native_ads.h"
#include "controller/game_controller.h"

PLAYER_STATUS myStatus() {
    const auto* game = currentGame();
    return game ? game->getMyStatus() : STATUS_NONE;
}

bool isOwnPlayer(const std::string& playerId) { return controller().me().isMe(playerId); }

std::string ownAddress() { return controller().me().myBareJid(); }

std::int64_t secondsNow() { return static_cast<std::int64_t>(controller().config().serverTime()); }

std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question) {
    if (question.extraQuestionType != "ad" || !currentGame()) return std::nullopt;
    const std::string key = controller().nativeAds().nativeAdPlacement();
    quobi::FacebookNativeAd ad = controller().nativeAds().getNativeAdForKey(key);
    // An advertisement without an error still counts as not ready until its cover is downloaded,
    // so the caller gets nothing until then.
    if (ad.error || !controller().nativeAds().isAdCoverDownloadedForKey(key)) return std::nullopt;
    return ad;
}
