#pragma once

#include "controller/game_controller.h"
#include "controller/plan.h"
#include "session/game_handlers.h"

class PushTable;

namespace roles {

// Hands what the session tells to the role that it concerns, since roles keep those operations to themselves. The table
// of all pushes stands in the source file. Owned by the controller; main thread only.
class SessionRelay final : public GameHandlers {
public:
    explicit SessionRelay(GameController& game) : plan_(*game.plan_) {}

    void writeInto(PushTable& pushes) const;

private:
    void OnAccountChanged() override { plan_.me.OnAccountChanged(); }
    void OnStateChange() override { plan_.connection.OnStateChange(); }
    void OnLoggedIn() override { plan_.connection.OnLoggedIn(); }
    void OnLoggedOut(int error, int subcode, bool relogin) override {
        plan_.connection.OnLoggedOut(error, subcode, relogin);
    }
    void onPacketReciptFailed(const std::string& text) override { plan_.connection.onPacketReciptFailed(text); }
    void showMessageDialog(POPUP_TYPE type, const std::string& text) override {
        plan_.connection.showMessageDialog(type, text);
    }
    void showNetworkRetryDialog(const std::string& reason) override { plan_.navigation.showNetworkRetryDialog(reason); }

    void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool) override {
        plan_.friends.UpdateFriendsList(friends);
    }
    void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) override { plan_.profiles.OnVcardInfoSuccess(*card); }
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type,
                           bool delayed) override {
        plan_.chat.OnMessageReceived(from, text, type, delayed);
    }

    void OnGetProductListSuccess(std::shared_ptr<const ProductAndOfferInfoStruct> products) override {
        plan_.store.OnGetProductListSuccess(*products);
    }
    void OnPurchaseSuccess(const ProductInfoStruct& product) override { plan_.store.OnPurchaseSuccess(product); }
    void OnPurchaseError(const std::string& error) override { plan_.store.OnPurchaseError(error); }

    Plan& plan_;
};

}  // namespace roles
