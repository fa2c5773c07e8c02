/*
 * Shows the local player's badge and stages the result on it as soon as the card is constructed.
 * parseOutcome() and podiumPlace() choose the path: showPodiumResult() schedules showTrophyCount()
 * and then showPlaceBadge(), while showNonPodiumResult() finishes its picture immediately. The
 * sequence runs on the card and the pop-in on the badge, so the two overlap.
 */
#include "results/own_result_card.h"

#include "platform/text/read_number.h"
#include "results/outcome_marks.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kWinSound[] = "sounds/YQ_SD_UI_Win_v3.mp3";
constexpr char kLossSound[] = "sounds/YQ_SD_UI_Loose_v3.mp3";
constexpr float kPauseSeconds = 0.4f;  // from the start of one animation to the start of the next
constexpr Color kTrophyTextColor{120, 67, 5};

Action popIn(float growingSeconds) {
    return sequence(scaleTo(growingSeconds, 0.9f), scaleTo(0.1f, 1.1f), scaleTo(0.1f, 1));
}

}  // namespace

OwnResultCard::OwnResultCard(const YarvelGameResult& result, const YarvelOtherPlayer& own,
                             std::function<void()> onTrophyShown)
    : onTrophyShown_(std::move(onTrophyShown)) {
    playerBadge_ = put(*this, create<PlayerBadge>(25));
    playerBadge_->addProgressRingBackground();
    playerBadge_->picture().showPlayer(own.id);
    playerBadge_->setLevel(result.player.level);
    playerBadge_->animateProgressRing(quobi::readNumber(result.nextXp), 0.25f);

    // An unknown result word counts as a loss, so it leads to showNonPodiumResult() and the loss
    // sound.
    const Outcome outcome = parseOutcome(own.resultType);
    if (podiumPlace(outcome) > 0) {
        showPodiumResult(outcome, own.trophy);
    } else {
        showNonPodiumResult(outcome);
    }
}

void OwnResultCard::showPodiumResult(Outcome outcome, const std::string& trophyCount) {
    playEffect(kWinSound);
    playerBadge_->levelStar().setVisible(false);
    // popIn() has no starting size of its own, so without this the badge would shrink from full
    // size instead of growing.
    playerBadge_->setScale(0);
    playerBadge_->run(popIn(0.3f));
    // The lambda keeps its own copy of the text, because it runs after the constructor has
    // returned and the caller's result may be gone.
    run(sequence(wait(kPauseSeconds), call([this, trophyCount] { showTrophyCount(trophyCount); }),  //
                 wait(kPauseSeconds), call([this, outcome] { showPlaceBadge(outcome); })));
}

void OwnResultCard::showNonPodiumResult(Outcome outcome) {
    const bool hasLeft = outcome == Outcome::Left;
    if (!hasLeft) playEffect(outcome == Outcome::Draw ? kWinSound : kLossSound);
    playerBadge_->levelStar().setVisible(!hasLeft);
    // A draw or a loss has no mark. The sign for a player who has left sits on the badge's left
    // edge, and the penalty stamp just beyond the right one.
    if (const auto mark = makeOutcomeMark(outcome))
        put(*playerBadge_, mark, playerBadge_->at(hasLeft ? 0 : 1.15f, 0.5f), 1);
}

void OwnResultCard::showTrophyCount(const std::string& trophyCount) {
    const auto holder = put(*playerBadge_, makeSprite("yq_win_trophybg.png"), playerBadge_->at(1.4f, 0.5f), 1);
    const auto trophy = putInCenter(*holder, makeSprite("yq_win_trophy.png"));
    const auto label =
        put(*trophy, makeLabel(trophyCount, fonts::kBold, 34, kTrophyTextColor), trophy->at(0.5f, 0.69f));
    // Long numbers are made smaller to fit the trophy, so the label needs its text before this
    // call.
    shrinkToWidth(*label, 0.38f * trophy->width());
    holder->setScale(0);
    holder->run(popIn(0.1f));
    // Must hold a function if the player has a place, because calling an empty std::function
    // throws.
    onTrophyShown_();
}

void OwnResultCard::showPlaceBadge(Outcome outcome) {
    // Needs no null check: this runs only for places 1 to 3, which always have a mark.
    const auto place = put(*playerBadge_, makeOutcomeMark(outcome), playerBadge_->at(-0.1f, 0.5f), 1);
    place->setScale(3);
    place->setOpacity(0);
    place->run(parallel(fadeIn(0.2f), sequence(scaleTo(0.4f, 1), call([this] { playerBadge_->run(popIn(0.3f)); }))));
}
