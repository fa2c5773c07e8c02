#pragma once

#include <string>

#include "protocol/store/store.h"
#include "protocol/xmpp_notifier_task.h"

// Requests for the list of products and for the confirmation of a purchase. The tasks run on the XMPP thread and pass
// the data of the replies to the main thread.

// The receipt of a purchase, with data about the device that sends it.
struct PaymentReceipt {
    std::string purchase_json;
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

// Asks the server to confirm a purchase before the purchase is consumed in the store. If the server rejects the
// purchase, the callback receives the receipt that was sent, together with the error.
class PaymentRecieptTask : public buzz::XmppNotifierTask<PaymentReceiptResult> {
public:
    PaymentRecieptTask() : XmppNotifierTask("quobi:iq:payment") {}
    // If `to` is JID_EMPTY, the receipt is sent to the login server.
    void SendPaymentReceipt(const buzz::Jid& to, const PaymentReceipt& receipt);

private:
    PaymentReceiptResult ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;

    std::string purchase_json_;
    std::string signature_;
};

}  // namespace talk_common
