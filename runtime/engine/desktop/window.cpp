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

// The following types make sure that SDL's video subsystem, the window and the OpenGL context are released.
struct VideoSubsystem {
    VideoSubsystem() : isOpen(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {}
    ~VideoSubsystem() {
        if (isOpen) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    VideoSubsystem(const VideoSubsystem&) = delete;
    VideoSubsystem& operator=(const VideoSubsystem&) = delete;
    const bool isOpen;
};
struct WindowDeleter {
    void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
};
struct ContextDeleter {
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

// The letter counts, because V has another position on some keyboards. If the keyboard layout is not Latin, no key has
// this letter, so the position counts.
bool isVKey(const SDL_Keysym& key) {
    constexpr SDL_Keycode kFirstNonLatinLetter = 0x370;  // in Unicode, where the Greek letters follow the Latin ones
    return key.sym == SDLK_v || (key.sym >= kFirstNonLatinLetter && key.scancode == SDL_SCANCODE_V);
}

// Returns a window size that fits on the screen, with the same shape as the design resolution.
Size defaultWindowSize() {
    SDL_Rect screen{0, 0, 640, 960};
    SDL_GetDisplayUsableBounds(0, &screen);
    const int height = std::min({960, screen.h * 9 / 10, screen.w * 3 / 2});
    return {static_cast<float>(height * 2 / 3), static_cast<float>(height)};
}

// Returns true if SDL has chosen a video driver that shows nothing, although the user has not requested this driver.
// SDL does so if there is no display. The game would then run invisibly for ever.
bool isDriverInvisible() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const char* requestedDriver = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    return (driver == "offscreen" || driver == "dummy" || driver == "evdev") && !(requestedDriver && *requestedDriver);
}

// Returns the program's name if it was passed to SDL at the start, as ./run does, and otherwise `name`.
const char* windowTitle(const std::string& name) {
    const char* program = SDL_GetHint(SDL_HINT_APP_NAME);
    return program ? program : name.c_str();
}

void setWindowIcon(SDL_Window& window) {
    std::optional<Image> icon = Image::load("icon.png");
    if (!icon) return;  // the program has no icon
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(&icon->at(0, 0), icon->width(), icon->height(), 32,
                                           icon->width() * static_cast<int>(sizeof(Color)), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(&window, surface);
    SDL_FreeSurface(surface);
}

// Returns the largest rectangle with the given shape that fits into the center of `area`, in whole pixels.
Rect fitIntoCenter(Size shape, Size area) {
    const float scale = std::min(area.width / shape.width, area.height / shape.height);
    const Size size{std::max(1.0f, std::round(shape.width * scale)), std::max(1.0f, std::round(shape.height * scale))};
    return {{std::floor((area.width - size.width) / 2), std::floor((area.height - size.height) / 2)}, size};
}

class SdlWindow : public Window {
public:
    // If opening the window fails, isUsable() returns false afterwards.
    SdlWindow(const std::string& name, Size pixels) {
        if (!video_.isOpen) return;
        if (isDriverInvisible()) {
            SDL_SetError("there is no display");
            return;
        }
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        if (pixels == Size{}) pixels = defaultWindowSize();
        window_.reset(SDL_CreateWindow(windowTitle(name), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                       static_cast<int>(pixels.width), static_cast<int>(pixels.height),
                                       SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE));
        if (window_) setWindowIcon(*window_);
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

    void processInput() override {
        setTextInputActive(director().input().textInputTarget());
        SDL_Event event;
        while (SDL_PollEvent(&event)) handleEvent(event);
        updateBackgroundState();
    }

    void preloadTexture(const Texture& texture) override {
        renderer_->preloadTexture(texture, viewportPixelsPerPoint());
    }
    void draw(const Node& scene) override {
        if (!renderer_->draw(scene, viewport(), viewportPixelsPerPoint())) return;
        SDL_GL_SwapWindow(window_.get());
        if (!std::exchange(hasDrawn_, true)) writeDebugLog("first frame");
    }
    Image renderToImage(const Node& scene) override {
        return renderer_->renderToImage(scene, frameSize_, director().pixelsPerPoint());
    }
    bool saveScreenshot(const Node& scene, const std::string& path) override { return renderToImage(scene).save(path); }
    int drawCallCount() const override { return renderer_->drawCallCount(); }

    void keepScreenOn(bool on) override {
        keepsScreenOn_ = on;
        updateScreenSaver();
    }
    void copyToClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

private:
    void updateScreenSaver() const {
        if (keepsScreenOn_ && !isInBackground_) {
            SDL_DisableScreenSaver();
        } else {
            SDL_EnableScreenSaver();
        }
    }

    static void setTextInputActive(bool active) {
        if (active == (SDL_IsTextInputActive() == SDL_TRUE)) return;
        if (active) {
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

    Rect viewport() const { return fitIntoCenter(frameSize_, size(SDL_GL_GetDrawableSize)); }
    float viewportPixelsPerPoint() const { return director().pixelsPerPoint() * viewport().width / frameSize_.width; }

    Vec2 pointAt(int x, int y) const {
        const Rect shown = fitIntoCenter(frameSize_, size(SDL_GetWindowSize));
        const Vec2 inFrame{static_cast<float>(x) - shown.x, static_cast<float>(y) - shown.y};
        return director().pixelToPoint(inFrame * (frameSize_.width / shown.width));
    }

    // Ignores touches on the black bars beside the frame.
    void touchBegan(Vec2 point) {
        if (Rect({}, visibleSize()).contains(point)) director().input().onTouchBegan(point);
    }

    // Also called in every round of the run loop, because a window manager may hide the window first and report only
    // later that it is minimised.
    void updateBackgroundState() {
        if (isReportedMinimised_ && !isInBackground_ && isWindowMinimised(*window_)) {
            isInBackground_ = true;
            updateScreenSaver();
            director().enterBackground();
        }
    }

    void handleWindowEvent(Uint8 event) {
        if (event == SDL_WINDOWEVENT_MINIMIZED) {
            isReportedMinimised_ = true;
            updateBackgroundState();
        } else if (event == SDL_WINDOWEVENT_RESTORED || event == SDL_WINDOWEVENT_MAXIMIZED) {
            isReportedMinimised_ = false;
            if (!std::exchange(isInBackground_, false)) return;
            updateScreenSaver();
            director().enterForeground();
        }
    }

    // SDL's touch events need no case here, because SDL also reports the first finger as the left mouse button.
    void handleEvent(const SDL_Event& event) {
        Input& input = director().input();
        switch (event.type) {
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT) touchBegan(pointAt(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.state & SDL_BUTTON_LMASK) input.onTouchMoved(pointAt(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT) input.onTouchEnded(pointAt(event.button.x, event.button.y));
                break;
            case SDL_MOUSEWHEEL:
                input.onWheelTurned(pointAt(event.wheel.mouseX, event.wheel.mouseY),
                                    -event.wheel.preciseY * kPointsPerWheelStep);
                break;
            case SDL_TEXTINPUT:
                input.onTextTyped(event.text.text);
                break;
            case SDL_KEYDOWN:
                keyPressed(event.key.keysym);
                break;
            case SDL_KEYUP:
                keyReleased(event.key.keysym.sym);
                break;
            case SDL_WINDOWEVENT:
                handleWindowEvent(event.window.event);
                break;
            case SDL_QUIT:
                director().closeApplication();
                break;
        }
    }

    void keyPressed(const SDL_Keysym& key) {
        Input& input = director().input();
        if (input.textInputTarget()) typedKeys_.insert(key.sym);
        if (const auto edit = editKeyOf(key.sym)) input.onEditKeyPressed(*edit);
        if (isVKey(key) && (key.mod & KMOD_CTRL)) {
            const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
            if (text) input.onTextTyped(text.get());
        }
    }

    void keyReleased(SDL_Keycode key) {
        // Pressing Return may end the text input. Listeners must not receive the release of that key, since it belongs
        // to the text input, too.
        const bool wasTyped = typedKeys_.erase(key) > 0;
        if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) {
            director().input().onKeyReleased(kBackKey);
        } else if (!wasTyped) {
            director().input().onKeyReleased(key);
        }
    }

    VideoSubsystem video_;
    std::unique_ptr<SDL_Window, WindowDeleter> window_;
    std::unique_ptr<void, ContextDeleter> context_;
    Size frameSize_;
    std::set<SDL_Keycode> typedKeys_;
    bool hasDrawn_ = false;
    bool isReportedMinimised_ = false;
    bool isInBackground_ = false;
    bool keepsScreenOn_ = false;
    std::optional<GlRenderer> renderer_;
};

}  // namespace

std::unique_ptr<Window> openWindow(const std::string& name, Size sizeInPixels) {
    auto window = std::make_unique<SdlWindow>(name, sizeInPixels);
    if (window->isUsable()) return window;
    writeDeviceLog(LogPriority::Error, "engine",
                   std::string("The game cannot open its window: ") + SDL_GetError() + ".");
    return nullptr;
}

}  // namespace engine
