/*
 * Checks that the sign-in plug-in is loaded before it is called, and logs how a login or logout
 * ended.
 */
#include "sdk/google_account.h"

#include "platform/log_line.h"

bool GoogleAccount::hasPluginOr(const char* problem) const {
    if (!plugin_) quobi::logLine(tag_, problem);
    return bool(plugin_);
}

void GoogleAccount::logResult(int code) const {
    auto& log = *quobi::Log::getInstance();
    if (code == LoginFailed) {
        log.writeLog(quobi::Log::Error, tag_, "Login Failed !!");
    } else if (code == LoggedOut) {
        log.writeLog(quobi::Log::Debug, tag_, "Successfully logged out !!");
    } else if (code != LoggedIn) {
        // A successful login writes nothing. The achievement codes 15 and 16 would end up here as
        // unknown.
        log.writeLog(quobi::Log::Debug, tag_, "Unknown code received. Analyze UserActionResultCode: %d", code);
    }
}
