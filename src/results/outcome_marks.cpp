/*
 * Picks the mark for an outcome, trying the places first. All places share one badge picture,
 * which differs only in tint and number.
 */
#include "results/outcome_marks.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kMetals[] = {{255, 170, 10}, {146, 164, 182}, {200, 118, 62}};  // gold, silver, bronze

// `place` must be 1 to 3, because it selects the color: place 2 uses kMetals[1].
Ref<Node> makePlaceBadge(int place) {
    const auto badge = makeSprite("yq_win_badge.png");
    badge->setColor(kMetals[place - 1]);
    // Lets the number fade together with the badge when a card fades the mark in.
    badge->setOpacityAffectsChildren(true);
    putInCenter(*badge, makeLabel(std::to_string(place), fonts::kBlack, 34));
    return badge;
}

Ref<Node> makeFramedIcon(const char* frame) {
    const auto holder = makeSprite("yq_win_trophybg.png");
    holder->setScale(0.6f);
    // The holder's scale applies to the icon too, which therefore appears at 0.6 * 1.5 = 0.9 of
    // its size.
    putInCenter(*holder, makeSprite(frame))->setScale(1.5f);
    return holder;
}

}  // namespace

Ref<Node> makeOutcomeMark(Outcome outcome) {
    if (const int place = podiumPlace(outcome)) return makePlaceBadge(place);
    if (outcome == Outcome::Yarvel) return makeFramedIcon("yarvelstamp.png");
    if (outcome == Outcome::Left) return makeFramedIcon("player_left1.png");
    return nullptr;
}
