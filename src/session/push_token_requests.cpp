/*
 * Fills in the request that gives the server a push token, allowed only before the task starts.
 */
#include "session/push_token_requests.h"

namespace buzz {

XmppResult SetPushTokenTask::SendSetPushToken(const std::string& token) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_SET, JID_EMPTY, {{"token", token}, {"platform", "android_gcm"}});
    return RESULT_OK;
}

}  // namespace buzz
