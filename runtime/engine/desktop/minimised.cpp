/*
 * Reads the _NET_WM_STATE property of an X11 window, in which the window manager lists the
 * window's states, and searches it for the hidden state.
 */
#include "engine/desktop/minimised.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include <algorithm>
#include <memory>

namespace engine {

bool isWindowMinimised(SDL_Window& window) {
    SDL_SysWMinfo system{};
    SDL_VERSION(&system.version);
    // Without X11 this property cannot be read, so SDL's own report, after which SdlWindow asks,
    // stands.
    if (!SDL_GetWindowWMInfo(&window, &system) || system.subsystem != SDL_SYSWM_X11) return true;

    constexpr long kMaxStates = 64;
    Display* display = system.info.x11.display;
    Atom type = None;
    int format = 0;
    unsigned long count = 0, unread = 0;
    unsigned char* bytes = nullptr;
    XGetWindowProperty(display, system.info.x11.window, XInternAtom(display, "_NET_WM_STATE", False), 0, kMaxStates,
                       False, XA_ATOM, &type, &format, &count, &unread, &bytes);
    const std::unique_ptr<unsigned char, decltype(&XFree)> owned(bytes, XFree);
    // Xlib returns 32-bit items as an array of long, which matches Atom. Without the property, the
    // count stays 0 and the result is false.
    const auto* states = reinterpret_cast<const Atom*>(bytes);
    return std::count(states, states + count, XInternAtom(display, "_NET_WM_STATE_HIDDEN", False)) != 0;
}

}  // namespace engine
