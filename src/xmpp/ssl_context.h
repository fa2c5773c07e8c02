#pragma once

#include <openssl/ssl.h>

#include <memory>

namespace talk_base {

using SslContext = std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)>;

// Creates the TLS context for one connection to a game server. The context trusts the built-in CA certificates. If the
// deployment settings name a file with further CA certificates, it trusts those, too. It does not trust the device's
// own CA certificates. Returns null on failure, for example if there is no CA certificate.
SslContext CreateContext();

}  // namespace talk_base
