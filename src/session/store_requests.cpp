#include "session/store_requests.h"

#include "talk/base64.h"

using buzz::XmlElement;

namespace talk_common {

namespace {

void AddOffers(ProductAndOfferInfoStruct& list, const XmlElement& query, std::string_view name, OfferKind kind) {
    for (const XmlElement& offer : query.ChildrenNamed(name)) {
        list.offers.push_back({.text = offer.BodyText(), .label = offer.BodyText(), .kind = kind});
    }
}

void AddProducts(ProductAndOfferInfoStruct& list, const XmlElement& query, std::string_view name, bool subscription) {
    for (const XmlElement& product : query.ChildrenNamed(name)) {
        list.products.push_back({
            .productId = product.BodyText(),
            .value = product.Attr(buzz::QN_VALUE),
            .isSubscription = subscription,
        });
    }
}

void SetFlag(ProductAndOfferInfoStruct& list, const XmlElement& query, std::string_view name,
             bool ProductInfoStruct::*flag) {
    for (const XmlElement& id : query.ChildrenNamed(name)) {
        for (ProductInfoStruct& product : list.products) {
            if (product.productId == id.BodyText()) product.*flag = true;
        }
    }
}

}  // namespace

void GetProductListTask::GetProductList(const buzz::Jid& game_server, const std::string& platform,
                                        const std::string& version) {
    MakeQuery(buzz::STR_GET, game_server, {{"platform", platform}, {"version", version}});
}

ProductAndOfferInfoStruct GetProductListTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    ProductAndOfferInfoStruct list;
    if (!ok) {
        list.errorText = ErrorText(iq, "Error occurred while retrieving product list");
        return list;
    }
    const XmlElement& query = QueryElement(iq);
    AddOffers(list, query, "offerwall", OfferKind::Wall);
    AddOffers(list, query, "offervideo", OfferKind::Video);
    AddProducts(list, query, "productid", false);
    AddProducts(list, query, "subscription", true);
    SetFlag(list, query, "popular", &ProductInfoStruct::isPopular);
    SetFlag(list, query, "bestbuy", &ProductInfoStruct::isBestBuy);

    const XmlElement& hidden = buzz::ChildNamed(query, "hproductid");
    for (const XmlElement& product : hidden.ChildrenNamed("productid")) {
        list.products.push_back(
            {.productId = product.BodyText(), .value = hidden.Attr(buzz::QN_VALUE), .isListed = false});
    }
    return list;
}

void PaymentRecieptTask::SendPaymentReceipt(const buzz::Jid& to, const PaymentReceipt& receipt) {
    MakeQuery(buzz::STR_SET, to,
              {
                  {"deviceid", receipt.deviceid},
                  {"deviceid_secondary", receipt.deviceid_secondary},
                  {"platform", receipt.platform},
                  {"adv_id", receipt.adv_id},
                  {"device_oem", receipt.device_oem},
                  {"carrier", receipt.carrier},
                  {"token", talk_base::Base64Encode(receipt.purchase_json)},
                  {"signature", receipt.signature},
                  {"inappversion", "v3"},
              });
    purchase_json_ = receipt.purchase_json;
    signature_ = receipt.signature;
}

PaymentReceiptResult PaymentRecieptTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (ok) {
        const XmlElement& query = QueryElement(iq);
        return {
            .signature = query.TextNamed("signature"),
            .purchaseData = talk_base::Base64Decode(query.TextNamed("token")).value_or(""),
        };
    }
    const XmlElement* const error = iq.FirstNamed(buzz::QN_ERROR);
    if (!error) return {};
    const std::string& code = error->Attr(buzz::QN_CODE);
    return {
        .signature = signature_,
        .purchaseData = purchase_json_,
        .errorText = error->BodyText(),
        .errorCode = code,
        .is_final_rejection = code == "409" || IsFinalRejection(iq),
    };
}

}  // namespace talk_common
