/*
 * Feeds XML streams to the parser in blocks, records its callbacks as lines of text and compares
 * these with the expected lines. Parser state carries over from one Parse call to the next, so the
 * block size must not change the events. Two kinds of failure are kept apart: broken XML stops the
 * parser with one error until Reset, while a stanza that breaks a limit or a naming rule is
 * skipped with a reason and the next one is read. Further tests bound the time and heap that large
 * input may take.
 */
#include "talk/xmpp_stanza_parser.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <stdexcept>

#include "support/processor_time.h"

using namespace buzz;

namespace {

// Records each event of the parser as one line.
struct EventRecorder : XmppStanzaParseHandler {
    void OnStreamStart(const XmlElement& header) override { text += "start " + header.Str() + '\n'; }
    void OnStanza(const XmlElement& stanza) override { text += stanza.Str() + '\n'; }
    void OnStanzaSkipped(const char* reason) override { text += std::string(reason) + '\n'; }
    void OnStreamEnd() override { text += "end\n"; }
    void OnXmlError() override { text += "error\n"; }
    std::string text;
};

constexpr std::string_view kHeader = "<s xmlns='jabber:client'>";
// The header is reported before its first stanza arrives, so it prints as an element without
// children.
const std::string kStartEvent = "start <s xmlns=\"jabber:client\"/>\n";

std::string ParseAndRecord(std::string_view input, bool is_last = true) {
    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    // With is_last set, input that stops inside an open element is an error, not a reason to wait
    // for more.
    const bool well_formed = parser.Parse(input.data(), input.size(), is_last);
    // Ties the two ways of reporting together: Parse returns false exactly when an error event was
    // recorded.
    EXPECT_EQ(well_formed, recorder.text.find("error\n") == std::string::npos);
    return recorder.text;
}

// Repeats the text `count` times. Replaces "#" by a number that counts up from `first`.
std::string RepeatNumbered(int count, const std::string& text, int first = 0) {
    const size_t mark = text.find('#');
    std::string all;
    for (int i = first; i < first + count; ++i) {
        // Replaces the first mark only, in a fresh copy each time. Count 2, text "b#" and first
        // 1000 give "b1000b1001".
        all += mark == text.npos ? text : std::string(text).replace(mark, 1, std::to_string(i));
    }
    return all;
}

// Passes the bytes to the parser in blocks, as a socket does.
void ParseInBlocks(XmppStanzaParser& parser, std::string_view bytes, size_t block_size = 16384) {
    for (size_t at = 0; at < bytes.size(); at += block_size) {
        // A failed assertion leaves this helper but not the calling test. is_last stays false, so
        // the caller can go on with the same stream.
        ASSERT_TRUE(parser.Parse(bytes.data() + at, std::min(block_size, bytes.size() - at), false));
    }
}

// Expects that a stanza with this content is recorded as `expected_line`, and that the parser reads the next stanza.
void ExpectNextStanzaAfter(const std::string& content, const std::string& expected_line) {
    // The element after m uses a prefix declared on the root, so skipping m must not lose the
    // declarations of the stream.
    const std::string stream = "<p:s xmlns:p='p' xmlns='jabber:client'><m>" + content + "</m> <p:next/></p:s>";
    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    // Short streams go in byte by byte, which splits their tags across calls at each possible
    // place.
    ParseInBlocks(parser, stream, stream.size() < 5000 ? 1 : 16384);
    // Drops the start event, which is the first line, and cuts the rest to 200 characters. The
    // expected lines together must therefore stay within that length.
    EXPECT_EQ(recorder.text.substr(recorder.text.find('\n') + 1, 200), expected_line + "\n<next xmlns=\"p\"/>\nend\n");
}

long HeapBytesInUse() {
    const auto heap = mallinfo2();
    // glibc counts blocks obtained through mmap separately. Without hblkhd, large buffers would be
    // missing from the sum.
    return static_cast<long>(heap.uordblks + heap.hblkhd);
}

}  // namespace

TEST(XmppStanzaParser, ReportsTheSameEventsForAnyBlockSize) {
    const std::string stream =
        "<?xml version='1.0'?>\n<stream:stream id='1' xml:lang='en' xmlns='jabber:client' "
        "xmlns:stream='http://etherx.jabber.org/streams'>\r\n"
        "<iq type='set'><query xmlns='q'> a&lt;b <![CDATA[&c]]>\nd </query></iq> \n <stream:error/></stream:stream>\n";
    const std::string expected =
        "start <stream:stream xmlns=\"jabber:client\" xmlns:stream=\"http://etherx.jabber.org/streams\" id=\"1\" "
        "xml:lang=\"en\"/>\n"
        "<iq xmlns=\"jabber:client\" type=\"set\"><query xmlns=\"q\"> a&lt;b &amp;c\nd </query></iq>\n"
        "<error xmlns=\"http://etherx.jabber.org/streams\"/>\nend\n";

    // Single bytes split each tag, entity and CDATA marker. The text and the CDATA section must
    // still arrive as one joined text.
    for (const size_t piece : {stream.size(), size_t{1}, size_t{7}}) {
        EventRecorder recorder;
        XmppStanzaParser parser(recorder);
        for (size_t at = 0; at < stream.size(); at += piece) {
            const size_t length = std::min(piece, stream.size() - at);
            EXPECT_TRUE(parser.Parse(stream.data() + at, length, at + length == stream.size()));
        }
        EXPECT_EQ(recorder.text, expected) << "in blocks of " << piece;
    }
}

