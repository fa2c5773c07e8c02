/*
 * Downloads two text files into the writable folder and looks up legends in one of them. The
 * settings store the version of each file under the file's own name, and a download is skipped
 * while that version matches and the file has content. Legends are parsed at the first lookup and
 * then kept in memory, so a file that arrives later has no effect on a list that is already
 * filled.
 */
#include "controller/content/fact_and_legend_files.h"

#include <algorithm>

#include "controller/role_includes.h"
#include "engine/device/files.h"
#include "platform/device/game_helper.h"
#include "platform/text/split_text.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"

namespace roles {
namespace {

constexpr char kNoVersion[] = "-1";  // the version of a file that must be downloaded again each time

}  // namespace

bool FactAndLegendFiles::checkIfMD5IsSame(const std::string& versionTag, const std::string& fileName) {
    // Other file names count as up to date, which makes downloadFileFrom() ignore them.
    if (fileName != keys::kFactsFile && fileName != keys::kLegendsFile) return true;
    return versionTag != kNoVersion && engine::settings().getText(fileName) == versionTag &&
           !getDataFromFile(fileName).empty();  // a power failure can leave an empty file, which is downloaded again
}

void FactAndLegendFiles::downloadFileFrom(const std::string& url, const std::string& fileName,
                                          const std::string& versionTag) {
    if (checkIfMD5IsSame(versionTag, fileName)) return;
    // Captures copies, because the reply may arrive after downloadFileFrom() has returned and its
    // arguments are gone.
    const auto saveFile = [fileName, versionTag](const quobi::QbResponse& response) {
        if (!Downloads::hasBody(response)) return;
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "GameController", "Received callback");
        // The version is stored only after the file has been saved. If saving fails, the old
        // version stays in the settings, so a later call with the new one downloads again.
        if (Downloads::saveFileToDisk(fileName, response.data->c_str())) {
            engine::settings().setText(fileName, versionTag);
        }
    };
    // With a lifetime of 0, the file comes from the server and not from the download cache.
    downloads_.getWebPage({.url = url, .query = versionTag, .ttl = 0, .callback = saveFile});
}

std::vector<std::string> FactAndLegendFiles::getDataFromFile(const std::string& fileName) {
    const std::string bytes = engine::readFile(engine::writableFolder() + fileName);
    std::vector<std::string> lines = quobi::splitText(bytes.c_str(), "\n");
    std::erase(lines, "");
    return lines;
}

void FactAndLegendFiles::loadLegends() {
    const auto logBreadcrumb = [](const quobi::QbResponse&) {
        GameHelper::getInstance()->printCrashlyticsLog("GameController::onQuestionURLReceieved");
    };
    for (const std::string& line : getDataFromFile(keys::kLegendsFile)) {
        std::vector<std::string> parts = quobi::splitText(line, "::");
        // Makes the three accesses below valid for every line. A line with two parts gets empty
        // details, and a fourth part is dropped.
        parts.resize(3);
        const LegendStruct legend{.pictureUrl = parts[1], .details = parts[2], .name = parts[0]};
        if (legend.name.empty() || legend.pictureUrl.empty()) continue;
        // The picture is requested ahead of its use, to have it in the download cache; the
        // callback ignores the response and just writes a log entry.
        downloads_.getWebPage({.url = legend.pictureUrl, .ttl = lifetimes::kHalfYear, .callback = logBreadcrumb});
        legends_.push_back(legend);
    }
}

LegendStruct FactAndLegendFiles::getLegendInfoFor(const std::string& name) {
    // While no legend could be loaded, each call reads the file again, so legends appear once the
    // download is complete.
    if (legends_.empty()) loadLegends();
    if (legends_.empty()) return {.status = "Not Found"};
    // If a name occurs twice in the file, the earlier line wins.
    const auto legend = std::ranges::find(legends_, name, &LegendStruct::name);
    return legend == legends_.end() ? LegendStruct() : *legend;
}

}  // namespace roles
