#pragma once

#include <string>
#include <vector>

#include "session/spare/signal_listener_task.h"
#include "session/spare/signal_request_task.h"

// Tasks for a store that sells themes, which change the appearance of the game.

struct VirtualTheme {
    std::string sender;  // JID that has replied to the purchase
    std::string error;   // why the purchase has failed
    std::string hash;
    std::string name;
    std::string cost;
    std::string index;
    std::string url;
    std::string sshash;  // hash of the screenshot
    std::string ssurl;
};

struct VirtualThemeCategory {
    std::string ctype;
    std::vector<VirtualTheme> themes;
};

struct VirtualThemeStore {
    std::string url;
    std::string count;
    std::vector<VirtualThemeCategory> categories;
};

namespace buzz {

class FeaturedThemeListenerTask : public SignalListenerTask {
public:
    FeaturedThemeListenerTask() : SignalListenerTask("game:iq:broadcast:featuredtheme") {}
    sigslot::signal<const VirtualTheme&> SignalFeaturedTheme;

private:
    void DeliverRecord(const XmlElement& iq) override;
};

class GamePurchaseThemeTask : public SignalRequestTask {
public:
    GamePurchaseThemeTask() : SignalRequestTask("game:iq:purchasetheme", "GamePurchaseThemeTask") {}
    sigslot::signal<const VirtualTheme&> SignalError;
    sigslot::signal<const VirtualTheme&> SignalSuccess;

    XmppResult purchaseTheme(const Jid& to, const std::string& name, const std::string& index, const std::string& cost);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;

    VirtualTheme requested_theme_;
};

class GetThemeStoreHashTask : public SignalRequestTask {
public:
    GetThemeStoreHashTask() : SignalRequestTask("game:iq:themehash", "GetThemeStoreHashTask") {}
    sigslot::signal<const std::string&> SignalError;
    sigslot::signal<const std::string& /*hash*/> SignalSuccess;

    XmppResult GetThemeStoreHash(const Jid& to);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;
};

class GetThemeStoreItemsTask : public SignalRequestTask {
public:
    GetThemeStoreItemsTask() : SignalRequestTask("game:iq:themeitems", "GetThemeStoreItemsTask") {}
    sigslot::signal<const std::string&> SignalError;
    sigslot::signal<const std::string& /*hash*/, const VirtualThemeStore&> SignalSuccess;

    XmppResult GetThemeStoreItems(const Jid& to, const std::string& hash);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;

    std::string hash_;
};

}  // namespace buzz
