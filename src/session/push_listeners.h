#pragma once

#include "platform/threads/main_thread_link.h"
#include "session/game_handlers.h"

// Starts the listeners for all pushes of the game, on the XMPP thread, at each login; they end with it. What they hear
// goes to the game's handlers, as long as the owner of the link is there.
void StartPushListeners(GameHandlers& game, const quobi::MainThreadLink& main_thread);
