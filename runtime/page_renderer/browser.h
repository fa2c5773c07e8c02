#pragma once

#include <webkit2/webkit2.h>

#include <string>

#include "owned.h"

// The browser engine for one page, and the walls around that: it keeps nothing on the disk, shares nothing with other
// pages, and reaches no files, downloads, windows, dialogs, camera or place. What it may load is Page's business. Its
// own processes are on their way when it has been made.
namespace engine {

class Browser {
public:
    Browser();
    ~Browser();
    Browser(const Browser&) = delete;
    Browser& operator=(const Browser&) = delete;

    WebKitWebView* view() const { return view_.get(); }
    // Trusts this certificate of that host from now on, when it is by one of the roots in the file (PEM).
    bool trust(GTlsCertificate* certificate, const std::string& host, const std::string& roots) const;

private:
    Owned<WebKitWebView> view_;
};

}  // namespace engine
