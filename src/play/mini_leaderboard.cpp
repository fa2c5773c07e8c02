/*
 * Shows a small leaderboard with a header, an icon and a scrolling list. The panel stays hidden
 * until setList() stores the data, updates the header and reloads the list, which then asks
 * rowCount(), rowSize() and makeRow() for its rows. The superfast kind has two columns, name and
 * time. The other kinds have the right answers between them, so titles and rows must choose their
 * positions by the same test.
 */
#include "play/mini_leaderboard.h"

#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "platform/web/web_manager.h"
#include "widgets/actions/reports.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kRowHeight = 85;
constexpr float kTextY = 35;
constexpr float kTrophyScale = 0.4f;
constexpr Size kSponsorBox{264, 88};
constexpr Color kNameColor{91, 77, 10};

std::string trimmed(const std::string& name, int length) {
    return GameHelper::getInstance()->getTrimmedStringWithRange(name, length);
}

}  // namespace

MiniLeaderboard::MiniLeaderboard(Size size) {
    setContentSize(size);
    background_ =
        put(*this, makeNineSlice("yq_win_bg.png", {0.9f * size.width, 0.95f * size.height}), {size.width / 2, 177});
    background_->setVisible(false);
    header_ = put(*background_, makeNineSlice("superfast_bg1.png", {background_->width(), 0}),
                  background_->at(0.5f, 1) + Vec2{0, 5}, 1);
    // Fills the space below the header: if the header's lower edge is at 250, the list is 247
    // high, starts at 3 and ends at that edge.
    listView_ = put(*background_, create<ListView>(this, Size{background_->width(), header_->bounds().y - 3}), {0, 3});

    nameTitleLabel_ = put(*header_, makeLabel("", fonts::kBold, 20));
    dataTitleLabel_ = put(*header_, makeLabel("", fonts::kBold, 20));
    dataTitle2Label_ = put(*header_, makeLabel("", fonts::kBold, 20));
    showColumnTitles();

    kindIcon_ = put(*header_, makeSprite("ts_friendsRank_icon.png"), header_->at(0.5f, 1), -1);
    kindIcon_->setAnchor({0.5f, 0});
}

// Keeps its own copy of the data, because the list asks for rows later, while the player scrolls.
void MiniLeaderboard::setList(const YarvelMiniLeaderBoardInfo& info) {
    leaderboard_ = info;
    background_->setVisible(true);
    showColumnTitles();
    showLeaderboardIcon();
    showSponsorPicture();
    listView_->reload();
}

void MiniLeaderboard::showColumnTitles() {
    nameTitleLabel_->setString("PLAYER NAME");
    // With two columns, the name starts at the left edge and the time ends at the right edge. With
    // three, the titles are centred at 0.2, 0.5 and 0.8 of the width.
    nameTitleLabel_->setAnchor({isSuperfastLeaderboard() ? 0 : 0.5f, 0.5f});
    nameTitleLabel_->setPosition(header_->at(isSuperfastLeaderboard() ? 0.1f : 0.2f, 0.5f));

    dataTitleLabel_->setString(leaderboard_.dataTitle);
    dataTitleLabel_->setAnchor({isSuperfastLeaderboard() ? 1 : 0.5f, 0.5f});
    dataTitleLabel_->setPosition(header_->at(isSuperfastLeaderboard() ? 0.9f : 0.8f, 0.5f));

    dataTitle2Label_->setString(leaderboard_.dataTitle2);
    dataTitle2Label_->setPosition(header_->at(0.5f, 0.5f));
    // The centres of the columns are 0.3 of the width apart, so titles of at most 0.29 cannot
    // touch each other.
    for (const auto& title : {dataTitleLabel_, dataTitle2Label_}) shrinkToWidth(*title, 0.29f * header_->width());
}

