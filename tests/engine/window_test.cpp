/*
 * Checks how events of the SDL window turn into touches, keys, typed text and application events.
 * The tests push events into SDL's queue, where they wait until takeEvents() lets the window
 * process them and returns what was recorded. Listeners on the root node, the application
 * callbacks and a text recorder all write to one list, so its order shows the order in which the
 * game was told.
 */
#include <SDL2/SDL.h>
#include <gmock/gmock.h>

#include "drawing/drawn_stage.h"
#include "engine/scene/application.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using EventList = std::vector<std::string>;

// Takes typed text in place of an edit box. On Return it gives up the input by clearing the
// target, and it ignores the other editing keys.
struct TextInputRecorder : Object, TextInputTarget {
    explicit TextInputRecorder(EventList& eventList) : events(eventList) {}
    void onTextTyped(std::string_view text) override { events.push_back("typed " + std::string(text)); }
    void onEditKeyPressed(EditKey key) override {
        if (key != EditKey::Return) return;
        events.push_back("return");
        director().input().setTextInputTarget(nullptr);
    }
    void onTouchBegan(Vec2) override {}
    EventList& events;
};

// Sends window events as the operating system does, and records the events that the game receives.
struct WindowInput : testing::Test, Application {
    WindowInput() {
        director().setDesignResolution({640, 960}, Director::FixedSide::Width);
        auto root = create<Node>();
        auto touches = create<TouchListener>();
        touches->began = [this](Touch& touch) { return recordTouch("began", touch.location()); };
        touches->moved = [this](Touch& touch) { recordTouch("moved", touch.location()); };
        touches->ended = [this](Touch& touch) { recordTouch("ended", touch.location()); };
        touches->cancelled = [this](Touch&) { events.push_back("cancelled"); };
        root->addListener(touches);
        auto keys = create<KeyListener>();
        keys->released = [this](KeyEvent& key) { events.push_back("key " + std::to_string(key.code())); };
        root->addListener(keys);
        stage.show(root);
    }

    bool onLaunch() override { return true; }
    void onEnterBackground() override { events.push_back("to background"); }
    void onEnterForeground() override { events.push_back("to foreground"); }

    // Rounds to whole units so that the expected strings are exact. The result is true so that the
    // listener claims the touch and gets its later events.
    bool recordTouch(const std::string& event, Vec2 point) {
        events.push_back(event + " " + std::to_string(std::lround(point.x)) + " " +
                         std::to_string(std::lround(point.y)));
        return true;
    }
    // SDL copies the event into its queue, so the address of the parameter need not stay valid.
    void send(SDL_Event event) { SDL_PushEvent(&event); }
    // The position is in window pixels counted from the top left, not in design units.
    void sendButton(Uint32 type, Uint8 button, int x, int y) {
        SDL_Event event{.type = type};
        event.button.button = button;
        event.button.x = x;
        event.button.y = y;
        send(event);
    }
    void sendKey(SDL_Keycode key) {
        for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
            SDL_Event event{.type = type};
            event.key.keysym.sym = key;
            send(event);
        }
    }
    void sendWindowEvent(SDL_WindowEventID eventId) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = static_cast<Uint8>(eventId);
        send(event);
    }
    EventList takeEvents() {
        stage.window().processInput();
        return std::exchange(events, {});
    }

    EventList events;
    DrawnStage stage{{320, 480}};
};

// The window is half the design size and counts y downwards, so 10, 20 becomes 2 * 10 = 20 and 960
// - 2 * 20 = 920. The right button comes first and must leave no trace.
TEST_F(WindowInput, MousePositionsAreConvertedToTheDesignResolution) {
    sendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 1, 1);
    sendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 10, 20);
    SDL_Event motion{.type = SDL_MOUSEMOTION};
    motion.motion.state = SDL_BUTTON_LMASK;
    motion.motion.x = 100;
    motion.motion.y = 480;
    send(motion);
    sendButton(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 100, 480);
    EXPECT_THAT(takeEvents(), ElementsAre("began 20 920", "moved 200 0", "ended 200 0"));
}

