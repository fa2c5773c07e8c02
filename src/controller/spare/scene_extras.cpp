/*
 * Passes requests on to the running scene. The first two functions find the play scene through
 * static calls, while the last uses the given screen and does nothing if it has no handler.
 */
#include "controller/spare/scene_extras.h"

#include "controller/base/current_screen.h"
#include "controller/screens/scenes.h"

namespace roles {

int getCurrentMenuOfGamePlay() {
    const PlayScreen* play = CurrentScreen::runningPlay();
    return play ? play->getCurrentMenu() : 0;
}

YarvelPageView* getYarvelPageViewInstance() {
    PlayScreen* play = CurrentScreen::runningPlay();
    return play ? play->getYarvelPageViewInstance() : nullptr;
}

void settingsStatusChangedFor(const CurrentScreen& screen, const std::string& row) {
    if (CallBackHandler* handler = screen.currentHandler()) handler->settingsStatusChangedFor(row);
}

}  // namespace roles
