#include "platform/spare/sha1.h"

namespace quobi {

int SHA1Reset(SHA1Context* context) {
    if (!context) return 1;
    *context = {};
    return 0;
}

int SHA1Input(SHA1Context* context, const unsigned char* bytes, unsigned length) {
    if (length == 0) return 0;
    if (!context || !bytes) return 1;
    if (!context->digest.hex().empty()) context->corrupted = 3;
    context->digest.add(bytes, length);
    return context->corrupted;
}

int SHA1Result(SHA1Context* context, std::string& out) {
    if (!context) return 1;
    if (context->corrupted) return context->corrupted;
    context->digest.finish();
    out += context->digest.hex();
    return 0;
}

}  // namespace quobi