void MiniLeaderboard::showLeaderboardIcon() {
    for (const std::string kind : {"yourRank", "friendsRank", "superfast", "topPlayer"}) {
        // A title that matches none of these kinds leaves the icon as it is.
        if (leaderboard_.title != kind) continue;
        kindIcon_->setFrame("ts_" + kind + "_icon.png");
        // Undoes the scale that a sponsor's picture may have left on the icon.
        kindIcon_->setScale(1);
    }
}

// Shows the sponsor's picture if it has already been downloaded. Otherwise only downloads it for the next leaderboard,
// so that the picture does not appear late.
void MiniLeaderboard::showSponsorPicture() {
    const std::string& url = leaderboard_.titleImageUrl;
    if (url.empty()) return;
    // Must be read before load(), which itself fetches the file.
    const bool wasFetched = quobi::WebManager::getInstance()->isFileExist(url);
    const auto show = [this, wasFetched, kind = leaderboard_.title](const Ref<Texture>& picture) {
        if (!wasFetched) return;
        kindIcon_->setTexture(picture);
        // The sprite would otherwise keep the section that belonged to the icon's frame.
        kindIcon_->setTextureRect({{}, picture->size()});
        fitInto(*kindIcon_, kSponsorBox);
        reportImpression("miniLeaderBoard_" + encodeQueryValue(kind));
    };
    downloads_.load(url, show, lifetimes::kTwoMonths);
}

// Shows only the units that are needed: 45 gives "45 Seconds", 125 gives "2 Min 5 Sec", 3725 gives
// "1 H 2 M 5 S" and 90061 gives "1 D 1 H 1 M 1 S".
std::string MiniLeaderboard::formatDuration(const std::string& seconds) {
    const TimeSpan time = splitSeconds(quobi::readInt64(seconds));
    const std::string m = std::to_string(time.minutes);
    const std::string s = std::to_string(time.seconds);
    const std::string fromHours = std::to_string(time.hours) + " H " + m + " M " + s + " S";
    if (time.days > 0) return std::to_string(time.days) + " D " + fromHours;
    if (time.hours > 0) return fromHours;
    if (time.minutes > 0) return m + " Min " + s + " Sec";
    return s + " Seconds";
}

int MiniLeaderboard::rowCount(ListView&) { return static_cast<int>(leaderboard_.rows.size()); }

Size MiniLeaderboard::rowSize(ListView& list, int) { return {list.width(), kRowHeight}; }

Ref<ListRow> MiniLeaderboard::makeRow(ListView& list, int index) {
    auto row = list.takeReusableRow();
    if (!row) row = create<ListRow>();
    // A reused row still holds the labels of the player it showed before.
    row->removeAllChildren();
    const YarvelTournamentRoundResultLeaderBoardData& player = leaderboard_.rows[index];
    const float width = list.width();

    put(*row, makeNineSlice("yq_win_seprater.png", {width, 0}))->setAnchor({0, 0});
    auto trophy = putLeftAligned(*row, makeNineSlice("yq_win_trophybg.png"), {5, kTextY});
    trophy->setScale(kTrophyScale);
    // The label is a child of the trophy and shrinks with it: size 50 at a scale of 0.4 looks like
    // 20, the size of the name.
    shrinkToWidth(*putInCenter(*trophy, makeLabel(player.rank, fonts::kBold, 50)), 0.8f * trophy->width());

    // Without the middle column there is room for 25 characters, otherwise for 10.
    auto name = makeLabel(trimmed(player.playerName, isSuperfastLeaderboard() ? 25 : 10), fonts::kBold, 20, kNameColor);
    auto time = makeLabel(formatDuration(player.time), fonts::kBold, 18, palette::kOrangeText);
    if (isSuperfastLeaderboard()) {
        putBeside(*trophy, name, Side::Right, 10);
        putLeftAligned(*row, time, {0.75f * width, kTextY});
    } else {
        put(*row, name, {0.22f * width, kTextY});
        put(*row, makeLabel(player.correctAnswers, fonts::kBold, 18, palette::kOrangeText), {0.5f * width, kTextY});
        put(*row, time, {0.8f * width, kTextY});
    }
    return row;
}
