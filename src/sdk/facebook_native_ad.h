#pragma once

#include <string>

namespace quobi {

struct Rating {
    std::string value, scale;
};

struct FbNativeAdIcon {
    std::string link, url;
    int height = 0, width = 0;
};

// An ad that the game draws itself, in place of a question.
struct FacebookNativeAd {
    static constexpr char typeName[] = "FacebookNativeAd";

    // An error record keeps the text as its message; else the text is the ad as JSON.
    FacebookNativeAd(bool isError, const std::string& text);

    std::string text;
    std::string adTag;  // by which its network knows it
    bool error;
    std::string errorMessage;
    std::string adUnitId;
    std::string title;
    std::string callToAction;
    std::string body;
    std::string socialContext;
    std::string subtitle;
    Rating rating;
    FbNativeAdIcon icon;
    FbNativeAdIcon coverImage;
    FbNativeAdIcon adChoice;
};

}  // namespace quobi
