/*
 * Builds the queries that fetch the gift store and buy a gift, and turns replies and pushes into
 * plain structs. The request methods fill a query through MakeQuery, and ExtractFromPacket later
 * reads the answer, with `ok` choosing between parsed values and a failure result. All values stay
 * text, so costs and indexes are passed on exactly as received.
 */
#include "session/spare/gift_messages.h"

using buzz::XmlElement;

namespace talk_common {

void GetGiftStoreHashTask::GetGiftStoreHash(const buzz::Jid& to) { MakeQuery(buzz::STR_GET, to); }

std::optional<std::string> GetGiftStoreHashTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // A failed request gives an engaged optional with an empty text, whereas a successful reply
    // without a giftshash element gives nullopt.
    if (!ok) return "";
    const XmlElement* const hash = QueryElement(iq).FirstNamed("giftshash");
    return hash ? std::optional(hash->BodyText()) : std::nullopt;
}

void GetGiftStoreItemsTask::GetGiftStoreItems(const buzz::Jid& to, const std::string& hash) {
    MakeQuery(buzz::STR_GET, to);
    // The reply's own hash is not read. ExtractFromPacket copies this one into the store, so the
    // result carries the hash the caller asked with.
    hash_ = hash;
}

VirtualGiftStore GetGiftStoreItemsTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // After a failure even the hash is empty, not the requested one.
    if (!ok) return {};
    const auto read_gift = [](const XmlElement& gift) -> VirtualGift {
        return {.name = gift.TextNamed("name"), .cost = gift.TextNamed("cost"), .index = gift.TextNamed("index")};
    };
    const auto read_category = [&](const XmlElement& category) -> VirtualGiftCategory {
        // The type is an attribute without a namespace, while the fields of a gift are child
        // elements.
        return {.ctype = category.Attr({"", "ctype"}), .gifts = buzz::ReadAllNamed(category, "giftitem", read_gift)};
    };
    const XmlElement& query = QueryElement(iq);
    return {
        .count = query.TextNamed("count"),
        .url = query.TextNamed("url"),
        .hash = hash_,
        .categories = buzz::ReadAllNamed(query, "category", read_category),
    };
}

void BuyGiftItemTask::BuyGiftItem(const buzz::Jid& to, const GiftInfo& gift) {
    XmlElement& query = MakeQuery(buzz::STR_SET, to, {{"table_id", gift.table_id}});
    // Writes one element per recipient: three friends give three friend_id elements, followed by a
    // single index and cost.
    for (const std::string& id : gift.friend_ids) query.AddElement("friend_id", id);
    query.AddElement("index", gift.index);
    query.AddElement("cost", gift.cost);
}

std::optional<GiftInfo> BuyGiftItemTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // This is nullopt, not a GiftInfo with empty fields.
    if (!ok) return {};
    const XmlElement& query = QueryElement(iq);
    return GiftInfo{
        .table_id = query.TextNamed("table_id"),
        .friend_ids = buzz::TextsNamed(query, "friend_id"),
        .index = query.TextNamed("index"),
        .cost = query.TextNamed("cost"),
    };
}

std::string BuyGiftItemResponseListenerTask::ExtractFromPacket(const XmlElement& iq) {
    return QueryElement(iq).TextNamed("cost");
}

GiftReceivedStruct ReceiveGiftItemListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .index = query.TextNamed("index"), .to_id = query.TextNamed("to_id"), .from_id = query.TextNamed("from_id")};
}

}  // namespace talk_common
