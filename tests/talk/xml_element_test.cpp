/*
 * Builds or parses small XML trees and compares names, lookups and printed text with exact
 * strings. PrintForStream prints an element as if it stood inside an open stream, so namespaces
 * declared there are not repeated, while Str prints an element that stands alone and has to
 * declare what it uses. The escaping test prints and parses again, so it checks what a receiver
 * gets and not the escaped form.
 */
#include "talk/xml_element.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "talk/xml_printer.h"

using namespace buzz;

namespace {

constexpr std::string_view kClient = "jabber:client";
constexpr std::string_view kQuestion = "yarvel:iq:question";
constexpr QName kIq(kClient, "iq");
constexpr QName kQuery(kQuestion, "query");
constexpr QName kId("", "id");
constexpr QName kType("", "type");

std::string PrintForStream(const XmlElement& element) {
    std::ostringstream out;
    XmlPrinter::PrintXml(out, element, {{"stream", "http://etherx.jabber.org/streams"}, {"", kClient}});
    return out.str();
}

}  // namespace

TEST(QName, EqualsAConstantWithTheSameNamespaceAndName) {
    std::string name_space = "yarvel:iq:";
    name_space += "question";
    QName built(name_space, "query");
    // Overwrites the source text in place. A QName that merely pointed into it would now read
    // question marks and fail the comparison below.
    name_space.assign(name_space.size(), '?');

    EXPECT_EQ(built, kQuery);
    // Namespace and name join to the same characters in both, so comparing the joined text alone
    // would call them equal.
    EXPECT_NE(built, QName("yarvel:iq:questionquer", "y"));
    const QName copy = built;
    built = kIq;
    EXPECT_EQ(copy, kQuery);
    EXPECT_EQ(built, kIq);
}

TEST(XmlElement, ReturnsEmptyValuesForMissingElementsAndAttributes) {
    const auto iq = XmlElement::FromStr(
        "<iq type='set' from='t1@table.game'><query xmlns='yarvel:iq:question'><topic>Rivers &amp; lakes</topic>"
        "<option><text>Nile</text></option><empty/><option><text>Rhine</text><pos>2</pos></option>"
        "<mixed>a<b/></mixed></query></iq>",
        kClient);
    ASSERT_TRUE(iq);
    const XmlElement* query = iq->FirstNamed(kQuery);
    ASSERT_TRUE(query);

    EXPECT_EQ(query->TextNamed("topic"), "Rivers & lakes");
    std::string options;
    for (const XmlElement& option : query->ChildrenNamed("option")) {
        // The first option has no pos, which adds an empty string and gives "Nile/ ".
        options += option.TextNamed("text") + '/' + option.TextNamed("pos") + ' ';
    }
    EXPECT_EQ(options, "Nile/ Rhine/2 ");

    // Covers no content, text mixed with an element, and no such element. The mixed one does not
    // return the "a" in front of its child.
    EXPECT_EQ(query->TextNamed("empty") + query->TextNamed("mixed") + query->TextNamed("missing"), "");
    EXPECT_EQ(query->FirstNamed(QName(kClient, "topic")), nullptr);
    EXPECT_EQ(iq->Attr(kType), "set");
    EXPECT_EQ(iq->Attr(kId), "");
    EXPECT_FALSE(iq->HasAttr(kId));
    EXPECT_EQ(iq->FirstNamed("query"), nullptr) << "a name without a namespace has the namespace of the parent";
}

TEST(XmlElement, DeclaresOnlyNamespacesThatTheStreamDoesNotDeclare) {
    XmlElement iq(kIq);
    iq.SetAttr(kType, "get");
    iq.SetAttr(kId, "7");
    // Setting an attribute again replaces its value but keeps its place, so type is still printed
    // before id.
    iq.SetAttr(kType, "set");
    XmlElement& query = iq.AddElement(kQuery);
    query.AddElement("id", "q1");
    query.AddElement("comment");
    // Inside query the default namespace is no longer that of the stream, so error has to declare
    // it again, and so does the query within error.
    query.AddElement(QName(kClient, "error")).AddElement(kQuery);

    EXPECT_EQ(PrintForStream(iq),
              R"(<iq type="set" id="7"><query xmlns="yarvel:iq:question"><id>q1</id><comment/>)"
              R"(<error xmlns="jabber:client"><query xmlns="yarvel:iq:question"/></error></query></iq>)");

    iq.RemoveAttr(kId);
    // The text comes from a child that this call replaces. Afterwards q1 is the whole content of
    // iq, so query must not be used any more.
    iq.SetBodyText(query.TextNamed("id"));
    EXPECT_EQ(iq.Str(), R"(<iq xmlns="jabber:client" type="set">q1</iq>)");
    iq.SetBodyText("");
    EXPECT_EQ(iq.FirstChild(), nullptr);
}

