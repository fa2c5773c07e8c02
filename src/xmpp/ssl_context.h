#pragma once

#include <openssl/ssl.h>

#include <memory>

namespace talk_base {

using SslContext = std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)>;

// For one connection to a game server. It trusts the built-in roots and those of the file that the installation's
// settings may name, never the device's own. Null when there is no root at all.
SslContext CreateContext();

}  // namespace talk_base
