#pragma once

#include <string>

#include "protocol/store/store.h"
#include "protocol/xmpp_notifier_task.h"

// The list of products, and the receipt of a purchase. Each task lives on the XMPP thread until its reply, whose record
// goes to the main thread.

// The proof of a purchase, and the device that made it.
struct PaymentReceipt {
    std::string purchase_data;
    std::string signature;
    std::string deviceid;
    std::string deviceid_secondary;
    std::string platform;
    std::string adv_id;
    std::string device_oem;
    std::string carrier;
};

namespace talk_common {

class GetProductListTask : public buzz::XmppNotifierTask<ProductAndOfferInfoStruct> {
public:
    GetProductListTask() : XmppNotifierTask("game:iq:productlist") {}
    void GetProductList(const buzz::Jid& game_server, const std::string& platform, const std::string& version);

private:
    ProductAndOfferInfoStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Has the server confirm a purchase, before the product is used up. When it refuses, the record repeats what was sent.
class PaymentRecieptTask : public buzz::XmppNotifierTask<PaymentReceiptResult> {
public:
    PaymentRecieptTask() : XmppNotifierTask("quobi:iq:payment") {}
    void SendPaymentReceipt(const buzz::Jid& to, const PaymentReceipt& receipt);  // JID_EMPTY: to the server itself

private:
    PaymentReceiptResult ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;

    std::string purchase_data_;
    std::string signature_;
};

}  // namespace talk_common
