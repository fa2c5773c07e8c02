/*
 * Copies the secret out, and wipes memory by a call that optimization does not remove.
 */
#include "talk/crypt_string.h"

#include <openssl/crypto.h>

#include <algorithm>

namespace talk_base {

void CryptString::CopyTo(char* buffer) const { std::ranges::copy(secret_, buffer); }

void CryptString::Wipe(void* memory, size_t length) { OPENSSL_cleanse(memory, length); }

}  // namespace talk_base
