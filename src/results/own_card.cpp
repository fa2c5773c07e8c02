/*
 * Builds the player's badge and starts one of two presentations from the constructor. With a
 * place, one sequence on the card brings in the trophy and then the place, while the badge runs
 * its own animation. Without a place, any mark is there at once and whenRewarded_ is not called.
 * Trophy and marks are children of the badge, so they scale with it.
 */
#include "results/own_card.h"

#include "platform/text/read_number.h"
#include "results/outcome_marks.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kWinSound[] = "sounds/YQ_SD_UI_Win_v3.mp3";
constexpr char kLossSound[] = "sounds/YQ_SD_UI_Loose_v3.mp3";
constexpr float kBeatSeconds = 0.4f;  // pause between the picture, the trophy and the place
constexpr Color kTrophyTextColor{120, 67, 5};

// Overshoots and settles at the normal size, 0.2 seconds after the growing phase. A node that
// should grow from nothing must be set to scale 0 first; one at scale 1 dips to 0.9 instead.
Action popIn(float growingSeconds) {
    return sequence(scaleTo(growingSeconds, 0.9f), scaleTo(0.1f, 1.1f), scaleTo(0.1f, 1));
}

}  // namespace

OwnCard::OwnCard(const YarvelGameResult& result, const YarvelOtherPlayer& own, std::function<void()> whenRewarded)
    : whenRewarded_(std::move(whenRewarded)) {
    badge_ = put(*this, create<PlayerBadge>(25));
    badge_->addRingBed();
    badge_->picture().showPlayer(own.id);
    badge_->setLevel(result.player.level);
    badge_->fillRing(quobi::readNumber(result.nextXp), 0.25f);

    const Outcome outcome = outcomeOf(own.resultType);
    if (placeOf(outcome) > 0) {
        presentPlace(outcome, own.trophy);
    } else {
        presentWithoutPlace(outcome);
    }
}

void OwnCard::presentPlace(Outcome outcome, const std::string& trophies) {
    playEffect(kWinSound);
    badge_->star().setVisible(false);
    badge_->setScale(0);
    badge_->run(popIn(0.3f));
    // The trophy starts after 0.4 seconds, while the badge is still settling, since popIn(0.3f)
    // takes 0.5 seconds. The place follows at 0.8 seconds.
    run(sequence(wait(kBeatSeconds), call([this, trophies] { showTrophy(trophies); }),  //
                 wait(kBeatSeconds), call([this, outcome] { showPlaceBadge(outcome); })));
}

void OwnCard::presentWithoutPlace(Outcome outcome) {
    const bool hasLeft = outcome == Outcome::Left;
    // A draw sounds like a win. A player who has left hears nothing.
    if (!hasLeft) playEffect(outcome == Outcome::Draw ? kWinSound : kLossSound);
    badge_->star().setVisible(!hasLeft);
    if (const auto mark = makeOutcomeMark(outcome)) put(*badge_, mark, badge_->at(hasLeft ? 0 : 1.15f, 0.5f), 1);
}

void OwnCard::showTrophy(const std::string& trophies) {
    const auto holder = put(*badge_, makeSprite("yq_win_trophybg.png"), badge_->at(1.4f, 0.5f), 1);
    const auto trophy = putInMiddle(*holder, makeSprite("yq_win_trophy.png"));
    const auto label = put(*trophy, makeLabel(trophies, fonts::kBold, 34, kTrophyTextColor), trophy->at(0.5f, 0.69f));
    shrinkToWidth(*label, 0.38f * trophy->width());
    holder->setScale(0);
    holder->run(popIn(0.1f));
    // Called as the trophy starts to grow, not when it has reached its full size.
    whenRewarded_();
}

void OwnCard::showPlaceBadge(Outcome outcome) {
    const auto place = put(*badge_, makeOutcomeMark(outcome), badge_->at(-0.1f, 0.5f), 1);
    // The place starts large and invisible, then shrinks onto the badge. The badge bounces only
    // when the place has landed.
    place->setScale(3);
    place->setOpacity(0);
    place->run(together(fadeIn(0.2f), sequence(scaleTo(0.4f, 1), call([this] { badge_->run(popIn(0.3f)); }))));
}
