#pragma once

// The interface through which the engine calls the game. No window exists yet when the game creates its instance.
namespace engine {

class Application {
public:
    Application();
    virtual ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    static Application* instance();

    // Called once, before the first frame step. Returning false ends the program.
    virtual bool onLaunch() = 0;
    virtual void onEnterBackground() {}
    virtual void onEnterForeground() {}
    // Called after onEnterBackground when Director::closeApplication ends the program.
    virtual void onApplicationWillTerminate() {}

    // Runs a frame step every 1/30 s until the program ends. The calling thread becomes the main thread. Returns false
    // if the application failed to launch.
    bool run();
    // Ends the program as if the player had closed the window. Also works while the director is paused. Any thread may
    // call this.
    static void close();
};

}  // namespace engine
