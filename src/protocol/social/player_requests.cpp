/*
 * Fills in the player requests that need more than a fixed set of values, and turns the replies
 * into records. A request method starts its query with MakeQuery; the matching ExtractFromPacket
 * later reads the reply, with `ok` telling whether the request succeeded. The tasks treat failure
 * differently: some return only an error text, while others read the same elements in both cases.
 * No method stores anything in its task, so the record is the only result.
 */
#include "protocol/social/player_requests.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

YarvelPlayerStruct GetPlayerInfoTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    YarvelPlayerStruct player;
    if (ok) {
        // This assignment replaces the whole record, so it must come before the fields that are
        // set one by one below.
        player = buzz::ReadPlayer(query);
        player.name = query.TextNamed("name");
        player.level = query.TextNamed("level");
        player.money = query.TextNamed("money");
        player.nextXp = query.TextNamed("nextxp");
        player.favGenre = query.TextNamed("favgenre");
        player.title = query.TextNamed("title");
        player.maxChips = query.TextNamed("max_chips");
        player.trophy = query.TextNamed("trophy");
        player.achievements = buzz::TextsNamed(buzz::ChildNamed(query, "achievements"), "id");
    } else {
        player.error = ErrorText(iq, "Error retrieving leaderboard");
    }
    // Set after the branch, so that a failed reply also carries its sender and player ID, and so
    // that the assignment from ReadPlayer cannot overwrite them.
    player.sender = iq.Attr(buzz::QN_FROM);
    player.playerId = query.TextNamed("player");
    return player;
}

void GetVcardForIdNotifierTask::sendIds(const buzz::Jid& game_server, const std::vector<std::string>& ids) {
    XmlElement& query = MakeQuery(buzz::STR_GET, game_server);
    // Adds one element per ID, in the caller's order and with duplicates kept; an empty list
    // leaves the query without any.
    for (const std::string& id : ids) query.AddElement("fb_id", id);
}

// Ignores the success flag and reads both parts, so the receiver has to look at `error` itself.
VcardInfoForWebStruct GetVcardForIdNotifierTask::ExtractFromPacket(bool, const XmlElement& iq) {
    return {.vcards = buzz::TextsNamed(QueryElement(iq), "vcard"), .error = QueryElement(iq).TextNamed("error")};
}

void GetImageURLTask::GetImageURL(const buzz::Jid& game_server, const std::string& player) {
    const buzz::Jid jid(player);
    // Tests the text and not the parsed JID, because XMPP reads an address without "@" as a
    // domain. "42@host" is sent as domain "host" and fb_id "42"; plain "42" is sent as an empty
    // domain and fb_id "42".
    const bool has_domain = player.find('@') != std::string::npos;
    MakeQuery(buzz::STR_GET, game_server,
              {{"domain", has_domain ? jid.domain() : ""}, {"fb_id", has_domain ? jid.node() : player}});
}

ImageURLStruct GetImageURLTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error retrieving image url")};
    const XmlElement& query = QueryElement(iq);
    const std::string& domain = query.TextNamed("domain");
    // Reverses the split made in GetImageURL: fb_id "42" with domain "host" gives "42@host", and
    // with an empty domain just "42".
    return {
        .image = query.TextNamed("image"),
        .jid = query.TextNamed("fb_id") + (domain.empty() ? "" : "@" + domain),
    };
}

RelearningStruct RelearningNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    if (!ok) return {.error = query.TextNamed("error")};

    // Both flags are true for any text other than exactly "false", so "0" counts as true. Only
    // popup_visible is read with "false" as its fallback.
    RelearningStruct reply{
        .description = query.TextNamed("description"),
        .button_text = query.TextNamed("button_text"),
        .coins = query.TextNamed("coins"),
        .popup_text = query.TextNamed("popup_text"),
        .total_correct_change = query.TextNamed("total_correct_change"),
        .total_wrong_change = query.TextNamed("total_wrong_change"),
        .popup_visible = buzz::TextNamed(query, "popup_visible", "false") != "false",
        .coin_visible = query.TextNamed("coin_visible") != "false",
    };
    // The order of this table is the order of the rows in `stats`.
    static constexpr std::pair<std::string_view, const char*> kTotals[] = {
        {"total_seen", "All Time Questions"},
        {"total_wrong", "Incorrect Answers"},
        {"total_correct", "Correct Answers"},
    };
    for (const auto& [name, label] : kTotals) {
        // A total that is absent from the reply gets no row, whereas one that is present but empty
        // still gets its label.
        if (const XmlElement* const total = query.FirstNamed(name)) reply.stats.emplace_back(label, total->BodyText());
    }
    for (const XmlElement& data : query.ChildrenNamed("category_map_data")) {
        // An entry without a category is dropped; one without category_data is not checked for and
        // is still added.
        if (!data.FirstNamed("category")) continue;
        reply.category_map_data.emplace_back(data.TextNamed("category"), data.TextNamed("category_data"));
    }
    return reply;
}

}  // namespace game_tasks
