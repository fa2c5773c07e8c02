#pragma once

#include <string>
#include <thread>

#include "java/store_plugin.h"
#include "sdk/ia_purchaser.h"

// Simulates the result of a payment in the device's store, without Java. Code 0 means success. The game must save the
// purchase even if there is no session.
inline void simulatePayment(const std::string& purchase_json, int code = 0) {
    std::thread([&] { engine::savePayResult(code, purchase_json, "signed"); }).join();
    quobi::IAPurchaser::GetInstance()->onPayResult(code, "", purchase_json, "signed");
}
