#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "controller/screens/rows.h"
#include "controller/screens/screen.h"
#include "protocol/account/admin_messages.h"

// The full-screen panels, as the controller knows them. It makes each once, adds it to the main layer, where the panel
// shows itself, and from then on only shows and hides it, until the scene changes.

struct AchievementsStruct;
struct PaywallInfoStruct;
struct ProductAndOfferInfoStruct;
struct RelearningGameplayPopupStruct;
struct RelearningStruct;
struct YarvelLeaderBoardInfo;

// In the order in which they are hidden, each with its interface.
enum class PanelKind {
    EnergyStore,      // EnergyStorePanel
    CoinStore,        // StorePanel
    Achievements,     // AchievementsPanel
    LeaderBoard,      // LeaderBoardPanel
    Settings,         // Panel
    Invite,           // InvitePanel
    DailyBonus,       // DailyBonusPanel
    Alerts,           // AlertsPanel
    Chat,             // ChatPanel
    Nearby,           // NearbyPanel
    HeadToHead,       // HeadToHeadPanel
    Relearning,       // RelearningPanel
    RelearningPopup,  // RelearningPopupPanel
    Paywall,          // PaywallPanel
    PowerUpStore,     // InventoryStorePanel
};
inline constexpr int kPanelKinds = static_cast<int>(PanelKind::PowerUpStore) + 1;

using SharedProducts = std::shared_ptr<const ProductAndOfferInfoStruct>;

class Panel : public Screen {
public:
    virtual void animateToShow(bool show) = 0;
    // False from the moment it begins to hide.
    virtual bool isOpen() const = 0;
};

class StorePanel : public Panel {
public:
    virtual void setTapJoyStatus(bool offerWall) = 0;          // before it enters the stage
    virtual void setProductList(SharedProducts products) = 0;  // after
};

// Also shows what the player owns.
class InventoryStorePanel : public StorePanel {
public:
    virtual void showInventory() = 0;  // again whenever it has changed
};

class EnergyStorePanel : public InventoryStorePanel {
public:
    virtual void setRemainingTime(std::int64_t nextRefill) = 0;
};

// The products of this and the next panel are null when no list has come.
class PaywallPanel : public Panel {
public:
    virtual void setProductList(SharedProducts products, const PaywallInfoStruct& offer) = 0;
};

class RelearningPopupPanel : public Panel {
public:
    virtual void setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) = 0;
};

class RelearningPanel : public Panel {
public:
    virtual void setData(const RelearningStruct& statistics, bool showChanges, bool celebrate) = 0;
};

class AchievementsPanel : public Panel {
public:
    // Shared with the controller: a claim changes the achievement's `lock` for everybody.
    virtual void setList(std::shared_ptr<AchievementsStruct> achievements) = 0;
    virtual void refresh() = 0;  // what can be claimed has changed
};

class DailyBonusPanel : public Panel {
public:
    virtual void setList(LoyaltyBonusStruct bonus) = 0;  // again with each new bonus message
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
    virtual void setList(std::vector<std::string> heardParties) = 0;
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
    virtual void reload() = 0;  // a friend came or went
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
