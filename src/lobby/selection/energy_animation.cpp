#include "lobby/selection/energy_animation.h"

#include "controller/base/game_config.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kBolts = 6;
constexpr float kSecondsApart = 0.15f;
constexpr float kFlightSeconds = 1;

}  // namespace

void EnergyAnimation::animateEnergy(Vec2 from, Vec2 to) {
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
            if (index == kBolts - 1) onLastBoltLanded();
        });
        bolt->run(removeAfter(*bolt, sequence(wait(kSecondsApart * static_cast<float>(index)), curve, landing)));
    }

    controller().wallet().addPendingEnergy(change_cause::kJoin, -controller().config().getEnergyForPublic());
}

// Requests a seat from the server. Gives the energy back instead if the player has joined or requested a table during
// the animation, or if the connection is lost.
void EnergyAnimation::onLastBoltLanded() {
    // If a logout has cancelled the animation, another player may be logged in now, so no seat is requested.
    if (!isRunning()) return;
    discard(touchDisableLayer_);
    if (currentGame() || controller().table().seatState().requestedSeat ||
        !controller().navigation().checkOnlineOrShowRetryDialog()) {
        return controller().wallet().cancelPendingChange(change_cause::kJoin);
    }
    controller().seatManager().joinPublicTable(game_type::kPublic, "");
}

void EnergyAnimation::removeTouchDisableLayer() {
    if (isRunning()) controller().wallet().cancelPendingChange(change_cause::kJoin);
    discard(touchDisableLayer_);
}

}  // namespace lobby
