#pragma once

#include <string>

#include "java/java_values.h"

// Functions that call the methods of the device's Java helper class. They return false or an empty value if a method
// cannot be called, for example on a thread that is not attached to the Java VM. Other modules should use DeviceHelper
// instead.
namespace quobi {

inline constexpr char kHelperClass[] = "com/quobi/DeviceHelper/Helper";

bool isNetworkAvailableAndroidJNI();

std::string getDeviceIdJNI(bool flag);
std::string getAndroidIdJNI();
std::string getAppNameJNI();
std::string getAppVersionJNI();
std::string getInstallerStoreNameJNI();
std::string getOperatorJNI();
std::string getDeviceOEMJNI();
std::string getDeviceModelJNI();
std::string getDeviceOSVersionJNI();
std::string getNetworkTypeJNI();
std::string getCurrencyCodeJNI();
std::string getAllowedPermissionsJNI();
engine::TextMap getKeyValueFromUrlJNI(const std::string& url);

// The following functions only send a request. Java replies later by calling a function in device_natives.cpp.
void getAdvertisingIdJNI();
void getLocationJNI();
void saveAndGetImagePathInExternalStorageJNI(const std::string& path);

}  // namespace quobi
