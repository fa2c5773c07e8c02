#include "lobby/selection/energy_flight.h"

#include "controller/base/game_config.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/play/joining.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kBolts = 6;
constexpr float kSecondsApart = 0.15f;
constexpr float kFlightSeconds = 1;

}  // namespace

void EnergyFlight::animateEnergy(Vec2 from, Vec2 to) {
    removeTouchDisableLayer();
    touchDisableLayer_ = put(layer_, create<Layer>(), {}, z::kOverPage);
    swallowTouches(*touchDisableLayer_);
    swallowKeys(*touchDisableLayer_);

    const float swing = to.x + 0.15f * visibleSize().width;
    const float rise = to.y - from.y;
    const Action curve = bezierTo(kFlightSeconds, {swing, to.y - 0.75f * rise}, {swing, to.y - 0.25f * rise}, to);
    for (int index = 0; index < kBolts; ++index) {
        const auto bolt = put(layer_, makeSprite("yq_ui_top_energy.png"), from, z::kSelection);
        const Action landing = call([this, index] {
            if (index == kBolts - 1) lastBoltLanded();
        });
        bolt->run(thenRemove(*bolt, sequence(wait(kSecondsApart * static_cast<float>(index)), curve, landing)));
    }

    controller().wallet().advanceEnergy(advance_cause::kJoin, -controller().config().getEnergyForPublic());
}

// Requests a seat from the server. Gives the energy back instead if the player has joined or requested a table during
// the animation, or if the connection is lost.
void EnergyFlight::lastBoltLanded() {
    // If a logout has cancelled the animation, another player may be logged in now, so no seat is requested.
    if (!isUnderWay()) return;
    discard(touchDisableLayer_);
    if (currentGame() || controller().table().seat().wish || !controller().navigation().requireOnline()) {
        return controller().wallet().withdraw(advance_cause::kJoin);
    }
    controller().joining().joinPublicTable(game_type::kPublic, "");
}

void EnergyFlight::removeTouchDisableLayer() {
    if (isUnderWay()) controller().wallet().withdraw(advance_cause::kJoin);
    discard(touchDisableLayer_);
}

}  // namespace lobby
