#pragma once

#include <string>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "engine/text/label.h"
#include "engine/widgets/list_view.h"
#include "protocol/game/results.h"
#include "widgets/pictures/picture_loads.h"

// The few rows of a tournament's ranking that are shown between its questions, under an icon that tells which rows they
// are, or under the sponsor's picture.
class MiniLeaderboard : public engine::Layer, public engine::ListSource {
public:
    static engine::Ref<MiniLeaderboard> createMiniLeaderboard(engine::Size size) {
        return engine::create<MiniLeaderboard>(size);
    }
    explicit MiniLeaderboard(engine::Size size);

    void setList(const YarvelMiniLeaderBoardInfo& info);

    // "1 Min 1 Sec", in the largest units that it needs.
    static std::string timeText(const std::string& seconds);

private:
    bool isSuperfast() const { return list_.title == "superfast"; }
    void showTitles();
    void showKindIcon();
    void showSponsor();

    int rowCount(engine::ListView& list) override;
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;

    YarvelMiniLeaderBoardInfo list_;
    engine::Ref<engine::ListView> tableView_;
    engine::Ref<engine::NineSlice> header_;
    engine::Ref<engine::Sprite> kindIcon_;
    engine::Ref<engine::Label> nameTitleLabel_;
    engine::Ref<engine::Label> dataTitleLabel_;
    engine::Ref<engine::Label> dataTitle2Label_;
    PictureLoads loads_;
};
