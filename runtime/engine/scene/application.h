#pragma once

// The program as the engine calls it. The entry point makes the one instance while the library loads,
// before there is a window or anything else; posting functions works from then on.
namespace engine {

class Application {
public:
    Application();
    virtual ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    static Application* instance();

    // Once, before the first frame step. False ends the program.
    virtual bool launched() = 0;
    virtual void toBackground() {}
    virtual void toForeground() {}
    virtual void onApplicationWillTerminate() {}  // from the background, when Director::close ends the program

    // Makes a frame step every 1/30 s until the director ends. The calling thread is the main thread.
    // False when it could not be launched.
    bool run();
    // Ends the run as closing the window does, also a paused one. From every thread.
    static void close();
};

}  // namespace engine
