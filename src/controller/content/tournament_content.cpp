/*
 * Takes a tournament from its descriptor to assets in the download cache, and tells web pages how
 * far the download is. A descriptor is saved, parsed and stored in tournamentCustomizations_, then
 * its archive parts are requested. Each part that arrives triggers unpackArchiveIfComplete(),
 * which joins the parts once none is missing and queues the archive for the worker thread. Back on
 * the main thread, the assets are moved into the cache, or the parts are deleted after a failure.
 * The later steps read tournamentCustomizations_ with at(), so an entry must exist before they run
 * and must not be removed. Theme pictures and configured files take a separate path, by URL.
 */
#include "controller/content/tournament_content.h"

#include <chrono>
#include <future>

#include "controller/base/game_pages.h"
#include "controller/role_includes.h"
#include "engine/device/files.h"
#include "platform/device/game_helper.h"
#include "platform/files/join_splitted_file.h"
#include "platform/files/writable_files.h"
#include "platform/files/zip_extraction.h"
#include "platform/threads/worker.h"
#include "platform/web/external_urls.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "protocol/account/content.h"

using quobi::QbResponse;
using quobi::WebManager;

namespace roles {
namespace {

constexpr int kDescriptorMaxAge = lifetimes::kWeek;
constexpr int kArchivePartMaxAge = lifetimes::kFiveDays;
constexpr int kAssetMaxAge = lifetimes::kTwoMonths;
constexpr int kUnpackedAssetMaxAge = lifetimes::kMonth;  // renewed by each login while the player is registered

// The download progress of an archive, in percent. kNoArchive means that the tournament has no archive.
constexpr int kNearlyComplete = 80;
constexpr int kComplete = 100;
// Lies above kComplete, so the test for exactly 100 in unpackArchiveIfComplete() fails for a
// tournament without parts.
constexpr int kNoArchive = 101;

constexpr std::chrono::seconds kPageRequestTimeout(2);

// The archive of a tournament gets the file name that the download cache would use for the tournament's id. Returns
// whether another download could have the same file name. Other downloads are stored under their URL, which contains a
// slash, or under a name that ends with ".ini".
bool isNameOfOtherDownload(const std::string& tournamentId) {
    // For example, "cup7" is accepted as an id, but "a/b" and "cup.ini" are not.
    return tournamentId.find('/') != std::string::npos || tournamentId.ends_with(".ini");
}

}  // namespace

TournamentContent::TournamentContent(const CommonRoles& commonRoles) : Role(commonRoles) {
    provideDownloadProgressToPages();
}

// The registered function leads back to this object, so its registration must end here.
TournamentContent::~TournamentContent() { GameHelper::getInstance()->setDownloadProgressProvider(nullptr); }

// Registers the function that tells web pages the download progress. Java may call it on any thread, which then waits
// for the main thread. The wait has a timeout, because the main thread may be paused. Only the game's own pages receive
// the player's JID.
void TournamentContent::provideDownloadProgressToPages() {
    using Answer = std::promise<std::string>;
    auto work = mainThread_.bindToOwner([this](const std::string& tournamentId, Answer& answer) {
        const bool withJid = isGamePage(screen_.factory().currentPageUrl().value_or(""), config_.configValues());
        answer.set_value(getpercentageContentDownloaded(tournamentId, withJid));
    });
    GameHelper::getInstance()->setDownloadProgressProvider([work](const std::string& tournamentId) {
        // Shared with the task, because the task may still run after the waiting thread has timed
        // out and returned. The local copy also keeps the promise alive during the wait, so a task
        // that is dropped leads to "0" and not to a broken promise exception.
        const auto answer = std::make_shared<Answer>();
        std::future<std::string> text = answer->get_future();
        auto ask = [work = work, tournamentId, answer]() mutable { work(tournamentId, *answer); };
        // On the main thread, a posted task could not run while this function waits for it, so the
        // task is called directly.
        if (engine::isMainThread()) {
            ask();
        } else {
            engine::performOnMainThread(std::move(ask));
        }
        return text.wait_for(kPageRequestTimeout) == std::future_status::ready ? text.get() : "0";
    });
}

void TournamentContent::OnContentDownloadReceived(const ContentDownloadStruct& content) {
    for (const ContentInfo& entry : content.contents) {
        const std::string fileName = entry.tid + ".txt";
        // The tid becomes part of a path in the writable folder, so an entry whose name fails this
        // check is skipped. The other entries are still processed.
        if (!Downloads::isFileNameWithoutPath(fileName)) continue;
        const auto saveDescriptor = [this, fileName](const QbResponse& response) {
            // parseFileAndDownloadFunction() reads the descriptor from the disk, so it may run
            // only after the file has been saved.
            if (Downloads::hasBody(response) && Downloads::saveFileToDisk(fileName, response.data->c_str())) {
                parseFileAndDownloadFunction(fileName);
            }
        };
        downloads_.getWebPage({.url = entry.url, .ttl = kDescriptorMaxAge, .callback = saveDescriptor});
    }
}

void TournamentContent::parseFileAndDownloadFunction(const std::string& fileName) {
    const auto json = engine::tryReadFile(engine::writableFolder() + fileName);
    if (!json) return quobi::logLine("GameController", "File read fail");
    const TournamentCustomizationStruct tournament = parseTournamentDescriptor(*json);
    const std::string& id = tournament.tournament_id;
    if (isNameOfOtherDownload(id)) return quobi::logLine("GameController", "A tournament's id names another file");
    // Must precede unpackArchiveIfComplete(), which finds the part URLs through this map.
    tournamentCustomizations_[id] = tournament;
    // If an earlier run has already loaded every part, the archive is unpacked without new
    // requests.
    if (unpackArchiveIfComplete(id)) return;

    const auto onPartDownloaded = [this, id](const QbResponse& response) {
        // The parts may arrive in any order, because each response checks the whole archive again.
        // The responses before the last missing part have no effect here.
        if (Downloads::hasBody(response)) unpackArchiveIfComplete(id);
    };
    for (const std::string& url : tournament.downloadUrls) {
        downloads_.getWebPage({.url = url, .tag = id, .ttl = kArchivePartMaxAge, .callback = onPartDownloaded});
    }
}

const TournamentCustomizationStruct* TournamentContent::getTournamentCustomization(
    const std::string& tournamentId) const {
    const auto found = tournamentCustomizations_.find(tournamentId);
    return found == tournamentCustomizations_.end() ? nullptr : &found->second;
}

int TournamentContent::downloadedPercentage(const std::string& tournamentId) {
    const TournamentCustomizationStruct* tournament = getTournamentCustomization(tournamentId);
    if (!tournament) return 0;
    const std::vector<std::string>& partUrls = tournament->downloadUrls;
    if (partUrls.empty()) return kNoArchive;

    WebManager& web = *WebManager::getInstance();
    std::size_t present = 0;
    int percentage = 0;
    for (const std::string& url : partUrls) {
        if (web.isFileExist(url)) ++present;
        // Counts the parts found so far against the whole list and rounds down, so 100 needs every
        // part. With five parts of which the last is missing, the values are 20, 40, 60, 80 and
        // 80, so the fourth and the fifth part are requested. With three parts of which one is
        // missing, the value ends at 66 and nothing is requested.
        percentage = static_cast<int>(present * kComplete / partUrls.size());
        if (percentage >= kNearlyComplete) downloads_.prefetch(url, kArchivePartMaxAge);
    }
    return percentage;
}

std::string TournamentContent::getpercentageContentDownloaded(const std::string& tournamentId, bool withJid) {
    const int percentage = downloadedPercentage(tournamentId);
    const std::string number = std::to_string(percentage);
    // Without the player's own data there is no JID to put in front, so the plain number is
    // returned.
    if (!withJid || !me_.getMineInfo() || percentage == kNoArchive) return number;
    return me_.myJid() + ":" + tournamentId + ":" + number;
}

bool TournamentContent::unpackArchiveIfComplete(const std::string& tournamentId) {
    if (downloadedPercentage(tournamentId) != kComplete) return false;
    // The archive is already waiting or being unpacked. Joining it again could overwrite the file
    // that the worker is reading.
    if (archivePathsToUnpack_.contains(tournamentId)) return true;
    // Refers to the parameter tournamentId by reference, so it must not be called after this
    // function has returned.
    const auto unpack = [&](bool joined, const std::string& path) {
        if (joined) unzipFile(path, tournamentId);
    };
    // at() finds the entry, because downloadedPercentage() returns 0 for an unknown tournament.
    quobi::JoinSplittedFile::getInstance()->joinWebPages(tournamentCustomizations_.at(tournamentId).downloadUrls,
                                                         tournamentId, unpack);
    return true;
}

// Unpacks one archive at a time, because two archives may contain the same file name. The next archive waits until the
// assets of this one have been renamed.
void TournamentContent::unzipFile(const std::string& path, const std::string& tournamentId) {
    // The entry stays in the map until its assets are moved, so a size of 1 means that no other
    // archive is in work.
    archivePathsToUnpack_.emplace(tournamentId, path);
    if (archivePathsToUnpack_.size() == 1) unpackNextArchive();
}

void TournamentContent::unpackNextArchive() {
    if (archivePathsToUnpack_.empty()) return;
    // Copies the id and the path, because the entry is erased while they may still be needed. The
    // map is sorted by id, so the smallest id comes next, not the oldest entry.
    const auto [tournamentId, path] = *archivePathsToUnpack_.begin();
    const auto finish = mainThread_.bindToOwner([this, tournamentId = tournamentId](bool unpacked, const std::string&) {
        if (unpacked) {
            moveAssetsIntoCache(tournamentId);
        } else {
            deleteArchiveParts(tournamentId);
        }
        // Erases by id, because an archive with a smaller id may have been added in front
        // meanwhile. This must happen before unpackNextArchive(), which would otherwise start the
        // same archive again.
        archivePathsToUnpack_.erase(tournamentId);
        unpackNextArchive();
    });
    if (!unpackWorker_) unpackWorker_ = std::make_unique<quobi::Worker>();
    unpackWorker_->post([path = path, finish] { quobi::extractZip(path, finish); });
}

// Deletes the parts of an archive that could not be unpacked. They may belong to two versions of the archive, if the
// server replaced it between two downloads.
void TournamentContent::deleteArchiveParts(const std::string& tournamentId) const {
    // Without its parts, the archive no longer counts as complete. The next descriptor therefore
    // requests them again instead of joining the same unusable files.
    for (const std::string& url : tournamentCustomizations_.at(tournamentId).downloadUrls) {
        WebManager::getInstance()->deleteFileWithUrl(url);
    }
}

void TournamentContent::moveAssetsIntoCache(const std::string& tournamentId) const {
    const std::string folder = engine::writableFolder();
    for (const auto& [url, name] : tournamentCustomizations_.at(tournamentId).assetFileByUrl) {
        // The names come from the descriptor and are appended to the writable folder. An asset
        // that fails a check is left out, and the others are still moved.
        if (!Downloads::isFileNameWithoutPath(name) || quobi::isReservedFileName(name)) continue;
        WebManager::getInstance()->addFile(url, folder + name, kUnpackedAssetMaxAge);
    }
}

// Writes `crashLogMessage` to the crash log when the response arrives.
void TournamentContent::downloadThemePicture(const std::string& url, int maxAgeSeconds, const char* crashLogMessage,
                                             std::function<void()> onPicture) {
    // Keeps only the pointer until the response arrives, so the message must live that long. The
    // callers pass string literals or null.
    const auto logBreadcrumb = [crashLogMessage](const QbResponse&) {
        if (crashLogMessage) GameHelper::getInstance()->printCrashlyticsLog(crashLogMessage);
    };
    const auto report = [url, onPicture = std::move(onPicture)](const auto&) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GameController", " THEME DOWNLOADED FOR : %s ",
                                            url.c_str());
        if (onPicture) onPicture();
    };
    // The age must not be negative, because the cast would turn -1 into a huge lifetime.
    downloads_.downloadPicture(
        {.url = url, .ttl = static_cast<std::uint64_t>(maxAgeSeconds), .callback = logBreadcrumb}, report);
}

