/*
 * Builds a browser layer with a header bar above a web view and decides when the page gives way to
 * the game again. The URL is only stored at first, and onEnterStage() requests it, so it has to be
 * set before the layer gets a parent. Page commands go through the bridge and links through a
 * filter, and both can reach runAndClosePage(), which defers the work. The back key and the header
 * buttons share backButton(), which leaves through closeWebView() when there is no history.
 */
#include "widgets/web/web_view_layer.h"

#include "controller/entry/deep_links.h"
#include "controller/game_controller.h"
#include "controller/play/tournaments.h"
#include "platform/deployment_config.h"
#include "platform/log.h"
#include "widgets/kit.h"
#include "widgets/kit/touch_blocker.h"
#include "widgets/panels/title_bar.h"
#include "widgets/web/page_bridge.h"

using namespace engine;

WebViewLayer* WebViewLayer::current() {
    const Scene* scene = director().runningScene();
    return scene ? scene->child<WebViewLayer>(kNodeTag) : nullptr;
}

WebViewLayer::WebViewLayer() {
    swallowTouches(*this);
    const auto onBackKey = [this] {
        // Reads the timer at the time of the key press, so it does not matter that the constructor
        // sets it after this listener.
        if (!ignoreTapsTimer_.isRunning()) backButton();
    };
    addBackKeyListener(*this, onBackKey, KeyPropagation::Stop);
    addChild(create<ColorLayer>(colors::black.withAlpha(180)));
    // The header comes first, because the tap blocker is attached to it and the web view takes its
    // size from it.
    addHeader();
    ignoreTapsTimer_ = TouchBlocker::blockFirstTaps(*headerBar_);  // its buttons go back like the back key
    addWebView();
}

// Defined here because the header only declares PageBridge, and unique_ptr needs the complete type
// to delete it.
WebViewLayer::~WebViewLayer() = default;

void WebViewLayer::addHeader() {
    headerBar_ = put(*this, create<ColorLayer>(palette::kHeader, Size{width(), TitleBar::kHeight}),
                     TitleBar::positionAtTopOfScreen());
    titleLabel_ = putInCenter(*headerBar_, makeLabel("", fonts::kBold, 28, palette::kInk));
    spinner_ = makeSpinner();
    fitInto(*spinner_, headerBar_->contentSize() * 0.7f);
    put(*headerBar_, spinner_, {spinner_->bounds().width, headerBar_->height() / 2});
    showCloseButton();
}

void WebViewLayer::showCloseButton() {
    const auto cross = makeSprite("cross_btn.png");
    addHiddenButton(cross, width() - cross->width());
}

void WebViewLayer::showBackButton() {
    const auto arrow = Sprite::fromFile("back_btn.png");
    addHiddenButton(arrow, arrow->width());
}

// Adds a button that goes back, like the device's back key. The button is always hidden.
void WebViewLayer::addHiddenButton(Ref<Sprite> picture, float x) {
    const auto button = makeButton(std::move(picture), [this] { backButton(); });
    putButton(*headerBar_, button, {x, headerBar_->height() / 2})->setVisible(false);
}

void WebViewLayer::addWebView() {
    webView_ = create<WebView>();
    // The header's y is taken as its lower edge. With a width of 1000 and y = 700, the view is
    // 1000 x 700 and is placed at (500, 350).
    webView_->setContentSize({width(), headerBar_->y()});
    put(*this, webView_, {width() / 2, headerBar_->y() / 2});

    // The bridge has to exist before a command arrives, because the command handler dereferences
    // it without a check.
    pageBridge_ = std::make_unique<PageBridge>(*webView_,
                                               [this](const PageBridge::Callback& action) { runAndClosePage(action); });
    webView_->setCommandScheme(PageBridge::kScheme,
                               [this](const std::string& command) { pageBridge_->executeCommand(command); });
    webView_->setNavigationFilter([this](const std::string& url) { return shouldLoadUrl(url); });
    webView_->setPageLoadedHandler([this](const std::string&) { onPageLoadEnded(); });
    // A failed load ends like a successful one, so the spinner does not stay forever.
    webView_->setLoadFailedHandler([this](const std::string&) { onPageLoadEnded(); });
}

