#include "platform/spare/mail_sender.h"

#include "java/java_call.h"
#include "platform/device/device_jni.h"
#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kTag[] = "MailSenderAndr";
constexpr char kArchive[] = "AppState.zip";

}  // namespace

void MailSenderAndr::WriteEmailTo(const std::string& first, const std::string& second, const std::string& third,
                                  const engine::TextList& files) const {
    Log::getInstance()->writeLog(Log::Notice, kTag, "No of attached files: %zu", files.size());
    zipFilesJNI(files, kArchive);
    sendMailJNI(first, second, third, kArchive);
}

void zipFilesJNI(const engine::TextList& files, const std::string& archiveName) {
    if (engine::JavaClass(kHelperClass).call("zip", files, archiveName)) {
        Log::getInstance()->writeLog(Log::Error, kTag, "Method Found");
    }
}

void sendMailJNI(const std::string& first, const std::string& second, const std::string& third,
                 const std::string& attachment) {
    engine::JavaClass(kHelperClass).call("WriteEmailTo", first, second, third, attachment);
}

}  // namespace quobi
