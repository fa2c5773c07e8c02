/*
 * Adds log messages to the start of touches on a store menu.
 */
#include "store/parts/store_touches.h"

#include "platform/log.h"

using namespace engine;

namespace {

void note(const char* text) { quobi::Log::getInstance()->writeLog(1, "StorePanel", "%s", text); }

}  // namespace

void acceptTouchesOnStoreMenu(Menu& menu, PressScales scales) {
    note("SETTING EVENT TOUCH LISTENER FOR TARGET LAYER");
    acceptTouchesOnMenu(menu, scales);
    TouchListener& touches = *as<TouchListener>(menu.listeners().front());
    // The old handler is copied into `press` before the assignment replaces it. Its result is
    // passed on unchanged, so logging does not affect which touches the menu accepts.
    touches.began = [press = touches.began](Touch& touch) {
        const bool isPressed = press(touch);
        note(isPressed ? "SETTING VALUE TOUCH BEGAN IN PARALLAX" : "SETTING NULL ON TOUCH BEGAN PARALLAX");
        return isPressed;
    };
}
