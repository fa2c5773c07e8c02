#pragma once

#include <cstddef>
#include <memory>
#include <string>

struct evp_md_ctx_st;

namespace quobi {

// Calculates an MD5 or SHA-1 hash with the crypto library.
class Digest {
public:
    enum class Algorithm { Md5, Sha1 };

    explicit Digest(Algorithm algorithm);

    void add(const void* bytes, std::size_t length);  // has no effect after finish()
    void finish();
    const std::string& hex() const { return hex_; }  // lower case, empty before finish()

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context_;
    std::string hex_;
};

}  // namespace quobi
