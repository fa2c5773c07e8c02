#include "platform/text/md5.h"

#include <ostream>

namespace quobi {

MD5::MD5(std::string_view text) {
    update(text.data(), text.size());
    finalize();
}

std::ostream& operator<<(std::ostream& out, const MD5& digest) { return out << digest.hexdigest(); }

}  // namespace quobi
