#include "engine/web/web_view.h"

#include "engine/device/links.h"
#include "engine/scene/color_layer.h"
#include "engine/web/page_area.h"

namespace engine {
namespace {

constexpr char kFont[] = "fonts/Lato-Medium.ttf";
constexpr Color kInk{70, 70, 74};
constexpr int kMostRedirections = 10;

constexpr char kNotLoaded[] = "This page could not be loaded.";
constexpr char kNotShown[] = "This page cannot be shown.";

// A copy, since a handler may set itself or another anew.
void tell(const std::function<void(const std::string&)> handler, const std::string& address) {
    if (handler) handler(address);
}

}  // namespace

WebView::WebView()
    : paper_(create<ColorLayer>(colors::white, Size{})),
      area_(create<PageArea>([this](const std::string& link) { load(link); },
                             [this] {
                                 fail({address_, true}, kNotShown);
                             })),
      message_(create<Label>("", kFont, 28)) {
    setAnchor({0.5f, 0.5f});
    message_->setTextColor(kInk);
    message_->setAlignment(Align::Center);
    addChild(paper_);
    addChild(area_);
    addChild(message_);
    schedule(&WebView::awaitPage, 0);
}

WebView::~WebView() = default;

void WebView::setContentSize(Size size) {
    Node::setContentSize(size);
    paper_->setContentSize(size);
    area_->setContentSize(size);
    message_->setMaxLineWidth(size.width * 0.85f);
    message_->setPosition(at(0.5f, 0.55f));
}

void WebView::leave() {
    coming_ = nullptr;
    Node::leave();
}

void WebView::setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler) {
    scriptScheme_ = std::move(scheme);
    script_ = std::move(handler);
}

void WebView::load(const std::string& address) { begin({address}); }

void WebView::goBack() {
    if (!canGoBack()) return;
    begin({earlier_.back(), true});
    earlier_.pop_back();
}

void WebView::begin(Visit visit) {
    scheduleOnce("visit", 0, [this, visit = std::move(visit)] { go(visit); });
}

void WebView::go(const Visit& visit) {
    // A redirection is no word of the page that is shown.
    const bool isCommand = !scriptScheme_.empty() && visit.address.starts_with(scriptScheme_ + ":");
    if (isCommand && visit.redirections == 0) return tell(script_, visit.address);
    if (const auto ask = shouldStart_; ask && !ask(visit.address)) return;
    if (!isOnStage()) return;
    coming_ = nullptr;
    if (std::exchange(failsNext_, false) || !isWebAddress(visit.address) || visit.redirections > kMostRedirections) {
        return fail(visit, kNotLoaded);
    }
    coming_ = std::make_unique<RenderedPage>(visit.address, area_->pageSize(), area_->strip(0));
    visit_ = visit;
}

void WebView::awaitPage() {
    if (!coming_) return;
    auto top = coming_->takeStrip();
    if (!top && !coming_->hasEnded()) return;
    auto page = std::move(coming_);
    const Visit visit = visit_;
    const PageFacts& facts = page->facts();
    if (!top) return fail(visit, kNotShown);
    if (!facts.movedTo.empty()) return begin({facts.movedTo, visit.isBack, visit.redirections + 1});
    if (!facts.isLoaded) return fail(visit, kNotLoaded);

    const Ref<WebView> kept = this;
    if (!visit.isBack && !address_.empty()) earlier_.push_back(address_);
    address_ = visit.address;
    message_->setString("");
    area_->show(std::move(page), std::move(*top));
    tell(finished_, visit.address);
}

void WebView::fail(const Visit& visit, const char* message) {
    const Ref<WebView> kept = this;
    // A link that leads to no page at all leaves the page that it stands in.
    if (address_.empty() || isWebAddress(visit.address)) {
        // Any other page gives way to the message, and is a step back from it.
        const std::string left = std::exchange(address_, "");
        if (!visit.isBack && !left.empty()) earlier_.push_back(left);
        message_->setString(message);
        area_->clear();
    }
    tell(failed_, visit.address);
}

void WebView::evaluate(const std::string& script) {
    if (!address_.empty()) scripts_.push_back({address_, script});
}

bool WebView::isDrawn() const { return area_->isDrawn(); }

std::optional<Vec2> WebView::scrollToLink(std::string_view text) { return area_->scrollToLink(text); }

}  // namespace engine
