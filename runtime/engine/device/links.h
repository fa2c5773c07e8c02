#pragma once

#include <string>
#include <string_view>
#include <vector>

// Opens addresses in the system's default program. Main thread only.
namespace engine {

// Returns the scheme in lower case, or "" when the address has none.
std::string schemeOf(std::string_view address);
// Returns true for http and https addresses.
bool isWebAddress(std::string_view address);

// Returns false when the address cannot be opened. Rejects addresses without a scheme, and the schemes file, data and
// javascript.
bool openLink(std::string_view address);

// Records the addresses instead of opening them, as long as it exists. For tests. Only one may exist at a time.
class LinkRecorder {
public:
    LinkRecorder();
    ~LinkRecorder();
    LinkRecorder(const LinkRecorder&) = delete;
    LinkRecorder& operator=(const LinkRecorder&) = delete;

    const std::vector<std::string>& opened() const;
};

}  // namespace engine
