/*
 * Compares MD5 digests of whole texts with known values, and the digest of a text fed in parts
 * with that of the whole text.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "platform/text/md5.h"

namespace {

TEST(Md5, IsCorrectForTextsOfDifferentLengths) {
    EXPECT_EQ(quobi::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(quobi::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // With 55 bytes the padding (one byte and an 8-byte length) still fits into the 64-byte block;
    // 56 bytes need a second one.
    EXPECT_EQ(quobi::md5(std::string(55, 'a')), "ef1772b6dff9a122358552954ad0df65");
    EXPECT_EQ(quobi::md5(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
    EXPECT_EQ(quobi::md5(std::string(64, 'a')), "014842d480b571495a4a0363793f7367");
    EXPECT_EQ(quobi::md5("\xff\x80\xfe"), "381f56a94defb1410a48da28eb920e40")
        << "bytes above 127 must not count as negative";
}

TEST(Md5, IsTheSameForATextInSeveralParts) {
    const std::string text(1000, 'x');
    quobi::MD5 digest;
    for (std::size_t start = 0; start < text.size(); start += 37) {
        digest.update(text.data() + start, std::min<std::size_t>(37, text.size() - start));
    }
    EXPECT_EQ(digest.hexdigest(), "");
    digest.finalize();
    // The second call must not pad and hash again.
    digest.finalize();
    std::ostringstream out;
    out << digest;
    EXPECT_EQ(out.str(), quobi::md5(text));
}

}  // namespace
