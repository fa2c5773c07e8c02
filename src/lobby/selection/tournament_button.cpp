/*
 * Runs a slideshow of tournament posters inside a framed button. `updateTournamentButton` resets
 * the button and, if it is visible, starts the animation, which changes the poster at once and
 * then at a fixed interval. Each change takes the next configured URL and either shows the stored
 * picture or starts a download, whose result is stored and shown. Posters lie in front of the base
 * picture, which stays visible until the first one arrives.
 */
#include "lobby/selection/tournament_button.h"

#include "controller/base/own_player.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/configured_page.h"
#include "platform/web/web_manager.h"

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
      restPosition_(top - Vec2{0, height() / 2}) {
    setPosition(restPosition_);
    put(*this, Sprite::fromFile("yq_tournament_leaf.png"), {width() + 4, height() / 2 - 8}, 3);
    put(*this, Sprite::fromFile("yq_tournament_leaf.png"), {-4, height() / 2 - 8}, 3)->setFlippedX(true);

    posterClippingNode_ =
        put(*this, create<ClippingNode>(Sprite::fromFile(kNoTournament)), at(0.5f, 0.5f) - Vec2{0, 13});
    // Makes the clipping follow the outline of the stencil picture, whose nearly transparent parts
    // hide the poster.
    posterClippingNode_->setAlphaThreshold(0.1f);
    basePicture_ = put(*posterClippingNode_, Sprite::fromFile(kNoTournament));
}

void TournamentButton::updateTournamentButton() {
    // Old movements are stopped first, so that repeated updates do not add up. They can end
    // halfway, so the position is restored too.
    stopActions();
    setPosition(restPosition_);
    setAvailable(*this, config().enableTournament);
    if (isVisible()) animateTournamentButton();
}

void TournamentButton::DownloadTournamentButtonImage(const std::string& url) {
    if (url.empty()) return;
    downloads_.downloadPicture(Downloads::makeUrgentRequest(url), [this](Ref<Texture> picture) {
        basePicture_->setTexture(std::move(picture));
        updateTournamentButton();
    });
}

void TournamentButton::animateTournamentButton() {
    postersByUrl_.clear();
    // The next change adds 1 before it reads the list, so -1 makes the show start with entry 0.
    // Three URLs give 0, 1, 2, 0.
    tournamentImageIndex_ = -1;
    changeTournamentButtonImage();
    schedule(&TournamentButton::changeTournamentButtonImage, kSecondsPerPicture);
    run(delayedWobble());
    if (config().shakeTournament) run(repeatForever(bounce()));
}

void TournamentButton::changeTournamentButtonImage() {
    const auto& urls = config().tournamentButtonImages;
    // Returns before the index moves, so a hidden button resumes with the next picture in order.
    if (urls.empty() || !isVisibleInTree()) return;
    tournamentImageIndex_ = (tournamentImageIndex_ + 1) % static_cast<int>(urls.size());
    const std::string& url = urls[tournamentImageIndex_];
    if (const auto known = postersByUrl_.find(url); known != postersByUrl_.end()) return showPoster(known->second);
    // An ID of 0 means that no download is pending. A stalled download does not block the next
    // one.
    const bool isPosterLoading = posterRequestId_ > 0 && !quobi::WebManager::getInstance()->isStalled(posterRequestId_);
    if (roles::OwnPlayer::hasNetwork() && !isPosterLoading) downloadPoster(url);
}

void TournamentButton::downloadPoster(const std::string& url) {
    // The null entry marks the URL as requested, so its next turn does not start a second
    // download.
    postersByUrl_[url] = nullptr;
    quobi::QbRequest request = Downloads::makeUrgentRequest(url);
    request.callback = [this, url](const quobi::QbResponse& response) {
        // A newer download may have replaced a stalled one. Its ID must then be kept.
        if (response.requestId == posterRequestId_) posterRequestId_ = 0;
        // Removes the entry of a failed download, so that the slideshow tries to download the picture again.
        if (!Downloads::hasBody(response)) postersByUrl_.erase(url);
    };
    const auto keep = [this, url](Ref<Texture> picture) { showPoster(postersByUrl_[url] = std::move(picture)); };
    posterRequestId_ = downloads_.downloadPicture(std::move(request), keep, basePicture_->contentSize());
}

void TournamentButton::showPoster(const Ref<Texture>& picture) {
    // Leaves the previous poster in place while the new one is not available.
    if (!picture) return;
    discard(poster_);
    poster_ = put(*posterClippingNode_, Sprite::fromTexture(picture));
    // Each axis is scaled separately to cover the base picture. A 200 x 100 poster on a 100 x 100
    // base gets the factors 0.5 and 1.
    poster_->setScale(basePicture_->width() / poster_->width(), basePicture_->height() / poster_->height());
}

}  // namespace lobby
