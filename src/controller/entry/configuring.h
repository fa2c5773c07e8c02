/*
 * Declares an object with one public call for the server's time and one for the configuration, and
 * a separate handle for each request.
 */
#pragma once

#include "controller/role.h"
#include "session/insistence.h"

// The header only needs references to these types, so code that uses their members must include
// their own headers.
struct GameConfigStruct;

namespace roles {

class Ads;
class ContentFiles;
class Inventory;
class TournamentContent;
class Tournaments;

// Requests the server's time and the game's configuration, and applies the configuration.
class Configuring : private Role {
public:
    Configuring(const Basics& basics, ContentFiles& contentFiles, TournamentContent& tournamentContent,
                Inventory& inventory, Ads& ads, Tournaments& tournaments);

    void syncServerTime();
    void askForGameConfig();

private:
    void applyGameConfig(const GameConfigStruct& config);
    void fetchConfiguredContent(const GameConfigStruct& config);
    void showGameConfig();

    // Not owned, so they must outlive this object.
    ContentFiles& contentFiles_;
    TournamentContent& tournamentContent_;
    Inventory& inventory_;
    Ads& ads_;
    Tournaments& tournaments_;
    engine::Ref<Insistence> timeRequest_;
    engine::Ref<Insistence> configRequest_;
};

}  // namespace roles
