#include "widgets/kit/logged_touches.h"

#include "platform/log.h"

using namespace engine;

void acceptLoggedTouchesOnMenu(Menu& menu, const char* logTag, PressScales scales) {
    const auto note = [logTag](const char* text) { quobi::Log::getInstance()->writeLog(1, logTag, "%s", text); };
    note("SETTING EVENT TOUCH LISTENER FOR TARGET LAYER");
    acceptTouchesOnMenu(menu, scales);
    TouchListener& touches = *as<TouchListener>(menu.listeners().front());
    touches.began = [note, press = touches.began](Touch& touch) {
        const bool isPressed = press(touch);
        note(isPressed ? "SETTING VALUE TOUCH BEGAN IN PARALLAX" : "SETTING NULL ON TOUCH BEGAN PARALLAX");
        return isPressed;
    };
}
