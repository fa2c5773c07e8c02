#include "widgets/web/web_view_layer.h"

#include "controller/entry/deep_links.h"
#include "controller/game_controller.h"
#include "controller/play/tournaments.h"
#include "platform/deployment.h"
#include "platform/log.h"
#include "widgets/kit.h"
#include "widgets/panels/title_bar.h"
#include "widgets/web/page_bridge.h"

using namespace engine;

WebViewLayer* WebViewLayer::current() {
    const Scene* scene = director().runningScene();
    return scene ? scene->child<WebViewLayer>(kTag) : nullptr;
}

WebViewLayer::WebViewLayer() {
    swallowTouches(*this);
    onBackKey(
        *this, [this] { backButton(); }, Keys::Kept);
    addChild(create<ColorLayer>(colors::black.withAlpha(180)));
    addHeader();
    addPage();
}

WebViewLayer::~WebViewLayer() = default;

void WebViewLayer::addHeader() {
    header_ =
        put(*this, create<ColorLayer>(palette::kHeader, Size{width(), TitleBar::kHeight}), TitleBar::topOfScreen());
    title_ = putInMiddle(*header_, makeLabel("", fonts::kBold, 28, palette::kInk));
    spinner_ = makeSpinner();
    fitInto(*spinner_, header_->contentSize() * 0.7f);
    put(*header_, spinner_, {spinner_->bounds().width, header_->height() / 2});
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

// Adds a button that goes back, like the device's back key. The button is hidden, because players use the key.
void WebViewLayer::addHiddenButton(Ref<Sprite> picture, float x) {
    const auto button = makeButton(std::move(picture), [this] { backButton(); });
    putButton(*header_, button, {x, header_->height() / 2})->setVisible(false);
}

void WebViewLayer::addPage() {
    webView_ = create<WebView>();
    webView_->setContentSize({width(), header_->y()});
    put(*this, webView_, {width() / 2, header_->y() / 2});

    bridge_ = std::make_unique<PageBridge>(*webView_, [this](const PageBridge::Errand& errand) { closeAfter(errand); });
    webView_->setScriptScheme(PageBridge::kScheme, [this](const std::string& command) { bridge_->obey(command); });
    webView_->setShouldStart([this](const std::string& address) { return shouldStartLoading(address); });
    webView_->setFinished([this](const std::string&) { loadEnded(); });
    webView_->setFailed([this](const std::string&) { loadEnded(); });
}

void WebViewLayer::enter() {
    if (isOnStage()) return;
    const Ref<WebViewLayer> kept = this;
    Layer::enter();
    if (controller().deepLinks().isDeepLinkOrFinishUrlString(url_)) {
        closeWebView();
    } else {
        webView_->load(url_);
    }
}

void WebViewLayer::setTitleToWebView(const std::string& title) { title_->setString(title); }

bool WebViewLayer::shouldStartLoading(const std::string& address) {
    if (!roles::DeepLinks::leadsBackToGame(address)) return true;
    closeAfter([address] { controller().deepLinks().isDeepLinkOrFinishUrlString(address); });
    return false;
}

void WebViewLayer::loadEnded() {
    const auto replaceSpinner = [this] {
        if (!spinner_->parent()) return;
        spinner_->removeFromParent();
        showBackButton();
    };
    run(sequence(wait(2), call(replaceSpinner)));
}

// Runs the action in a later frame. The web view may be calling this function at the moment, and closing the page would
// destroy the web view during its own call.
void WebViewLayer::closeAfter(std::function<void()> errand) {
    performOnMainThread([layer = Ref(this), errand = std::move(errand)] {
        if (!layer->isOnStage()) return;
        errand();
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
    if (std::exchange(closed_, true)) return;
    removeFromParent();
    controller().tournaments().webViewCloseButtonPressed();
}

void WebViewLayer::notifyTournamentRegistration(const std::string& text) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "WEB_VIEW::notifyTournamentRegistration ", "%s",
                                        text.c_str());
    bridge_->answer("notifyTournamentRegistration", text);
}

void WebViewLayer::notifyVcardInfoToWebView(const std::string& text) { bridge_->answerOwnPage("getVcardForIds", text); }

void openWebViewOn(Node& parent, int z, const std::string& url, const std::string& title) {
    const auto layer = WebViewLayer::createWebView();
    layer->setURLToWebView(url);
    layer->setTitleToWebView(title);
    parent.removeChild(WebViewLayer::kTag);
    parent.addChild(layer, z, WebViewLayer::kTag);
}

void openWebView(const std::string& url, const std::string& title) {
    if (Scene* scene = director().runningScene()) openWebViewOn(*scene, 0, url, title);
}

std::string orDefaultWebAddress(const std::string& url) {
    return url.empty() ? quobi::deployment().text("pages", "home") : url;
}

void WebViewLayer::notifyMediaDowndload(const std::string& text) {
    bridge_->answerOwnPage("notifyDownloadPercentage", text);
}

void WebViewLayer::openWebViewOnce(const std::string& url) {
    if (!current()) openWebView(url);
}
