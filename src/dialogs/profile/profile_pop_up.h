#pragma once

#include <string>
#include <vector>

#include "dialogs/pop_up_dialog.h"
#include "dialogs/profile/achievement_row.h"
#include "dialogs/profile/stat_box.h"
#include "widgets/readouts/coin_readout.h"
#include "widgets/readouts/energy_readout.h"
#include "widgets/readouts/player_badge.h"

struct YarvelPlayerStruct;

// A player's card. It slides up empty from behind the road, and is filled when the server has answered.
class ProfilePopUp : public PopUpDialogOf<ProfileDialog> {
public:
    ProfilePopUp();

    void enter() override;

    void updateProfileInfo(const YarvelPlayerStruct& player) override;
    // Loads the pictures of the achievements; without their list it asks for that, and is called again.
    void updateProfileScrollView() override;

private:
    float closing() override;
    void slideIn();
    void addHead();
    void addBelongings();
    void addScores();
    void showTrophies(const std::string& count);
    void showBelongings(const YarvelPlayerStruct& player);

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
