/*
 * Places a title bar on the given layer and slides it between a spot above the screen and the top
 * edge. showHeaderElements() must run first, because the other methods use the nodes it creates.
 * Visibility and position are separate, so the bar appears only after both show() and
 * slideHeaderIn(true).
 */
#include "lobby/common/lobby_header.h"

#include "controller/play/party.h"
#include "lobby/lobby_kit.h"
#include "widgets/panels/title_bar.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float headerAnimationTime = 0.3f;
constexpr Color kProgressColor{117, 57, 28};

Vec2 aboveScreen() { return {0, visibleSize().height + safeAreaTopInset()}; }

void partyInfoCallback() { controller().party().partyInfoDialog(); }

}  // namespace

LobbyHeader::LobbyHeader(Node& layer, std::function<void()> onBack) : layer_(layer), onBack_(std::move(onBack)) {}
// Defined here, where TitleBar is a complete type. The header only declares it.
LobbyHeader::~LobbyHeader() = default;

void LobbyHeader::showHeaderElements() {
    titleBar_ = put(layer_, create<TitleBar>(), aboveScreen(), z::kHeader);
    titleBar_->setVisible(false);

    const auto shade = makeSprite("topheader_bg.png");
    shade->setColor(kProgressColor);
    shade->setOpacity(160);
    progressBar_ = putInCenter(titleBar_->background(), create<ProgressNode>(shade));

    backButton_ = makeButton("backtolobbybtn.png", onBack_);
    // The button stays disabled until slideHeaderIn(true), because the bar starts above the
    // screen.
    backButton_->setEnabled(false);
    putButton(*titleBar_, backButton_, {backButton_->width() / 2, titleBar_->height() / 2}, 1);
}

void LobbyHeader::show(const std::string& status) {
    titleBar_->setVisible(true);
    setStatus(status);
}

void LobbyHeader::hide() { titleBar_->setVisible(false); }

void LobbyHeader::setStatus(const std::string& status) { titleBar_->setTitle(status); }

void LobbyHeader::slideHeaderIn(bool isShown) {
    backButton_->setEnabled(isShown);
    // Ends a slide that is still running, so that two moves do not pull the bar in different
    // directions.
    titleBar_->stopActions();
    titleBar_->run(moveTo(headerAnimationTime, isShown ? TitleBar::positionAtTopOfScreen() : aboveScreen()));
}

void LobbyHeader::resetProgressBar() {
    // A running action could otherwise raise the percentage again after the reset.
    progressBar_->stopActions();
    progressBar_->setPercentage(0);
}

void LobbyHeader::addPartyInfoButton() {
    // Repeated calls keep the first button instead of stacking a second one on it.
    if (partyInfoMenu_) return;
    const auto button = makeButton("pc_infoicon.png", partyInfoCallback);
    button->setPosition({titleBar_->width() - button->width() / 2, titleBar_->height() / 2});
    partyInfoMenu_ = put(*titleBar_, create<Menu>(button), {}, 1);
}

void LobbyHeader::hidePartyInfoBtn(bool remove) {
    if (partyInfoMenu_) partyInfoMenu_->setVisible(false);
    if (remove) discard(partyInfoMenu_);
}

}  // namespace lobby
