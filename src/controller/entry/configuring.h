#pragma once

#include <limits>

#include "controller/role.h"

struct GameConfigStruct;

namespace roles {

class Ads;
class ContentFiles;
class Inventory;
class TournamentContent;
class Tournaments;

// Asks the server for its time and for the game's configuration, and does all that follows from a configuration.
class Configuring : private Role {
public:
    Configuring(const Basics& basics, ContentFiles& contentFiles, TournamentContent& tournamentContent,
                Inventory& inventory, Ads& ads, Tournaments& tournaments);

    void syncServerTime();    // after a refusal again, ever more seldom
    void askForGameConfig();  // after a refusal again

private:
    void forgetServerTime();
    void syncServerTimeLater();
    void applyGameConfig(const GameConfigStruct& config);
    void fetchConfiguredContent(const GameConfigStruct& config);
    void showGameConfig();

    ContentFiles& contentFiles_;
    TournamentContent& tournamentContent_;
    Inventory& inventory_;
    Ads& ads_;
    Tournaments& tournaments_;
    int timeRefusals_ = 0;  // in a row, with the late replies
    static constexpr double kNoReply = std::numeric_limits<double>::infinity();
    double shortestWait_ = kNoReply;  // in seconds, for the reply that counts
};

}  // namespace roles
