/*
 * Sends the request to use energy, and reads the replies about energy and used power-ups. For the
 * two energy requests a failed reply yields a record with only the error text, so receivers can
 * tell the outcome from `error`. Using energy is also logged, both when the request is made and
 * when the reply is read.
 */
#include "protocol/store/inventory_requests.h"

#include "platform/log.h"

using buzz::XmlElement;

namespace game_tasks {

namespace {

void LogEnergyUse(const char* text) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "EnergyUseNotifierTask", "%s", text);
}

}  // namespace

void EnergyUseNotifierTask::UseEnergy(const buzz::Jid& game_server, const std::string& energy_id) {
    MakeQuery(buzz::STR_SET, game_server, {{"energyid", energy_id}});
    LogEnergyUse("claim packet sent");
}

EnergyUseStruct EnergyUseNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // Logs only if the reply contains the element that fits its outcome: "energyid" after success,
    // "error" after failure. The returned record does not depend on this check.
    if (query.FirstNamed(ok ? "energyid" : "error")) LogEnergyUse(ok ? "sucess true" : "sucess false");
    if (!ok) return {.error = query.TextNamed("error")};
    return {.energyid = query.TextNamed("energyid")};
}

PeriodicEnergyRefill PeriodicEnergyNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    if (!ok) return {.error = query.TextNamed("error")};
    return {
        .energy = query.TextNamed("energy"),
        .next_etime = query.TextNamed("next_etime"),
        .utc_next_etime = query.TextNamed("utc_next_etime"),
    };
}

PowerUPStruct PowerUpUsedNotifierTask::ExtractFromPacket(bool, const XmlElement& iq) {
    return {.id = QueryElement(iq).TextNamed("id")};
}

}  // namespace game_tasks
