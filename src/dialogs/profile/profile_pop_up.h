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

// The profile of a player. The card slides up from behind the road. It is empty until the server's reply arrives.
class ProfilePopUp : public PopUpDialogOf<ProfileDialog> {
public:
    ProfilePopUp();

    void enter() override;

    void updateProfileInfo(const YarvelPlayerStruct& player) override;
    // Loads the pictures of the latest achievements. If the list of all achievements is missing, requests the list from
    // the server. The controller then calls this function again when the list arrives.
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
    engine::Ref<engine::Node> belongings_;  // hidden until the player's data arrives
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
