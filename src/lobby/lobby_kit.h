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

// Helper functions for the lobby's source files. The headers do not include this file.
namespace lobby {

// The lobby's name in the analytics reports that tell where a store or a dialog was opened.
inline constexpr char kHomeScreen[] = "home screen";

inline const ConfigValues& config() { return controller().config().configValues(); }
inline const GameHelper& gameHelper() { return *GameHelper::getInstance(); }

// Returns the current time in seconds, on the clock of talk_base::Time(). The table's model uses this clock for the end
// of the bidding and the start of a party.
inline std::int64_t monotonicSeconds() { return static_cast<std::int64_t>(talk_base::Time() / 1000); }

// Removes the node from its parent and clears the reference. Does nothing if there is no node.
template <typename T>
void discard(engine::Ref<T>& node) {
    if (const engine::Ref<T> old = std::exchange(node, nullptr)) old->removeFromParent();
}

inline void setAvailable(engine::MenuItem& button, bool isAvailable) {
    button.setVisible(isAvailable);
    button.setEnabled(isAvailable);
}

}  // namespace lobby
