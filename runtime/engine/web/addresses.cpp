/*
 * Recognizes web addresses and resolves relative references with curl's URL parser.
 */
#include "engine/web/addresses.h"

#include <curl/curl.h>

#include <memory>

#include "engine/device/links.h"

namespace engine {

bool isWebAddress(std::string_view address) {
    const std::string scheme = schemeOf(address);
    return (scheme == "http" || scheme == "https") && address.substr(scheme.size()).starts_with("://");
}

std::string resolveAddress(const std::string& base, const std::string& reference) {
    if (!schemeOf(reference).empty()) return reference;
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    const auto goTo = [&](const std::string& part) {
        return curl_url_set(url.get(), CURLUPART_URL, part.c_str(), CURLU_ALLOW_SPACE) == CURLUE_OK;
    };
    char* whole = nullptr;
    // The order matters: curl resolves the second part against the first. The base "a/b.html" and
    // the reference "c.png" lead to "a/c.png". Any failure gives an empty string.
    if (!goTo(base) || !goTo(reference) || curl_url_get(url.get(), CURLUPART_URL, &whole, 0) != CURLUE_OK) return "";
    // curl allocated the string, so curl_free() must release it.
    const std::unique_ptr<char, decltype(&curl_free)> owned(whole, curl_free);
    return whole;
}

}  // namespace engine
