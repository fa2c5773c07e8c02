#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "controller/content/tournament_customization.h"
#include "controller/role.h"

struct ContentDownloadStruct;
namespace quobi {
class Worker;
}

namespace roles {

// What a tournament brings along. Its descriptor names the pieces of an archive, which are downloaded, joined and
// unpacked; each asset then gets the name under which the download cache looks for its address. Every trigger begins
// anew, and the cache answers for what is done. Also fetches the pictures and files that the configuration names.
// Archives are unpacked on a thread of its own, one at a time.
class TournamentContent : private Role {
public:
    explicit TournamentContent(const Basics& basics);
    ~TournamentContent();

    void OnContentDownloadReceived(const ContentDownloadStruct& content);
    // "101" for a tournament without pieces; `withJid` puts "own JID:tournament:" before any other number. From four
    // fifths on, asking also fetches the last pieces.
    std::string getpercentageContentDownloaded(const std::string& tournamentId, bool withJid);

    void onTournamentBackgroundRecieved();  // fetches the configuration's themes
    void downloadTournamentAssets(const std::vector<std::string>& urls);
    // Nothing for an address that the two lists above never named; true once an asset has proved to be a picture.
    std::optional<bool> tournamentAssetReady(const std::string& url) const;

private:
    friend class Configuring;  // the configuration names files to fetch and to delete
    void downloadFilesFromGameConfig(const std::vector<std::string>& urls);
    void downloadImageWithUrl(const std::string& url);
    void deleteFileWithUrls(const std::vector<std::string>& names);

    void downloadTheme(const std::string& url, int maxAge, const char* breadcrumb = nullptr,
                       std::function<void()> onPicture = nullptr);

    void answerWebPages();
    void parseFileAndDownloadFunction(const std::string& fileName);
    const TournamentCustomizationStruct* getTournamentCustomization(const std::string& tournamentId) const;
    int percentageOf(const std::string& tournamentId);
    bool joinIfComplete(const std::string& tournamentId);
    void unzipFile(const std::string& path, const std::string& tournamentId);
    void unpackNext();
    void discardPieces(const std::string& tournamentId) const;  // so that they are fetched anew
    void nameAssets(const std::string& tournamentId) const;

    std::map<std::string, TournamentCustomizationStruct> tournamentCustomizations_;
    std::map<std::string, bool> tournamentAssetReady_;
    std::map<std::string, std::string> unpacking_;  // archives by tournament: one is being unpacked, the others wait
    std::unique_ptr<quobi::Worker> unpacker_;
};

}  // namespace roles
