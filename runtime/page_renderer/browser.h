#pragma once

#include <webkit2/webkit2.h>

#include <string>

#include "owned.h"

// The browser engine for one page. It shares no cookies or other data with other pages, keeps none after its end, and
// cancels all downloads. The constructor already starts the processes of the engine.
namespace engine {

class Browser {
public:
    Browser();
    ~Browser();
    Browser(const Browser&) = delete;
    Browser& operator=(const Browser&) = delete;

    WebKitWebView* view() const { return view_.get(); }
    // Accepts this certificate for the host from now on, if it is valid for the host according to the CA certificates
    // in the PEM file. Returns false if it is not accepted.
    bool acceptCertificateIfTrusted(GTlsCertificate* certificate, const std::string& host,
                                    const std::string& caCertificatesFile) const;

private:
    Owned<WebKitWebView> view_;
};

}  // namespace engine
