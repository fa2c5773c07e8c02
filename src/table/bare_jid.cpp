/*
 * Reduces JIDs to bare keys, so that texts differing only in the resource match.
 */
#include "table/bare_jid.h"

#include "talk/jid.h"

bool isSameBareJid(const std::string& first, const std::string& second) {
    if (first.empty() || second.empty()) return false;
    return first == second || bareJidKey(first) == bareJidKey(second);
}

std::string bareJidKey(const std::string& jidText) {
    const buzz::Jid jid(jidText);
    // Text that does not parse serves as its own key.
    return jid.IsValid() ? jid.BareLookupKey() : jidText;
}
