#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// What the descriptor file of a tournament says: how the tournament looks, and where its assets come from.
struct TournamentCustomizationStruct {
    std::map<std::string, std::string> assetFileByUrl;  // the name that an asset has in the archive
    std::vector<std::string> downloadUrls;              // the pieces of the archive, in their order
    std::vector<std::string> assetUrls;
    std::string baseurl;
    std::string remove_after_timestamp;
    std::string tournament_id;
    std::string clouds_image_url;
    std::string clouds_impressions_url;
    std::string gameplay_background_url;
    std::string superfast_image;
    std::string superfast_impressions_url;
    std::string mini_leaderboard_answer_title;
};

// What is missing or of another type stays empty; so does everything when the text is no JSON.
TournamentCustomizationStruct readTournamentDescriptor(std::string_view json);
