#pragma once

#include <string>
#include <vector>

#include "controller/base/notice.h"
#include "controller/role.h"
#include "protocol/account/admin_messages.h"

namespace roles {

class Inventory;
class Store;

// What the makers of the game have to say: banners, offers, web pages, the daily bonus and the alerts of the inbox.
// What would disturb the splash or a game waits for the lobby.
class AdminMessages : private Role {
public:
    AdminMessages(const Basics& basics, Store& store, const Inventory& inventory);

    void showPendingAdminMessages();  // when the game selection shows

    void showAlertLayer();  // or closes it
    void removeAlertFromList(const std::string& alertId);
    void updateAlert(const AlertStruct& changed);  // the inbox has counted down, or learned its picture
    const std::vector<AlertStruct>& alertList() const { return alertList_; }
    // While false, the lobby's button wears a mark.
    bool allAlertsSeen() const { return allAlertsSeen_; }
    void setAllAlertsSeen(bool seen) { allAlertsSeen_ = seen; }

    // Only over the game selection. "" stands for the page that a message asked for last.
    void executeInternalWebViewRequest(const std::string& url);
    void showDailyBonusLayer(bool offerWall);
    void showRateUsLayer(const std::string& text, const std::string& second);

private:
    friend class SessionRelay;  // the session's news
    void OnAdminMessageReceived(const YarvelAdminMessageStruct& message);

    enum class Moment { Arrival, Replay };

    void actOn(const YarvelAdminMessageStruct& message, Moment moment);
    void offerToBuy(const YarvelAdminMessageStruct& message, Moment moment);
    void offerWebPage(const YarvelAdminMessageStruct& message);
    void handleAlerts(const std::vector<AlertStruct>& alerts);

    Store& store_;
    const Inventory& inventory_;
    std::vector<YarvelAdminMessageStruct> pendingAdminMessages_;
    std::vector<AlertStruct> alertList_;
    bool allAlertsSeen_ = true;
    std::string pendingInternalWebUrl_;
    LoyaltyBonusStruct currentLoyaltyBonus_;
    Notice notice_;  // of a message without an end
};

}  // namespace roles
