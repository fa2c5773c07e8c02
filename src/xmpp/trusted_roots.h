#pragma once

namespace talk_base {

// The content of trusted_roots.pem: the built-in CA certificates for connections to a game server.
extern const char kTrustedRoots[];

}  // namespace talk_base
