/*
 * Turns the signals of the app, its account and its session into short texts, so that a test can
 * compare a whole sequence of events at once. connectTo must run before the signals that a test
 * wants to see, and each handler then appends one text to the list.
 */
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
    std::vector<std::string> events;
    std::function<void(bool relogin)> onLoggedOut;  // called after each logout, as in the game
    // Null until a list arrives. A test may reset it to wait for the next one.
    std::shared_ptr<const ProductAndOfferInfoStruct> products;

    void connectTo(CMainApp& app) {
        CJabber& session = app.GetJabber();
        app.account().SignalAccountChanged.connect(this, [this] { recordEvent("OnAccountChanged"); });
        app.SignalLoggingOut.connect(this, [this] { recordEvent("OnLoggingOut"); });
        session.SignalLoggedIn.connect(this, [this] { recordEvent("OnLoggedIn"); });
        session.SignalLoggedOut.connect(this, [this](int error, int subcode, bool relogin) {
            recordEvent("OnLoggedOut", std::to_string(error), std::to_string(subcode), relogin ? "relogin" : "");
            // The event is already in the list when the callback runs, so the callback can clear
            // the list.
            if (onLoggedOut) onLoggedOut(relogin);
        });
        Purchases& purchases = session.purchases();
        purchases.SignalProductList.connect(this, [this](auto list) {
            // The list is stored first, because the next statement reads its error text. It must
            // not be null.
            products = std::move(list);
            recordEvent("OnGetProductListSuccess", products->errorText);
        });
        purchases.SignalPurchaseSuccess.connect(
            this, [this](auto& product) { recordEvent("OnPurchaseSuccess", product.productId); });
    }

private:
    template <class... Texts>
    void recordEvent(std::string event, const Texts&... texts) {
        // Empty texts are skipped, so a logout with 0, 0 and no relogin becomes "OnLoggedOut 0 0".
        for (const std::string& text : std::initializer_list<std::string>{texts...}) {
            if (!text.empty()) event += " " + text;
        }
        events.push_back(std::move(event));
    }
};
