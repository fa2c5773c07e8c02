#include "platform/web/web_address.h"

#include "engine/device/links.h"
#include "platform/deployment.h"
#include "platform/log.h"
#include "platform/text/lower_case.h"

namespace quobi {

bool openOutside(std::string_view address) {
    if (isWebAddress(address) || engine::schemeOf(address) == "market") return engine::openLink(address);
    Log::getInstance()->writeLog(Log::Error, "Links",
                                 "not opened: an address that is neither the web's nor the store's");
    return false;
}

std::string secureHostOf(std::string_view address) {
    std::string text = lowerCase(std::string(address));
    const bool isSecure = text.starts_with("https://");
    if (!isSecure && !text.starts_with("http://")) return "";
    text.erase(0, text.find("//") + 2);
    // Browsers treat a backslash as a slash. The text before an "@" is a user name, even if it looks like a host.
    text = text.substr(0, text.find_first_of("/\\?#"));
    text.erase(0, text.rfind('@') + 1);
    if (isSecure) return text.substr(0, text.find(':'));
    return text.starts_with("127.0.0.1:") ? text : "";
}

std::string finishAddress() { return deployment().text("pages", "finish"); }

}  // namespace quobi
