#pragma once

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

#include "device/java_device.h"
#include "engine/device/device_log.h"
#include "engine/device/settings.h"
#include "java/java_vm.h"
#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "support/step_until.h"

// Provides a phone, and records the events that are reported by the SDK handlers.
class SdkTest : public testing::Test {
public:
    void recordEvent(std::string event) { events_.push_back(std::move(event)); }

protected:
    SdkTest() {
        quobi::DeviceHelper::destruct();
        quobi::DeviceHelper::getInstance();
        phone_.processUntilIdle();
        phone_.takeCalls();
    }

    // Returns the recorded events, after the phone has finished all pending calls.
    std::vector<std::string> takeEvents() {
        phone_.processUntilIdle();
        return std::exchange(events_, {});
    }
    std::vector<std::string> takeCalls() {
        phone_.processUntilIdle();
        return phone_.takeCalls();
    }

    template <typename Condition>
    bool waitUntil(Condition condition) {
        return stepUntil(condition, [this] { phone_.processUntilIdle(); });
    }

    JavaDevice phone_;

private:
    std::vector<std::string> events_;
};

// Makes Java and all plug-ins unavailable during its lifetime.
class WithoutJava {
public:
    WithoutJava() {
        engine::javaEnvironment()->GetJavaVM(&vm_);
        engine::setJavaVm(nullptr);
    }
    ~WithoutJava() { engine::setJavaVm(vm_); }

private:
    JavaVM* vm_ = nullptr;
};

// Records the log lines of all levels.
class FullLogRecorder {
public:
    FullLogRecorder() { quobi::Log::getInstance()->setLogMask(~0u); }
    ~FullLogRecorder() { quobi::Log::getInstance()->setLogMask(mask_); }
    bool contains(std::string_view text) const { return recorder_.contains(text); }

private:
    const std::uint32_t mask_ = quobi::Log::getInstance()->getLogMask();
    const engine::LogRecorder recorder_;
};
