#pragma once

#include <gmock/gmock.h>

#include "device/java_device.h"
#include "engine/device/settings.h"
#include "platform/device/device_helper.h"

// Simulates a phone on which the game has just been installed.
class PhoneTest : public testing::Test {
protected:
    PhoneTest() {
        phone_.processUntilIdle();
        quobi::DeviceHelper::destruct();
        for (const char* key : {"unique_identifier", "VIBRATION"}) engine::settings().setText(key, "");
        device_ = quobi::DeviceHelper::getInstance();
        phone_.processUntilIdle();
        phone_.takeCalls();
    }
    ~PhoneTest() override {
        phone_.processUntilIdle();
        quobi::DeviceHelper::destruct();
    }

    JavaDevice phone_;
    quobi::DeviceHelper* device_;
};
