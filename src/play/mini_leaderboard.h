#pragma once

#include <string>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "engine/text/label.h"
#include "engine/widgets/list_view.h"
#include "protocol/game/results.h"
#include "widgets/pictures/picture_downloads.h"

// The short leaderboard that a tournament shows between its questions. Above the rows is an icon for the kind of
// leaderboard, or the sponsor's picture.
class MiniLeaderboard : public engine::Layer, public engine::ListSource {
public:
    static engine::Ref<MiniLeaderboard> createMiniLeaderboard(engine::Size size) {
        return engine::create<MiniLeaderboard>(size);
    }
    explicit MiniLeaderboard(engine::Size size);

    void setList(const YarvelMiniLeaderBoardInfo& info);

    // Formats a duration, for example as "59 Seconds", "1 Min 1 Sec" or "1 H 0 M 5 S".
    static std::string formatDuration(const std::string& seconds);

private:
    bool isSuperfastLeaderboard() const { return leaderboard_.title == "superfast"; }
    void showColumnTitles();
    void showLeaderboardIcon();
    void showSponsorPicture();

    int rowCount(engine::ListView& list) override;
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;

    YarvelMiniLeaderBoardInfo leaderboard_;
    engine::Ref<engine::NineSlice> background_;  // contains all other nodes, and is hidden until there is a list
    engine::Ref<engine::ListView> listView_;
    engine::Ref<engine::NineSlice> header_;
    engine::Ref<engine::Sprite> kindIcon_;
    engine::Ref<engine::Label> nameTitleLabel_;
    engine::Ref<engine::Label> dataTitleLabel_;
    engine::Ref<engine::Label> dataTitle2Label_;
    PictureDownloads downloads_;
};
