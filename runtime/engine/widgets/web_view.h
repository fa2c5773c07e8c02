#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/text/label.h"
#include "engine/widgets/menu_item.h"

// The place of a web page. There is no page engine: it keeps an address, a history and the scripts it was
// given, and shows the address with a button that opens it in the browser. Placed by its middle.
namespace engine {

class WebView : public Node {
public:
    WebView();

    // Takes effect in the next frame step.
    void load(const std::string& address);
    bool canGoBack() const { return history_.size() > 1; }
    void goBack();
    // Noted with the page it went to; nothing when no page is loaded.
    void evaluate(const std::string& script);

    // Addresses of this scheme are no pages; their handler gets the whole address.
    void setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler);
    // Asked for every other address; false = nothing more happens.
    void setShouldStart(std::function<bool(const std::string& address)> handler) { shouldStart_ = std::move(handler); }
    void setFinished(std::function<void(const std::string& address)> handler) { finished_ = std::move(handler); }
    void setFailed(std::function<void(const std::string& address)> handler) { failed_ = std::move(handler); }

    // For tests. The page goes to an address by itself with load().
    struct Script {
        std::string address;
        std::string text;
    };
    const std::string& address() const { return address_; }
    const std::vector<Script>& scripts() const { return scripts_; }
    void failNextLoad() { failsNext_ = true; }

    void setContentSize(Size size) override;

private:
    struct Visit {
        std::string address;
        bool isBack;
    };
    void begin(Visit visit);
    void go(const Visit& visit);
    void showAddress();

    Ref<Node> paper_;
    Ref<Label> shownAddress_;
    Ref<MenuItem> button_;
    std::string address_;
    std::vector<std::string> history_;  // the page shown is the last
    std::vector<Script> scripts_;
    std::string scriptScheme_;
    std::function<void(const std::string&)> script_;
    std::function<bool(const std::string&)> shouldStart_;
    std::function<void(const std::string&)> finished_;
    std::function<void(const std::string&)> failed_;
    bool failsNext_ = false;
};

}  // namespace engine
