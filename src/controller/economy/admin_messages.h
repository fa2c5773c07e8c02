#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/account/admin_messages.h"

namespace roles {

class Inventory;
class Store;

// Shows the messages that the administrators of the game send. Banners and alerts for the inbox appear at once. Offers,
// web pages and the daily bonus wait in the PopUpQueue until the player is at the game selection and nothing else is
// open. But if a web page is already open there, a message that only contains another page replaces it at once.
class AdminMessages : private Role {
public:
    AdminMessages(const CommonRoles& commonRoles, Store& store, const Inventory& inventory);

    // Opens the web page that the configuration has named for this launch, if there is one. The page opens only once.
    void openLaunchWebPage();

    void showAlertLayer();  // opens the inbox, or closes it
    void removeAlertFromList(const std::string& alertId);
    // Called when the inbox has changed the alert's picture.
    void updateAlert(const AlertStruct& changedAlert);
    // While this is false, the inbox button in the lobby shows a mark.
    bool allAlertsSeen() const { return allAlertsSeen_; }
    void setAllAlertsSeen(bool seen);

    void executeInternalWebViewRequest(const std::string& url);  // does nothing unless the game selection is shown
    void showDailyBonusLayer(const LoyaltyBonusStruct& bonus, bool hasOfferWall);
    void showRateUsLayer(const std::string& text, const std::string& detail);

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnAdminMessageReceived(const YarvelAdminMessageStruct& message);

    void handleLoyaltyBonus(const LoyaltyBonusStruct& bonus);
    void handleServiceMessage(const YarvelAdminMessageStruct& message);
    bool mayBeRequestedByOpenPage(const YarvelAdminMessageStruct& message) const;
    void openMessage(const YarvelAdminMessageStruct& message);
    void askToBuy(const YarvelAdminMessageStruct& message);
    void openWebPage(const YarvelAdminMessageStruct& message);
    void handleAlerts(const std::vector<AlertStruct>& alerts);

    Store& store_;
    const Inventory& inventory_;
    std::vector<AlertStruct> alertList_;
    bool allAlertsSeen_ = true;

public:  // The rest of this class is unused so far, but kept for later features. Only tests call this function.
    const std::vector<AlertStruct>& alertList() const { return alertList_; }
};

}  // namespace roles
