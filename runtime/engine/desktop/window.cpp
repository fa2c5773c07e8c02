#include "engine/desktop/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>

#include "engine/desktop/minimised.h"
#include "engine/device/device_log.h"
#include "engine/drawing/gl_renderer.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

constexpr float kPointsPerWheelStep = 90;

// The following types release SDL's video subsystem, the window and the OpenGL context when they are destroyed.
struct Video {
    Video() : isOpen(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {}
    ~Video() {
        if (isOpen) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    Video(const Video&) = delete;
    Video& operator=(const Video&) = delete;
    const bool isOpen;
};
struct CloseWindow {
    void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
};
struct DeleteContext {
    void operator()(void* context) const { SDL_GL_DeleteContext(context); }
};

std::optional<EditKey> editKeyOf(SDL_Keycode key) {
    switch (key) {
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return EditKey::Return;
        case SDLK_BACKSPACE:
            return EditKey::Backspace;
        case SDLK_DELETE:
            return EditKey::Delete;
        case SDLK_LEFT:
            return EditKey::Left;
        case SDLK_RIGHT:
            return EditKey::Right;
        case SDLK_HOME:
            return EditKey::Home;
        case SDLK_END:
            return EditKey::End;
        default:
            return {};
    }
}

// Returns a window size that fits the screen, with the same shape as the design resolution.
Size sizeForScreen() {
    SDL_Rect screen{0, 0, 640, 960};
    SDL_GetDisplayUsableBounds(0, &screen);
    const int height = std::min(960, screen.h * 9 / 10);
    return {static_cast<float>(height * 2 / 3), static_cast<float>(height)};
}

// Returns true if SDL has chosen a video driver that shows nothing, although the user has not requested this driver.
// SDL does so if there is no display. The game would then run invisibly for ever.
bool wouldBeUnseen() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const char* asked = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    return (driver == "offscreen" || driver == "dummy" || driver == "evdev") && !(asked && *asked);
}

// Returns the program's name if it was passed to SDL at the start, as ./run does, and otherwise `name`.
const char* shownName(const std::string& name) {
    const char* program = SDL_GetHint(SDL_HINT_APP_NAME);
    return program ? program : name.c_str();
}

void showIcon(SDL_Window& window) {
    std::optional<Image> icon = Image::load("icon.png");
    if (!icon) return;  // the program has no icon
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(&icon->at(0, 0), icon->width(), icon->height(), 32,
                                           icon->width() * static_cast<int>(sizeof(Color)), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(&window, surface);
    SDL_FreeSurface(surface);
}

// Returns the largest rectangle with the given shape that fits into the center of `area`, in whole pixels.
Rect fitted(Size shape, Size room) {
    const float scale = std::min(room.width / shape.width, room.height / shape.height);
    const Size size{std::max(1.0f, std::round(shape.width * scale)), std::max(1.0f, std::round(shape.height * scale))};
    return {{std::floor((room.width - size.width) / 2), std::floor((room.height - size.height) / 2)}, size};
}

class SdlWindow : public Window {
public:
    // If opening the window fails, isUsable() returns false afterwards.
    SdlWindow(const std::string& name, Size pixels) {
        if (!video_.isOpen) return;
        if (wouldBeUnseen()) {
            SDL_SetError("there is no display");
            return;
        }
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        if (pixels == Size{}) pixels = sizeForScreen();
        window_.reset(SDL_CreateWindow(shownName(name), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                       static_cast<int>(pixels.width), static_cast<int>(pixels.height),
                                       SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE));
        if (window_) showIcon(*window_);
        if (window_) context_.reset(SDL_GL_CreateContext(window_.get()));
        if (!context_) return;
        // The run loop sets the frame rate. With vertical synchronisation, a hidden window could block the loop.
        SDL_GL_SetSwapInterval(0);
        // Uses the requested size even if the window manager gives the window another one. The factor converts window
        // coordinates to pixels.
        frameSize_ = pixels * (size(SDL_GL_GetDrawableSize).width / size(SDL_GetWindowSize).width);
        renderer_.emplace();
    }

    bool isUsable() const { return renderer_.has_value(); }
    Size frameSize() const override { return frameSize_; }

    void deliverInput() override {
        setTyping(director().input().textTaker());
        SDL_Event event;
        while (SDL_PollEvent(&event)) deliver(event);
        followMinimising();
    }

    void prepare(const Texture& texture) override { renderer_->prepare(texture, shownPixelsPerPoint()); }
    void draw(const Node& scene) override {
        if (!renderer_->draw(scene, shownPixels(), shownPixelsPerPoint())) return;
        SDL_GL_SwapWindow(window_.get());
        if (!std::exchange(hasDrawn_, true)) debugLine("first frame");
    }
    Image picture(const Node& scene) override {
        return renderer_->picture(scene, frameSize_, director().pixelsPerPoint());
    }
    bool save(const Node& scene, const std::string& path) override { return picture(scene).save(path); }
    int drawCalls() const override { return renderer_->drawCalls(); }

    void keepScreenOn(bool on) override {
        if (on) {
            SDL_DisableScreenSaver();
        } else {
            SDL_EnableScreenSaver();
        }
    }
    void copyToClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

private:
    static void setTyping(bool typing) {
        if (typing == (SDL_IsTextInputActive() == SDL_TRUE)) return;
        if (typing) {
            SDL_StartTextInput();
        } else {
            SDL_StopTextInput();
        }
    }

    Size size(void (*measure)(SDL_Window*, int*, int*)) const {
        int width = 1, height = 1;
        measure(window_.get(), &width, &height);
        return {static_cast<float>(width), static_cast<float>(height)};
    }

    Rect shownPixels() const { return fitted(frameSize_, size(SDL_GL_GetDrawableSize)); }
    float shownPixelsPerPoint() const { return director().pixelsPerPoint() * shownPixels().width / frameSize_.width; }

    Vec2 pointAt(int x, int y) const {
        const Rect shown = fitted(frameSize_, size(SDL_GetWindowSize));
        const Vec2 inFrame{static_cast<float>(x) - shown.x, static_cast<float>(y) - shown.y};
        return director().pointAt(inFrame * (frameSize_.width / shown.width));
    }

    // Ignores touches on the black bars beside the frame.
    void touchBegan(Vec2 point) {
        if (Rect({}, visibleSize()).contains(point)) director().input().touchBegan(point);
    }

    // Called in every round of the run loop, because a window manager may hide the window first and report only later
    // that it is minimised.
    void followMinimising() {
        if (isOutOfSight_ && !isInBackground_ && isReallyMinimised(*window_)) {
            isInBackground_ = true;
            director().toBackground();
        }
    }

    void windowChanged(Uint8 what) {
        if (what == SDL_WINDOWEVENT_MINIMIZED) {
            isOutOfSight_ = true;
            followMinimising();
        } else if (what == SDL_WINDOWEVENT_RESTORED || what == SDL_WINDOWEVENT_MAXIMIZED) {
            isOutOfSight_ = false;
            if (std::exchange(isInBackground_, false)) director().toForeground();
        }
    }

    // SDL's touch events need no case here, because SDL also reports the first finger as the left mouse button.
    void deliver(const SDL_Event& event) {
        Input& input = director().input();
        switch (event.type) {
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT) touchBegan(pointAt(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.state & SDL_BUTTON_LMASK) input.touchMoved(pointAt(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT) input.touchEnded(pointAt(event.button.x, event.button.y));
                break;
            case SDL_MOUSEWHEEL:
                input.wheelTurned(pointAt(event.wheel.mouseX, event.wheel.mouseY),
                                  -event.wheel.preciseY * kPointsPerWheelStep);
                break;
            case SDL_TEXTINPUT:
                input.typed(event.text.text);
                break;
            case SDL_KEYDOWN:
                keyPressed(event.key.keysym);
                break;
            case SDL_KEYUP:
                keyReleased(event.key.keysym.sym);
                break;
            case SDL_WINDOWEVENT:
                windowChanged(event.window.event);
                break;
            case SDL_QUIT:
                director().close();
                break;
        }
    }

    void keyPressed(const SDL_Keysym& key) {
        Input& input = director().input();
        if (input.textTaker()) typedKeys_.insert(key.sym);
        if (const auto edit = editKeyOf(key.sym)) input.pressed(*edit);
        if (key.sym == SDLK_v && (key.mod & KMOD_CTRL)) {
            const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
            if (text) input.typed(text.get());
        }
    }

    void keyReleased(SDL_Keycode key) {
        // Pressing Return ends the text input. Listeners must not receive the release of that key, since it belongs to
        // the text input, too.
        const bool wasTyped = typedKeys_.erase(key) > 0;
        if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) {
            director().input().keyReleased(kBackKey);
        } else if (!wasTyped) {
            director().input().keyReleased(key);
        }
    }

    Video video_;
    std::unique_ptr<SDL_Window, CloseWindow> window_;
    std::unique_ptr<void, DeleteContext> context_;
    Size frameSize_;
    std::set<SDL_Keycode> typedKeys_;
    bool hasDrawn_ = false;
    bool isOutOfSight_ = false;
    bool isInBackground_ = false;
    std::optional<GlRenderer> renderer_;
};

}  // namespace

std::unique_ptr<Window> openWindow(const std::string& name, Size pixels) {
    auto window = std::make_unique<SdlWindow>(name, pixels);
    if (window->isUsable()) return window;
    writeDeviceLog(LogPriority::Error, "engine",
                   std::string("The game cannot open its window: ") + SDL_GetError() + ".");
    return nullptr;
}

}  // namespace engine
