#pragma once

#include <string>
#include <vector>

#include "dialogs/frame/dialog_content.h"
#include "dialogs/profile/achievement_row.h"
#include "dialogs/profile/stat_box.h"
#include "widgets/readouts/coin_readout.h"
#include "widgets/readouts/energy_readout.h"
#include "widgets/readouts/player_badge.h"

struct YarvelPlayerStruct;

// A player's card. It slides up empty from behind the road, and is filled when the server has answered.
class ProfileContent : public DialogContent {
public:
    explicit ProfileContent(DialogFrame& frame);

    void updateProfileInfo(const YarvelPlayerStruct& player);
    // Loads the pictures of the achievements; without their list it asks for that, and is called again.
    void updateProfileScrollView();

    float closing() override;

private:
    void slideIn();
    void addHead();
    void addBelongings();
    void addScores();
    void showTrophies(const std::string& count);
    void showBelongings(const YarvelPlayerStruct& player);

    DialogFrame& frame_;
    engine::Ref<engine::Node> card_;
    engine::Ref<PlayerBadge> badge_;
    engine::Ref<QuobiLabel> name_;
    engine::Ref<QuobiLabel> title_;
    engine::Ref<engine::Node> belongings_;  // hidden while the card is empty
    engine::Ref<engine::Sprite> trophy_;
    engine::Ref<QuobiLabel> trophyCount_;
    engine::Ref<CoinReadout> coins_;
    engine::Ref<EnergyReadout> energy_;
    engine::Ref<StatBox> totalWins_;
    engine::Ref<StatBox> winStreak_;
    engine::Ref<StatBox> maxChips_;
    engine::Ref<StatBox> bestGenre_;
    engine::Ref<AchievementRow> achievementRow_;
    std::vector<std::string> achievementIds_;
};
