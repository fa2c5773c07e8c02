#include "engine/web/web_view.h"

#include <algorithm>
#include <cmath>

#include "engine/device/http_transfer.h"
#include "engine/device/links.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/web/hosted_page.h"

namespace engine {
namespace {

constexpr char kFont[] = "fonts/Lato-Medium.ttf";
constexpr Color kMessageColor{70, 70, 74};
// Web pages for phones are about 400 CSS pixels wide. This factor scales them to the 640 points of the game's design.
constexpr float kPointsPerPagePixel = 1.6f;
constexpr int kMaxEventsPerFrame = 20;

constexpr char kLoadFailedText[] = "This page could not be loaded.";
constexpr char kPageCrashedText[] = "This page cannot be shown.";

// Takes a copy of the handler, because the handler may replace itself during the call.
void callHandler(const std::function<void(const std::string&)> handler, const std::string& address) {
    if (handler) handler(address);
}

}  // namespace

WebView::WebView()
    : background_(create<ColorLayer>(colors::white, Size{})),
      picture_(create<Sprite>()),
      messageLabel_(create<Label>("", kFont, 28)) {
    setAnchor({0.5f, 0.5f});
    picture_->setAnchor({0, 1});
    messageLabel_->setTextColor(kMessageColor);
    messageLabel_->setAlignment(Align::Center);
    addChild(background_);
    addChild(picture_);
    addChild(messageLabel_);
    addInputListeners();
    schedule(&WebView::handlePageEvents, 0);
}

WebView::~WebView() = default;

void WebView::setContentSize(Size size) {
    Node::setContentSize(size);
    background_->setContentSize(size);
    picture_->setPosition(at(0, 1));
    messageLabel_->setMaxLineWidth(size.width * 0.85f);
    messageLabel_->setPosition(at(0.5f, 0.55f));
}

void WebView::onLeaveStage() {
    page_ = nullptr;
    handleEvent(TextFieldFocusChanged{false});
    Node::onLeaveStage();
}

void WebView::setCommandScheme(std::string scheme, std::function<void(const std::string& url)> handler) {
    commandScheme_ = std::move(scheme);
    commandHandler_ = std::move(handler);
}

// ---- Navigation

void WebView::load(const std::string& url) {
    scheduleOnce("visit", 0, [this, url] { startNavigation(url); });
}

void WebView::startNavigation(const std::string& url) {
    const Ref<WebView> kept = this;
    if (!allowsNavigation(url, false) || !isOnStage()) return;
    reloadedUrl_.clear();
    loadInRenderer(url);
}

bool WebView::allowsNavigation(const std::string& url, bool isRedirection) {
    // A redirection comes from a server and not from the page, so it cannot be a command.
    const bool isCommand = !commandScheme_.empty() && url.starts_with(commandScheme_ + ":");
    if (isCommand && !isRedirection) {
        callHandler(commandHandler_, url);
        return false;
    }
    if (const auto filter = navigationFilter_; filter && !filter(url)) return false;
    if (isWebUrl(url)) return true;
    handleLoadFailure(url, kLoadFailedText);
    return false;
}

void WebView::playVideo(const std::string& path, bool hasSound) {
    videoPath_ = path;
    scheduleOnce("visit", 0, [this, hasSound] { loadInRenderer(hasSound ? kVideoPlayerUrl : kSilentVideoPlayerUrl); });
}

void WebView::loadInRenderer(const std::string& url) {
    if (!page_) {
        page_ = std::make_unique<HostedPage>(videoPath_);
        updateSizeAndPicture();
    }
    requestedUrl_ = url;
    page_->sendCommand(PageLoadRequest{url, caCertificatesFile(), maxSecondsWithoutProgress_});
}

void WebView::goBack() {
    if (!canGoBack()) return;
    --availableBackSteps_;
    reloadedUrl_.clear();
    if (page_) page_->sendCommand(PageBackRequest{availableBackSteps_});
}

// ---- Events, picture and scripts of the page

void WebView::handlePageEvents() {
    const Ref<WebView> kept = this;
    if (page_) updateSizeAndPicture();
    for (int eventCount = 0; page_ && eventCount < kMaxEventsPerFrame; ++eventCount) {
        const auto event = page_->receiveEvent();
        if (!event) break;
        std::visit([this](const auto& what) { handleEvent(what); }, *event);
    }
    if (page_ && page_->hasConnectionFailed()) {
        page_ = nullptr;
        availableBackSteps_ = 0;
        handleEvent(PageCrashed{});
    }
}

// Gives the page as many pixels as its view covers in the frame, and shows the latest picture of the page. A new
// picture is shown one frame after it was created, because it would take too long to do both in one frame.
void WebView::updateSizeAndPicture() {
    const float density = director().pixelsPerPoint();
    const auto pixels = [density](float points) { return std::max(1, static_cast<int>(std::ceil(points * density))); };
    const PageSize size{pixels(width()), pixels(height()), density * kPointsPerPagePixel};
    if (size != page_->size()) return page_->setSize(size, density);
    const Ref<Texture> picture = page_->picture();
    picture_->setTexture(picture);
    if (picture) picture_->setTextureRect({{}, picture->size()});
}

void WebView::handleEvent(const NavigationRequest& request) {
    hasForeignFrames_ = request.mayBeFromOtherSite;
    const bool isAllowed = this->allowsNavigation(request.url, request.isRedirection);
    if (page_) page_->sendCommand(NavigationDecision{isAllowed});
}

void WebView::handleEvent(const PageShown& page) {
    url_ = page.url;
    availableBackSteps_ = page.availableBackSteps;
    requestedUrl_.clear();
    messageLabel_->setString("");
    picture_->setVisible(true);
}

void WebView::handleEvent(const PageLoaded&) { callHandler(pageLoadedHandler_, url_); }

void WebView::handleEvent(const PageLoadFailed& failure) { handleLoadFailure(failure.url, kLoadFailedText); }

// Loads the page again once. If it crashes again, an error message is shown instead.
void WebView::handleEvent(const PageCrashed&) {
    handleEvent(TextFieldFocusChanged{false});
    scriptResult_ = "";  // ends the wait in evaluateAndWait, since the page cannot reply
    const std::string url = requestedUrl_.empty() ? url_ : requestedUrl_;
    // The URL is empty while an error message is shown. Nothing needs to be loaded then. If the player goes back to the
    // crashed page, the renderer loads it again.
    if (url.empty()) return;
    if (std::exchange(reloadedUrl_, url) == url) {
        // Clears the URL, so that handleLoadFailure() adds no back step to the page that has crashed twice.
        url_.clear();
        return handleLoadFailure(url, kPageCrashedText);
    }
    if (page_ && requestedUrl_.empty()) return page_->sendCommand(PageBackRequest{availableBackSteps_});
    // If the whole renderer is ending, a page that is opened immediately would end with it. So wait for the next frame.
    scheduleOnce("visit", 0, [this, url] { loadInRenderer(url); });
}

void WebView::handleEvent(const PictureUpdate& update) { page_->applyPictureUpdate(update); }

void WebView::handleEvent(const ScriptResult& reply) { scriptResult_ = reply.text; }

void WebView::handleLoadFailure(const std::string& url, const char* message) {
    requestedUrl_.clear();
    // Shows no message if the URL of a link is neither http nor https, so that the player stays on the page with the
    // link.
    if (url_.empty() || isWebUrl(url)) {
        // Counts one more back step, because the player can go back from the message to the current page.
        if (!url_.empty()) ++availableBackSteps_;
        url_.clear();
        messageLabel_->setString(message);
        picture_->setVisible(false);
    }
    callHandler(loadFailedHandler_, url);
}

void WebView::evaluate(const std::string& script) {
    if (page_ && !url_.empty()) page_->sendCommand(PageScript{url_, script});
}

std::string WebView::evaluateAndWait(const std::string& script) {
    if (!page_ || url_.empty()) return "";
    page_->sendCommand(PageScript{url_, script, true});
    for (scriptResult_.reset(); page_ && !scriptResult_; handlePageEvents()) page_->waitForEvent();
    return scriptResult_.value_or("");
}

// ---- Input from the player

void WebView::addInputListeners() {
    const auto sendTouch = [this](PageTouch::Phase phase) {
        return [this, phase](Touch& touch) {
            if (page_ && forwardsTouch_) page_->sendCommand(PageTouch{phase, toPicturePosition(touch.location())});
        };
    };
    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [this, began = sendTouch(PageTouch::Phase::Began)](Touch& touch) {
        if (!containsPoint(touch.location())) return false;
        // A page that is hidden by an error message receives no touches.
        forwardsTouch_ = !url_.empty();
        updateTextInputTarget();
        began(touch);
        return true;
    };
    touches->moved = sendTouch(PageTouch::Phase::Moved);
    touches->ended = sendTouch(PageTouch::Phase::Ended);
    touches->cancelled = sendTouch(PageTouch::Phase::Cancelled);
    addListener(touches);

    auto wheel = create<WheelListener>();
    wheel->turned = [this](Vec2 point, float points) {
        if (!containsPoint(point)) return false;
        if (page_) page_->sendCommand(PageScroll{toPicturePosition(point), points * director().pixelsPerPoint()});
        return true;
    };
    addListener(wheel);
}

Vec2 WebView::toPicturePosition(Vec2 worldPoint) const {
    const Vec2 point = toNode(worldPoint);
    return Vec2{point.x, height() - point.y} * director().pixelsPerPoint();
}

void WebView::handleEvent(const TextFieldFocusChanged& change) {
    hasTextFieldFocus_ = change.hasFocus;
    updateTextInputTarget();
}

void WebView::updateTextInputTarget() {
    Input& input = director().input();
    if (hasTextFieldFocus_ && !input.textInputTarget()) input.setTextInputTarget(this);
    if (!hasTextFieldFocus_ && input.textInputTarget() == this) input.setTextInputTarget(nullptr);
}

void WebView::onTextTyped(std::string_view text) {
    if (page_) page_->sendCommand(PageTextInput{std::string(text)});
}

void WebView::onEditKeyPressed(EditKey key) {
    if (page_) page_->sendCommand(PageKeyPress{key});
}

}  // namespace engine
