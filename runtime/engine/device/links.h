#pragma once

#include <string>
#include <string_view>
#include <vector>

// Opens an address with the system's program for it. Main thread only.
namespace engine {

// In lower case; "" when the address has none.
std::string schemeOf(std::string_view address);
// http or https.
bool isWebAddress(std::string_view address);

// False, with a log line, for an address without a scheme and for file, data and javascript.
bool openLink(std::string_view address);

// While one lives, opened addresses are noted and nothing is started. For tests; one at a time.
class LinkRecorder {
public:
    LinkRecorder();
    ~LinkRecorder();
    LinkRecorder(const LinkRecorder&) = delete;
    LinkRecorder& operator=(const LinkRecorder&) = delete;

    const std::vector<std::string>& opened() const;
};

}  // namespace engine
