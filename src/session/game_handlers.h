#pragma once

#include <memory>
#include <string>
#include <vector>

#include "session/popup_type.h"
#include "talk/sigslot.h"

enum class MessageReceivedType;
struct FriendInfo;
struct ProductAndOfferInfoStruct;
struct ProductInfoStruct;
struct VCardInfoStrt;
namespace buzz {
class Jid;
}

// What the session itself tells the game; the server's pushes go by the PushTable. The game's controller implements it,
// and is called on the main thread.
class GameHandlers : public sigslot::has_slots<> {
public:
    virtual void OnAccountChanged() = 0;  // between two logins; what belongs to the one before ends here
    virtual void OnStateChange() = 0;
    virtual void OnLoggedIn() = 0;
    // Clears the session away, then decides whether to log in again; `relogin` asks for it.
    virtual void OnLoggedOut(int error, int subcode, bool relogin) = 0;
    virtual void onPacketReciptFailed(const std::string& text) = 0;
    virtual void showMessageDialog(POPUP_TYPE type, const std::string& text) = 0;
    virtual void showNetworkRetryDialog(const std::string& reason) = 0;

    virtual void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool end) = 0;
    virtual void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) = 0;
    virtual void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type,
                                   bool delayed) = 0;

    // Prices may be missing; `errorText` then says why.
    virtual void OnGetProductListSuccess(std::shared_ptr<const ProductAndOfferInfoStruct> products) = 0;
    virtual void OnPurchaseSuccess(const ProductInfoStruct& product) = 0;
    virtual void OnPurchaseError(const std::string& error) = 0;

protected:
    ~GameHandlers() override = default;
};
