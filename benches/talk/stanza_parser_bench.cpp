#include <expat.h>

#include <algorithm>
#include <ctime>
#include <random>
#include <sstream>

#include "goals.h"
#include "talk/xml_printer.h"
#include "talk/xmpp_stanza_parser.h"

using namespace buzz;

namespace {

constexpr std::string_view kClient = "jabber:client";
constexpr size_t kPiece = 4096;  // about the size of one read from a socket

class Game {
public:
    // Returns a stream of pushes as the game server sends them during a game. Each push has 0.5 to 4 KB.
    std::string Stream(int stanzas) {
        std::ostringstream out;
        out << "<stream:stream id='1' version='1.0' xmlns='jabber:client' "
               "xmlns:stream='http://etherx.jabber.org/streams'>";
        for (int i = 0; i < stanzas; ++i) {
            XmlElement iq(QName(kClient, "iq"));
            iq.SetAttr(QName("", "type"), "set");
            iq.SetAttr(QName("", "from"), "table-" + Number(9999) + "@tables.game.example/host");
            iq.SetAttr(QName("", "to"), "player-" + Number(99999) + "@game.example/phone");
            iq.SetAttr(QName("", "id"), "push-" + std::to_string(i));
            switch (i % 3) {
                case 0:
                    AddQuestion(iq.AddElement(QName("yarvel:iq:question", "query")));
                    break;
                case 1:
                    AddQuestionList(iq.AddElement(QName("yarvel:iq:questionlist", "query")));
                    break;
                case 2:
                    AddRoundResult(iq.AddElement(QName("yarvel:iq:broadcast:roundresult", "query")));
                    break;
            }
            XmlPrinter::PrintXml(out, iq, {{"", kClient}});
        }
        out << "</stream:stream>";
        return out.str();
    }

private:
    int Below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
    std::string Number(int limit) { return std::to_string(Below(limit)); }
    std::string Words(int count) {
        constexpr const char* kWords[] = {"which", "river", "of",      "the",         "north", "crosses", "most",
                                          "towns", "&",     "\"its\"", "caf\xC3\xA9", "in",    "1789",    "first"};
        std::string text;
        for (int i = 0; i < count; ++i) text += std::string(i ? " " : "") + kWords[Below(std::size(kWords))];
        return text;
    }

    void AddQuestion(XmlElement& question) {
        for (const char* name : {"type", "class", "questionNumber", "timeout"})
            question.AddElement(name, Number(20000));
        question.AddElement("topic", Words(2));
        question.AddElement("question", Words(8 + Below(10)));
        question.AddElement("id", "q-" + Number(1'000'000));
        question.AddElement("link");
        question.AddElement("utc_timeout", "17040672" + Number(99));
        for (int i = 0; i < 4; ++i) {
            XmlElement& option = question.AddElement("option");
            option.AddElement("text", Words(1 + Below(3)));
            option.AddElement("pos", std::to_string(i));
        }
    }

    void AddQuestionList(XmlElement& query) {
        for (int i = 3 + Below(4); i > 0; --i) AddQuestion(query.AddElement("question_list"));
        query.AddElement("fresh_list", "true");
        query.AddElement("scheduled_question_time", "25000");
    }

    void AddRoundResult(XmlElement& query) {
        for (int i = 2 + Below(6); i > 0; --i) {
            XmlElement& player = query.AddElement("player");
            player.AddElement("playername", Words(2));
            player.AddElement("playerid", "player-" + Number(99999) + "@game.example");
            for (const char* name : {"won", "correct", "letters", "time", "coins"})
                player.AddElement(name, Number(5000));
        }
        query.AddElement("correct_ans", Words(2));
        query.AddElement("timesaved", Number(5000));
    }

    std::mt19937 random_{1};
};

struct Counter : XmppStanzaParseHandler {
    void StartStream(const XmlElement&) override {}
    void Stanza(const XmlElement&) override { ++stanzas; }
    void EndStream() override {}
    void XmlError() override { stanzas = -1; }
    int stanzas = 0;
};

int ReadWithParser(const std::string& stream) {
    Counter counter;
    XmppStanzaParser parser(counter);
    for (size_t at = 0; at < stream.size(); at += kPiece) {
        parser.Parse(stream.data() + at, std::min(kPiece, stream.size() - at), at + kPiece >= stream.size());
    }
    return counter.stanzas;
}

int ReadWithExpat(const std::string& stream) {
    int tags = 0;
    XML_Parser expat = XML_ParserCreateNS("UTF-8", '\n');
    XML_SetUserData(expat, &tags);
    XML_SetElementHandler(
        expat, [](void* count, const char*, const char**) { ++*static_cast<int*>(count); }, [](void*, const char*) {});
    XML_SetCharacterDataHandler(expat, [](void*, const char*, int) {});
    for (size_t at = 0; at < stream.size(); at += kPiece) {
        const size_t length = std::min(kPiece, stream.size() - at);
        if (!XML_Parse(expat, stream.data() + at, static_cast<int>(length), at + kPiece >= stream.size())) tags = -1;
    }
    XML_ParserFree(expat);
    return tags;
}

double SecondsOf(int (*read)(const std::string&), const std::string& stream) {
    const std::clock_t start = std::clock();
    benchmark::DoNotOptimize(read(stream));
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

}  // namespace

// Runs the two parsers in turns and takes the best time of each, so that other work on the machine does not affect the
// comparison.
static void StanzaParserBesideExpat(benchmark::State& state) {
    constexpr int kStanzas = 10'000;
    const std::string stream = Game().Stream(kStanzas);
    if (ReadWithParser(stream) != kStanzas || ReadWithExpat(stream) < kStanzas) {
        state.SkipWithError("the stream was not read whole");
        return;
    }
    double parser = 1e9, expat = 1e9;
    for (auto _ : state) {
        expat = std::min(expat, SecondsOf(ReadWithExpat, stream));
        parser = std::min(parser, SecondsOf(ReadWithParser, stream));
    }
    const double megabytes = static_cast<double>(stream.size()) / 1e6;
    state.counters["stanza_KB"] = static_cast<double>(stream.size()) / 1e3 / kStanzas;
    state.counters["expat_MB/s"] = megabytes / expat;
    state.counters["parser_MB/s"] = megabytes / parser;
    bench::report("speed of the stanza parser beside bare expat", expat / parser, bench::Goal::AtLeast, 1.0 / 3,
                  "of its speed");
}
BENCHMARK(StanzaParserBesideExpat)->Iterations(15)->Unit(benchmark::kMillisecond);
