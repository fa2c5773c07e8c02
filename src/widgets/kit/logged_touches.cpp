#include "widgets/kit/logged_touches.h"

#include "platform/log_line.h"

using namespace engine;

void acceptLoggedTouchesOnMenu(Menu& menu, const char* logTag, PressScales scales) {
    quobi::logLine(logTag, "SETTING EVENT TOUCH LISTENER FOR TARGET LAYER");
    acceptTouchesOnMenu(menu, scales);
    logPresses(menu, logTag, "SETTING VALUE TOUCH BEGAN IN PARALLAX", "SETTING NULL ON TOUCH BEGAN PARALLAX");
}

void logPresses(Menu& menu, const char* logTag, const char* whenPressed, const char* whenMissed) {
    TouchListener& touches = *as<TouchListener>(menu.listeners().front());
    touches.began = [=, press = touches.began](Touch& touch) {
        const bool isPressed = press(touch);
        quobi::logLine(logTag, isPressed ? whenPressed : whenMissed);
        return isPressed;
    };
}
