#include "sdk/session_info.h"

namespace quobi {

const char* getLoginTypeValue(LoginType type) {
    switch (type) {
        case LoginType::Guest:
            return "guest";
        case LoginType::Facebook:
            return "facebook";
        case LoginType::Google:
            return "google";
        case LoginType::None:
            break;
    }
    return "none";
}

SessionInfo& sessionInfo() {
    static SessionInfo facts;
    return facts;
}

}  // namespace quobi
