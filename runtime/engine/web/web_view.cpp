#include "engine/web/web_view.h"

#include <algorithm>
#include <cmath>

#include "engine/device/links.h"
#include "engine/device/safe_transfer.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/web/hosted_page.h"

namespace engine {
namespace {

constexpr char kFont[] = "fonts/Lato-Medium.ttf";
constexpr Color kInk{70, 70, 74};
// Web pages for phones are 400 CSS pixels wide. This factor scales them to the game's screen, which is 640 points wide.
constexpr float kPointsPerPagePixel = 1.6f;
constexpr int kMostNewsInAFrame = 20;

constexpr char kNotLoaded[] = "This page could not be loaded.";
constexpr char kNotShown[] = "This page cannot be shown.";

// Takes a copy of the handler, because the handler may replace itself during the call.
void tell(const std::function<void(const std::string&)> handler, const std::string& address) {
    if (handler) handler(address);
}

}  // namespace

WebView::WebView()
    : paper_(create<ColorLayer>(colors::white, Size{})),
      picture_(create<Sprite>()),
      message_(create<Label>("", kFont, 28)) {
    setAnchor({0.5f, 0.5f});
    picture_->setAnchor({0, 1});
    message_->setTextColor(kInk);
    message_->setAlignment(Align::Center);
    addChild(paper_);
    addChild(picture_);
    addChild(message_);
    hearTouches();
    schedule(&WebView::hearPage, 0);
}

WebView::~WebView() = default;

void WebView::setContentSize(Size size) {
    Node::setContentSize(size);
    paper_->setContentSize(size);
    picture_->setPosition(at(0, 1));
    message_->setMaxLineWidth(size.width * 0.85f);
    message_->setPosition(at(0.5f, 0.55f));
}

void WebView::leave() {
    page_ = nullptr;
    hear(PageTyping{false});
    Node::leave();
}

void WebView::setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler) {
    scriptScheme_ = std::move(scheme);
    script_ = std::move(handler);
}

// ---- Navigation

void WebView::load(const std::string& address) {
    scheduleOnce("visit", 0, [this, address] { go(address); });
}

void WebView::go(const std::string& address) {
    const Ref<WebView> kept = this;
    if (!mayGo(address, false) || !isOnStage()) return;
    revived_.clear();
    visit(address);
}

bool WebView::mayGo(const std::string& address, bool isRedirection) {
    // Commands are accepted only from the page that is shown. A redirection comes from a server instead, so it cannot
    // be a command.
    const bool isCommand = !scriptScheme_.empty() && address.starts_with(scriptScheme_ + ":");
    if (isCommand && !isRedirection) {
        tell(script_, address);
        return false;
    }
    if (const auto ask = shouldStart_; ask && !ask(address)) return false;
    if (isWebAddress(address)) return true;
    fail(address, kNotLoaded);
    return false;
}

void WebView::playVideo(const std::string& file) {
    video_ = file;
    scheduleOnce("visit", 0, [this] { visit(kPlayer); });
}

void WebView::visit(const std::string& address) {
    if (!page_) {
        page_ = std::make_unique<HostedPage>(video_);
        follow();
    }
    asked_ = address;
    page_->say(PageVisit{address, httpRoots()});
}

void WebView::goBack() {
    if (!canGoBack()) return;
    --steps_;
    revived_.clear();
    if (page_) page_->say(PageReturn{steps_});
}

// ---- Events from the page

void WebView::hearPage() {
    const Ref<WebView> kept = this;
    if (page_) follow();
    for (int heard = 0; page_ && heard < kMostNewsInAFrame; ++heard) {
        const auto news = page_->hear();
        if (!news) break;
        std::visit([this](const auto& what) { hear(what); }, *news);
    }
    if (page_ && page_->hasEnded()) {
        page_ = nullptr;
        steps_ = 0;
        hear(PageDied{});
    }
}

// Gives the page as many pixels as its view covers on the screen, and shows the latest picture of the page. A new
// picture is shown one frame after it was created, because it would take too long to do both in one frame.
void WebView::follow() {
    const float density = director().pixelsPerPoint();
    const auto pixels = [density](float points) { return std::max(1, static_cast<int>(std::ceil(points * density))); };
    const PageSize view{pixels(width()), pixels(height()), density * kPointsPerPagePixel};
    if (view != page_->view()) return page_->setView(view, density);
    const Ref<Texture> picture = page_->picture();
    picture_->setTexture(picture);
    if (picture) picture_->setTextureRect({{}, picture->size()});
}

