#pragma once

#include <memory>
#include <string>
#include <vector>

#include "session/persistent_request.h"

class CFriend;
struct YarvelAnimations;
struct YarvelCategoryBids;

// The interface through which the table's model calls the controller. Main thread only.
class TableDelegate {
public:
    virtual const CFriend* getMineInfo() const = 0;  // null until the player has logged in
    virtual std::shared_ptr<CFriend> findFriend(const std::string& jid) const = 0;

    virtual void updateUIOnNetworkEvent(const YarvelAnimations& event) = 0;
    virtual void activatePlayer(const std::string& playerId) = 0;  // called when another player joins the running game
    // `remainingMoney` is the player's balance after the stakes were paid, or "" if the server has not sent it.
    virtual void OnStakesCollected(const std::string& remainingMoney) = 0;
    virtual void removePlayerAvatarImageForFbId(const std::string& id) = 0;

    // The following functions pass on the player's requests, and do not wait for the reply. SelectAnswer() repeats its
    // request until the server accepts the answer or the caller releases the returned object.
    virtual void GetPlayerInfo(const std::string& tableId, const std::string& playerId) = 0;
    virtual engine::Ref<PersistentRequest> SelectAnswer(const std::string& tableId, const std::string& answer,
                                                        const std::string& questionId) = 0;
    virtual void SendBid(const std::string& tableId, const std::vector<YarvelCategoryBids>& bids, bool finalBid) = 0;
    virtual void leaveGame(const std::string& tableId) = 0;
    virtual void performChatActionFor(const std::string& tableId, const std::string& playerId,
                                      const std::string& action) = 0;

protected:
    ~TableDelegate() = default;
};
