// Fuzzes the XMPP stanza parser. Its reports must not depend on how the bytes are divided into blocks. Each stanza must
// keep its meaning when it is printed and parsed again.
#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>

#include "talk/xmpp_stanza_parser.h"

using namespace buzz;

namespace {

void AbortUnless(bool condition, const char* message, const std::string& text) {
    if (condition) return;
    // The text goes out before the abort, since the abort is what makes the fuzzer keep the input
    // and the message explains it.
    std::fprintf(stderr, "%s:\n%s\n", message, text.c_str());
    std::abort();
}

// Covers the plain xmlns attribute and prefixed ones such as xmlns:x. They are left out of the
// comparison because printing may declare namespaces differently without a change in meaning.
bool IsDeclaration(const XmlAttr& attribute) {
    return attribute.name == QN_XMLNS || attribute.name.Namespace() == NS_XMLNS;
}

// Looks in one direction only. The caller asks both ways, so that an additional attribute on
// either side is found.
bool HasAttributesOf(const XmlElement& element, const XmlElement& other) {
    for (const XmlAttr& attribute : other.Attrs()) {
        if (!IsDeclaration(attribute) && element.Attr(attribute.name) != attribute.value) return false;
    }
    return true;
}

bool AreEquivalent(const XmlElement& a, const XmlElement& b) {
    if (a.Name() != b.Name() || !HasAttributesOf(a, b) || !HasAttributesOf(b, a)) return false;
    const XmlChild* x = a.FirstChild();
    const XmlChild* y = b.FirstChild();
    for (; x && y; x = x->NextSibling(), y = y->NextSibling()) {
        // The negations turn both pointers into truth values, so an element never gets compared
        // with a text.
        if (!x->AsElement() != !y->AsElement()) return false;
        if (x->AsElement() ? !AreEquivalent(*x->AsElement(), *y->AsElement()) : *x->AsText() != *y->AsText())
            return false;
    }
    // Both lists must end together, or one element has more children.
    return !x && !y;
}

struct EventRecorder : XmppStanzaParseHandler {
    void OnStreamStart(const XmlElement& header) override {
        AbortUnless(text.empty() && !header.FirstChild(), "a header must come first, without children", text);
        text += "start " + header.Str() + '\n';
    }
    void OnStanza(const XmlElement& stanza) override {
        const std::string printed = stanza.Str();
        const auto again = XmlElement::FromStr(printed);
        AbortUnless(again && AreEquivalent(stanza, *again), "a printed stanza changed its meaning", printed);
        text += printed + '\n';
    }
    void OnStanzaSkipped(const char* reason) override { text += std::string("skipped: ") + reason + '\n'; }
    void OnStreamEnd() override { text += "end\n"; }
    void OnXmlError() override {
        AbortUnless(!failed, "an error was told twice", text);
        failed = true;
        text += "error\n";
    }
    std::string text;
    bool failed = false;
};

std::string ParseAndRecord(const char* bytes, size_t length, size_t block_size) {
    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    bool well_formed = true;
    // The block size must not be zero, or the loop would not advance. With 10 bytes and blocks of
    // 4, the parser gets 4, 4 and 2 bytes, and the third call is marked as the last.
    for (size_t at = 0; at < length; at += block_size) {
        // Parsing goes on after an error, so later calls must keep returning false.
        well_formed = parser.Parse(bytes + at, std::min(block_size, length - at), at + block_size >= length);
    }
    AbortUnless(well_formed != recorder.failed, "the result and the report differ", recorder.text);
    return recorder.text;
}

}  // namespace

// The first byte determines the block size. The other bytes are the stream.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // One byte sets the block size, and at least one more is needed for the stream.
    if (length < 2) return 0;
    const char* stream = reinterpret_cast<const char*>(bytes) + 1;
    const std::string whole = ParseAndRecord(stream, length - 1, length - 1);
    // Gives sizes from 1 to 64: the byte 200 leaves 8 and so gives blocks of 9.
    const std::string cut = ParseAndRecord(stream, length - 1, 1 + bytes[0] % 64);
    AbortUnless(whole == cut, "it depends on how the bytes are cut", whole + "---\n" + cut);
    return 0;
}
