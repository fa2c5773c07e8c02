#include "social/nearby_layer.h"

#include <cmath>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "controller/play/joining.h"
#include "controller/social/nearby.h"
#include "platform/log.h"
#include "social/nearby_party_row.h"
#include "social/panel_look.h"

using namespace engine;
using namespace social_look;

namespace {

// Takes a copy of the code, because joining may clear the list that contains the code.
void join(std::string partyCode) { controller().joining().joinPublicTable(game_type::kParty, partyCode); }

}  // namespace

NearbyLayer::NearbyLayer() : SlidePanelOf(kSlidesSilently) {
    const auto box = putBoxUnderTitle(std::trunc(0.9f * width()), kYellow, safeAreaTop());
    title_ = putTitle(*box, "NEARBY PARTIES");
    addList(*box);
    putFoot(*box, kFootHeight);
    searchingLabel_ =
        put(*box, makeLabel("Searching For Nearby Parties", fonts::kBold, 30, colors::black), box->at(0.5f, 0.6f));
}

void NearbyLayer::addList(Node& box) {
    const Size row{box.width(), 0.145f * height()};
    const RowList::Rows rows{.count = [this] { return static_cast<int>(parties_.size()); },
                             .height = [row](int) { return row.height; },
                             .make = [this, row](int index) { return create<NearbyPartyRow>(parties_[index], row); },
                             .touched = [this](int index) { join(parties_[index].partyCode); }};
    list_ = put(box, create<RowList>(listSizeIn(box), rows), {0, kFootHeight});
}

void NearbyLayer::setList(std::vector<std::string> heardParties) {
    parties_.clear();
    for (const std::string& text : heardParties) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YarvelQuiz", "Nearby message : %s", text.c_str());
        if (auto party = extNrbyPartyInfo(text)) parties_.push_back(std::move(*party));
    }
    list_->refresh();
    showOrHideLoadingIcon(isOpen() && parties_.empty());
}

void NearbyLayer::updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) {
    for (NearbyPartyRow* row : list_->rowsInView<NearbyPartyRow>()) row->updatePictureOf(playerId, pictureUrl);
}

void NearbyLayer::showOrHideLoadingIcon(bool show) {
    searchingLabel_->setVisible(show);
    if (show && !spinner_) spinner_ = putBelow(*searchingLabel_, makeSpinner(), 20);
    if (!show && spinner_) std::exchange(spinner_, nullptr)->removeFromParent();
}

void NearbyLayer::showing(bool /*isReopened*/) { showOrHideLoadingIcon(parties_.empty()); }

void NearbyLayer::hiding() {
    setList({});
    controller().nearby().nearbyActions(NEARBY_ACTIONS::StopSubscribe);
}

// Stops the search if the controller removes the open panel without hiding it, for example after the connection was
// lost.
void NearbyLayer::leave() {
    if (isOpen()) controller().nearby().nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    SlidePanel::leave();
}

void NearbyLayer::hidden() {
    run(sequence(wait(0.1f), call([] { controller().nearby().disableOrEnableSearchNearbyBtn(true); })));
}

void NearbyLayer::showCloseButton() {
    title_->showCloseButton([this] { backButton(); });
}

void NearbyLayer::scalePLayerImage(Node& picture) {
    constexpr float kSide = 125;
    if (picture.width() >= kSide && picture.height() >= kSide) fitInto(picture, {kSide, kSide});
}
