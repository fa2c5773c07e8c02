#pragma once

#include <string>

#include "java/java_values.h"

// What can be asked of the device's Java side, one function for each of its methods. A method that cannot be
// found, which is also the case on threads that Java does not know, gives false or an empty text or map.
// DeviceHelper is the friendlier way to all of it.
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

// Answered later.
void getAdvertisingIdJNI();
void getLocationJNI();
void saveAndGetImagePathInExternalStorageJNI(const std::string& path);

}  // namespace quobi
