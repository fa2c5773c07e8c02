/*
 * Fetches the list of games, and listens for the requests that players send each other and for the
 * answers. Each DeliverRecord() reads the query element and emits what it finds as a signal before
 * it returns.
 */
#include "session/spare/game_request_tasks.h"

#include "xmpp/spare/constants.h"

namespace buzz {

XmppResult GetGamesListTask::GetGamesList(const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_GET, to);
    return RESULT_OK;
}

void GetGamesListTask::DeliverRecord(bool ok, const XmlElement& iq) {
    if (!ok) return SignalError(ErrorText(iq, "Error occurred while retrieving games list"));
    // An accepted reply without a query emits no signal at all, while a query without games gives
    // an empty list.
    if (!iq.FirstNamed(query_name_)) return;
    SignalGamesList(ReadAllNamed(QueryElement(iq), "game", [](const XmlElement& game) -> GamesListItemStruct {
        return {
            .fb_id = game.TextNamed("fb_id"),
            .jabber_id = game.TextNamed("jabber_id"),
            .name = game.TextNamed("name"),
            .game_id = game.Attr({"", "gameid"}),
            .game_name = game.Attr(QN_NAME),
            .state = game.TextNamed("state"),
            .time = game.TextNamed("time"),
            .dealer = game.FirstNamed("dealer") != nullptr,
            .baazi = game.FirstNamed("baazi") != nullptr,
        };
    }));
}

void GameRequestListenerTask::DeliverRecord(const XmlElement& iq) {
    if (iq.Attr(QN_TYPE) != STR_SET) return;
    const XmlElement& query = QueryElement(iq);
    // The last two arguments are pointers turned into bool, so an element counts as true by its
    // presence, whatever its text.
    SignalGameRequest(query.TextNamed("game"), query.TextNamed("gameid"), query.TextNamed("player"),
                      query.FirstNamed("dealer"), query.FirstNamed("baazi"));
}

void GameRequestResponseListenerTask::DeliverRecord(const XmlElement& iq) {
    if (iq.Attr(QN_TYPE) != STR_SET) return;
    const XmlElement& query = QueryElement(iq);
    // The three texts count only together. If gameid is missing, game and player are emitted as
    // empty too, but the signal still goes out with accept and baazi.
    const bool whole = query.FirstNamed("game") && query.FirstNamed("gameid") && query.FirstNamed("player");
    const auto text = [&](std::string_view name) { return whole ? query.TextNamed(name) : ""; };
    SignalGameRequestResponse(text("game"), text("gameid"), text("player"), query.FirstNamed("accept"),
                              query.FirstNamed("baazi"));
}

}  // namespace buzz
