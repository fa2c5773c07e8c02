#include "platform/device/device_jni.h"

#include "java/java_call.h"

namespace quobi {
namespace {

template <typename Result, typename... Arguments>
Result ask(const char* method, const Arguments&... arguments) {
    return engine::JavaClass(kHelperClass).call<Result>(method, arguments...).value_or(Result());
}

void request(const char* method, const auto&... arguments) {
    engine::JavaClass(kHelperClass).call(method, arguments...);
}

}  // namespace

bool isNetworkAvailableAndroidJNI() { return ask<bool>("isNetworkAvailable"); }

std::string getDeviceIdJNI(bool flag) { return ask<std::string>("getDeviceId", flag); }
std::string getAndroidIdJNI() { return ask<std::string>("getAndroidId"); }
std::string getAppNameJNI() { return ask<std::string>("getApplicationName"); }
std::string getAppVersionJNI() { return ask<std::string>("getAppVersionName"); }
std::string getInstallerStoreNameJNI() { return ask<std::string>("getInstallerStoreName"); }
std::string getOperatorJNI() { return ask<std::string>("getOperator"); }
std::string getDeviceOEMJNI() { return ask<std::string>("getDeviceOEM"); }
std::string getDeviceModelJNI() { return ask<std::string>("getDeviceModel"); }
std::string getDeviceOSVersionJNI() { return ask<std::string>("getDeviceOSVersion"); }
std::string getNetworkTypeJNI() { return ask<std::string>("getNetworkType"); }
std::string getCurrencyCodeJNI() { return ask<std::string>("getCurrencyCode"); }
std::string getAllowedPermissionsJNI() { return ask<std::string>("getAllowedPermissions"); }
engine::TextMap getKeyValueFromUrlJNI(const std::string& url) {
    return ask<engine::TextMap>("getKeyValueFromUrl", url);
}

void getAdvertisingIdJNI() { request("getAdvertisingId"); }
void getLocationJNI() { request("getLocation"); }
void saveAndGetImagePathInExternalStorageJNI(const std::string& path) { request("saveAndGetExternalImagePath", path); }

}  // namespace quobi
