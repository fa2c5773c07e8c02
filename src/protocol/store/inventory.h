#pragma once

#include <string>
#include <vector>

// Coins, energy and power-ups. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// What the player owns now.
struct YarvelPlayerUpdateMoneyStruct {
    std::string money;
    std::string message;  // to be shown
    std::string level;
    std::string energy;
    std::string xp;
    std::string ticketcost;
    std::string trophy;
    std::string has_unlimited_energy;
};

// A kind of energy, and how much of it the player has.
struct EnergyStruct {
    std::string name;
    std::string amount;
    std::string energyonconsume;
    std::string url;  // its picture
};

struct EnergyInventoryStruct {
    std::vector<EnergyStruct> energies;
};

// A kind of power-up, and how many of it the player has. Not to be confused with PowerUPStruct, an offer at a
// table.
struct PowerUpStruct {
    std::string name;
    std::string amount;
    std::string poweruponconsume;
    std::string url;  // its picture
};

struct PowerUpInventoryStruct {
    std::vector<PowerUpStruct> powerups;
};

struct EnergyUseStruct {
    std::string energyid;  // what was used
    std::string error;
};

struct EnergyAcceptSendStruct {
    std::string error;
    bool is_final = false;
};

struct PeriodicEnergyRefill {
    std::string energy;          // that the player has now
    std::string next_etime;      // seconds after which to ask again
    std::string utc_next_etime;  // when there is more, in seconds since 1970
    std::string error;
};
