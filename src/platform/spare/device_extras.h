#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Further device functions. Unless noted otherwise, they return false or "" if the Java side does not reply.
namespace quobi {

bool isAppOnForegroundJNI();
std::string getInstalledApplicationsJNI();
std::string getDeviceSizeTypeJNI();
std::string getCurrencySymbolJNI();
std::string getNumberInFormatJNI(const std::string& number);
std::string getNumberInShortJNI(const std::string& number);  // returns `number` if Java does not reply

inline bool isAppOnForeground() { return isAppOnForegroundJNI(); }
inline std::string getInstalledApplications() { return getInstalledApplicationsJNI(); }
inline std::string getDeviceSizeType() { return getDeviceSizeTypeJNI(); }
inline std::string getCurrencySymbol() { return getCurrencySymbolJNI(); }
inline std::string getNumberInFormat(std::int64_t n) { return getNumberInFormatJNI(std::to_string(n)); }
inline std::string getNumberInShortFormat(std::int64_t n) { return getNumberInShortJNI(std::to_string(n)); }

inline std::string getDeviceIdType() { return "androidId"; }
inline std::string getAppSource() { return "PlayStore"; }

void unCompressZipedFileHelper(const std::string& path, std::function<void(bool, std::string)> callback);
inline void preventFileFromiCloudStorage() {}  // does nothing on this platform

}  // namespace quobi
