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

// A native ad, which the game draws itself and shows in place of a question.
struct FacebookNativeAd {
    static constexpr char typeName[] = "FacebookNativeAd";  // unused so far

    // The argument `text` is the error message if `isError` is true. Otherwise it is the ad in JSON format.
    FacebookNativeAd(bool isError, const std::string& text);

    std::string text;
    std::string adTag;  // identifies the ad in calls of the Java plug-in
    bool error;
    std::string errorMessage;
    std::string adUnitId;  // unused so far
    std::string title;
    std::string callToAction;
    std::string body;
    std::string socialContext;
    std::string subtitle;
    Rating rating;
    FbNativeAdIcon icon;
    FbNativeAdIcon coverImage;
    FbNativeAdIcon adChoiceIcon;
};

}  // namespace quobi
