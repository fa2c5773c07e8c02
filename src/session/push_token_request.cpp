#include "session/push_token_request.h"

namespace buzz {

XmppResult SetPushTokenTask::SendSetPushToken(const std::string& token) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_SET, JID_EMPTY, {{"token", token}, {"platform", "android_gcm"}});
    return RESULT_OK;
}

std::string SetPushTokenTask::NextId() {
    static int next = 0;  // The counter is never reset, so each id is unique.
    return "SetPushTokenTask" + std::to_string(next++);
}

}  // namespace buzz
