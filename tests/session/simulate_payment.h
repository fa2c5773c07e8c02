#pragma once

#include <string>
#include <thread>

#include "java/store_plugin.h"
#include "sdk/ia_purchaser.h"

// Simulates a payment in the device's store, without Java. The game must save the purchase even if there is no session.
inline void simulatePayment(const std::string& purchase_json) {
    std::thread([&] { engine::savePurchase(purchase_json, "signed"); }).join();
    quobi::IAPurchaser::GetInstance()->onPayResult(0, "", purchase_json, "signed");
}
