#pragma once

#include <string>
#include <string_view>
#include <vector>

// The phone for tests: runs the game's own Java program in a real VM. Tests can set the answers of its methods.
//
//     JavaDevice device;
//     device.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
//     store->purchase("coins_100", "me@quiz");
//     device.processUntilIdle();
//     EXPECT_THAT(device.takeCalls(), ElementsAre(HasSubstr("payForProduct({IAPId=coins_100")));
//
// A process has only one VM. The first JavaDevice starts it on its thread, and it cannot be started again. Each
// JavaDevice begins with the default answers, no recorded calls and an empty settings file. The destructor drops all
// functions that still wait for the main thread. It fails the test if the VM has reported a wrong use of JNI.
class JavaDevice {
public:
    JavaDevice();
    ~JavaDevice();
    JavaDevice(const JavaDevice&) = delete;
    JavaDevice& operator=(const JavaDevice&) = delete;

    // Sets the answer of a method. Methods and native functions are named like "Helper.getDeviceId". If a method
    // reports its result later, its Java class documents the format of the answer. For ads, sharing and signing in, the
    // answer consists of a code and a text: "6 no ad".
    void setAnswer(std::string_view method, std::string_view answer);

    // Makes videos play in real time. Otherwise they end at once. Also resets all answers.
    void playVideosInRealTime();

    // Returns and removes the recorded calls, the oldest first, for example "Helper.getDeviceId(false)".
    std::vector<std::string> takeCalls();

    // Calls a native function of the game on the device's own thread, and returns the result as text.
    std::string callNative(std::string_view native, const std::vector<std::string>& arguments = {});

    // Waits until the device has sent all pending answers. The game may handle them only in its next frame.
    void waitUntilIdle();

    // Waits for the device and runs the functions that were posted to the main thread, until both have nothing left to
    // do. Use it in tests without a stage.
    void processUntilIdle();

    // The folder of this process for the device's settings file and the game's own files. It is deleted when the
    // process ends.
    static const std::string& dataFolder();
};