void WebView::hear(const PageQuestion& question) {
    hasGuests_ = question.mayBeAGuests;
    const bool mayGo = this->mayGo(question.address, question.isRedirection);
    if (page_) page_->say(PageVerdict{mayGo});
}

void WebView::hear(const PageShown& page) {
    address_ = page.address;
    steps_ = page.steps;
    asked_.clear();
    message_->setString("");
    picture_->setVisible(true);
}

void WebView::hear(const PageLoaded&) { tell(finished_, address_); }

void WebView::hear(const PageFailed& failure) { fail(failure.address, kNotLoaded); }

// Loads the page again once. If it crashes again, an error message is shown instead.
void WebView::hear(const PageDied&) {
    hear(PageTyping{false});
    reply_ = "";  // ends the wait in evaluateAndWait, since the page cannot reply
    const std::string address = asked_.empty() ? address_ : asked_;
    // The URL is empty while an error message is shown. Nothing needs to be loaded then. If the player goes back to the
    // crashed page, the renderer loads it again.
    if (address.empty()) return;
    if (std::exchange(revived_, address) == address) {
        // Clears the URL, so that handleLoadFailure() adds no back step to the page that has crashed twice.
        address_.clear();
        return fail(address, kNotShown);
    }
    if (page_ && asked_.empty()) return page_->say(PageReturn{steps_});
    // If the whole renderer is ending, a page that is opened immediately would end with it. So wait for the next frame.
    scheduleOnce("visit", 0, [this, address] { visit(address); });
}

void WebView::hear(const PictureNews& news) { page_->take(news); }

void WebView::hear(const PageReply& reply) { reply_ = reply.text; }

void WebView::fail(const std::string& address, const char* message) {
    asked_.clear();
    // Shows no message if a link leads to something other than a web page, so that the player stays on the page with
    // the link.
    if (address_.empty() || isWebAddress(address)) {
        // Counts one more back step, because the player can go back from the message to the current page.
        if (!address_.empty()) ++steps_;
        address_.clear();
        message_->setString(message);
        picture_->setVisible(false);
    }
    tell(failed_, address);
}

void WebView::evaluate(const std::string& script) {
    if (page_ && !address_.empty()) page_->say(PageScript{address_, script});
}

std::string WebView::ask(const std::string& script) {
    if (!page_ || address_.empty()) return "";
    page_->say(PageScript{address_, script, true});
    for (reply_.reset(); page_ && !reply_; hearPage()) page_->waitForNews();
    return reply_.value_or("");
}

// ---- Input from the player

void WebView::hearTouches() {
    const auto say = [this](PageTouch::Phase phase) {
        return [this, phase](Touch& touch) {
            if (page_ && isTouched_) page_->say(PageTouch{phase, onPicture(touch.location())});
        };
    };
    auto touches = create<TouchListener>();
    touches->swallows = true;
    touches->began = [this, began = say(PageTouch::Phase::Began)](Touch& touch) {
        if (!covers(touch.location())) return false;
        // A page that is hidden by an error message receives no touches.
        isTouched_ = !address_.empty();
        takeText();
        began(touch);
        return true;
    };
    touches->moved = say(PageTouch::Phase::Moved);
    touches->ended = say(PageTouch::Phase::Ended);
    touches->cancelled = say(PageTouch::Phase::Cancelled);
    addListener(touches);

    auto wheel = create<WheelListener>();
    wheel->turned = [this](Vec2 point, float points) {
        if (!covers(point)) return false;
        if (page_) page_->say(PageWheel{onPicture(point), points * director().pixelsPerPoint()});
        return true;
    };
    addListener(wheel);
}

Vec2 WebView::onPicture(Vec2 worldPoint) const {
    const Vec2 point = toNode(worldPoint);
    return Vec2{point.x, height() - point.y} * director().pixelsPerPoint();
}

void WebView::hear(const PageTyping& typing) {
    takesText_ = typing.begins;
    takeText();
}

void WebView::takeText() {
    Input& input = director().input();
    if (takesText_ && !input.textTaker()) input.setTextTaker(this);
    if (!takesText_ && input.textTaker() == this) input.setTextTaker(nullptr);
}

void WebView::typed(std::string_view text) {
    if (page_) page_->say(PageText{std::string(text)});
}

void WebView::pressed(EditKey key) {
    if (page_) page_->say(PageKey{key});
}

}  // namespace engine
