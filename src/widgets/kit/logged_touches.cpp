/*
 * Wraps the began handler that acceptTouchesOnMenu installs on a menu, so that touches are logged
 * without changing their outcome.
 */
#include "widgets/kit/logged_touches.h"

#include "platform/log_line.h"

using namespace engine;

void acceptAndLogTouchesOnMenu(Menu& menu, const char* logTag, ButtonScales scales) {
    quobi::logLine(logTag, "SETTING EVENT TOUCH LISTENER FOR TARGET LAYER");
    acceptTouchesOnMenu(menu, scales);
    logButtonPresses(menu, logTag, "SETTING VALUE TOUCH BEGAN IN PARALLAX", "SETTING NULL ON TOUCH BEGAN PARALLAX");
}

void logButtonPresses(Menu& menu, const char* logTag, const char* pressedMessage, const char* missedMessage) {
    TouchListener& touches = *as<TouchListener>(menu.listeners().front());
    // press takes a copy of the old handler before began is overwritten. The strings are captured
    // as pointers, so they must outlive the listener.
    touches.began = [=, press = touches.began](Touch& touch) {
        const bool isPressed = press(touch);
        quobi::logLine(logTag, isPressed ? pressedMessage : missedMessage);
        return isPressed;
    };
}
