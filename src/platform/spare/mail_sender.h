#pragma once

#include <string>

#include "java/java_values.h"

namespace quobi {

// Opens a mail with an archive of the given files; what the three texts are is up to the Java side.
class MailSenderAndr {
public:
    void WriteEmailTo(const std::string& first, const std::string& second, const std::string& third,
                      const engine::TextList& files) const;
};

void zipFilesJNI(const engine::TextList& files, const std::string& archiveName);
void sendMailJNI(const std::string& first, const std::string& second, const std::string& third,
                 const std::string& attachment);

}  // namespace quobi