// At a height of 240 the scene is scaled by 4 and takes 640 / 4 = 160 of the 360 pixels, which
// leaves bars of 100 at both sides. So x = 50 is ignored, 100 is the left edge and 180 becomes
// (180 - 100) * 4 = 320. The y of 60 becomes 960 - 240 = 720.
TEST_F(WindowInput, IgnoresTouchesOnTheBarsOfAResizedWindow) {
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 360, 240);
    for (const int x : {50, 100, 180}) {
        sendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, x, 60);
        sendButton(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, x, 60);
    }
    EXPECT_THAT(takeEvents(), ElementsAre("began 0 720", "ended 0 720", "began 320 720", "ended 320 720"));
}

// A Latin letter decides by itself: on Dvorak the key that types v pastes, and the one at the
// English V position, which types k, does not. For other scripts the position decides, so Russian
// and Greek users press the key where V would be.
TEST_F(WindowInput, PastesTheClipboardWithCtrlV) {
    const auto taker = create<TextInputRecorder>(events);
    director().input().setTextInputTarget(taker.get());
    stage.window().copyToClipboard("4711");
    const struct {
        const char* layout;
        SDL_Scancode position;  // the key at this position of an English keyboard
        SDL_Keycode letter;
        bool pastes;
    } keys[] = {
        {"English", SDL_SCANCODE_V, SDLK_v, true},     {"Russian", SDL_SCANCODE_V, U'м', true},
        {"Russian", SDL_SCANCODE_D, U'в', false},      {"Greek", SDL_SCANCODE_V, U'ω', true},
        {"Dvorak", SDL_SCANCODE_PERIOD, SDLK_v, true}, {"Dvorak", SDL_SCANCODE_V, SDLK_k, false},
    };
    for (const auto& [layout, position, letter, pastes] : keys) {
        SDL_Event press{.type = SDL_KEYDOWN};
        press.key.keysym = {.scancode = position, .sym = letter, .mod = KMOD_LCTRL};
        send(press);
        EXPECT_EQ(takeEvents(), pastes ? EventList{"typed 4711"} : EventList{}) << layout << " key " << letter;
    }
    // The letter alone yields nothing, since text arrives in events of its own. Its release isn't
    // passed to the key listener either while a text target is set.
    sendKey(SDLK_v);
    EXPECT_THAT(takeEvents(), IsEmpty()) << "without Ctrl";
}

TEST_F(WindowInput, SendsTypedTextOnlyToTheEditBoxThatIsBeingEdited) {
    sendKey(SDLK_ESCAPE);
    sendKey(SDLK_a);
    // Escape has a code of the engine's own here, while the letter keeps SDL's value, 97.
    EXPECT_THAT(takeEvents(), ElementsAre("key 6", "key 97"));
    const auto taker = create<TextInputRecorder>(events);
    director().input().setTextInputTarget(taker.get());
    SDL_Event text{.type = SDL_TEXTINPUT};
    SDL_strlcpy(text.text.text, "\xc3\xa4", sizeof text.text.text);
    send(text);
    sendKey(SDLK_ESCAPE);
    sendKey(SDLK_RETURN);
    // Escape still reaches the key listener during text input. Return goes to the text target and
    // leaves no key event, even though the recorder gives up the input on it.
    EXPECT_THAT(takeEvents(), ElementsAre("typed \xc3\xa4", "key 6", "return"));
}

// The button is never released, so minimizing has to cancel the touch, and does so before the game
// is told about the background.
TEST_F(WindowInput, SendsTheGameToTheBackgroundWhenMinimizedOrClosed) {
    sendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 0, 480);
    director().view()->keepScreenOn(true);
    sendWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_THAT(takeEvents(), ElementsAre("began 0 0", "cancelled", "to background"));
    // The wish to keep the screen on is suspended in the background and applied again on return,
    // without the game asking a second time.
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    sendWindowEvent(SDL_WINDOWEVENT_RESTORED);
    EXPECT_THAT(takeEvents(), ElementsAre("to foreground"));
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    send({.type = SDL_QUIT});
    EXPECT_THAT(takeEvents(), ElementsAre("to background"));
    // Closing first sends the game to the background. The end of the program is checked after one
    // more step.
    stage.step();
    EXPECT_TRUE(director().hasProgramEnded());
}

}  // namespace
}  // namespace engine
