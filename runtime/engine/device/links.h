#pragma once

#include <string>
#include <string_view>
#include <vector>

// Opens URLs in the system's default program. Main thread only.
namespace engine {

// Returns the scheme in lower case, or "" if the URL has none.
std::string schemeOf(std::string_view url);
// Returns true for http and https URLs.
bool isWebUrl(std::string_view url);

// Returns false if the URL is rejected or xdg-open cannot be started. Rejects URLs without a scheme, and the schemes
// file, data and javascript.
bool openLink(std::string_view url);

// For tests: records the URLs instead of opening them, as long as the recorder exists. Only one may exist at a time.
class LinkRecorder {
public:
    LinkRecorder();
    ~LinkRecorder();
    LinkRecorder(const LinkRecorder&) = delete;
    LinkRecorder& operator=(const LinkRecorder&) = delete;

    const std::vector<std::string>& openedLinks() const;
};

}  // namespace engine
