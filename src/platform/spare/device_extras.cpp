#include "platform/spare/device_extras.h"

#include "java/java_call.h"
#include "platform/device/device_jni.h"
#include "platform/files/zip_extraction.h"

namespace quobi {
namespace {

std::string askText(const char* method, const auto&... arguments) {
    return engine::JavaClass(kHelperClass).call<std::string>(method, arguments...).value_or("");
}

}  // namespace

bool isAppOnForegroundJNI() { return engine::JavaClass(kHelperClass).call<bool>("isAppOnForeground").value_or(false); }

std::string getInstalledApplicationsJNI() { return askText("getInstalledApplications"); }
std::string getDeviceSizeTypeJNI() { return askText("getLayOutSizeType"); }
std::string getCurrencySymbolJNI() { return askText("getCurrencySymbol"); }
std::string getNumberInFormatJNI(const std::string& number) { return askText("getNumberInFormat", number); }

std::string getNumberInShortJNI(const std::string& number) {
    return engine::JavaClass(kHelperClass).call<std::string>("getNumberInShort", number).value_or(number);
}

void unCompressZipedFileHelper(const std::string& path, std::function<void(bool, std::string)> callback) {
    extractZip(path, std::move(callback));
}

}  // namespace quobi
