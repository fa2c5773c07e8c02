#include "results/outcome_marks.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kMetals[] = {{255, 170, 10}, {146, 164, 182}, {200, 118, 62}};  // gold, silver, bronze

Ref<Node> makePlaceBadge(int place) {
    const auto badge = makeSprite("yq_win_badge.png");
    badge->setColor(kMetals[place - 1]);
    badge->setPassesOpacity(true);
    putInMiddle(*badge, makeLabel(std::to_string(place), fonts::kBlack, 34));
    return badge;
}

Ref<Node> makeHeldSign(const char* frame) {
    const auto holder = makeSprite("yq_win_trophybg.png");
    holder->setScale(0.6f);
    putInMiddle(*holder, makeSprite(frame))->setScale(1.5f);
    return holder;
}

}  // namespace

Ref<Node> makeOutcomeMark(Outcome outcome) {
    if (const int place = placeOf(outcome)) return makePlaceBadge(place);
    if (outcome == Outcome::Yarvel) return makeHeldSign("yarvelstamp.png");
    if (outcome == Outcome::Left) return makeHeldSign("player_left1.png");
    return nullptr;
}
