/*
 * Sends the device token in one set query, provided the task has not started yet.
 */
#include "session/spare/set_device_token_task.h"

namespace buzz {

XmppResult SetDeviceTokenTask::SendSetDeviceToken(const std::string& token) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_SET, JID_EMPTY, {{"token", token}});
    return RESULT_OK;
}

}  // namespace buzz
