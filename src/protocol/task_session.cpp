/*
 * Decides whose messages the tasks of a login may handle, and provides the one session that they
 * share.
 */
#include "protocol/task_session.h"

#include <algorithm>

#include "xmpp/constants.h"

namespace buzz {

bool TaskSession::IsFromGame(const XmlElement& iq, Subject subject) const {
    if (iq.Attr(QN_FROM).empty()) return true;  // A message without a sender comes from the login server.
    const Jid from(iq.Attr(QN_FROM));
    if (!from.IsValid()) return false;
    if (from.BareEquals(client->jid()) || from.BareEquals(client->engine()->GetUser())) return true;
    // Compares JIDs that consist of a domain only, so a list entry with a user name or resource
    // would never match.
    const auto is_in = [domain = Jid({}, from.domain(), {})](const std::vector<Jid>& domains) {
        return std::ranges::find(domains, domain) != domains.end();
    };
    if (from.node().empty()) return is_in(game_domains) || is_in(login_domains);
    // A user name in a login domain fails here. For Subject::Account, a table's bare JID passes,
    // but the same JID with a resource does not.
    return is_in(game_domains) && (subject == Subject::Game || from.resource().empty());
}

TaskSession& task_session() {
    static TaskSession session;
    return session;
}

}  // namespace buzz
