/*
 * Matches addresses through a key that drops the resource if the text parses as a JID.
 */
#include "table/same_address.h"

#include "talk/jid.h"

bool sameAddress(const std::string& one, const std::string& other) {
    // Without this check, two empty texts would count as equal.
    if (one.empty() || other.empty()) return false;
    return one == other || addressKey(one) == addressKey(other);
}

std::string addressKey(const std::string& address) {
    const buzz::Jid jid(address);
    return jid.IsValid() ? jid.BareKey() : address;
}
