#include "platform/web/external_urls.h"

#include "engine/device/links.h"
#include "platform/deployment_config.h"
#include "platform/log.h"
#include "platform/text/lower_case.h"

namespace quobi {
namespace {

// Returns the host and the port of a web URL in lower case. Browsers treat a backslash as a slash. The text before an
// "@" is a user name, even if it looks like a host.
std::string serverOf(std::string_view url) {
    url.remove_prefix(url.find("//") + 2);
    url = url.substr(0, url.find_first_of("/\\?#"));
    return toLowerCase(std::string(url.substr(url.rfind('@') + 1)));
}

std::string withoutPort(const std::string& server, std::string_view port) {
    return server.ends_with(port) ? server.substr(0, server.size() - port.size()) : server;
}

}  // namespace

bool openExternally(std::string_view url) {
    if (isWebUrl(url) || engine::schemeOf(url) == "market") return engine::openLink(url);
    Log::getInstance()->writeLog(Log::Error, "Links",
                                 "not opened: an address that is neither the web's nor the store's");
    return false;
}

std::string hostOfSecureUrl(std::string_view url) {
    if (!isWebUrl(url)) return "";
    const std::string server = serverOf(url);
    if (engine::schemeOf(url) == "https") return server.substr(0, server.find(':'));
    return server.starts_with("127.0.0.1:") ? server : "";
}

bool isHttpsVersionOf(std::string_view url, std::string_view httpUrl) {
    if (!isWebUrl(url) || !isWebUrl(httpUrl)) return false;
    if (engine::schemeOf(url) != "https" || engine::schemeOf(httpUrl) != "http") return false;
    return withoutPort(serverOf(url), ":443") == withoutPort(serverOf(httpUrl), ":80");
}

std::string urlThatClosesPage() { return deploymentConfig().text("pages", "finish"); }

}  // namespace quobi
