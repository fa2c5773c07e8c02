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
// A page for phones is 400 of its pixels wide where the design has 640 points.
constexpr float kPointsPerPagePixel = 1.6f;
constexpr int kMostNewsInAFrame = 20;

constexpr char kNotLoaded[] = "This page could not be loaded.";
constexpr char kNotShown[] = "This page cannot be shown.";

// A copy, since a handler may set itself or another anew.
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

// ---- Where the player goes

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
    // A command that comes by a redirection is not from the page that is shown.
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

// ---- What the page says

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

// The page has as many pixels as the frame shows of it. A picture is first drawn in the frame after it was made, since
// both take time.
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

// It is brought back once, and then given up.
void WebView::hear(const PageDied&) {
    hear(PageTyping{false});
    reply_ = "";  // the page will not give one any more
    const std::string address = asked_.empty() ? address_ : asked_;
    if (address.empty()) return;  // a message has taken its place, and the player can go back to it
    if (std::exchange(revived_, address) == address) {
        address_.clear();  // the message takes its place
        return fail(address, kNotShown);
    }
    if (page_ && asked_.empty()) return page_->say(PageReturn{steps_});
    // Not at once: a program that is ending would take the new page along.
    scheduleOnce("visit", 0, [this, address] { visit(address); });
}

void WebView::hear(const PictureNews& news) { page_->take(news); }

void WebView::hear(const PageReply& reply) { reply_ = reply.text; }

void WebView::fail(const std::string& address, const char* message) {
    asked_.clear();
    // When a link is no address of the web, the page that it stands in stays.
    if (address_.empty() || isWebAddress(address)) {
        // The message takes the place of any other page, and one step leads back to that.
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

// ---- What the player does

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
        isTouched_ = !address_.empty();  // a page under a message is not to be touched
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
