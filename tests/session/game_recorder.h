#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "protocol/store/store.h"
#include "session/chat_tasks.h"
#include "session/game_handlers.h"
#include "session/session_pushes.h"
#include "session/vcard_request.h"

// A game that only writes down what the session tells it: the name of the handler and what tells one call from the
// next, "OnPurchaseSuccess coins". It hears no pushes.
class GameRecorder final : public GameHandlers {
public:
    std::vector<std::string> heard;
    std::function<void(bool relogin)> on_logged_out;  // what the game does then
    std::shared_ptr<const ProductAndOfferInfoStruct> products;

    void OnAccountChanged() override { note("OnAccountChanged"); }
    void OnStateChange() override {}
    void OnLoggedIn() override { note("OnLoggedIn"); }
    void OnLoggedOut(int error, int subcode, bool relogin) override {
        note("OnLoggedOut", std::to_string(error), std::to_string(subcode), relogin ? "relogin" : "");
        if (on_logged_out) on_logged_out(relogin);
    }
    void onPacketReciptFailed(const std::string& text) override { note("onPacketReciptFailed", text); }
    void showMessageDialog(POPUP_TYPE, const std::string& text) override { note("showMessageDialog", text); }
    void showNetworkRetryDialog(const std::string& reason) override { note("showNetworkRetryDialog", reason); }

    void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool end) override {
        for (const FriendInfo& known : friends) note("UpdateFriendsList", known.name, end ? "end" : "");
    }
    void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) override { note("OnVcardInfoSuccess", card->fb_id); }
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType, bool) override {
        note("OnMessageReceived", from.Str(), text);
    }

    void OnGetProductListSuccess(std::shared_ptr<const ProductAndOfferInfoStruct> list) override {
        products = std::move(list);
        note("OnGetProductListSuccess", products->errorText);
    }
    void OnPurchaseSuccess(const ProductInfoStruct& product) override { note("OnPurchaseSuccess", product.productId); }
    void OnPurchaseError(const std::string& error) override { note("OnPurchaseError", error); }

private:
    template <class... Texts>
    void note(std::string line, const Texts&... texts) {
        for (const std::string& text : std::initializer_list<std::string>{texts...}) {
            if (!text.empty()) line += " " + text;
        }
        heard.push_back(std::move(line));
    }
};
