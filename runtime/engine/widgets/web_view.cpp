/*
 * Shows the current address on a plain sheet, with a button that passes it to openLink(). load()
 * and goBack() both hand a visit to begin(), which schedules go() instead of calling it directly.
 * There the visit either goes to the script handler, is refused, is reported as failed, or becomes
 * the new last entry of the history and the shown address. In the last case the finished handler
 * is told through one more scheduled call.
 */
#include "engine/widgets/web_view.h"

#include "engine/device/links.h"
#include "engine/scene/color_layer.h"
#include "engine/text/label.h"
#include "engine/widgets/menu.h"

namespace engine {
namespace {

constexpr char kFont[] = "fonts/Lato-Medium.ttf";
constexpr Color kPaper{246, 246, 244};
constexpr Color kInk{70, 70, 74};
constexpr Color kAccent{38, 110, 200};

Ref<MenuItem> openButton(MenuItem::Handler open) {
    auto label = create<Label>("Open in browser", kFont, 26);
    // The button extends 30 points beyond the text on the left and right, and 18 above and below.
    auto area = create<ColorLayer>(kAccent, Size{label->width() + 60, label->height() + 36});
    label->setPosition(area->at(0.5f, 0.5f));
    area->addChild(label);
    return create<MenuItem>(area, std::move(open));
}

}  // namespace

// The button's handler reads address_ when it is pressed, so the same button serves every page.
// The last call hides it, because no address is set yet.
WebView::WebView()
    : paper_(create<ColorLayer>(kPaper, Size{})),
      shownAddress_(create<Label>("", kFont, 24)),
      button_(openButton([this] { openLink(address_); })) {
    setAnchor({0.5f, 0.5f});
    shownAddress_->setTextColor(kInk);
    shownAddress_->setAlignment(Align::Center);
    shownAddress_->setBreaksInsideWords(true);
    addChild(paper_);
    addChild(shownAddress_);
    addChild(create<Menu>(button_));
    showAddress();
}

void WebView::setContentSize(Size size) {
    Node::setContentSize(size);
    paper_->setContentSize(size);
    shownAddress_->setMaxLineWidth(size.width * 0.85f);
    shownAddress_->setPosition(at(0.5f, 0.55f));
    // The new line width can change the height of the wrapped address, and the button's position
    // depends on that height.
    showAddress();
}

void WebView::showAddress() {
    shownAddress_->setString(address_);
    button_->setVisible(!address_.empty());
    // A label 60 high and a button 66 high give 30 + 66 = 96 points below the label's position. An
    // address that wraps onto more lines pushes the button further down.
    button_->setPosition(at(0.5f, 0.55f) - Vec2{0, shownAddress_->height() / 2 + button_->height()});
}

void WebView::setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler) {
    scriptScheme_ = std::move(scheme);
    script_ = std::move(handler);
}

void WebView::load(const std::string& address) { begin({address, false}); }

void WebView::goBack() {
    if (canGoBack()) begin({history_[history_.size() - 2], true});
}

void WebView::begin(Visit visit) {
    scheduleOnce("visit", 0, [this, visit = std::move(visit)] { go(visit); });
}

void WebView::go(const Visit& visit) {
    // Copies, since each may set itself or another anew.
    const auto tell = [&](const auto handler) {
        if (handler) handler(visit.address);
    };
    // The colon makes the whole scheme match: "app" accepts "app:close" but not "apple:close".
    // Without the test for an empty scheme, an address that starts with a colon would match.
    if (!scriptScheme_.empty() && visit.address.starts_with(scriptScheme_ + ":")) return tell(script_);
    if (const auto ask = shouldStart_; ask && !ask(visit.address)) return;
    // Tested after the handler has been asked, because the handler may take this view off the
    // stage.
    if (!isOnStage()) return;
    const bool isPage = visit.address.starts_with("http://") || visit.address.starts_with("https://");
    // The exchange stands first so that the flag is used up by this visit even if the address is
    // no page.
    if (std::exchange(failsNext_, false) || !isPage) return tell(failed_);
    if (visit.isBack) {
        // With the history A, B, a visit back to A removes B. A is then the last entry already and
        // must not be added again.
        history_.pop_back();
    } else {
        history_.push_back(visit.address);
    }
    address_ = visit.address;
    showAddress();
    scheduleOnce("visit", 0, [this, visit] {
        if (const auto handler = finished_) handler(visit.address);
    });
}

void WebView::evaluate(const std::string& script) {
    if (!address_.empty()) scripts_.push_back({address_, script});
}

}  // namespace engine
