#include "protocol/task_session.h"

#include <algorithm>

#include "xmpp/constants.h"

namespace buzz {

bool TaskSession::IsFromPlayer(const XmlElement& iq) const {
    const Jid from(iq.Attr(QN_FROM));
    const Jid domain({}, from.domain(), {});
    const bool lives_with_players =
        std::find(player_domains.begin(), player_domains.end(), domain) != player_domains.end();
    return !from.node().empty() && lives_with_players && domain != game_server && !from.BareEquals(client->jid()) &&
           !from.BareEquals(client->engine()->GetUser());
}

TaskSession& task_session() {
    static TaskSession session;
    return session;
}

}  // namespace buzz
