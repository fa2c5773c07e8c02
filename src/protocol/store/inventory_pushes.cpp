/*
 * Turns pushes about the player's possessions and achievements into records. Each method finds the
 * query element of the push and copies its texts; amounts stay strings, so whoever uses them has
 * to parse them. The two inventories are lists built from repeated child elements, while power-up
 * offers and achievements go through shared readers. No state is kept between pushes.
 */
#include "protocol/store/inventory_pushes.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

YarvelPlayerUpdateMoneyStruct PlayerUpdateMoneyListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .money = query.TextNamed("money"),
        .message = query.TextNamed("message"),
        .level = query.TextNamed("level"),
        .energy = query.TextNamed("energy"),
        .xp = query.TextNamed("xp"),
        .ticketcost = query.TextNamed("ticketcost"),
        .trophy = query.TextNamed("trophy"),
        .has_unlimited_energy = query.TextNamed("has_unlimited_energy"),
    };
}

EnergyInventoryStruct EnergyInventoryListenerTask::ExtractFromPacket(const XmlElement& iq) {
    // The outer braces put the list into the record's only member. The lambda needs its explicit
    // return type, because C++ cannot deduce one from a braced list.
    return {buzz::ReadAllNamed(QueryElement(iq), "energy", [](const XmlElement& energy) -> EnergyStruct {
        return {
            .name = energy.TextNamed("name"),
            .amount = energy.TextNamed("amount"),
            .energyonconsume = energy.TextNamed("energyonconsume"),
            .url = energy.TextNamed("url"),
        };
    })};
}

PowerUpInventoryStruct PowerUpInventoryListenerTask::ExtractFromPacket(const XmlElement& iq) {
    return {buzz::ReadAllNamed(QueryElement(iq), "powerup", [](const XmlElement& power_up) -> PowerUpStruct {
        return {
            .name = power_up.TextNamed("name"),
            .amount = power_up.TextNamed("amount"),
            .poweruponconsume = power_up.TextNamed("poweruponconsume"),
            .url = power_up.TextNamed("url"),
        };
    })};
}

PowerUPListStruct PowerUpListenerTask::ExtractFromPacket(const XmlElement& iq) {
    return {buzz::ReadPowerUpOffers(QueryElement(iq))};
}

// GetAllAchievementsTask uses the same reader, but then sets the lock, the profile URL and the
// progress itself; a change to the reader affects both.
AchievementsInfoStruct AchievementListener::ExtractFromPacket(const XmlElement& iq) {
    return buzz::ReadAchievement(QueryElement(iq));
}

}  // namespace game_tasks
