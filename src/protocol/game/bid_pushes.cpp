#include "protocol/game/bid_pushes.h"

#include "protocol/record_readers.h"

using buzz::NumberNamed;
using buzz::XmlElement;

namespace game_tasks {

YarvelBiddingCategory BiddingCategoriesListenerTask::ExtractFromPacket(const XmlElement& iq) {
    YarvelBiddingCategory offer = buzz::ReadBiddingCategory(QueryElement(iq));
    offer.sender = buzz::BareSenderJid(iq);
    return offer;
}

YarvelBidReceived YarvelBidReceivedListenerTask::ExtractFromPacket(const XmlElement& iq) {
    return {
        .sender = buzz::BareSenderJid(iq),
        .player = buzz::ReadTablePlayer(buzz::ChildNamed(buzz::ChildNamed(QueryElement(iq), "bid"), "player")),
    };
}

YarvelFinalCategories YarvelFinalCategoriesListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    std::vector<YarvelCategoryBids> categories;
    for (const XmlElement& category : query.ChildrenNamed("category")) {
        if (!category.FirstNamed("name") || !category.FirstNamed("amount")) continue;
        categories.push_back({
            .category = category.TextNamed("name"),
            .amount = category.TextNamed("amount"),
        });
    }
    return {
        .sender = buzz::BareSenderJid(iq),
        .categories = std::move(categories),
        .totalBidAmount = NumberNamed<std::int64_t>(query, "totalvalue"),
        .categoryCount = NumberNamed(query, "listlength"),
        .money = query.TextNamed("money"),
        .timeout = static_cast<double>(NumberNamed(query, "timeout")),
    };
}

}  // namespace game_tasks
