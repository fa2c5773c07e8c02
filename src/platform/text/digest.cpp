#include "platform/text/digest.h"

#include <openssl/evp.h>

#include <span>
#include <stdexcept>

#include "platform/text/hex_text.h"

namespace quobi {

Digest::Digest(Kind kind) : running_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    if (!running_ || EVP_DigestInit_ex(running_.get(), kind == Kind::Md5 ? EVP_md5() : EVP_sha1(), nullptr) != 1) {
        throw std::runtime_error("the crypto library lacks a digest");
    }
}

void Digest::add(const void* bytes, std::size_t length) {
    if (running_) EVP_DigestUpdate(running_.get(), bytes, length);
}

void Digest::finish() {
    if (!running_) return;
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_DigestFinal_ex(running_.get(), sum, &length);
    running_.reset();
    hex_ = hexText(std::span(sum, length));
}

}  // namespace quobi
