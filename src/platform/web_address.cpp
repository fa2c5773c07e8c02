/*
 * Passes web and store addresses to engine::openLink() and refuses others with a log line, judging
 * them by their scheme alone.
 */
#include "platform/web_address.h"

#include <strings.h>

#include "engine/device/links.h"
#include "platform/deployment.h"
#include "platform/log.h"

namespace quobi {
namespace {

bool hasScheme(std::string_view address, std::string_view scheme) {
    return address.size() > scheme.size() && strncasecmp(address.data(), scheme.data(), scheme.size()) == 0;
}

}  // namespace

bool isWebAddress(std::string_view address) { return hasScheme(address, "http://") || hasScheme(address, "https://"); }

bool openOutside(std::string_view address) {
    if (isWebAddress(address) || hasScheme(address, "market://")) return engine::openLink(address);
    Log::getInstance()->writeLog(1, "Links", "not opened: an address that is neither the web's nor the store's");
    return false;
}

std::string finishAddress() { return deployment().text("pages", "finish"); }

}  // namespace quobi
