/*
 * Compares the speed of the stanza parser with that of expat alone on the same generated stream.
 * The generator builds pushes as XML elements and prints them into one long text, and both readers
 * then take this text in chunks of equal size. Each reader returns a count, which shows before the
 * timing starts that it got through the whole stream. The benchmark keeps the shortest processor
 * time of each reader and reports the ratio of the two.
 */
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
constexpr size_t kChunkBytes = 4096;  // about the size of one read from a socket

class StreamGenerator {
public:
    // Returns a stream of pushes as the game server sends them during a game. Each push has 0.5 to 4 KB.
    std::string MakeStream(int stanzas) {
        std::ostringstream out;
        out << "<stream:stream id='1' version='1.0' xmlns='jabber:client' "
               "xmlns:stream='http://etherx.jabber.org/streams'>";
        for (int i = 0; i < stanzas; ++i) {
            XmlElement iq(QName(kClient, "iq"));
            iq.SetAttr(QName("", "type"), "set");
            iq.SetAttr(QName("", "from"), "table-" + RandomNumber(9999) + "@tables.game.example/host");
            iq.SetAttr(QName("", "to"), "player-" + RandomNumber(99999) + "@game.example/phone");
            iq.SetAttr(QName("", "id"), "push-" + std::to_string(i));
            // The three kinds take turns, so they have nearly equal shares in the stream: stanzas
            // 0, 3, 6 and so on are single questions.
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
    // Gives 0 to limit - 1, so the limit must be above zero. The cast keeps the remainder unsigned
    // and thus never negative.
    int RandomBelow(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
    std::string RandomNumber(int limit) { return std::to_string(RandomBelow(limit)); }
    std::string RandomWords(int count) {
        // The ampersand and the quotes make the printer and the parsers deal with special
        // characters, and the accented letter takes two bytes in UTF-8.
        constexpr const char* kWords[] = {"which", "river", "of",      "the",         "north", "crosses", "most",
                                          "towns", "&",     "\"its\"", "caf\xC3\xA9", "in",    "1789",    "first"};
        std::string text;
        for (int i = 0; i < count; ++i) text += std::string(i ? " " : "") + kWords[RandomBelow(std::size(kWords))];
        return text;
    }

    void AddQuestion(XmlElement& question) {
        for (const char* name : {"type", "class", "questionNumber", "timeout"})
            question.AddElement(name, RandomNumber(20000));
        question.AddElement("topic", RandomWords(2));
        // Gives 8 to 17 words.
        question.AddElement("question", RandomWords(8 + RandomBelow(10)));
        question.AddElement("id", "q-" + RandomNumber(1'000'000));
        question.AddElement("link");
        question.AddElement("utc_timeout", "17040672" + RandomNumber(99));
        for (int i = 0; i < 4; ++i) {
            XmlElement& option = question.AddElement("option");
            option.AddElement("text", RandomWords(1 + RandomBelow(3)));
            option.AddElement("pos", std::to_string(i));
        }
    }

    void AddQuestionList(XmlElement& query) {
        // The random number is drawn once, when the loop starts, so a list has 3 to 6 questions.
        for (int i = 3 + RandomBelow(4); i > 0; --i) AddQuestion(query.AddElement("question_list"));
        query.AddElement("fresh_list", "true");
        query.AddElement("scheduled_question_time", "25000");
    }

    void AddRoundResult(XmlElement& query) {
        // Gives 2 to 7 players, by the same countdown as in AddQuestionList.
        for (int i = 2 + RandomBelow(6); i > 0; --i) {
            XmlElement& player = query.AddElement("player");
            player.AddElement("playername", RandomWords(2));
            player.AddElement("playerid", "player-" + RandomNumber(99999) + "@game.example");
            for (const char* name : {"won", "correct", "letters", "time", "coins"})
                player.AddElement(name, RandomNumber(5000));
        }
        query.AddElement("correct_ans", RandomWords(2));
        query.AddElement("timesaved", RandomNumber(5000));
    }

    // The fixed seed makes each new generator produce the same stream, so separate runs measure
    // the same input.
    std::mt19937 random_{1};
};

struct StanzaCounter : XmppStanzaParseHandler {
    void OnStreamStart(const XmlElement&) override {}
    void OnStanza(const XmlElement&) override { ++stanzas; }
    void OnStreamEnd() override {}
    // An error overwrites the count, so that a broken stream does not pass for a complete one.
    void OnXmlError() override { stanzas = -1; }
    int stanzas = 0;
};

int ReadWithParser(const std::string& stream) {
    StanzaCounter counter;
    XmppStanzaParser parser(counter);
    for (size_t at = 0; at < stream.size(); at += kChunkBytes) {
        // The last argument marks the final chunk. A stream of 10,000 bytes is read at 0, 4096 and
        // 8192; only the third call passes true, with the remaining 1,808 bytes.
        parser.Parse(stream.data() + at, std::min(kChunkBytes, stream.size() - at), at + kChunkBytes >= stream.size());
    }
    return counter.stanzas;
}

// Counts the opening tags, or returns -1 after an error. The line break given to
// XML_ParserCreateNS separates the namespace from the local name in the names that expat reports.
int ReadWithExpat(const std::string& stream) {
    int tags = 0;
    XML_Parser expat = XML_ParserCreateNS("UTF-8", '\n');
    XML_SetUserData(expat, &tags);
    XML_SetElementHandler(
        expat, [](void* count, const char*, const char**) { ++*static_cast<int*>(count); }, [](void*, const char*) {});
    // This handler and the one for closing tags do nothing, but with them expat has to report the
    // text and the tags, as it must for a real reader.
    XML_SetCharacterDataHandler(expat, [](void*, const char*, int) {});
    for (size_t at = 0; at < stream.size(); at += kChunkBytes) {
        const size_t length = std::min(kChunkBytes, stream.size() - at);
        // The loop goes on after an error, but expat then refuses further input, so the result
        // stays -1.
        if (!XML_Parse(expat, stream.data() + at, static_cast<int>(length), at + kChunkBytes >= stream.size()))
            tags = -1;
    }
    XML_ParserFree(expat);
    return tags;
}

double MeasureCpuSeconds(int (*read)(const std::string&), const std::string& stream) {
    const std::clock_t start = std::clock();
    // Without DoNotOptimize, the compiler could drop a read whose result is not used.
    benchmark::DoNotOptimize(read(stream));
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

}  // namespace

// Runs the two parsers in turns and takes the best time of each, so that other work on the machine does not affect the
// comparison.
static void StanzaParserBesideExpat(benchmark::State& state) {
    constexpr int kStanzas = 10'000;
    const std::string stream = StreamGenerator().MakeStream(kStanzas);
    // The parser must find exactly the generated stanzas. Expat counts the stream tag and all
    // nested tags too, so for it the number of stanzas is only a lower bound.
    if (ReadWithParser(stream) != kStanzas || ReadWithExpat(stream) < kStanzas) {
        state.SkipWithError("the stream was not read completely");
        return;
    }
    // Far longer than a pass can take, so the first measurement replaces it.
    double parser = 1e9, expat = 1e9;
    for (auto _ : state) {
        expat = std::min(expat, MeasureCpuSeconds(ReadWithExpat, stream));
        parser = std::min(parser, MeasureCpuSeconds(ReadWithParser, stream));
    }
    const double megabytes = static_cast<double>(stream.size()) / 1e6;
    state.counters["stanza_KB"] = static_cast<double>(stream.size()) / 1e3 / kStanzas;
    state.counters["expat_MB/s"] = megabytes / expat;
    state.counters["parser_MB/s"] = megabytes / parser;
    // Both read the same bytes, so the speed ratio is the inverse of the time ratio. With 0.1 s
    // for expat and 0.25 s for the parser, the result is 0.4, which meets the goal of a third.
    bench::report("speed of the stanza parser compared with expat alone", expat / parser, bench::Goal::AtLeast, 1.0 / 3,
                  "of expat's speed");
}
BENCHMARK(StanzaParserBesideExpat)->Iterations(15)->Unit(benchmark::kMillisecond);
