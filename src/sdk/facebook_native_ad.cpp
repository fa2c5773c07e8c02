#include "sdk/facebook_native_ad.h"

#include "platform/text/json_helper.h"

namespace quobi {

FacebookNativeAd::FacebookNativeAd(bool isError, const std::string& json) : error(isError) {
    if (isError) {
        errorMessage = json;
        return;
    }
    text = json;
    const rapidjson::Document ad = readJson(json);
    const auto readIcon = [&ad](const std::string& name) {
        return FbNativeAdIcon{"", jsonText(ad, (name + "Url").c_str()), jsonNumber(ad, (name + "Height").c_str()),
                              jsonNumber(ad, (name + "Width").c_str())};
    };
    adTag = jsonText(ad, "adTag");
    adUnitId = jsonText(ad, "adUnitId");
    title = jsonText(ad, "title");
    callToAction = jsonText(ad, "callToAction");
    body = jsonText(ad, "adBody");
    socialContext = jsonText(ad, "socialContext");
    subtitle = jsonText(ad, "subTitle");
    rating = {jsonText(ad, "ratingValue"), jsonText(ad, "ratingScale")};
    icon = readIcon("icon");
    coverImage = readIcon("coverImage");
    adChoice = readIcon("adChoice");
    adChoice.link = jsonText(ad, "adChoiceLink");
}

}  // namespace quobi
