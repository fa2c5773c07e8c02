/*
 * Guards the calls of the sign-in plug-in and logs login results; the constructor loads the
 * plug-in, and the check here does not try to load it again.
 */
#include "sdk/google_sign_in_handler.h"

#include "platform/log_line.h"

bool GoogleSignInHandler::isPluginLoaded(const char* messageIfMissing) const {
    if (!plugin_) quobi::logLine(logTag_, messageIfMissing);
    return bool(plugin_);
}

// Logs nothing for LoggedIn. Codes that are not about a login must be handled by the caller first,
// or they are logged as unknown.
void GoogleSignInHandler::logLoginResult(int resultCode) const {
    auto& log = *quobi::Log::getInstance();
    if (resultCode == LoginFailed) {
        log.writeLog(quobi::Log::Error, logTag_, "Login Failed !!");
    } else if (resultCode == LoggedOut) {
        log.writeLog(quobi::Log::Debug, logTag_, "Successfully logged out !!");
    } else if (resultCode != LoggedIn) {
        log.writeLog(quobi::Log::Debug, logTag_, "Unknown code received. Analyze UserActionResultCode: %d", resultCode);
    }
}
