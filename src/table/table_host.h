#pragma once

#include <memory>
#include <string>
#include <vector>

#include "session/insistence.h"

class CFriend;
struct YarvelAnimations;
struct YarvelCategoryBids;

// What the table's model needs of the controller, which outlives it. Main thread only.
class TableHost {
public:
    virtual const CFriend* getMineInfo() const = 0;  // null until the player has logged in
    virtual std::shared_ptr<CFriend> findFriend(const std::string& jid) const = 0;

    virtual void updateUIOnNetworkEvent(const YarvelAnimations& event) = 0;
    // `money` is what the player has left, or "" when the server does not say.
    virtual void OnStakesCollected(const std::string& money) = 0;
    virtual void removePlayerAvatarImageForFbId(const std::string& id) = 0;

    // The requests. Each returns at once. An answer is sent again until the server has taken it, for as long as the
    // caller holds what SelectAnswer gives.
    virtual void GetPlayerInfo(const std::string& tableId, const std::string& playerId) = 0;
    virtual engine::Ref<Insistence> SelectAnswer(const std::string& tableId, const std::string& answer,
                                                 const std::string& questionId) = 0;
    virtual void SendBid(const std::string& tableId, const std::vector<YarvelCategoryBids>& bids, bool finalBid) = 0;
    virtual void leaveGame(const std::string& tableId) = 0;
    virtual void performChatActionFor(const std::string& tableId, const std::string& playerId,
                                      const std::string& action) = 0;

protected:
    ~TableHost() = default;
};
