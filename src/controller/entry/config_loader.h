/*
 * Declares the object that keeps one request for the time and one for the configuration, and
 * passes the configuration on to the objects it refers to. The requests are held separately, so
 * either can be started again without replacing the other.
 */
#pragma once

#include "controller/role.h"
#include "session/persistent_request.h"

struct GameConfigStruct;

namespace roles {

class Ads;
class FactAndLegendFiles;
class Inventory;
class TournamentContent;
class Tournaments;

// Requests the server's time and the game's configuration, and applies both.
class ConfigLoader : private Role {
public:
    ConfigLoader(const CommonRoles& commonRoles, FactAndLegendFiles& factAndLegendFiles,
                 TournamentContent& tournamentContent, Inventory& inventory, Ads& ads, Tournaments& tournaments);

    void syncServerTime();
    void askForGameConfig();

private:
    void applyGameConfig(const GameConfigStruct& config);
    void downloadConfiguredContent(const GameConfigStruct& config);
    void updateScreensFromConfig();

    // Not owned: these five objects must outlive this one.
    FactAndLegendFiles& factAndLegendFiles_;
    TournamentContent& tournamentContent_;
    Inventory& inventory_;
    Ads& ads_;
    Tournaments& tournaments_;
    engine::Ref<PersistentRequest> serverTimeRequest_;
    engine::Ref<PersistentRequest> configRequest_;
};

}  // namespace roles
