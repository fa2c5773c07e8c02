#pragma once

namespace talk_base {

// The text of trusted_roots.pem: the certificates that a game server's own may descend from.
extern const char kTrustedRoots[];

}  // namespace talk_base
