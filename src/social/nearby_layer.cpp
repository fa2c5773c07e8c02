/*
 * Shows the parties found nearby and joins the one that is tapped. The rows are built from
 * parties_, which setList() replaces as a whole, and an empty list on an open panel brings up the
 * search label with its spinner. Hiding the panel clears the list and stops the search; the search
 * button is enabled again once the panel is hidden.
 */
#include "social/nearby_layer.h"

#include <cmath>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "controller/play/seat_manager.h"
#include "controller/social/nearby_party_discovery.h"
#include "platform/log.h"
#include "social/nearby_party_row.h"
#include "social/panel_style.h"

using namespace engine;
using namespace social_style;

namespace {

// Takes a copy of the code, so that the code stays valid if the list of parties changes.
void joinParty(std::string partyCode) { controller().seatManager().joinPublicTable(game_type::kParty, partyCode); }

}  // namespace

NearbyLayer::NearbyLayer() : SlidePanelOf(kSilentSlideOptions) {
    const auto box = addBoxBelowTitle(std::trunc(0.9f * width()), kYellow, safeAreaTopInset());
    titleBar_ = putTitleBar(*box, "NEARBY PARTIES");
    addPartyList(*box);
    putFooter(*box, kFooterHeight);
    searchingLabel_ =
        put(*box, makeLabel("Searching For Nearby Parties", fonts::kBold, 30, colors::black), box->at(0.5f, 0.6f));
}

void NearbyLayer::addPartyList(Node& box) {
    const Size row{box.width(), 0.145f * height()};
    // The callbacks read parties_ at the time of the call, so each change of parties_ needs a
    // reload of the list. The row size is captured by value, because it is a local variable.
    const RowList::Callbacks callbacks{
        .rowCount = [this] { return static_cast<int>(parties_.size()); },
        .rowHeight = [row](int) { return row.height; },
        .makeRow = [this, row](int index) { return create<NearbyPartyRow>(parties_[index], row); },
        .onRowTapped = [this](int index) { joinParty(parties_[index].partyCode); }};
    partyList_ = put(box, create<RowList>(listSizeAboveFooter(box), callbacks), {0, kFooterHeight});
}

void NearbyLayer::setList(std::vector<std::string> partyMessages) {
    parties_.clear();
    for (const std::string& message : partyMessages) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YarvelQuiz", "Nearby message : %s", message.c_str());
        // A message that cannot be read as a party is skipped, so there can be fewer rows than
        // messages.
        if (auto party = extNrbyPartyInfo(message)) parties_.push_back(std::move(*party));
    }
    partyList_->reloadKeepingScrollPosition();
    // A closed panel gets no label or spinner, even if its list is empty.
    showOrHideLoadingIcon(isOpen() && parties_.empty());
}

void NearbyLayer::updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) {
    for (NearbyPartyRow* row : partyList_->visibleRows<NearbyPartyRow>()) row->updatePictureOf(playerId, pictureUrl);
}

void NearbyLayer::showOrHideLoadingIcon(bool show) {
    searchingLabel_->setVisible(show);
    // The check of spinner_ keeps repeated calls from adding a second spinner.
    if (show && !spinner_) spinner_ = putBelow(*searchingLabel_, makeSpinner(), 20);
    // The member becomes null first, while the returned reference keeps the spinner alive until it
    // is removed.
    if (!show && spinner_) std::exchange(spinner_, nullptr)->removeFromParent();
}

// If parties arrived before the panel opened, they are shown at once without the search label.
void NearbyLayer::onShow(bool /*isReopened*/) { showOrHideLoadingIcon(parties_.empty()); }

void NearbyLayer::onHide() {
    setList({});
    controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopSubscribe);
}

// Stops the search if the controller removes the open panel without hiding it.
void NearbyLayer::onLeaveStage() {
    // A panel that is no longer open has already stopped the search in onHide().
    if (isOpen()) controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    SlidePanel::onLeaveStage();
}

void NearbyLayer::onHidden() {
    run(sequence(wait(0.1f), call([] { controller().nearbyPartyDiscovery().disableOrEnableSearchNearbyBtn(true); })));
}

void NearbyLayer::showCloseButton() {
    titleBar_->showCloseButton([this] { backButton(); });
}

void NearbyLayer::scalePLayerImage(Node& picture) {
    constexpr float kSide = 125;
    // Only pictures that reach 125 on both sides are fitted; one of 200 x 100 keeps its size.
    if (picture.width() >= kSide && picture.height() >= kSide) fitInto(picture, {kSide, kSide});
}
