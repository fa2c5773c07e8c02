#include "platform/web/external_urls.h"

#include "engine/device/links.h"
#include "platform/deployment_config.h"
#include "platform/log.h"
#include "platform/text/lower_case.h"

namespace quobi {

bool openExternally(std::string_view url) {
    if (isWebUrl(url) || engine::schemeOf(url) == "market") return engine::openLink(url);
    Log::getInstance()->writeLog(Log::Error, "Links",
                                 "not opened: an address that is neither the web's nor the store's");
    return false;
}

std::string hostOfSecureUrl(std::string_view url) {
    std::string text = toLowerCase(std::string(url));
    const bool isSecure = text.starts_with("https://");
    if (!isSecure && !text.starts_with("http://")) return "";
    text.erase(0, text.find("//") + 2);
    // Browsers treat a backslash as a slash. The text before an "@" is a user name, even if it looks like a host.
    text = text.substr(0, text.find_first_of("/\\?#"));
    text.erase(0, text.rfind('@') + 1);
    if (isSecure) return text.substr(0, text.find(':'));
    return text.starts_with("127.0.0.1:") ? text : "";
}

std::string urlThatClosesPage() { return deploymentConfig().text("pages", "finish"); }

}  // namespace quobi
