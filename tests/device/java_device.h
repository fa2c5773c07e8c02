#pragma once

#include <string>
#include <string_view>
#include <vector>

// The phone for tests: the game's own Java program in a real VM, whose answers can be set.
//
//     JavaDevice device;
//     device.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
//     store->purchase("coins_100", "me@quiz");
//     device.settle();
//     EXPECT_THAT(device.takeCalls(), ElementsAre(HasSubstr("payForProduct({IAPId=coins_100")));
//
// A process has one VM, which the first JavaDevice starts on its thread and which cannot be started again.
// Each JavaDevice begins with usual answers, no noted calls and an empty settings file. At its end what
// still waits for the main thread is dropped, and the test fails for every wrong use of JNI that the VM has
// complained about.
class JavaDevice {
public:
    JavaDevice();
    ~JavaDevice();
    JavaDevice(const JavaDevice&) = delete;
    JavaDevice& operator=(const JavaDevice&) = delete;

    // Methods and natives are named as "Helper.getDeviceId". What an answer means to a method that reports
    // later is written in its Java class; for ads, sharing and signing in it is a code and a text, "6 no ad".
    void setAnswer(std::string_view method, std::string_view answer);

    // A video would take real time, so it ends at once unless a test wants to see it. Forgets what was set.
    void letVideosPlay();

    // Oldest first, as "Helper.getDeviceId(false)".
    std::vector<std::string> takeCalls();

    // Calls a native of the game on the device's own thread, and gives its result as text.
    std::string fire(std::string_view native, const std::vector<std::string>& arguments = {});

    // Until the device has made all answers that are due. They may still wait for the next frame step.
    void waitUntilIdle();

    // Also runs what was posted to the main thread, until both have nothing left to do. For tests without a stage.
    void settle();

    // Where this process keeps its data, the device's settings file and the game's own files. It goes away
    // with the process.
    static const std::string& folder();
};