void TournamentContent::onTournamentBackgroundRecieved() {
    for (const std::string& url : config_.getThemeImageUrlVector()) {
        downloadThemePicture(url, lifetimes::kDay, "GameController::onQuestionURLReceieved");
    }
}

void TournamentContent::downloadTournamentAssets(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) {
        // Set before the request, so that it cannot overwrite a true from a picture that is
        // delivered at once. A repeated call resets a ready asset to false until its picture is
        // delivered again.
        isAssetReadyByUrl_[url] = false;
        downloadThemePicture(url, kAssetMaxAge, "GameController::downloadTournamentAssets",
                             [this, url] { isAssetReadyByUrl_[url] = true; });
    }
}

void TournamentContent::downloadFilesFromGameConfig(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) {
        // Makes the URL known to tournamentAssetReady(). Nothing here sets it to true later, since
        // the prefetch has no callback.
        isAssetReadyByUrl_[url] = false;
        downloads_.prefetch(url, kAssetMaxAge);
    }
}

void TournamentContent::downloadImageWithUrl(const std::string& url) { downloadThemePicture(url, kAssetMaxAge); }

void TournamentContent::deleteFileWithUrls(const std::vector<std::string>& urlsOrNames) {
    for (const std::string& each : urlsOrNames) {
        // The name is recorded before the deletion, so a deletion that fails is not tried again
        // either.
        if (!deletedFiles_.insert(each).second) continue;
        if (quobi::isWebUrl(each)) {
            WebManager::getInstance()->deleteFileWithUrl(each);
        } else {
            WebManager::getInstance()->deleteFile(each);
        }
    }
}

std::optional<bool> TournamentContent::tournamentAssetReady(const std::string& url) const {
    // Uses find(), so that asking about an unknown URL does not add it as an asset that is not
    // ready.
    const auto found = isAssetReadyByUrl_.find(url);
    return found == isAssetReadyByUrl_.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace roles
