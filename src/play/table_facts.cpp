#include "play/table_facts.h"

#include "controller/game_controller.h"
#include "session/main_app.h"

YarvelGame* currentGame() { return controller().currentGame(); }

PLAYER_STATUS myStatus() {
    const auto* game = currentGame();
    return game ? game->getMyStatus() : STATUS_NONE;
}

bool isOwnPlayer(const std::string& playerId) { return controller().isMe(playerId); }

std::string ownAddress() { return controller().myBareJid(); }

bool isPublicGame() { return controller().getGameType() == game_type::kPublic; }

bool isPartyGame() {
    return controller().getGameType() == game_type::kParty || controller().getGameType() == game_type::kPrivate;
}

bool isTournament() { return controller().getGameType() == game_type::kTournament; }

bool isRelearning() { return controller().getGameType() == game_type::kRelearning; }

bool hasOpponents() { return !isTournament() && !isRelearning(); }

std::int64_t secondsNow() { return CMainApp::GetUTCTimeIntervalSince1970(); }

std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question) {
    if (question.extraQuestionType != "ad" || !currentGame()) return std::nullopt;
    const std::string key = controller().nativeAdPlacement();
    quobi::FacebookNativeAd ad = controller().getNativeAdForKey(key);
    if (ad.error || !controller().isAdCoverDownloadedForKey(key)) return std::nullopt;
    return ad;
}

bool isExtraQuestion(const TableQuestion& question) {
    return question.extraQuestionType == "ad" || question.extraQuestionType == "survey";
}
