/*
 * Shows downloaded pictures one after another over a dimmed screen. `setTutHelper` fills the pages
 * and drops those without bytes, and `onEnterStage` then builds the buttons and the first page.
 * `pageIndex_` holds the index of the next page, so the first button shows that page or, after the
 * last one, closes the overlay. Leaving the stage clears the pages and the button bytes, so they
 * must be set again before another use.
 */
#include "widgets/spare/tutorial_overlay.h"

#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kPageZ = 1;
constexpr int kButtonsZ = 2;

// Returns an empty sprite if `bytes` is not a valid picture.
Ref<Sprite> spriteOf(const std::string& bytes) {
    auto image = Image::decode(bytes);
    return image ? Sprite::fromTexture(create<Texture>(std::move(*image))) : create<Sprite>();
}

// The pressed state shows the same texture at a lower opacity. A picture without a texture gets an
// empty pressed sprite.
Ref<MenuItem> fadingButton(const Ref<Sprite>& picture, MenuItem::Handler whenTapped) {
    auto pressed = picture->texture() ? Sprite::fromTexture(picture->texture()) : create<Sprite>();
    pressed->setOpacity(100);
    return create<MenuItem>(picture, pressed, std::move(whenTapped));
}

}  // namespace

TutorialPage::TutorialPage(std::string pictureUrl) : url(std::move(pictureUrl)) {
    // The callback may run after this constructor has returned. It writes to this shared string, because the page may
    // no longer exist then.
    const auto bytes = std::make_shared<std::string>();
    const auto keep = [bytes](const quobi::QbResponse& response) {
        if (!response.error) *bytes = response.body();
    };
    quobi::WebManager::getInstance()->getWebPage(
        {.url = url, .tag = "ImageWithTag" + url, .ttl = lifetimes::kDay, .callback = keep});
    // Takes only what the callback has stored by now. If it runs later, it fills a string that the
    // page does not read again.
    imageBytes = std::move(*bytes);
}

void TutorialOverlay::setTutHelper(const std::vector<std::string>& pictureUrls) {
    TutorialHelper pageSet;
    for (const std::string& address : pictureUrls) pageSet.pages.emplace_back(address);
    setTutHelper(std::move(pageSet));
}

void TutorialOverlay::setTutHelper(TutorialHelper pageSet) {
    tutorialHelper_ = std::move(pageSet);
    std::erase_if(tutorialHelper_.pages, [](const TutorialPage& page) { return page.imageBytes.empty(); });
}

void TutorialOverlay::setBtnImgs(std::string next, std::string skipAll) {
    buttonOneImage_ = std::move(next);
    buttonTwoImage_ = std::move(skipAll);
}

void TutorialOverlay::setBtnImgs(const std::vector<char>& next, const std::vector<char>& skipAll) {
    tutorialHelper_.buttonOneBytes.assign(next.begin(), next.end());
    tutorialHelper_.buttonTwoBytes.assign(skipAll.begin(), skipAll.end());
}

void TutorialOverlay::onEnterStage() {
    // A second call while on stage would add the dark layer and the buttons twice.
    if (isOnStage()) return;
    Layer::onEnterStage();
    swallowTouches(*this);
    addChild(create<ColorLayer>(palette::kDimOverlay));
    addButtons();
    pageIndex_ = 0;
    // Without pages, the player sees only the dimmed screen and the buttons, and either button
    // closes the overlay.
    if (!tutorialHelper_.pages.empty()) nextBGLayer();
}

void TutorialOverlay::onLeaveStage() {
    Layer::onLeaveStage();
    tutorialHelper_ = {};
}

void TutorialOverlay::addButtons() {
    // If one name is missing, the defaults replace both. In the same way, the bytes count only if
    // both buttons have them.
    if (buttonOneImage_.empty() || buttonTwoImage_.empty()) setBtnImgs("button-green.png", "glossy-red-button.png");
    const bool hasBytes = !tutorialHelper_.buttonOneBytes.empty() && !tutorialHelper_.buttonTwoBytes.empty();
    const auto next = hasBytes ? spriteOf(tutorialHelper_.buttonOneBytes) : Sprite::fromFile(buttonOneImage_);
    const auto skipAll = hasBytes ? spriteOf(tutorialHelper_.buttonTwoBytes) : Sprite::fromFile(buttonTwoImage_);

    const auto menu = create<Menu>(fadingButton(next, [this] { OnButtonOnePressed(); }),
                                   fadingButton(skipAll, [this] { OnButtonTwoPressed(); }));
    menu->alignInRow(0.1f * width());
    put(*this, menu, at(0.5f, 0.1f), kButtonsZ);
}

void TutorialOverlay::nextBGLayer() {
    if (page_) page_->removeFromParent();
    // The index is not checked here, so callers make sure that a page is left. With 2 pages, it is
    // 2 after the second page, and the next press closes the overlay.
    page_ = putInCenter(*this, spriteOf(tutorialHelper_.pages[pageIndex_++].imageBytes), kPageZ);
    shrinkToWidth(*page_, width());
}

void TutorialOverlay::OnButtonOnePressed() {
    // The first press already ends the waiting, even if more pages follow.
    awaitingButton_ = false;
    if (pageIndex_ < tutorialHelper_.pages.size()) {
        nextBGLayer();
    } else {
        closeTutorial();
    }
}

void TutorialOverlay::OnButtonTwoPressed() {
    awaitingButton_ = false;
    closeTutorial();
}
