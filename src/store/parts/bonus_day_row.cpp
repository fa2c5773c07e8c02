/*
 * Builds a calendar row in the constructor. Comparing the day with today picks one of three
 * constant styles, and the helpers then add the day number on the left and the coins in the
 * middle. The prize picture on the right and the marks for past, current and coming days follow,
 * in an order that decides what covers what.
 */
#include "store/parts/bonus_day_row.h"

#include <algorithm>

#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Size kBoxSize{0.95f * BonusDayRow::kSize.width, 0.8f * 96};
constexpr Size kStripSize{0.22f * kBoxSize.width, kBoxSize.height};
constexpr float kAmountWidth = 140;   // limited, because the check mark is to the right
constexpr int kDaysWithPictures = 7;  // later days show the last picture

struct DayStyle {
    const char* box;
    Color tint;
    const char* leftStrip;
    const char* rightStrip;  // null if there is no right strip
};
constexpr DayStyle kClaimed{"db_brownbox.png", {156, 96, 24}, "db_greenbox.png", "db_greenbox.png"};
constexpr DayStyle kToday{"db_brownbox.png", {156, 96, 24}, "db_redbox.png", "db_brownbox.png"};
constexpr DayStyle kComing{"db_mainbox.png", {92, 58, 0}, "db_brownbox.png", nullptr};

void addDayNumber(Node& box, const DayStyle& style, int day) {
    const Vec2 middle = kStripSize.at(0.5f, 0.5f);
    // The strip is turned by 180 degrees, because it lies on the opposite side from the right
    // strip, which is not turned.
    put(box, makeNineSlice(style.leftStrip, kStripSize), middle)->setRotation(180);
    shrinkToWidth(*put(box, makeLabel(" DAY " + std::to_string(day), fonts::kBold, 25), middle), kStripSize.width - 6);
}

void addAmount(Node& box, std::int64_t coins) {
    const auto coin = makeSprite("coins.png");
    coin->setScale(0.8f);
    const float coinWidth = coin->bounds().width;
    const auto amount = makeLabel(GameHelper::getInstance()->getChipsInShortFormat(coins), fonts::kBold, 40);
    shrinkToWidth(*amount, kAmountWidth);
    // The coin goes to the left of the amount, so the amount moves right by half the coin's width.
    // This keeps the pair centered, apart from the small gap between them.
    put(box, amount, box.at(0.5f, 0.5f) + Vec2{coinWidth / 2, 0});
    putBeside(*amount, coin, Side::Left, 6);
}

// The shade has the same shape as the box, so that it does not cover the space outside the round corners.
void addShade(Node& box) {
    const auto shade = putInCenter(box, makeNineSlice("db_mainbox.png", kBoxSize));
    shade->setColor(colors::black);
    shade->setOpacity(palette::kDimOverlay.a);
}

}  // namespace

BonusDayRow::BonusDayRow(int day, int today, std::int64_t coins) {
    // If today is 3, day 2 is claimed, day 3 is today and day 4 is coming.
    const DayStyle& look = day < today ? kClaimed : day == today ? kToday : kComing;
    const auto box = put(*this, makeNineSlice(look.box, kBoxSize), kSize.at(0.5f, 0.5f));
    box->setColor(look.tint);
    addDayNumber(*box, look, day);
    addAmount(*box, coins);

    const Vec2 prize{box->width() - kStripSize.width / 2, box->height() / 2};
    if (look.rightStrip) put(*box, makeNineSlice(look.rightStrip, kStripSize), prize);
    if (day == today) put(*box, makeSprite("db_redshape.png"), prize);
    // Day 9 gives min(9, 7) = 7 and so shows db_coins_day7.png.
    put(*box, makeSprite("db_coins_day" + std::to_string(std::min(day, kDaysWithPictures)) + ".png"), prize);

    if (day < today) {
        const auto check = makeSprite("db_check.png");
        put(*box, check, {box->width() - check->width(), prize.y});
    }
    // The shade comes last so that it dims everything added before it.
    if (day > today) addShade(*box);
}
