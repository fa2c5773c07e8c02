#include "controller/content/tournament_content.h"

#include <chrono>
#include <cstdio>
#include <future>

#include "controller/base/own_pages.h"
#include "controller/role_body.h"
#include "engine/device/files.h"
#include "platform/device/game_helper.h"
#include "platform/files/join_splitted_file.h"
#include "platform/files/writable_files.h"
#include "platform/files/zip_extraction.h"
#include "platform/threads/worker.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "protocol/account/content.h"

using quobi::QbResponse;
using quobi::WebManager;

namespace roles {
namespace {

constexpr int kDescriptorAge = lifetimes::kWeek;
constexpr int kPieceAge = lifetimes::kFiveDays;
constexpr int kAssetAge = lifetimes::kTwoMonths;

// The download progress of an archive, in percent. kNoArchive means that the tournament has no archive.
constexpr int kNearlyComplete = 80;
constexpr int kComplete = 100;
constexpr int kNothingToFetch = 101;

constexpr std::chrono::seconds kPatienceOfPages(2);

// The download cache stores the archive of a tournament under the tournament's id. Returns whether another download
// could have the same name in the cache. Other downloads are stored under their URL, which contains a slash, or under a
// name that ends with ".ini".
bool isNameOfOtherBody(const std::string& tournamentId) {
    return tournamentId.find('/') != std::string::npos || tournamentId.ends_with(".ini");
}

}  // namespace

TournamentContent::TournamentContent(const Basics& basics) : Role(basics) { answerWebPages(); }

TournamentContent::~TournamentContent() { GameHelper::getInstance()->setContentDownloadInfo(nullptr); }

// Registers the function that tells web pages the download progress. A page calls it on a Java thread, which waits for
// the main thread. The wait has a timeout, because the main thread may be paused. Only the game's own pages receive the
// player's JID.
void TournamentContent::answerWebPages() {
    using Answer = std::promise<std::string>;
    auto work = mainThread_.guard([this](const std::string& tournamentId, Answer& answer) {
        const bool withJid = isOwnPage(screen_.factory().pageAddress().value_or(""), config_.configValues());
        answer.set_value(getpercentageContentDownloaded(tournamentId, withJid));
    });
    GameHelper::getInstance()->setContentDownloadInfo([work](const std::string& tournamentId) {
        const auto answer = std::make_shared<Answer>();
        std::future<std::string> text = answer->get_future();
        auto ask = [work = work, tournamentId, answer]() mutable { work(tournamentId, *answer); };
        if (engine::isMainThread()) {
            ask();
        } else {
            engine::performOnMainThread(std::move(ask));
        }
        return text.wait_for(kPatienceOfPages) == std::future_status::ready ? text.get() : "0";
    });
}

void TournamentContent::OnContentDownloadReceived(const ContentDownloadStruct& content) {
    for (const ContentInfo& entry : content.contents) {
        const std::string fileName = entry.tid + ".txt";
        if (!Downloads::isPlainFileName(fileName)) continue;
        const auto keep = [this, fileName](const QbResponse& response) {
            if (Downloads::hasBody(response) && Downloads::saveFileToDisk(fileName, response.data->c_str())) {
                parseFileAndDownloadFunction(fileName);
            }
        };
        downloads_.getWebPage({.url = entry.url, .ttl = kDescriptorAge, .callback = keep});
    }
}

void TournamentContent::parseFileAndDownloadFunction(const std::string& fileName) {
    const auto json = engine::tryReadFile(engine::writableFolder() + fileName);
    if (!json) return quobi::logLine("GameController", "File read fail");
    const TournamentCustomizationStruct tournament = readTournamentDescriptor(*json);
    const std::string& id = tournament.tournament_id;
    if (isNameOfOtherBody(id)) return quobi::logLine("GameController", "A tournament's id names another file");
    tournamentCustomizations_[id] = tournament;
    if (joinIfComplete(id)) return;

    const auto onPiece = [this, id](const QbResponse& response) {
        if (Downloads::hasBody(response)) joinIfComplete(id);
    };
    for (const std::string& url : tournament.downloadUrls) {
        downloads_.getWebPage({.url = url, .tag = id, .ttl = kPieceAge, .callback = onPiece});
    }
}

const TournamentCustomizationStruct* TournamentContent::getTournamentCustomization(
    const std::string& tournamentId) const {
    const auto found = tournamentCustomizations_.find(tournamentId);
    return found == tournamentCustomizations_.end() ? nullptr : &found->second;
}

int TournamentContent::percentageOf(const std::string& tournamentId) {
    const TournamentCustomizationStruct* tournament = getTournamentCustomization(tournamentId);
    if (!tournament) return 0;
    const std::vector<std::string>& pieces = tournament->downloadUrls;
    if (pieces.empty()) return kNothingToFetch;

    WebManager& web = *WebManager::getInstance();
    std::size_t present = 0;
    int percentage = 0;
    for (const std::string& url : pieces) {
        if (web.isFileExist(url)) ++present;
        percentage = static_cast<int>(present * kComplete / pieces.size());
        if (percentage >= kNearlyComplete) downloads_.fetchAhead(url, kPieceAge);
    }
    return percentage;
}

std::string TournamentContent::getpercentageContentDownloaded(const std::string& tournamentId, bool withJid) {
    const int percentage = percentageOf(tournamentId);
    const std::string number = std::to_string(percentage);
    if (!withJid || !me_.getMineInfo() || percentage == kNothingToFetch) return number;
    return me_.myJid() + ":" + tournamentId + ":" + number;
}

bool TournamentContent::joinIfComplete(const std::string& tournamentId) {
    if (percentageOf(tournamentId) != kComplete) return false;
    if (unpacking_.contains(tournamentId)) return true;
    const auto unpack = [&](bool joined, const std::string& path) {
        if (joined) unzipFile(path, tournamentId);
    };
    quobi::JoinSplittedFile::getInstance()->joinWebPages(tournamentCustomizations_.at(tournamentId).downloadUrls,
                                                         tournamentId, unpack);
    return true;
}

// Unpacks one archive at a time, because two archives may contain the same file name. The next archive waits until the
// assets of this one have been renamed.
void TournamentContent::unzipFile(const std::string& path, const std::string& tournamentId) {
    unpacking_.emplace(tournamentId, path);
    if (unpacking_.size() == 1) unpackNext();
}

void TournamentContent::unpackNext() {
    if (unpacking_.empty()) return;
    const auto [tournamentId, path] = *unpacking_.begin();
    const auto finish = mainThread_.guard([this, tournamentId = tournamentId](bool unpacked, const std::string&) {
        if (unpacked) {
            nameAssets(tournamentId);
        } else {
            discardPieces(tournamentId);
        }
        unpacking_.erase(tournamentId);
        unpackNext();
    });
    if (!unpacker_) unpacker_ = std::make_unique<quobi::Worker>();
    unpacker_->post([path = path, finish] { quobi::extractZip(path, finish); });
}

// Deletes the parts of an archive that could not be unpacked. They may belong to two versions of the archive, if the
// server replaced it between two downloads.
void TournamentContent::discardPieces(const std::string& tournamentId) const {
    for (const std::string& url : tournamentCustomizations_.at(tournamentId).downloadUrls) {
        WebManager::getInstance()->deleteFileWithUrl(url);
    }
}

void TournamentContent::nameAssets(const std::string& tournamentId) const {
    const std::string folder = engine::writableFolder();
    for (const auto& [url, name] : tournamentCustomizations_.at(tournamentId).assetFileByUrl) {
        if (!Downloads::isPlainFileName(name) || quobi::isOwnFile(name)) continue;
        std::rename((folder + name).c_str(), (folder + WebManager::encodeFilename(url)).c_str());
    }
}

// Writes `crashLogMessage` to the crash log when the response arrives.
void TournamentContent::downloadTheme(const std::string& url, int maxAge, const char* breadcrumb,
                                      std::function<void()> onPicture) {
    const auto leaveTrace = [breadcrumb](const QbResponse&) {
        if (breadcrumb) GameHelper::getInstance()->printCrashlyticsLog(breadcrumb);
    };
    const auto report = [url, onPicture = std::move(onPicture)](const auto&) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GameController", " THEME DOWNLOADED FOR : %s ",
                                            url.c_str());
        if (onPicture) onPicture();
    };
    downloads_.downloadPicture({.url = url, .ttl = static_cast<std::uint64_t>(maxAge), .callback = leaveTrace}, report);
}

void TournamentContent::onTournamentBackgroundRecieved() {
    for (const std::string& url : config_.getThemeImageUrlVector()) {
        downloadTheme(url, lifetimes::kDay, "GameController::onQuestionURLReceieved");
    }
}

void TournamentContent::downloadTournamentAssets(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) {
        tournamentAssetReady_[url] = false;
        downloadTheme(url, kAssetAge, "GameController::downloadTournamentAssets",
                      [this, url] { tournamentAssetReady_[url] = true; });
    }
}

void TournamentContent::downloadFilesFromGameConfig(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) {
        tournamentAssetReady_[url] = false;
        downloads_.fetchAhead(url, kAssetAge);
    }
}

void TournamentContent::downloadImageWithUrl(const std::string& url) { downloadTheme(url, lifetimes::kDay); }

void TournamentContent::deleteFileWithUrls(const std::vector<std::string>& names) {
    for (const std::string& name : names) WebManager::getInstance()->deleteFile(name);
}

std::optional<bool> TournamentContent::tournamentAssetReady(const std::string& url) const {
    const auto found = tournamentAssetReady_.find(url);
    return found == tournamentAssetReady_.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace roles
