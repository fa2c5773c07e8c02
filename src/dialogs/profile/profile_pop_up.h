#pragma once

#include <string>
#include <vector>

#include "dialogs/pop_up_dialog.h"
#include "dialogs/profile/achievement_row.h"
#include "dialogs/profile/stat_box.h"
#include "widgets/readouts/coin_display.h"
#include "widgets/readouts/energy_bar.h"
#include "widgets/readouts/player_badge.h"

struct YarvelPlayerStruct;

// The profile of a player. The card slides up from behind the road. It shows no data until updateProfileInfo() is
// called.
class ProfilePopUp : public PopUpDialogOf<ProfileDialog> {
public:
    ProfilePopUp();

    void onEnterStage() override;

    void updateProfileInfo(const YarvelPlayerStruct& player) override;
    // Loads the pictures of the latest achievements. If the list of all achievements is missing, requests the list from
    // the server. The controller then calls this function again when the list arrives.
    void updateProfileScrollView() override;

private:
    float startClosingAnimation() override;
    void slideIn();
    void addPictureAndName();
    void addBalancesNode();
    void addStatistics();
    void showTrophyCount(const std::string& count);
    void showBalances(const YarvelPlayerStruct& player);

    engine::Ref<engine::Node> profileCard_;
    engine::Ref<PlayerBadge> playerBadge_;
    engine::Ref<QuobiLabel> playerNameLabel_;
    engine::Ref<QuobiLabel> playerTitleLabel_;
    engine::Ref<engine::Node> balancesNode_;  // hidden until the player's data arrives
    engine::Ref<engine::Sprite> trophyIcon_;
    engine::Ref<QuobiLabel> trophyCountLabel_;
    engine::Ref<CoinDisplay> coinDisplay_;
    engine::Ref<EnergyBar> energyBar_;
    engine::Ref<StatBox> totalWinsBox_;
    engine::Ref<StatBox> winStreakBox_;
    engine::Ref<StatBox> maxChipsBox_;
    engine::Ref<StatBox> bestGenreBox_;
    engine::Ref<AchievementRow> achievementRow_;
    std::vector<std::string> achievementIds_;
};
