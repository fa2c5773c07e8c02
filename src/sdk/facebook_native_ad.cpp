/*
 * Builds a native ad by copying the members of the plug-in's JSON text into fields, or an error ad
 * that holds just a message.
 */
#include "sdk/facebook_native_ad.h"

#include "platform/text/json_helper.h"

namespace quobi {

FacebookNativeAd::FacebookNativeAd(bool isError, const std::string& json) : error(isError) {
    // An error ad keeps its other texts empty and its image sizes at 0, so users of the ad must
    // look at `error` first.
    if (isError) {
        errorMessage = json;
        return;
    }
    text = json;
    const rapidjson::Document ad = parseJson(json);
    // Builds three member names from one prefix: "icon" reads "iconUrl", "iconHeight" and
    // "iconWidth". The link stays empty.
    const auto readIcon = [&ad](const std::string& name) {
        return FbNativeAdIcon{"", readTextMember(ad, (name + "Url").c_str()),
                              readNumberMember(ad, (name + "Height").c_str()),
                              readNumberMember(ad, (name + "Width").c_str())};
    };
    adTag = readTextMember(ad, "adTag");
    adUnitId = readTextMember(ad, "adUnitId");
    title = readTextMember(ad, "title");
    callToAction = readTextMember(ad, "callToAction");
    body = readTextMember(ad, "adBody");
    socialContext = readTextMember(ad, "socialContext");
    subtitle = readTextMember(ad, "subTitle");
    rating = {readTextMember(ad, "ratingValue"), readTextMember(ad, "ratingScale")};
    icon = readIcon("icon");
    coverImage = readIcon("coverImage");
    adChoiceIcon = readIcon("adChoice");
    // Must come after readIcon, whose result replaces the whole struct and would clear the link
    // again.
    adChoiceIcon.link = readTextMember(ad, "adChoiceLink");
}

}  // namespace quobi
