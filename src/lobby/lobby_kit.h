#pragma once

#include <cstdint>
#include <utility>

#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "lobby/layout.h"
#include "platform/device/game_helper.h"
#include "platform/log_line.h"
#include "platform/settings_keys.h"
#include "platform/text/read_number.h"
#include "talk/clock.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

// The words that the lobby's sources share. Its headers do without them, and so without the controller.
namespace lobby {

// Where the reports say that a store or a login was opened from.
inline constexpr char kHomeScreen[] = "home screen";

inline const ConfigValues& config() { return controller().config().configValues(); }
inline const GameHelper& helper() { return *GameHelper::getInstance(); }

// The table's model names the end of its phases by this clock, which nobody sets: a phone corrects its time of day.
inline std::int64_t steadySeconds() { return static_cast<std::int64_t>(talk_base::Time() / 1000); }

// Takes the node, if there is one, off the stage and forgets it.
template <typename T>
void discard(engine::Ref<T>& node) {
    if (const engine::Ref<T> old = std::exchange(node, nullptr)) old->removeFromParent();
}

inline void offer(engine::MenuItem& button, bool offered) {
    button.setVisible(offered);
    button.setEnabled(offered);
}

}  // namespace lobby
