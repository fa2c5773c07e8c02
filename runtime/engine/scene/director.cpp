/*
 * Holds the single director and carries out its frame steps. step() launches the application when
 * needed, runs a frame unless paused, and then acts on a request to end. Scene changes and the end
 * of the program are only requested by other code and take effect at fixed points of a step, so a
 * scene is not removed while its own timers or actions run.
 */
#include "engine/scene/director.h"

#include "engine/core/main_thread.h"
#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "engine/scene/application.h"
#include "engine/web/renderer_process.h"

namespace engine {
namespace {

std::unique_ptr<Director>& current() {
    static auto* current = new std::unique_ptr<Director>;
    return *current;
}

}  // namespace

Director& director() {
    if (!current()) current() = std::make_unique<Director>();
    return *current();
}

void resetDirector() {
    // The new director is installed first, because the destructors of the old director's objects may call director().
    const auto old = std::exchange(current(), std::make_unique<Director>());
}

Director::Director() = default;
Director::~Director() = default;

void Director::setView(std::unique_ptr<View> view) { view_ = std::move(view); }

void Director::setDesignResolution(Size size, FixedSide fixedSide) {
    designSize_ = size;
    fixedSide_ = fixedSide;
}

Size Director::visibleSize() const {
    const Size frame = view_ ? view_->frameSize() : Size{};
    if (designSize_ == Size{} || frame.width <= 0 || frame.height <= 0) return frame;
    // Example: a design size of 960 x 640 in a frame of 1920 x 1080 gives 960 x 540 with a fixed
    // width, and about 1138 x 640 with a fixed height.
    return fixedSide_ == FixedSide::Width ? Size{designSize_.width, designSize_.width * frame.height / frame.width}
                                          : Size{designSize_.height * frame.width / frame.height, designSize_.height};
}

float Director::pixelsPerPoint() const {
    const Size visible = visibleSize();
    // A positive width implies that there is a view, because visibleSize() is empty without one.
    return visible.width > 0 ? view_->frameSize().width / visible.width : 1;
}

Vec2 Director::pixelToPoint(Vec2 pixel) const {
    const float scale = pixelsPerPoint();
    // Pixels count down from the top and points count up from the bottom, so y is flipped.
    return {pixel.x / scale, visibleSize().height - pixel.y / scale};
}

bool Director::step(float dt) {
    if (hasProgramEnded_) return false;
    const bool endsBeforeLaunch = !launched_ && isEndRequested_;
    if (!paused_ && !endsBeforeLaunch && (launched_ || launch())) runFrame(dt);
    // Runs even while paused, and in the same step in which launch() fails, because launch() then
    // calls end().
    if (isEndRequested_) endProgram();
    // Flushing after endProgram() includes what the leaving scene has changed.
    settings().flush();
    protectedStore().flush();
    return !hasProgramEnded_;
}

bool Director::launch() {
    claimMainThread();
    // Set before onLaunch(), so that a failed launch is not tried again.
    launched_ = true;
    Application* application = Application::instance();
    if (!application || application->onLaunch()) return true;
    failedToLaunch_ = true;
    end();
    return false;
}

void Director::runFrame(float dt) {
    ++stepNumber_;
    // Taken before the scene change, so functions posted while scenes leave or enter wait for the
    // next step.
    auto posted = takePostedFunctions();
    switchToPendingScene();
    for (auto& function : posted) {
        function->run();
        // Frees what the function holds before the next one runs.
        function.reset();
    }
    scheduler_.step(dt);
    actionPlayer_.step(dt);
    if (view_ && runningScene_) view_->draw(*runningScene_);
}

void Director::switchToPendingScene() {
    if (!nextScene_) return;
    // Empties nextScene_ first, so that a showScene() call made during the change stays pending
    // for the next step.
    const Ref<Scene> next = std::exchange(nextScene_, nullptr);
    leaveRunningScene();
    runningScene_ = next;
    next->onEnterStage();
}

void Director::leaveRunningScene() {
    if (!runningScene_) return;
    // The scene stays the running scene while it leaves, because code that closes its dialogs may still use
    // runningScene().
    runningScene_->onLeaveStage();
    runningScene_->cleanUp();
    runningScene_ = nullptr;
}

void Director::endProgram() {
    hasProgramEnded_ = true;
    leaveRunningScene();
    // Cleared after the scene has left, because leaving may have requested another one.
    nextScene_ = nullptr;
    // Destroys the posted functions without running them. Their destructors may post further functions, so this repeats
    // until there are none.
    while (hasPostedFunctions()) takePostedFunctions();
}

void Director::resume() {
    // Calling resume() without a pause must not cause a step of 0 seconds.
    if (std::exchange(paused_, false)) hasRestarted_ = true;
}

void Director::enterBackground() {
    input_.cancelTouch();
    setPagesVisible(false);
    if (Application* application = Application::instance()) application->onEnterBackground();
}

void Director::closeApplication() {
    if (launched_) {
        enterBackground();
        if (Application* application = Application::instance()) application->onApplicationWillTerminate();
    }
    // This only makes the request; the program ends in step().
    end();
}

void Director::enterForeground() {
    setPagesVisible(true);
    if (Application* application = Application::instance()) application->onEnterForeground();
}

}  // namespace engine
