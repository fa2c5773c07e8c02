/*
 * Builds the whole table once, in the constructor: first the background, then the header, whose
 * height decides how much space is left for the list. The list then calls back into the panel for
 * the number, size and content of its rows, and the player at the same index fills a row. The
 * header and the rows share the column fractions, so the captions stay above their values at any
 * panel width.
 */
#include "results/ranking_panel.h"

#include "platform/device/game_helper.h"
#include "results/outcome_marks.h"
#include "widgets/kit.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace {

constexpr float kRowHeight = 75;
constexpr float kRowMiddle = 37;
// The space below the rows. It keeps the lower edge of the panel's picture visible.
constexpr float kBottomEdge = 8;
constexpr int kNameLetters = 10;
constexpr Color kCaptionColor{214, 48, 49};
constexpr Color kNameColor{91, 77, 10};
constexpr Color kTrophyColor{57, 107, 117};

// The centers of the columns, and the width of the last three, as fractions of the panel's width.
constexpr float kPlayerColumn = 0.225f;
constexpr float kTrophyColumn = 0.5f;
constexpr float kAnswersColumn = 0.7f;
constexpr float kTimingColumn = 0.9f;
// The centers of these columns are 0.2 apart, so a width of 0.16 leaves 0.04 between neighbours.
// The last column ends at 0.9 + 0.08 = 0.98, just inside the panel.
constexpr float kColumnWidth = 0.16f;

}  // namespace

RankingPanel::RankingPanel(Size size, std::vector<YarvelOtherPlayer> players, int questionCount)
    : resultPlayers_(std::move(players)), questionCount_(questionCount) {
    setContentSize(size);
    setAnchor({0.5f, 0.5f});
    putInCenter(*this, makeNineSlice("yq_win_bg.png", size));
    // The call also draws the header, so it must be made exactly once. The list starts at
    // kBottomEdge, and this height makes it end where the header begins.
    const float listHeight = height() - addHeaderAndGetHeight() - kBottomEdge;
    put(*this, create<ListView>(this, Size{width(), listHeight}), {0, kBottomEdge})->reload();
}

float RankingPanel::addHeaderAndGetHeight() {
    const auto header = makeNineSlice("yq_topbg.png", {width(), 0});
    put(*this, header, {width() / 2, height() - header->height() / 2});
    const auto ribbon = put(*this, makeSprite("yq_gamestats.png"), at(0.5f, 1));
    putInCenter(*ribbon, makeLabel("GAME STATS", fonts::kBold, 24));

    const std::pair<const char*, float> captions[] = {
        {"PLAYER", kPlayerColumn}, {"TROPHY", kTrophyColumn}, {"ANSWERS", kAnswersColumn}, {"TIMING", kTimingColumn}};
    for (const auto& [caption, column] : captions) {
        put(*header, makeLabel(caption, fonts::kBold, 20, kCaptionColor), header->at(column, 0.33f));
    }
    return header->height();
}

Size RankingPanel::rowSize(ListView&, int) { return {width(), kRowHeight}; }

Ref<ListRow> RankingPanel::makeRow(ListView& list, int index) {
    Ref<ListRow> row = list.takeReusableRow();
    if (!row) row = create<CustomTableViewCell>();
    // A reused row still holds the nodes of the player it showed before. Without this step, the
    // new content would lie on top of the old.
    row->removeAllChildren();

    const YarvelOtherPlayer& player = resultPlayers_.at(index);
    putLeftAligned(*row, makeNineSlice("yq_win_seprater.png", {width(), 0}), {0, 1});
    addPictureAndName(*row, player);
    addStatistics(*row, player);
    return row;
}

void RankingPanel::addPictureAndName(Node& row, const YarvelOtherPlayer& player) const {
    const auto frame = put(row, makeSprite("yq_win_trophybg.png"), {0.11f * width(), kRowMiddle});
    frame->setScale(0.6f);
    const auto face = putInCenter(*frame, create<RoundPicture>(35, 75, RoundPicture::ScaleMode::ShrinkOnly));
    // The face is a child of the frame and inherits its scale, so it appears at 1.4 * 0.6 = 0.84
    // of its own size.
    face->setScale(1.4f);
    face->showPlayer(player.id);
    // An outcome without a mark leaves this place empty. The negative fraction puts the center of
    // the mark slightly to the left of the frame.
    if (const auto mark = makeOutcomeMark(parseOutcome(player.resultType))) put(*frame, mark, frame->at(-0.07f, 0.5f));

    const std::string name = GameHelper::getInstance()->getTrimmedStringWithRange(player.name, kNameLetters);
    const float left = frame->bounds().right() + 10;
    const auto label = putLeftAligned(row, makeLabel(name, fonts::kBold, 25, kNameColor), {left, kRowMiddle});
    // The name may extend to the left edge of the trophy column, at 0.5 - 0.08 = 0.42 of the
    // width. In a panel 500 wide, it must end at 210.
    shrinkToWidth(*label, (kTrophyColumn - kColumnWidth / 2) * width() - left);
}

void RankingPanel::addStatistics(Node& row, const YarvelOtherPlayer& player) const {
    const float room = kColumnWidth * width();
    const auto trophy = makeSprite("yq_win_trophy.png");
    fitInto(*trophy, {40, 40});
    put(row, trophy, {kTrophyColumn * width() - 18, kRowMiddle});
    const auto trophies = makeLabel(player.trophy, fonts::kBold, 20, kTrophyColor);
    shrinkToWidth(*trophies, room / 2 + 10);
    putBeside(*trophy, trophies, Side::Right, 6);

    const std::string answers = player.answer + "/" + std::to_string(questionCount_);
    for (const auto& [text, column] :
         {std::pair{answers, kAnswersColumn}, {formatDuration(player.time), kTimingColumn}}) {
        const auto label = makeLabel(text, fonts::kBold, 20, palette::kOrangeText);
        shrinkToWidth(*put(row, label, {column * width(), kRowMiddle}), room);
    }
}