TEST(XmppStanzaParser, ReportsAStanzaAsSoonAsItIsComplete) {
    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    const std::string stanza = std::string(kHeader) + "<iq><q>" + std::string(5000, 'x') + "</q></iq>";
    for (const char& byte : stanza) {
        // Runs before the byte is passed on, so the stanza must not appear until its last bracket
        // is in. The check after the loop then demands it without any further input.
        EXPECT_EQ(recorder.text.find("<iq"), std::string::npos);
        parser.Parse(&byte, 1, false);
    }
    EXPECT_NE(recorder.text.find("<iq"), std::string::npos);
}

TEST(XmppStanzaParser, ReportsAnXmlErrorOnceAndCanParseAgainAfterAReset) {
    // The faults that begin with kHeader get a start event before the error, the others fail
    // earlier. An attribute value of kMaxTokenBytes makes its tag too long for one token, which
    // ends the stream instead of skipping a stanza. The last fault contains zero bytes and needs
    // its explicit length.
    const std::string faults[] = {
        std::string(kHeader) + "<a></b>",
        std::string(kHeader) + "<a>",
        std::string(kHeader) + "<a>\xFF</a>",
        "<p:s/>",
        std::string(kHeader) + "<a>&unknown;</a>",
        "no xml",
        "",
        std::string(kHeader) + "<a b='" + std::string(StanzaFramer::kMaxTokenBytes, 'b') + "'/></s>",
        std::string("<\0s\0/\0>\0", 8),
    };
    for (const std::string& fault : faults) {
        const std::string events = ParseAndRecord(fault);
        EXPECT_EQ(events, fault.starts_with(kHeader) ? kStartEvent + "error\n" : "error\n") << fault.substr(0, 60);
    }
    // A document type declaration is refused before the stream starts, even though its entity is
    // never used.
    EXPECT_EQ(ParseAndRecord("<!DOCTYPE s [<!ENTITY e 'x'>]><s xmlns='jabber:client'/>"), "error\n");

    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    const std::string broken = std::string(kHeader) + "<a><b></a>";
    const std::string whole = std::string(kHeader) + "<c/>";
    EXPECT_FALSE(parser.Parse(broken.data(), broken.size(), false));
    // After an error even good input fails, and it adds no event, so the record below has a single
    // error line. Reset also forgets the open stream, which is why the header is sent again.
    EXPECT_FALSE(parser.Parse(whole.data(), whole.size(), false));
    parser.Reset();
    EXPECT_TRUE(parser.Parse(whole.data(), whole.size(), false));
    EXPECT_EQ(recorder.text, kStartEvent + "error\n" + kStartEvent + "<c xmlns=\"jabber:client\"/>\n");
}

