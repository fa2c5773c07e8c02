// Fuzzes the XMPP stanza parser. Its reports must not depend on how the bytes are divided into blocks. Each stanza must
// keep its meaning when it is printed and parsed again.
#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>

#include "talk/xmpp_stanza_parser.h"

using namespace buzz;

namespace {

void Require(bool holds, const char* what, const std::string& text) {
    if (holds) return;
    std::fprintf(stderr, "%s:\n%s\n", what, text.c_str());
    std::abort();
}

bool IsDeclaration(const XmlAttr& attribute) {
    return attribute.name == QN_XMLNS || attribute.name.Namespace() == NS_XMLNS;
}

bool HasAllOf(const XmlElement& element, const XmlElement& other) {
    for (const XmlAttr& attribute : other.Attrs()) {
        if (!IsDeclaration(attribute) && element.Attr(attribute.name) != attribute.value) return false;
    }
    return true;
}

bool MeansTheSame(const XmlElement& a, const XmlElement& b) {
    if (a.Name() != b.Name() || !HasAllOf(a, b) || !HasAllOf(b, a)) return false;
    const XmlChild* x = a.FirstChild();
    const XmlChild* y = b.FirstChild();
    for (; x && y; x = x->NextChild(), y = y->NextChild()) {
        if (!x->AsElement() != !y->AsElement()) return false;
        if (x->AsElement() ? !MeansTheSame(*x->AsElement(), *y->AsElement()) : *x->AsText() != *y->AsText())
            return false;
    }
    return !x && !y;
}

struct Diary : XmppStanzaParseHandler {
    void StartStream(const XmlElement& header) override {
        Require(text.empty() && !header.FirstChild(), "a header must come first, without children", text);
        text += "start " + header.Str() + '\n';
    }
    void Stanza(const XmlElement& stanza) override {
        const std::string printed = stanza.Str();
        const auto again = XmlElement::FromStr(printed);
        Require(again && MeansTheSame(stanza, *again), "a printed stanza changed its meaning", printed);
        text += printed + '\n';
    }
    void StanzaSkipped(const char* reason) override { text += std::string("skipped: ") + reason + '\n'; }
    void EndStream() override { text += "end\n"; }
    void XmlError() override {
        Require(!failed, "an error was told twice", text);
        failed = true;
        text += "error\n";
    }
    std::string text;
    bool failed = false;
};

std::string Read(const char* bytes, size_t length, size_t piece) {
    Diary diary;
    XmppStanzaParser parser(diary);
    bool well_formed = true;
    for (size_t at = 0; at < length; at += piece) {
        well_formed = parser.Parse(bytes + at, std::min(piece, length - at), at + piece >= length);
    }
    Require(well_formed != diary.failed, "the result and the report differ", diary.text);
    return diary.text;
}

}  // namespace

// The first byte determines the block size. The other bytes are the stream.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    if (length < 2) return 0;
    const char* stream = reinterpret_cast<const char*>(bytes) + 1;
    const std::string whole = Read(stream, length - 1, length - 1);
    const std::string cut = Read(stream, length - 1, 1 + bytes[0] % 64);
    Require(whole == cut, "it depends on how the bytes are cut", whole + "---\n" + cut);
    return 0;
}