void WebViewLayer::onEnterStage() {
    if (isOnStage()) return;
    // Keeps the layer alive until this function ends, because closeWebView() may drop the parent's
    // reference, which can be the last one.
    const Ref<WebViewLayer> kept = this;
    Layer::onEnterStage();
    if (controller().deepLinks().isDeepLinkOrFinishUrlString(initialUrl_)) {
        closeWebView();
    } else {
        webView_->load(initialUrl_);
    }
}

void WebViewLayer::setTitleToWebView(const std::string& title) { titleLabel_->setString(title); }

bool WebViewLayer::shouldLoadUrl(const std::string& url) {
    if (!roles::DeepLinks::shouldCloseWebView(url)) return true;
    // Copies the URL, because the action runs after the caller's string may be gone.
    runAndClosePage([url] { controller().deepLinks().isDeepLinkOrFinishUrlString(url); });
    return false;
}

void WebViewLayer::onPageLoadEnded() {
    const auto replaceSpinner = [this] {
        // Several loads can end during the wait. The first callback removes the spinner and adds
        // the button; later ones find no parent and stop.
        if (!spinner_->parent()) return;
        spinner_->removeFromParent();
        showBackButton();
    };
    run(sequence(wait(2), call(replaceSpinner)));
}

// Runs the action and closes the page in a later frame, because the web view may be calling this function at the
// moment.
void WebViewLayer::runAndClosePage(std::function<void()> action) {
    performOnMainThread([layer = Ref(this), action = std::move(action)] {
        // Of two queued actions, the first closes the layer, so the second is dropped here.
        if (!layer->isOnStage()) return;
        action();
        layer->closeWebView();
    });
}

void WebViewLayer::backButton() {
    if (webView_->canGoBack()) {
        webView_->goBack();
    } else {
        closeWebView();
    }
}

void WebViewLayer::closeWebView() {
    // The flag is set before the removal, so a nested call returns at once and the controller is
    // notified once.
    if (std::exchange(isClosed_, true)) return;
    removeFromParent();
    controller().tournaments().webViewCloseButtonPressed();
}

void WebViewLayer::notifyTournamentRegistration(const std::string& text) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "WEB_VIEW::notifyTournamentRegistration ", "%s",
                                        text.c_str());
    pageBridge_->callPageFunction("notifyTournamentRegistration", text);
}

void WebViewLayer::notifyVcardInfoToWebView(const std::string& text) {
    pageBridge_->callFunctionIfGamePage("getVcardForIds", text);
}

void openWebViewOn(Node& parent, int z, const std::string& url, const std::string& title) {
    const auto layer = WebViewLayer::createWebView();
    // The URL has to be set before addChild(), which can trigger the loading. The old layer is
    // removed first, so that the tag stays unique. This removal bypasses closeWebView(), so the
    // controller is not notified.
    layer->setURLToWebView(url);
    layer->setTitleToWebView(title);
    parent.removeChild(WebViewLayer::kNodeTag);
    parent.addChild(layer, z, WebViewLayer::kNodeTag);
}

void openWebView(const std::string& url, const std::string& title) {
    if (Scene* scene = director().runningScene()) openWebViewOn(*scene, 0, url, title);
}

std::string urlOrHomePage(const std::string& url) {
    return url.empty() ? quobi::deploymentConfig().text("pages", "home") : url;
}

void WebViewLayer::notifyMediaDowndload(const std::string& text) {
    pageBridge_->callFunctionIfGamePage("notifyDownloadPercentage", text);
}

void WebViewLayer::openWebViewIfNoneIsOpen(const std::string& url) {
    if (!current()) openWebView(url);
}