TEST(XmppStanzaParser, SkipsAnUnacceptableStanzaAndReadsTheNextOne) {
    // Holds brackets and end tags of m that end nothing, because they stand in attribute values,
    // CDATA, a comment and a processing instruction. Stopping at one of them would turn the rest
    // of the skipped stanza into new input.
    const std::string lookalikes = "<b c='>' d=\"'/>\"><![CDATA[]></m>]]]><!---></m>--><?pi ></m>?>&lt;</b>";
    // Size is not just input length: 20'000 children that inherit a namespace of 2000 bytes stand
    // for 40 million bytes of names. Too many attributes is reported even where the namespace is
    // too long as well. In the last case p and q stand for the same namespace, so the element has
    // the attribute b twice.
    const std::pair<std::string, std::string> cases[] = {
        {"<a xmlns='x&#10;y'/>", "<m xmlns=\"jabber:client\"><a xmlns=\"x&#10;y\"/></m>"},
        {RepeatNumbered(128, "<a>") + lookalikes + RepeatNumbered(128, "</a>"), "too deep"},
        {RepeatNumbered(127, "<a>") + "<a/>" + RepeatNumbered(127, "</a>"), "too deep"},
        {"<a xmlns='" + std::string(2000, 'n') + "'>" + RepeatNumbered(20'000, "<a#/>") + "</a>", "too large"},
        {"<a xmlns='" + std::string(3000, 'n') + "'/>", "too long a namespace"},
        {"<a" + RepeatNumbered(10'000, " b#=''") + "/>", "too many attributes"},
        {"<a xmlns:p='" + std::string(100'000, 'n') + "'" + RepeatNumbered(1000, " p:b#=''") + "/>",
         "too many attributes"},
        {"<a\xF0\x9F\x98\x80/>", "a name that cannot be read"},
        {"<a:b:c/>", "a name that cannot be read"},
        {"<a b:='1'/>", "a name that cannot be read"},
        {"<q:a/>", "a misused namespace"},
        {"<a xmlns='http://www.w3.org/XML/1998/namespace'/>", "a misused namespace"},
        {"<a xmlns:xml='x'/>", "a misused namespace"},
        {"<a xmlns:xmlns='x'/>", "a misused namespace"},
        {"<a xmlns:q=''/>", "a misused namespace"},
        {"<a xmlns:q='p' p:b='' q:b=''/>", "a misused namespace"},
    };
    for (const auto& [content, events] : cases) ExpectNextStanzaAfter(content, events);
}

TEST(XmppStanzaParser, SkipsAStanzaWithTooManyElements) {
    // These are just 1.6 million bytes, while a stanza of over 8 million is read in full below.
    // The number of elements counts too.
    ExpectNextStanzaAfter(RepeatNumbered(400'000, "<a/>"), "too large");
}

TEST(XmppStanzaParser, SkipsAStanzaWithTooMuchText) { ExpectNextStanzaAfter(std::string(33 << 20, 't'), "too large"); }

TEST(XmppStanzaParser, ReadsLargeStanzasCompletelyAndQuickly) {
    const std::string fields = "<name>Ben</name><fb_id>#</fb_id><jabber_id>ben@quiz.test</jabber_id><vcard>" +
                               std::string(300, 'v') + "</vcard><money>5</money><status>online</status>";
    // Written exactly as the printer writes it, with double quotes, so that the input can serve as
    // the expected output.
    const std::string friends = "<query xmlns=\"quobi:game:contacts\">" +
                                RepeatNumbered(20'000, "<friend>" + fields + "</friend>") + "</query>";
    const std::string value = "<a xmlns=\"a\" b=\"" + std::string(500'000, 'b') + "\"/>";
    EventRecorder recorder;
    XmppStanzaParser parser(recorder);
    ParseInBlocks(parser, std::string(kHeader) + friends);
    // Blocks of 4 bytes split this one tag over more than 125,000 calls. Scanning it from its
    // start in each call would take quadratic time.
    EXPECT_LT(processorSeconds([&] { ParseInBlocks(parser, value, 4); }), 5);
    EXPECT_TRUE(recorder.text == kStartEvent + friends + '\n' + value + '\n');
}

TEST(XmppStanzaParser, ReleasesTheMemoryOfEarlierAndSkippedStanzas) {
    // Drops the stanzas, because a growing record would itself count as heap in use.
    struct : EventRecorder {
        void OnStanza(const XmlElement&) override {}
    } handler;
    XmppStanzaParser parser(handler);
    ParseInBlocks(parser, kHeader);
    const long before = HeapBytesInUse();
    // Round i uses the numbers from i * 1000 to i * 1000 + 999, so 200,000 different names pass
    // through. A parser that kept them would grow with each stanza.
    for (int i = 0; i < 200; ++i) ParseInBlocks(parser, "<m" + RepeatNumbered(1000, " name#=''", i * 1000) + "/>");
    EXPECT_LT(HeapBytesInUse() - before, 4 << 20);
    // These elements are never closed, so the memory is measured while the skipped stanza is still
    // open.
    ParseInBlocks(parser, RepeatNumbered(1'000'000, "<a>"));
    EXPECT_LT(HeapBytesInUse() - before, 4 << 20);
}

TEST(XmlPrinter, PrintsAStanzaWithManyNamespacesQuickly) {
    const std::string stanza = "<iq xmlns:" + std::string(10'000, 'l') + "='last'" +
                               RepeatNumbered(2000, " xmlns:p#='n'") + " xmlns:z='last'>" +
                               RepeatNumbered(2000, "<z:a/>") + "</iq>";
    const auto element = XmlElement::FromStr(stanza);
    ASSERT_TRUE(element);
    std::string printed;
    EXPECT_LT(processorSeconds([&] { printed = element->Str(); }), 1);
    // The prefix of 10,000 letters and z stand for the same namespace. Using the long one for 2000
    // elements would add about 20 million letters, so the equal size shows that z was chosen.
    EXPECT_EQ(printed.size(), stanza.size());
}

TEST(XmppStanzaParser, LosesNoStanzaWhenAHandlerThrows) {
    struct Thrower : EventRecorder {
        void OnStanza(const XmlElement& stanza) override {
            EventRecorder::OnStanza(stanza);
            if (stanza.Name().LocalPart() == "bad") throw std::runtime_error("bad push");
        }
    } handler;
    XmppStanzaParser parser(handler);
    const std::string input = "<s><bad/>" + std::string(100'000, ' ') + "<good/>";
    EXPECT_THROW(parser.Parse(input.data(), input.size(), false), std::runtime_error);
    // good was part of the input of the call that threw, and nobody sends it again. The parser
    // itself has to report it, and before next.
    EXPECT_TRUE(parser.Parse("<next/>", 7, false));
    EXPECT_EQ(handler.text, "start <s/>\n<bad/>\n<good/>\n<next/>\n");
}
