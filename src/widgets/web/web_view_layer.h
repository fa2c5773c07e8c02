#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"
#include "engine/web/web_view.h"
#include "widgets/kit/quobi_label.h"

class PageBridge;

// The game's own browser. It shows one page below a header. The page communicates with the game through a PageBridge.
// The back key goes back in the history of the page. At the first page, it closes the layer. A new layer ignores the
// back key at first, because it can open without a tap, for example with the result of a tournament.
//
//     openWebView(url, "FAQ");
//     if (auto* web = WebViewLayer::current()) web->notifyTournamentRegistration(answer);
class WebViewLayer : public engine::Layer {
public:
    static constexpr int kNodeTag = 1003;

    static engine::Ref<WebViewLayer> createWebView() { return engine::create<WebViewLayer>(); }
    // Returns the layer that openWebView has added to the running scene, or null.
    static WebViewLayer* current();

    WebViewLayer();
    ~WebViewLayer() override;

    // The page is loaded when the layer is added to the stage. Later calls have no effect.
    void setURLToWebView(std::string url) { initialUrl_ = std::move(url); }
    void setTitleToWebView(const std::string& title);
    // Returns the URL of the page that is shown now.
    const std::string& currentUrl() const { return webView_->url(); }

    void backButton();
    // Removes the layer and notifies the controller. Further calls have no effect.
    void closeWebView();

    // These functions pass replies of the server to the page.
    void notifyTournamentRegistration(const std::string& text);
    void notifyVcardInfoToWebView(const std::string& text);

    void onEnterStage() override;

private:
    void addHeader();
    void addWebView();
    bool shouldLoadUrl(const std::string& url);
    void onPageLoadEnded();
    void showCloseButton();
    void showBackButton();
    void addHiddenButton(engine::Ref<engine::Sprite> picture, float x);
    void runAndClosePage(std::function<void()> action);

    std::string initialUrl_;
    engine::ActionHandle ignoreTapsTimer_;
    engine::Ref<engine::Node> headerBar_;
    engine::Ref<QuobiLabel> titleLabel_;
    engine::Ref<engine::Sprite> spinner_;
    engine::Ref<engine::WebView> webView_;
    std::unique_ptr<PageBridge> pageBridge_;
    bool isClosed_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    void notifyMediaDowndload(const std::string& text);
    // Does nothing if a web page is already open on the running scene.
    static void openWebViewIfNoneIsOpen(const std::string& url);
};

// Opens a web page on the running scene. Replaces the web page that is open there.
void openWebView(const std::string& url, const std::string& title = "");
// Opens a web page inside `parent`. `WebViewLayer::current` finds it only if `parent` is the running scene.
void openWebViewOn(engine::Node& parent, int z, const std::string& url, const std::string& title = "");

// Returns the URL, or the URL of the game's home page if `url` is empty.
std::string urlOrHomePage(const std::string& url);
