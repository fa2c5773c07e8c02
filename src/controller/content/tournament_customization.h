#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The content of a tournament's descriptor file.
struct TournamentCustomizationStruct {
    std::map<std::string, std::string> assetFileByUrl;  // file name in the archive, by the URL of the asset
    std::vector<std::string> downloadUrls;              // URLs of the parts of the archive, in their order
    std::vector<std::string> assetUrls;
    std::string tournament_id;

    // The following fields are unused so far, but kept for later features.
    std::string baseurl;
    std::string remove_after_timestamp;
    std::string clouds_image_url;
    std::string clouds_impressions_url;
    std::string gameplay_background_url;
    std::string superfast_image;
    std::string superfast_impressions_url;
    std::string mini_leaderboard_answer_title;
};

// Fields that are missing or have another type stay empty. If the text is not valid JSON, all fields are empty.
TournamentCustomizationStruct parseTournamentDescriptor(std::string_view json);
