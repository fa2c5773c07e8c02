#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/account/admin_messages.h"

namespace roles {

class Inventory;
class Store;

// What the makers of the game have to say. Banners and the alerts of the inbox disturb nobody; offers, web pages and
// the daily bonus wait until the player is free.
class AdminMessages : private Role {
public:
    AdminMessages(const Basics& basics, Store& store, const Inventory& inventory);

    void showNextLaunchPage();  // once, if the configuration has named one

    void showAlertLayer();  // or closes it
    void removeAlertFromList(const std::string& alertId);
    void updateAlert(const AlertStruct& changed);  // the inbox has counted down, or learned its picture
    const std::vector<AlertStruct>& alertList() const { return alertList_; }
    // While false, the lobby's button wears a mark.
    bool allAlertsSeen() const { return allAlertsSeen_; }
    void setAllAlertsSeen(bool seen);

    void executeInternalWebViewRequest(const std::string& url);  // only over the game selection
    void showDailyBonusLayer(const LoyaltyBonusStruct& bonus, bool offerWall);
    void showRateUsLayer(const std::string& text, const std::string& second);

private:
    friend class SessionRelay;  // the session's news
    void OnAdminMessageReceived(const YarvelAdminMessageStruct& message);

    void tellOfBonus(const LoyaltyBonusStruct& bonus);
    void tellOfService(const YarvelAdminMessageStruct& message);
    void open(const YarvelAdminMessageStruct& message);
    void offerToBuy(const YarvelAdminMessageStruct& message);
    void offerWebPage(const YarvelAdminMessageStruct& message);
    void handleAlerts(const std::vector<AlertStruct>& alerts);

    Store& store_;
    const Inventory& inventory_;
    std::vector<AlertStruct> alertList_;
    bool allAlertsSeen_ = true;
};

}  // namespace roles
