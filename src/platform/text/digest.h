#pragma once

#include <cstddef>
#include <memory>
#include <string>

struct evp_md_ctx_st;

namespace quobi {

// A running digest of the crypto library, on which MD5 and SHA-1 stand.
class Digest {
public:
    enum class Kind { Md5, Sha1 };

    explicit Digest(Kind kind);

    void add(const void* bytes, std::size_t length);  // no effect once it is finished
    void finish();
    const std::string& hex() const { return hex_; }  // in lower case; empty until it is finished

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> running_;
    std::string hex_;
};

}  // namespace quobi
