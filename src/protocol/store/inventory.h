#pragma once

#include <string>
#include <vector>

// Records about the player's coins, energy and power-ups. Those from the server are created on the XMPP thread and
// passed to the main thread.

// The player's current money, energy and level.
struct YarvelPlayerUpdateMoneyStruct {
    std::string money;
    std::string message;  // text that is shown to the player
    std::string level;
    std::string energy;
    std::string xp;
    std::string ticketcost;
    std::string trophy;
    std::string has_unlimited_energy;
};

// A type of energy, and the amount that the player owns, if known.
struct EnergyStruct {
    std::string name;
    std::string amount;
    std::string energyonconsume;
    std::string url;  // URL of the picture
};

struct EnergyInventoryStruct {
    std::vector<EnergyStruct> energies;
};

// A type of power-up, and the number that the player owns. PowerUPStruct is another type: a power-up that is offered at
// a table.
struct PowerUpStruct {
    std::string name;
    std::string amount;
    std::string poweruponconsume;
    std::string url;  // URL of the picture
};

struct PowerUpInventoryStruct {
    std::vector<PowerUpStruct> powerups;
};

struct EnergyUseStruct {
    std::string energyid;  // ID of the energy that was used
    std::string error;
};

struct EnergyAcceptSendStruct {
    std::string error;
    bool is_final_rejection = false;
};

struct PeriodicEnergyRefill {
    std::string energy;          // current energy of the player
    std::string next_etime;      // seconds until the game requests the energy again
    std::string utc_next_etime;  // time of the next refill, in seconds since 1970, or the seconds until then
    std::string error;
};
