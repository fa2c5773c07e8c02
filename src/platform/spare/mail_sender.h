#pragma once

#include <string>

#include "java/java_values.h"

namespace quobi {

// Opens a new e-mail with an archive of the given files. The Java side decides how the three texts are used.
class MailSenderAndr {
public:
    void WriteEmailTo(const std::string& first, const std::string& second, const std::string& third,
                      const engine::TextList& files) const;
};

void zipFilesJNI(const engine::TextList& files, const std::string& archiveName);
void sendMailJNI(const std::string& first, const std::string& second, const std::string& third,
                 const std::string& attachment);

}  // namespace quobi
