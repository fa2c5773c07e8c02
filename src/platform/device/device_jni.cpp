#include "platform/device/device_jni.h"

#include "java/java_call.h"

namespace quobi {
namespace {

template <typename Result, typename... Arguments>
Result callHelper(const char* method, const Arguments&... arguments) {
    return engine::JavaClass(kHelperClass).call<Result>(method, arguments...).value_or(Result());
}

void startHelperRequest(const char* method, const auto&... arguments) {
    engine::JavaClass(kHelperClass).call(method, arguments...);
}

}  // namespace

bool isNetworkAvailableAndroidJNI() { return callHelper<bool>("isNetworkAvailable"); }

std::string getDeviceIdJNI(bool flag) { return callHelper<std::string>("getDeviceId", flag); }
std::string getAndroidIdJNI() { return callHelper<std::string>("getAndroidId"); }
std::string getAppNameJNI() { return callHelper<std::string>("getApplicationName"); }
std::string getAppVersionJNI() { return callHelper<std::string>("getAppVersionName"); }
std::string getInstallerStoreNameJNI() { return callHelper<std::string>("getInstallerStoreName"); }
std::string getOperatorJNI() { return callHelper<std::string>("getOperator"); }
std::string getDeviceOEMJNI() { return callHelper<std::string>("getDeviceOEM"); }
std::string getDeviceModelJNI() { return callHelper<std::string>("getDeviceModel"); }
std::string getDeviceOSVersionJNI() { return callHelper<std::string>("getDeviceOSVersion"); }
std::string getNetworkTypeJNI() { return callHelper<std::string>("getNetworkType"); }
std::string getCurrencyCodeJNI() { return callHelper<std::string>("getCurrencyCode"); }
std::string getAllowedPermissionsJNI() { return callHelper<std::string>("getAllowedPermissions"); }
engine::TextMap getKeyValueFromUrlJNI(const std::string& url) {
    return callHelper<engine::TextMap>("getKeyValueFromUrl", url);
}

void getAdvertisingIdJNI() { startHelperRequest("getAdvertisingId"); }
void getLocationJNI() { startHelperRequest("getLocation"); }
void saveAndGetImagePathInExternalStorageJNI(const std::string& path) {
    startHelperRequest("saveAndGetExternalImagePath", path);
}

}  // namespace quobi
