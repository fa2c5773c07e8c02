#include "platform/text/digest.h"

#include <openssl/evp.h>

#include <span>
#include <stdexcept>

#include "platform/text/hex_text.h"

namespace quobi {

Digest::Digest(Algorithm algorithm) : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    if (!context_ ||
        EVP_DigestInit_ex(context_.get(), algorithm == Algorithm::Md5 ? EVP_md5() : EVP_sha1(), nullptr) != 1) {
        throw std::runtime_error("the crypto library lacks a digest");
    }
}

void Digest::add(const void* bytes, std::size_t length) {
    if (context_) EVP_DigestUpdate(context_.get(), bytes, length);
}

void Digest::finish() {
    if (!context_) return;
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_DigestFinal_ex(context_.get(), hash, &length);
    context_.reset();
    hex_ = toHex(std::span(hash, length));
}

}  // namespace quobi
