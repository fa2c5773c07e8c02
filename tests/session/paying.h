#pragma once

#include <string>
#include <thread>

#include "java/store_plugin.h"
#include "sdk/ia_purchaser.h"

// What the device's store does when the player has paid, whether the session is there or not. There is no Java here.
inline void pay(const std::string& purchase_json) {
    std::thread([&] { engine::keepPurchase(purchase_json, "signed"); }).join();
    quobi::IAPurchaser::GetInstance()->onPayResult(0, "", purchase_json, "signed");
}
