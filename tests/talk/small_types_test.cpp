/*
 * Checks addresses, Base64, a byte buffer and a string for passwords, each in tests that share no
 * state. Results are compared with fixed texts or with a plain std::string that went through the
 * same steps.
 */
#include <gtest/gtest.h>

#include <array>

#include "talk/base64.h"
#include "talk/byte_buffer.h"
#include "talk/crypt_string.h"
#include "talk/jid.h"

using namespace talk_base;
using buzz::Jid;

TEST(Jid, ParsesAddressesAndIsEmptyForInvalidTexts) {
    // The first slash starts the resource, so an @ after it does not count. Before it, the first @
    // ends the node: a@b@c has the node a and the domain b@c.
    const struct {
        const char *text, *node, *domain, *resource;
    } kCases[] = {
        {"Anna@game.example/phone", "Anna", "game.example", "phone"},
        {"anna@game.example", "anna", "game.example", ""},
        {"game.example", "", "game.example", ""},
        {"game.example/a@b/c", "", "game.example", "a@b/c"},
        {"a@b@c", "a", "b@c", ""},
        {"game.example/", "", "game.example", ""},
        {"", "", "", ""},
        {"@game.example", "", "", ""},
        {"anna@", "", "", ""},
        {"anna@/phone", "", "", ""},
        {"/phone", "", "", ""},
    };
    for (const auto& [text, node, domain, resource] : kCases) {
        const Jid jid(text);
        EXPECT_EQ((std::array{jid.node(), jid.domain(), jid.resource()}),
                  (std::array<std::string, 3>{node, domain, resource}))
            << text;
        EXPECT_EQ(jid.IsValid(), *domain != '\0') << text;
        // Printing and parsing again must lead to an equal address.
        EXPECT_EQ(jid, Jid(jid.Str())) << text;
    }
    EXPECT_EQ(Jid("anna", "", "phone").Str(), "");
}

TEST(Jid, IgnoresLetterCaseExceptInTheResource) {
    const Jid jid("Anna@Game.example/Phone");
    // The letter case is ignored only in comparisons and is kept for printing.
    EXPECT_EQ(jid.Str(), "Anna@Game.example/Phone");
    EXPECT_EQ(jid, Jid("anna", "game.EXAMPLE", "Phone"));
    EXPECT_NE(jid, Jid("anna@game.example/phone"));
    EXPECT_TRUE(jid.BareEquals(Jid("anna@game.example")));
    EXPECT_FALSE(jid.BareEquals(Jid("game.example")));
    EXPECT_EQ(jid.BareJid().Str(), "Anna@Game.example");
}

TEST(Base64, EncodesAndDecodesAllBytes) {
    std::string bytes;
    // The lengths run from 0 to 255, so each kind of padding occurs. Steps of 7 do not repeat a
    // byte value, because 7 and 256 have no common divisor.
    for (int i = 0; i < 256; ++i) {
        EXPECT_EQ(Base64Decode(Base64Encode(bytes)), bytes);
        bytes += static_cast<char>(i * 7);
    }
    // The length is given because the text contains zero bytes, at which a plain C string would
    // end.
    EXPECT_EQ(Base64Encode({"\0anna\0pw", 8}), "AGFubmEAcHc=");
    // These bytes need both + and /, the two signs of the alphabet that are neither letters nor
    // digits.
    EXPECT_EQ(Base64Encode("\xFB\xFF"), "+/8=");
}

TEST(Base64, RejectsIncompleteOrInvalidTexts) {
    EXPECT_EQ(Base64Decode("cXVp\r\n eg==\n"), "quiz") << "the text may contain line breaks";
    for (const char* const damaged : {"cXVpeg", "cXVpeg=", "cXVpeg===", "cX*Vp-eg==", "cXVpeg==cXVp", "cXVpe",
                                      "cXVp----", "cXVpe=g=", "====", "-", "cXVp\xFF\xFF\xFF\xFF"}) {
        EXPECT_EQ(Base64Decode(damaged), std::nullopt) << damaged;
    }
}

TEST(ByteBuffer, KeepsTheOrderOfBytesThatAreConsumedInParts) {
    ByteBuffer buffer;
    std::string offered, sent;
    // On average about 18 bytes come in and 15 go out in each round, so a growing rest stays in
    // the buffer and has to keep its order.
    for (size_t i = 0; i < 2000; ++i) {
        const std::string piece(i % 37, static_cast<char>('a' + i % 26));
        offered += piece;
        buffer.Append(piece.data(), piece.size());
        const size_t taken = std::min(buffer.Length(), i % 31);
        sent.append(buffer.Data(), taken);
        buffer.Consume(taken);
    }
    sent.append(buffer.Data(), buffer.Length());
    EXPECT_EQ(sent, offered);
    // Consuming more than there is just empties the buffer.
    buffer.Consume(buffer.Length() + 1);
    EXPECT_EQ(buffer.Length(), 0u);
}

TEST(CryptString, CopyKeepsItsTextWhenTheOriginalIsCleared) {
    CryptString password("s3cret");
    const CryptString copy = password;
    password.Clear();
    EXPECT_EQ(password.GetLength(), 0u);
    EXPECT_EQ(copy.PlainText(), "s3cret");
    std::string buffer(copy.GetLength(), ' ');
    copy.CopyTo(buffer.data());
    EXPECT_EQ(buffer, "s3cret");
}
