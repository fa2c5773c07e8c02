#include "sdk/session_facts.h"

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

SessionFacts& sessionFacts() {
    static SessionFacts facts;
    return facts;
}

}  // namespace quobi
