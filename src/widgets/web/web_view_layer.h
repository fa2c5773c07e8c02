#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"
#include "engine/web/web_view.h"
#include "widgets/kit/quobi_label.h"

class PageBridge;

// The game's own browser: one page under a header, over everything else. The page talks to the game through a
// PageBridge. The back key goes back in the page's history, and closes the layer at its beginning.
//
//     openWebView(address, "FAQ");
//     if (auto* web = WebViewLayer::current()) web->notifyTournamentRegistration(answer);
class WebViewLayer : public engine::Layer {
public:
    static constexpr int kTag = 1003;

    static engine::Ref<WebViewLayer> createWebView() { return engine::create<WebViewLayer>(); }
    // The one that lies directly on the running scene, or null.
    static WebViewLayer* current();

    WebViewLayer();
    ~WebViewLayer() override;

    // It is loaded when the layer enters the stage; later it has no effect.
    void setURLToWebView(std::string url) { url_ = std::move(url); }
    void setTitleToWebView(const std::string& title);
    const std::string& address() const { return webView_->address(); }  // of the page that is shown by now

    void backButton();
    // Tells the controller, once.
    void closeWebView();

    // Late answers to the page.
    void notifyTournamentRegistration(const std::string& text);
    void notifyVcardInfoToWebView(const std::string& text);

    void enter() override;

private:
    void addHeader();
    void addPage();
    bool shouldStartLoading(const std::string& address);
    void loadEnded();
    void showCloseButton();
    void showBackButton();
    void addHiddenButton(engine::Ref<engine::Sprite> picture, float x);
    void closeAfter(std::function<void()> errand);

    std::string url_;
    engine::Ref<engine::Node> header_;
    engine::Ref<QuobiLabel> title_;
    engine::Ref<engine::Sprite> spinner_;
    engine::Ref<engine::WebView> webView_;
    std::unique_ptr<PageBridge> bridge_;
    bool closed_ = false;

public:  // Spare: nothing calls these.
    void notifyMediaDowndload(const std::string& text);
    // Leaves one that is open on the running scene as it is.
    static void openWebViewOnce(const std::string& url);
};

// On the running scene, in place of one that is open there.
void openWebView(const std::string& url, const std::string& title = "");
// The same inside a screen. `WebViewLayer::current` does not find it there.
void openWebViewOn(engine::Node& parent, int z, const std::string& url, const std::string& title = "");

// The game's own site in place of an empty address.
std::string orDefaultWebAddress(const std::string& url);
