#include "platform/web/web_address.h"

#include "engine/device/links.h"
#include "platform/deployment.h"
#include "platform/log.h"

namespace quobi {

bool openOutside(std::string_view address) {
    if (isWebAddress(address) || engine::schemeOf(address) == "market") return engine::openLink(address);
    Log::getInstance()->writeLog(Log::Error, "Links",
                                 "not opened: an address that is neither the web's nor the store's");
    return false;
}

std::string finishAddress() { return deployment().text("pages", "finish"); }

}  // namespace quobi
