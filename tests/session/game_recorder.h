#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "session/main_app.h"

// Records the session's signals. Each record has the name of the game's handler and the important arguments, for
// example "OnPurchaseSuccess coins". Pushes are not recorded.
class GameRecorder final : public sigslot::has_slots<> {
public:
    std::vector<std::string> heard;
    std::function<void(bool relogin)> on_logged_out;  // called after each logout, as in the game
    std::shared_ptr<const ProductAndOfferInfoStruct> products;

    void listenTo(CMainApp& app) {
        CJabber& session = app.GetJabber();
        app.account().SignalChanged.connect(this, [this] { note("OnAccountChanged"); });
        app.SignalLoggingOut.connect(this, [this] { note("OnLoggingOut"); });
        session.SignalLoggedIn.connect(this, [this] { note("OnLoggedIn"); });
        session.SignalLoggedOut.connect(this, [this](int error, int subcode, bool relogin) {
            note("OnLoggedOut", std::to_string(error), std::to_string(subcode), relogin ? "relogin" : "");
            if (on_logged_out) on_logged_out(relogin);
        });
        Purchases& purchases = session.purchases();
        purchases.SignalProductList.connect(this, [this](auto list) {
            products = std::move(list);
            note("OnGetProductListSuccess", products->errorText);
        });
        purchases.SignalPurchaseSuccess.connect(
            this, [this](auto& product) { note("OnPurchaseSuccess", product.productId); });
    }

private:
    template <class... Texts>
    void note(std::string line, const Texts&... texts) {
        for (const std::string& text : std::initializer_list<std::string>{texts...}) {
            if (!text.empty()) line += " " + text;
        }
        heard.push_back(std::move(line));
    }
};
