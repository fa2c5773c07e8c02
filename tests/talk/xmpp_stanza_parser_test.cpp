#include "talk/xmpp_stanza_parser.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace buzz;

namespace {

// Writes down what is reported, one line each.
struct Diary : XmppStanzaParseHandler {
    void StartStream(const XmlElement& header) override { text += "start " + header.Str() + '\n'; }
    void Stanza(const XmlElement& stanza) override { text += stanza.Str() + '\n'; }
    void EndStream() override { text += "end\n"; }
    void XmlError() override { text += "error\n"; }
    std::string text;
};

constexpr std::string_view kHeader = "<s xmlns='jabber:client'>";
const std::string kStarted = "start <s xmlns=\"jabber:client\"/>\n";

std::string Read(std::string_view input, bool last = true) {
    Diary diary;
    XmppStanzaParser parser(diary);
    const bool well_formed = parser.Parse(input.data(), input.size(), last);
    EXPECT_EQ(well_formed, diary.text.find("error\n") == std::string::npos);
    return diary.text;
}

}  // namespace

TEST(XmppStanzaParser, ReportsTheSameHoweverTheBytesAreCut) {
    const std::string stream =
        "<?xml version='1.0'?>\n<stream:stream id='1' xml:lang='en' xmlns='jabber:client' "
        "xmlns:stream='http://etherx.jabber.org/streams'>\r\n"
        "<iq type='set'><query xmlns='q'> a&lt;b <![CDATA[&c]]>\nd </query></iq> \n <stream:error/></stream:stream>\n";
    const std::string expected =
        "start <stream:stream xmlns=\"jabber:client\" xmlns:stream=\"http://etherx.jabber.org/streams\" id=\"1\" "
        "xml:lang=\"en\"/>\n"
        "<iq xmlns=\"jabber:client\" type=\"set\"><query xmlns=\"q\"> a&lt;b &amp;c\nd </query></iq>\n"
        "<error xmlns=\"http://etherx.jabber.org/streams\"/>\nend\n";

    for (const size_t piece : {stream.size(), size_t{1}, size_t{7}}) {
        Diary diary;
        XmppStanzaParser parser(diary);
        for (size_t at = 0; at < stream.size(); at += piece) {
            const size_t length = std::min(piece, stream.size() - at);
            EXPECT_TRUE(parser.Parse(stream.data() + at, length, at + length == stream.size()));
        }
        EXPECT_EQ(diary.text, expected) << "in pieces of " << piece;
    }
}

TEST(XmppStanzaParser, GivesAStanzaWithItsLastByte) {
    Diary diary;
    XmppStanzaParser parser(diary);
    const std::string stanza = std::string(kHeader) + "<iq><q>" + std::string(5000, 'x') + "</q></iq>";
    for (const char& byte : stanza) {
        EXPECT_EQ(diary.text.find("<iq"), std::string::npos);
        parser.Parse(&byte, 1, false);
    }
    EXPECT_NE(diary.text.find("<iq"), std::string::npos);
}

TEST(XmppStanzaParser, TellsAnErrorOnceAndBeginsAnewAfterAReset) {
    std::string deep(kHeader);
    for (int i = 0; i < 100'000; ++i) deep += "<a>";
    const std::string faults[] = {
        std::string(kHeader) + "<a></b>",
        std::string(kHeader) + "<a>",
        std::string(kHeader) + "<a>\xFF</a>",
        std::string(kHeader) + "<p:a/>",
        std::string(kHeader) + "<a>&unknown;</a>",
        "no xml",
        "",
        deep,
    };
    for (const std::string& fault : faults) {
        const std::string told = Read(fault);
        EXPECT_EQ(told, fault.starts_with(kHeader) ? kStarted + "error\n" : "error\n") << fault.substr(0, 60);
    }
    EXPECT_EQ(Read("<!DOCTYPE s [<!ENTITY e 'x'>]><s xmlns='jabber:client'/>"), "error\n");

    Diary diary;
    XmppStanzaParser parser(diary);
    const std::string broken = std::string(kHeader) + "<a><b></a>";
    const std::string whole = std::string(kHeader) + "<c/>";
    EXPECT_FALSE(parser.Parse(broken.data(), broken.size(), false));
    EXPECT_FALSE(parser.Parse(whole.data(), whole.size(), false));
    parser.Reset();
    EXPECT_TRUE(parser.Parse(whole.data(), whole.size(), false));
    EXPECT_EQ(diary.text, kStarted + "error\n" + kStarted + "<c xmlns=\"jabber:client\"/>\n");
}

TEST(XmppStanzaParser, LosesNoStanzaWhenAHandlerThrows) {
    struct Thrower : Diary {
        void Stanza(const XmlElement& stanza) override {
            Diary::Stanza(stanza);
            if (stanza.Name().LocalPart() == "bad") throw std::runtime_error("bad push");
        }
    } handler;
    XmppStanzaParser parser(handler);
    const std::string input = "<s><bad/>" + std::string(100'000, ' ') + "<good/>";
    EXPECT_THROW(parser.Parse(input.data(), input.size(), false), std::runtime_error);
    EXPECT_TRUE(parser.Parse("<next/>", 7, false));
    EXPECT_EQ(handler.text, "start <s/>\n<bad/>\n<good/>\n<next/>\n");
}
