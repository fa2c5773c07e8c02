#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "controller/screens/panel_rows.h"
#include "controller/screens/screen.h"
#include "protocol/account/admin_messages.h"

// The interfaces of the full-screen panels. The controller creates a panel when it is first needed and adds it to the
// main layer, where the panel shows itself. After that, the same panel is usually shown and hidden again until the
// controller removes it, for example when the scene changes.

struct AchievementsStruct;
struct PaywallInfoStruct;
struct ProductAndOfferInfoStruct;
struct RelearningGameplayPopupStruct;
struct RelearningStruct;
struct YarvelLeaderBoardInfo;

// The kinds of panels, each with its interface. Panels::hideAnyOpenLayers hides the open panels in this order.
enum class PanelKind {
    EnergyStore,      // implements EnergyStorePanel
    CoinStore,        // implements StorePanel
    Achievements,     // implements AchievementsPanel
    LeaderBoard,      // implements LeaderBoardPanel
    Settings,         // implements Panel
    Invite,           // implements InvitePanel
    DailyBonus,       // implements DailyBonusPanel
    Alerts,           // implements AlertsPanel
    Chat,             // implements ChatPanel
    Nearby,           // implements NearbyPanel
    HeadToHead,       // implements HeadToHeadPanel
    Relearning,       // implements RelearningPanel
    RelearningPopup,  // implements RelearningPopupPanel
    Paywall,          // implements PaywallPanel
    PowerUpStore,     // implements InventoryStorePanel
};
inline constexpr int kPanelKindCount = static_cast<int>(PanelKind::PowerUpStore) + 1;

using SharedProducts = std::shared_ptr<const ProductAndOfferInfoStruct>;

class Panel : public Screen {
public:
    virtual void animateToShow(bool show) = 0;
    // Returns false as soon as the panel begins to hide.
    virtual bool isOpen() const = 0;
};

class StorePanel : public Panel {
public:
    virtual void setTapJoyStatus(bool offerWall) = 0;          // called before setProductList
    virtual void setProductList(SharedProducts products) = 0;  // called after the panel was shown
};

// A store that also shows the items that the player owns.
class InventoryStorePanel : public StorePanel {
public:
    virtual void showInventory() = 0;  // shows the current items; called only while the store is open
};

class EnergyStorePanel : public InventoryStorePanel {
public:
    virtual void setRemainingTime(std::int64_t nextRefill) = 0;
};

class PaywallPanel : public Panel {
public:
    virtual void setProductList(SharedProducts products, const PaywallInfoStruct& offer) = 0;
};

class RelearningPopupPanel : public Panel {
public:
    // `products` is null if no product list has arrived.
    virtual void setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) = 0;
};

class RelearningPanel : public Panel {
public:
    virtual void setData(const RelearningStruct& statistics, bool showChanges, bool celebrate) = 0;
};

class AchievementsPanel : public Panel {
public:
    // The panel shares the list with the controller. When the player claims an achievement, its state `lock` changes to
    // "claimed" for both.
    virtual void setList(std::shared_ptr<AchievementsStruct> achievements) = 0;
    virtual void refresh() = 0;  // called when the claimable achievements have changed
};

class DailyBonusPanel : public Panel {
public:
    virtual void setList(LoyaltyBonusStruct bonus) = 0;  // called again for a new bonus while the panel is open
    virtual void setTapJoyStatus(bool offerWall) = 0;
};

class AlertsPanel : public Panel {
public:
    virtual void setList(std::vector<AlertStruct> alerts) = 0;
    virtual void updatePicURL(const std::string& pictureUrl, const std::string& playerId) = 0;
};

class HeadToHeadPanel : public Panel {
public:
    virtual void setList(std::vector<HeadToHeadLayerInfoStruct> rows) = 0;
};

class NearbyPanel : public Panel {
public:
    virtual void setList(std::vector<std::string> partyMessages) = 0;
    virtual void updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) = 0;
};

class InvitePanel : public Panel {
public:
    virtual void updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) = 0;
};

class LeaderBoardPanel : public Panel {
public:
    virtual void setList(const YarvelLeaderBoardInfo& board) = 0;
    virtual void updateGlobalLeaderboard() = 0;
    virtual void updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) = 0;
    virtual void reload() = 0;  // called when a friend goes online or offline
};

class ChatPanel : public Panel {
public:
    virtual void setList(std::vector<GameMessageStruct> messages) = 0;
    virtual void addChatMessage(GameMessageStruct message) = 0;
    virtual std::string getChatLayerText() const = 0;
    virtual void clearText() = 0;
    virtual void enableChatEditBox(bool enabled) = 0;
    virtual void openKeyboard() = 0;
    virtual void closeKeyboard() = 0;
};
