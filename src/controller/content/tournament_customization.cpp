/*
 * Turns the JSON descriptor of a tournament into a TournamentCustomizationStruct and tolerates bad
 * input instead of reporting it. Afterwards it filters the URLs of the archive parts and derives
 * the file names of the assets from their URLs.
 */
#include "controller/content/tournament_customization.h"

#include "platform/text/json_helper.h"
#include "platform/web/external_urls.h"

namespace {

// A missing member or one that is not an array gives an empty list. Elements of other types are
// dropped, so ["a", 5, "b"] becomes "a" and "b".
std::vector<std::string> readStringArray(const rapidjson::Value& object, const char* name) {
    std::vector<std::string> texts;
    const auto list = object.FindMember(name);
    if (list == object.MemberEnd() || !list->value.IsArray()) return texts;
    for (const rapidjson::Value& element : list->value.GetArray()) {
        if (element.IsString()) texts.emplace_back(element.GetString());
    }
    return texts;
}

}  // namespace

TournamentCustomizationStruct parseTournamentDescriptor(std::string_view json) {
    rapidjson::Document root;
    // The iterative parser keeps deeply nested input from exhausting the call stack. Parsing stops
    // after the root value, so text behind it is not an error.
    root.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseStopWhenDoneFlag>(json.data(), json.size());
    // The empty result names no parts, so the caller requests nothing.
    if (root.HasParseError() || !root.IsObject()) return {};

    TournamentCustomizationStruct tournament{
        .downloadUrls = readStringArray(root, "download_urls"),
        .assetUrls = readStringArray(root, "assets_url"),
        .tournament_id = quobi::readTextMember(root, "tournament_id"),
        .baseurl = quobi::readTextMember(root, "baseurl"),
        .remove_after_timestamp = quobi::readTextMember(root, "remove_after_timestamp"),
        .clouds_image_url = quobi::readTextMember(root, "clouds_image_url"),
        .clouds_impressions_url = quobi::readTextMember(root, "clouds_impressions_url"),
        .gameplay_background_url = quobi::readTextMember(root, "gameplay_background_url"),
        .superfast_image = quobi::readTextMember(root, "superfast_image"),
        .superfast_impressions_url = quobi::readTextMember(root, "superfast_impressions_url"),
        .mini_leaderboard_answer_title = quobi::readTextMember(root, "mini_leaderboard_answer_title"),
    };
    // Removes all texts that are not web URLs. The download cache also stores files under other keys. If such a text
    // were one of those keys, the game would read or delete that file as a part of the archive.
    std::erase_if(tournament.downloadUrls, [](const std::string& url) { return !quobi::isWebUrl(url); });
    for (const std::string& url : tournament.assetUrls) {
        const std::size_t slash = url.rfind('/');
        // "x/y/sky.png" gives the name "sky.png". A URL without a slash, or with one at its end,
        // has no file name and gets no entry.
        if (slash != std::string::npos && !url.ends_with('/')) tournament.assetFileByUrl[url] = url.substr(slash + 1);
    }
    return tournament;
}
