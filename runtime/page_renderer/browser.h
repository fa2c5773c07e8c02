#pragma once

#include <webkit2/webkit2.h>

#include <string>

// The browser engine for all pages, and the walls around them: they keep nothing on the disk and reach no files, no
// downloads, windows, dialogs, camera or place. What they may load is Page's business.
namespace engine {

class Browser {
public:
    Browser();

    WebKitWebView* newView() const;
    // Trusts this certificate of that host from now on, when it is by one of the roots in the file (PEM).
    bool trust(GTlsCertificate* certificate, const std::string& host, const std::string& roots) const;

private:
    WebKitWebContext* context_;
    WebKitSettings* settings_;
};

}  // namespace engine
