/*
 * Declares the gift records and the tasks that carry them over XMPP. Three notifier tasks send a
 * request and parse its reply, and two listener tasks parse messages that arrive as pushes. The
 * template argument of each base class is the type that the task's ExtractFromPacket returns, so
 * changing a result type means changing both. A notifier task is created, given its request by its
 * public method, and then answers through ExtractFromPacket.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/xmpp_listener_task.h"
#include "protocol/xmpp_notifier_task.h"

// Messages about gifts for friends at a table: the gifts on offer, buying a gift, and receiving a gift.

struct GiftInfo {
    std::string table_id;
    // Holds all recipients of one purchase, in the order in which they are sent.
    std::vector<std::string> friend_ids;
    std::string index;
    // Kept as text, both in the purchase and in the reply to it.
    std::string cost;
};

struct VirtualGift {
    std::string name;
    std::string cost;
    std::string index;
};

// One category element of the store reply with the gifts nested in it.
struct VirtualGiftCategory {
    std::string ctype;
    std::vector<VirtualGift> gifts;
};

struct VirtualGiftStore {
    // The number as the server states it. It is not computed from the categories.
    std::string count;
    std::string url;
    // Copied from the request rather than from the reply, and empty if the request failed.
    std::string hash;  // identifies this version of the store
    std::vector<VirtualGiftCategory> categories;
};

struct GiftReceivedStruct {
    std::string index;
    std::string to_id;
    std::string from_id;
};

namespace talk_common {

// The result has three cases: the hash, an empty text after a failure, or nullopt if the reply
// lacks the hash.
class GetGiftStoreHashTask : public buzz::XmppNotifierTask<std::optional<std::string>> {
public:
    GetGiftStoreHashTask() : XmppNotifierTask("game:iq:giftshash") {}
    void GetGiftStoreHash(const buzz::Jid& to);

private:
    std::optional<std::string> ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class GetGiftStoreItemsTask : public buzz::XmppNotifierTask<VirtualGiftStore> {
public:
    GetGiftStoreItemsTask() : XmppNotifierTask("game:iq:giftitems") {}
    void GetGiftStoreItems(const buzz::Jid& to, const std::string& hash);

private:
    VirtualGiftStore ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;

    // Set by GetGiftStoreItems() and read when the reply arrives, so one task object serves one
    // request.
    std::string hash_;
};

// The reply is read into the same record type as the order. A failure gives nullopt.
class BuyGiftItemTask : public buzz::XmppNotifierTask<std::optional<GiftInfo>> {
public:
    BuyGiftItemTask() : XmppNotifierTask("game:iq:giftbuy") {}
    void BuyGiftItem(const buzz::Jid& to, const GiftInfo& gift);

private:
    std::optional<GiftInfo> ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Receives the price of a gift that the player has bought.
class BuyGiftItemResponseListenerTask : public buzz::XmppListenerTask<std::string> {
public:
    BuyGiftItemResponseListenerTask() : XmppListenerTask("game:iq:buygiftRes") {}

private:
    std::string ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class ReceiveGiftItemListenerTask : public buzz::XmppListenerTask<GiftReceivedStruct> {
public:
    ReceiveGiftItemListenerTask() : XmppListenerTask("game:iq:recvgift") {}

private:
    GiftReceivedStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
