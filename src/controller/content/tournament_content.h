#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "controller/content/tournament_customization.h"
#include "controller/role.h"

struct ContentDownloadStruct;
namespace quobi {
class Worker;
}

namespace roles {

// Downloads the content of tournaments. The descriptor of a tournament names the parts of an archive, which are
// downloaded, joined and unpacked. Then each asset is moved into the download cache, under its URL. After an
// interruption, everything starts again from the descriptor, but the cache still has the parts that were downloaded.
// Also downloads the pictures and files that the configuration names. The archives are unpacked on a separate thread.
class TournamentContent : private Role {
public:
    explicit TournamentContent(const CommonRoles& commonRoles);
    ~TournamentContent();

    void OnContentDownloadReceived(const ContentDownloadStruct& content);
    // Returns the percentage of the archive parts that have been downloaded, or "101" if the tournament has no archive.
    // With `withJid`, puts "JID:tournament:" before the percentage, but not before 101. From 80 % on, each call also
    // requests the last parts of the archive, because they may still be missing.
    std::string getpercentageContentDownloaded(const std::string& tournamentId, bool withJid);

    void onTournamentBackgroundRecieved();  // downloads the theme pictures of the received configuration
    void downloadTournamentAssets(const std::vector<std::string>& urls);
    // Returns whether downloadTournamentAssets has downloaded a valid picture from the URL. Returns nullopt if the
    // configuration has not named the URL as an asset or a file.
    std::optional<bool> tournamentAssetReady(const std::string& url) const;

private:
    friend class ConfigLoader;  // downloads and deletes the files that the configuration names
    void downloadFilesFromGameConfig(const std::vector<std::string>& urls);
    void downloadImageWithUrl(const std::string& url);
    // Deletes files from the download cache by their URL, and other downloaded files by their name. Deletes each file
    // only once in a run of the program, because the configuration of each login names the same files.
    void deleteFileWithUrls(const std::vector<std::string>& urlsOrNames);

    void downloadThemePicture(const std::string& url, int maxAgeSeconds, const char* crashLogMessage = nullptr,
                              std::function<void()> onPicture = nullptr);

    void provideDownloadProgressToPages();
    void parseFileAndDownloadFunction(const std::string& fileName);
    const TournamentCustomizationStruct* getTournamentCustomization(const std::string& tournamentId) const;
    int downloadedPercentage(const std::string& tournamentId);
    bool unpackArchiveIfComplete(const std::string& tournamentId);
    void unzipFile(const std::string& path, const std::string& tournamentId);
    void unpackNextArchive();
    void deleteArchiveParts(const std::string& tournamentId) const;  // called if the archive cannot be unpacked
    void moveAssetsIntoCache(const std::string& tournamentId) const;

    std::map<std::string, TournamentCustomizationStruct> tournamentCustomizations_;
    std::map<std::string, bool> isAssetReadyByUrl_;
    std::set<std::string> deletedFiles_;  // the URLs and names that deleteFileWithUrls() has received
    // The paths of the archives by tournament id. One archive is being unpacked, the others wait.
    std::map<std::string, std::string> archivePathsToUnpack_;
    std::unique_ptr<quobi::Worker> unpackWorker_;
};

}  // namespace roles
