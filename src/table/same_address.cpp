#include "table/same_address.h"

#include "talk/jid.h"

bool sameAddress(const std::string& one, const std::string& other) {
    if (one.empty() || other.empty()) return false;
    if (one == other) return true;
    const buzz::Jid jid(one);
    return jid.IsValid() && jid.BareEquals(buzz::Jid(other));
}
