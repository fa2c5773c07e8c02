#include "device/java_device.h"

#include <gtest/gtest.h>

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>

#include "engine/core/main_thread.h"
#include "engine/device/data_folder.h"
#include "java/entry_point.h"
#include "java/java_call.h"

// The Java VM reads invalid addresses on purpose and handles the signal itself. The VM and its archive reader hold some
// memory until the program ends, which is not a leak.
extern "C" const char* __asan_default_options() { return "handle_segv=0:intercept_tls_get_addr=0"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libjvm.so\nleak:libzip.so\nleak:inflateInit2_\nleak:libfontconfig\n";
}

// Replaces the function of the game's library, so that loading the library starts no game. Each test creates the
// objects that it needs.
std::unique_ptr<engine::Application> startGame() { return nullptr; }

namespace {

struct VmOutput {
    std::mutex mutex;
    std::string text;
};

VmOutput& vmOutput() {
    static auto* output = new VmOutput;
    return *output;
}

// Records the output of the VM instead of printing it.
jint recordVmOutput(FILE*, const char* format, va_list arguments) {
    char text[4096];
    const int length = std::vsnprintf(text, sizeof text, format, arguments);
    const std::lock_guard lock(vmOutput().mutex);
    vmOutput().text += text;
    return length;
}

class DataFolder {
public:
    DataFolder() : path_(std::filesystem::temp_directory_path() / "quiz-device-XXXXXX") {
        if (!mkdtemp(path_.data())) std::abort();
        engine::setDataFolder(path_);
        setenv("XDG_RUNTIME_DIR", path_.c_str(), 1);  // Nearby games find each other in this folder.
    }
    ~DataFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path_, ignored);
    }
    const std::string& path() const { return path_; }

private:
    std::string path_;
};

void startVm() {
    JavaDevice::dataFolder();  // Sets the environment variables first, because the VM reads them only when it starts.
    char jar[] = "-Djava.class.path=" GAME_JAR;
    char check[] = "-Xcheck:jni";
    char leave_signals[] = "-Xrs";
    char quick_compiler[] = "-XX:TieredStopAtLevel=1";  // ./run uses this option and the next one, too.
    char one_collector[] = "-XX:+UseSerialGC";
    char output[] = "vfprintf";
    JavaVMOption options[] = {{jar, nullptr},           {check, nullptr},
                              {leave_signals, nullptr}, {quick_compiler, nullptr},
                              {one_collector, nullptr}, {output, reinterpret_cast<void*>(recordVmOutput)}};
    JavaVMInitArgs arguments{JNI_VERSION_10, std::size(options), options, JNI_FALSE};
    JavaVM* vm = nullptr;
    void* env = nullptr;
    if (JNI_CreateJavaVM(&vm, &env, &arguments) != JNI_OK) {
        std::fprintf(stderr, "the Java VM does not start: %s\n", vmOutput().text.c_str());
        std::abort();
    }
    // The JNI helpers have no VM until the program's first class has loaded the library. So this first call uses JNI
    // directly.
    auto* jni = static_cast<JNIEnv*>(env);
    jclass program = jni->FindClass("engine/app/AppActivity");
    jmethodID start = program ? jni->GetStaticMethodID(program, "start", "([Ljava/lang/String;)V") : nullptr;
    if (start) jni->CallStaticVoidMethod(program, start, engine::toJava(jni, engine::TextList()));
    if (jni->ExceptionCheck()) {
        jni->ExceptionDescribe();
        std::abort();
    }
}

const engine::JavaClass& deviceControlClass() {
    static const auto control = engine::JavaClass::fromEnginePackage("desktop/Device");
    return control;
}

}  // namespace

JavaDevice::JavaDevice() {
    engine::claimMainThread();
    static const bool started = (startVm(), true);
    std::filesystem::remove(dataFolder() + "/desktop.properties");
    if (!started || !deviceControlClass().call("reset")) ADD_FAILURE() << "the device cannot be reset";
    setAnswer("QuobiVideoAds.showAd", R"(2 {"message":"ended","videoWatchTime":"0"})");
}

JavaDevice::~JavaDevice() {
    waitUntilIdle();
    engine::takePostedFunctions();
    const std::lock_guard lock(vmOutput().mutex);
    EXPECT_EQ(std::exchange(vmOutput().text, {}), "") << "the Java VM has printed an error";
}

void JavaDevice::setAnswer(std::string_view method, std::string_view answer) {
    deviceControlClass().call("setAnswer", method, answer);
}

void JavaDevice::playVideosInRealTime() { deviceControlClass().call("reset"); }

std::vector<std::string> JavaDevice::takeCalls() {
    return deviceControlClass().call<engine::TextList>("takeCalls").value_or(engine::TextList());
}

std::string JavaDevice::callNative(std::string_view native, const std::vector<std::string>& arguments) {
    return deviceControlClass().call<std::string>("fire", native, arguments).value_or("");
}

void JavaDevice::waitUntilIdle() { deviceControlClass().call("waitUntilIdle"); }

void JavaDevice::processUntilIdle() {
    for (waitUntilIdle();; waitUntilIdle()) {
        const auto posted = engine::takePostedFunctions();
        if (posted.empty()) return;
        for (const auto& function : posted) function->run();
    }
}

const std::string& JavaDevice::dataFolder() {
    static const DataFolder folder;
    return folder.path();
}
