#include "lobby/selection/tournament_button.h"

#include "controller/base/own_player.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/configured_page.h"

using namespace engine;
using roles::Downloads;

namespace lobby {
namespace {

constexpr char kNoTournament[] = "yq_notournament.png";
constexpr float kSecondsPerPicture = 4;

void tournamentButtonSelector() { openConfiguredPage(config().tournamentUrl, "NO TOURNAMENT AT THE MOMENT"); }

}  // namespace

TournamentButton::TournamentButton(Vec2 top)
    : MenuItem(Sprite::fromFile("yq_tournament_frame.png"), tournamentButtonSelector),
      restingPlace_(top - Vec2{0, height() / 2}) {
    setPosition(restingPlace_);
    put(*this, Sprite::fromFile("yq_tournament_leaf.png"), {width() + 4, height() / 2 - 8}, 3);
    put(*this, Sprite::fromFile("yq_tournament_leaf.png"), {-4, height() / 2 - 8}, 3)->setFlippedX(true);

    window_ = put(*this, create<ClippingNode>(Sprite::fromFile(kNoTournament)), at(0.5f, 0.5f) - Vec2{0, 13});
    window_->setAlphaThreshold(0.1f);
    holder_ = put(*window_, Sprite::fromFile(kNoTournament));
}

void TournamentButton::updateTournamentButton() {
    stopActions();
    setPosition(restingPlace_);
    offer(*this, config().enableTournament);
    if (isVisible()) animateTournamentButton();
}

void TournamentButton::DownloadTournamentButtonImage(const std::string& address) {
    if (address.empty()) return;
    downloads_.downloadPicture(Downloads::awaited(address), [this](Ref<Texture> picture) {
        holder_->setTexture(std::move(picture));
        updateTournamentButton();
    });
}

void TournamentButton::animateTournamentButton() {
    posters_.clear();
    tournamentImageIndex_ = -1;
    changeTournamentButtonImage();
    schedule(&TournamentButton::changeTournamentButtonImage, kSecondsPerPicture);
    run(lateWobble());
    if (config().shakeTournament) run(forever(bounce()));
}

void TournamentButton::changeTournamentButtonImage() {
    const auto& addresses = config().tournamentButtonImages;
    if (addresses.empty() || !isShown()) return;
    tournamentImageIndex_ = (tournamentImageIndex_ + 1) % static_cast<int>(addresses.size());
    const std::string& address = addresses[tournamentImageIndex_];
    if (const auto known = posters_.find(address); known != posters_.end()) return showPoster(known->second);
    if (roles::OwnPlayer::hasNetwork()) fetchPoster(address);
}

void TournamentButton::fetchPoster(const std::string& address) {
    posters_[address] = nullptr;
    quobi::QbRequest request = Downloads::awaited(address);
    request.callback = [this, address](const quobi::QbResponse& response) {
        // Removes the entry of a failed download, so that the slideshow tries to download the picture again.
        if (!Downloads::hasBody(response)) posters_.erase(address);
    };
    const auto keep = [this, address](Ref<Texture> picture) { showPoster(posters_[address] = std::move(picture)); };
    downloads_.downloadPicture(std::move(request), keep, holder_->contentSize());
}

void TournamentButton::showPoster(const Ref<Texture>& picture) {
    if (!picture) return;
    discard(poster_);
    poster_ = put(*window_, Sprite::fromTexture(picture));
    poster_->setScale(holder_->width() / poster_->width(), holder_->height() / poster_->height());
}

}  // namespace lobby
