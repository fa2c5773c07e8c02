/*
 * Decides whether a packet's sender may speak for the game, and holds the one shared context with
 * the client and the domains.
 */
#include "protocol/login_context.h"

#include <algorithm>

#include "xmpp/constants.h"

namespace buzz {

bool LoginContext::IsFromGame(const XmlElement& iq, MessageSubject subject) const {
    if (iq.Attr(QN_FROM).empty()) return true;  // A message without a sender comes from the login server.
    const Jid from(iq.Attr(QN_FROM));
    if (!from.IsValid()) return false;
    if (from.BareEquals(client->jid()) || from.BareEquals(client->engine()->GetUser())) return true;
    // The domain is wrapped in a JID without node and resource, so that it can be compared with
    // the list entries.
    const auto is_in = [domain = Jid({}, from.domain(), {})](const std::vector<Jid>& domains) {
        return std::ranges::find(domains, domain) != domains.end();
    };
    if (from.node().empty()) return is_in(game_domains) || is_in(login_domains);
    // An address with a node must be in a game domain. If it also has a resource, it is accepted
    // only for the subject Game.
    return is_in(game_domains) && (subject == MessageSubject::Game || from.resource().empty());
}

LoginContext& login_context() {
    static LoginContext context;
    return context;
}

}  // namespace buzz
