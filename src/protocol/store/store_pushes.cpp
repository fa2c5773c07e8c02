/*
 * Turns the pushes about special offers and product pictures into records. Both contain lists, but
 * an offer's product IDs sit one level deeper, inside their own sku_list element, whereas the
 * products are read directly from the query.
 */
#include "protocol/store/store_pushes.h"

using buzz::XmlElement;

namespace game_tasks {

PaywallInfoStruct PaywallReceivedListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .header_message1 = query.TextNamed("header_message1"),
        .header_message2 = query.TextNamed("header_message2"),
        .sku_list = buzz::TextsNamed(buzz::ChildNamed(query, "sku_list"), "sku"),
    };
}

ProductIdUrlInfo ProductIdUrlListenenerTask::ExtractFromPacket(const XmlElement& iq) {
    return {buzz::ReadAllNamed(QueryElement(iq), "product", [](const XmlElement& product) -> ProductIdUrlStruct {
        return {
            .productid = product.TextNamed("productid"),
            .url = product.TextNamed("url"),
        };
    })};
}

}  // namespace game_tasks