TEST(XmlElement, CopiesAreCompleteAndIndependent) {
    const std::string text = R"(<a x="1">one<b><c>two</c></b>three</a>)";
    auto original = XmlElement::FromStr(text);
    ASSERT_TRUE(original);
    const XmlElement copy(*original);
    original.reset();
    EXPECT_EQ(copy.Str(), text);
    // In the tree, b is followed by the text "three". A copy of b alone must not keep a link to
    // that neighbour.
    EXPECT_EQ(XmlElement(*copy.FirstChildElement()).NextSibling(), nullptr);
}

TEST(XmlPrinter, UsesDeclaredPrefixesAndRepeatsNamespacesOnRequest) {
    constexpr std::string_view kStreams = "http://etherx.jabber.org/streams";
    constexpr std::string_view kSasl = "urn:ietf:params:xml:ns:xmpp-sasl";

    EXPECT_EQ(PrintForStream(XmlElement(QName(kStreams, "error"))), "<stream:error/>");
    EXPECT_EQ(PrintForStream(XmlElement(QName("", "nick"))), R"(<nick xmlns=""/>)");

    XmlElement login(QName(kSasl, "login"));
    login.DeclareNamespace();
    XmlElement& auth = login.AddElement("auth", "AHg=");
    auth.SetAttr(QName("", "mechanism"), "PLAIN");
    // auth already inherits this namespace from login, so without the call the declaration would
    // not be printed a second time.
    auth.DeclareNamespace();
    EXPECT_EQ(PrintForStream(login),
              R"(<login xmlns="urn:ietf:params:xml:ns:xmpp-sasl"><auth )"
              R"(xmlns="urn:ietf:params:xml:ns:xmpp-sasl" mechanism="PLAIN">AHg=</auth></login>)");

    // When an inner element redefines a prefix, the prefix can no longer be used for the outer namespace.
    const std::string hidden = R"(<p:a xmlns:p="one"><p:b xmlns:p="two"><c xmlns="one" p:d="3"/></p:b></p:a>)";
    EXPECT_EQ(XmlElement::FromStr(hidden)->Str(), hidden);

    XmlElement message(QName(kClient, "message"));
    message.SetAttr(QName(NS_XML, "lang"), "de");
    // The prefix xml is built into XML and needs no declaration. No prefix stands for urn:x here,
    // so the printer makes one up and declares it.
    message.SetAttr(QName("urn:x", "y"), "1");
    EXPECT_EQ(PrintForStream(message), R"(<message xml:lang="de" xmlns:ns5="urn:x" ns5:y="1"/>)");
}

TEST(XmlPrinter, EscapesTextsAndRemovesCharactersThatXmlForbids) {
    // Forbidden characters and malformed UTF-8 vanish without a substitute, but the valid t
    // between two broken bytes stays. The explicit length 18 is needed because a view made from
    // the literal alone would end at the zero byte.
    const struct {
        std::string_view sent, arrives;
    } kCases[] = {
        {"<b> & \"c\" 'd' ]]>", "<b> & \"c\" 'd' ]]>"},
        {" tab\t line\n return\r ", " tab\t line\n return\r "},
        {"\xC3\x89lise \xE2\x82\xAC \xF0\x9F\x8E\x89", "\xC3\x89lise \xE2\x82\xAC \xF0\x9F\x8E\x89"},
        {{"nul\0 bell\a esc\x1B[0m", 18}, "nul bell esc[0m"},
        {"cut \xF0\x9F\x8E", "cut "},
        {"stray \x80\xBF, latin \xE9t\xE9", "stray , latin t"},
        {"overlong \xC0\xAF \xE0\x80\xAF", "overlong  "},
        {"surrogate \xED\xA0\x80, \xEF\xBF\xBE, beyond \xF4\x90\x80\x80 \xF8\x88\x80\x80\x80",
         "surrogate , , beyond  "},
    };
    for (const auto& [sent, arrives] : kCases) {
        XmlElement chat(QName("", "chat"));
        // XML parsers turn raw tabs and line breaks in attribute values into spaces, so these
        // survive only if the printer writes them as character references.
        chat.SetAttr(QName("", "copy"), sent);
        chat.SetBodyText(sent);
        const auto received = XmlElement::FromStr(chat.Str());
        ASSERT_TRUE(received) << chat.Str();
        EXPECT_EQ(received->BodyText(), arrives);
        EXPECT_EQ(received->Attr(QName("", "copy")), arrives);
    }
}
