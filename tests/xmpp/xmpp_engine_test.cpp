/*
 * Feeds XML text to an XMPP engine and compares what it writes and reports with expected text,
 * without a network. A recorder acts as both the output and the session handler of the engine and
 * gathers writes, TLS requests, closing and state changes in one string, in the order they happen.
 * Most tests log in through it, pass in stanzas and look at the records since the last call. The
 * remaining ones check the matching of replies to requests, the stored stream features and the
 * choice of a login mechanism.
 */
#include "xmpp/xmpp_engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "xmpp/constants.h"
#include "xmpp/plain_sasl_handler.h"
#include "xmpp/spare/iq_requests.h"
#include "xmpp/spare/xmpp_auth.h"
#include "xmpp/xmpp_engine_impl.h"
#include "xmpp/xmpp_login_task.h"

namespace buzz {
namespace {

const std::string kHeader =
    "<stream:stream xmlns='jabber:client' xmlns:stream='http://etherx.jabber.org/streams' version='1.0' id='7'>";
const std::string kSuccess =
    "<success xmlns='urn:ietf:params:xml:ns:xmpp-sasl'><jid>anna@quiz.test/phone</jid></success>";

// Runs an XMPP engine, and records everything that the engine sends or reports.
class EngineRecorder : private XmppOutputHandler, private XmppSessionHandler {
public:
    // The engine calls back through the pointers set here, so the recorder has to stay at one
    // address while the engine lives. TLS is off, and therefore the login handler gets true to let
    // it send the password over a plain stream.
    EngineRecorder() {
        engine->SetOutputHandler(this);
        engine->SetSessionHandler(this);
        engine->SetUseTls(false);
        engine->SetUser(Jid("anna@quiz.test"));
        engine->SetSaslHandler(std::make_unique<PlainSaslHandler>(
            PlainLoginData{Jid("anna@quiz.test"), talk_base::CryptString("secret"), "3.1", "android", "", "english"},
            true));
    }

    // Each of these functions returns what the engine has sent and reported since the previous call.
    std::string connect() {
        EXPECT_EQ(engine->Connect(), RESULT_OK);
        return std::exchange(records_, "");
    }
    // If a handler throws out of HandleInput, the exchange is not reached, and whatever was
    // recorded stays for the next call.
    std::string receive(const std::string& text) {
        engine->HandleInput(text.data(), text.size());
        return std::exchange(records_, "");
    }
    std::string takeRecords() { return std::exchange(records_, ""); }
    // The header opens the root element of the stream, so it must come before the success element.
    // The records of the login are dropped, and a test starts with an empty string.
    void logIn() {
        connect();
        receive(kHeader + kSuccess);
    }

    std::unique_ptr<XmppEngine> engine = XmppEngine::Create();
    // Makes the recorder destroy the engine from inside the engine's own state callback, as a
    // session might do.
    bool delete_when_closed = false;

private:
    // The line break marks the end of one write, so the tests can tell two stanzas in one write
    // from two writes.
    void WriteOutput(const char* bytes, std::size_t length) override { records_ += std::string(bytes, length) + "\n"; }
    void StartTls(const std::string& domain) override { records_ += "TLS " + domain + "\n"; }
    void CloseConnection() override { records_ += "close\n"; }
    void OnStateChange(XmppEngine::State state) override {
        // States appear as numbers: 2 after Connect, 3 after a successful login and 4 after
        // closing.
        records_ += "state " + std::to_string(state) + "\n";
        if (delete_when_closed && state == XmppEngine::STATE_CLOSED) engine.reset();
    }

    std::string records_;
};

// Serves as a stanza handler and as a handler of iq replies. The callback's result says whether a
// stanza is claimed; for a reply it is ignored.
class CallbackHandler : public XmppStanzaHandler, public XmppIqHandler {
public:
    using Callback = std::function<bool(const XmlElement&)>;
    explicit CallbackHandler(Callback callback) : callback_(std::move(callback)) {}
    bool HandleStanza(const XmlElement& stanza) override { return callback_(stanza); }
    void IqResponse(XmppIqCookie, const XmlElement& stanza) override { callback_(stanza); }

private:
    const Callback callback_;
};

TEST(XmppEngine, SendsStanzasOnlyAfterTheLoginSucceeds) {
    EngineRecorder stream;
    // The two names go to different places: the first becomes the "to" of the stream header, the
    // second is the domain passed to StartTls.
    stream.engine->SetTlsServer("quiz.test", "play.quiz.test");
    stream.engine->SetUseTls(true);
    // The engine sends the header and the credentials together in one write, right after asking
    // for TLS and without waiting for the server's own header.
    EXPECT_EQ(stream.connect(),
              "TLS play.quiz.test\n"
              "<stream:stream to=\"quiz.test\" xml:lang=\"*\" version=\"1.0\" oversion=\"2.0\" "
              "xmlns:stream=\"http://etherx.jabber.org/streams\" xmlns=\"jabber:client\">\r\n"
              "<quobiauth xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\">"
              "<auth xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\" mechanism=\"PLAIN\">AGFubmEAc2VjcmV0</auth>"
              "<version xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\">3.1</version>"
              "<platform xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\">android</platform>"
              "<resource xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\"/>"
              "<language xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\">english</language></quobiauth>\n"
              "state 2\n");
    EXPECT_TRUE(stream.engine->IsEncrypted());
    // GetUseTls turns false once TLS has been started, while IsEncrypted turns true.
    EXPECT_FALSE(stream.engine->GetUseTls());
    EXPECT_EQ(stream.engine->Connect(), RESULT_BAD_STATE);
    EXPECT_EQ(stream.engine->SetUser(Jid("other@quiz.test")), RESULT_BAD_STATE);

    // Stanzas sent during the login are accepted and held back, but raw text is refused. The
    // success element releases both stanzas in one write, and the change to state 3 is reported
    // after that.
    stream.engine->SendStanza(XmlElement(QN_PRESENCE));
    stream.engine->SendStanza(XmlElement(QN_IQ));
    EXPECT_EQ(stream.engine->SendRaw(" "), RESULT_BAD_STATE);
    EXPECT_EQ(stream.receive(kHeader), "");
    EXPECT_EQ(stream.receive(kSuccess), "<presence/><iq/>\nstate 3\n");
    EXPECT_EQ(stream.engine->FullJid().Str(), "anna@quiz.test/phone");
    EXPECT_EQ(stream.engine->SendRaw(" "), RESULT_OK);
    EXPECT_EQ(stream.takeRecords(), " \n");
}

TEST(XmppEngine, ReportsWhyALoginFailed) {
    const auto failure = [](const std::string& conditions) {
        return kHeader + "<failure xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>" + conditions + "</failure>";
    };
    // Builds server headers that each break one requirement: no id, another version, or another
    // default namespace.
    const auto header = [](const std::string& name_space, const std::string& attributes) {
        return "<stream:stream xmlns='" + name_space + "' xmlns:stream='http://etherx.jabber.org/streams' " +
               attributes + ">";
    };
    // Several conditions can arrive together, so their priority matters. A bare use_tls gives
    // ERROR_USE_TLS, but tls_not_supported or a missing-username in the google:auth namespace
    // beside it wins. The same missing-username in the SASL namespace counts as not authorized,
    // like an empty failure or an unknown condition.
    const std::pair<std::string, XmppEngine::Error> cases[] = {
        {failure("<not-authorized/>"), XmppEngine::ERROR_NOT_AUTHORIZED},
        {failure("<use_tls/><tls_not_supported/>"), XmppEngine::ERROR_TLS_NOT_SUPPORTED},
        {failure("<use_tls/>"), XmppEngine::ERROR_USE_TLS},
        {failure("<use_tls/><missing-username xmlns='google:auth'/>"), XmppEngine::ERROR_MISSING_USERNAME},
        {failure("<text>Bye</text><credentials-expired/>"), XmppEngine::ERROR_NOT_AUTHORIZED},
        {failure("<temporary-auth-failure/>"), XmppEngine::ERROR_AUTH_FAILED},
        {failure("<aborted/>"), XmppEngine::ERROR_AUTH_FAILED},
        {failure("<bad-auth/>"), XmppEngine::ERROR_NOT_AUTHORIZED},
        {failure("<missing-username/>"), XmppEngine::ERROR_NOT_AUTHORIZED},
        {failure(""), XmppEngine::ERROR_NOT_AUTHORIZED},
        {kHeader + "<stream:features/>", XmppEngine::ERROR_NOT_AUTHORIZED},
        {kHeader + "<stream:error><conflict/></stream:error>", XmppEngine::ERROR_STREAM},
        {kHeader + "</stream:stream>", XmppEngine::ERROR_STREAM_CLOSED},
        {kHeader + "</oops>", XmppEngine::ERROR_MALFORMED_XML},
        {"HTTP/1.1 400 Bad Request", XmppEngine::ERROR_MALFORMED_XML},
        {header("jabber:client", "version='1.0'"), XmppEngine::ERROR_VERSION},
        {header("jabber:client", "version='2.0' id='7'"), XmppEngine::ERROR_VERSION},
        {header("jabber:server", "version='1.0' id='7'"), XmppEngine::ERROR_VERSION},
        {"<stream xmlns='jabber:client' version='1.0' id='7'>", XmppEngine::ERROR_VERSION},
    };
    for (const auto& [answer, error] : cases) {
        SCOPED_TRACE(answer);
        EngineRecorder stream;
        stream.connect();
        stream.engine->SendStanza(XmlElement(QN_PRESENCE));
        // A success element follows each bad answer in the same input. The engine must ignore it
        // once closed, and the presence queued before must not be sent.
        EXPECT_EQ(stream.receive(answer + kSuccess), "close\nstate 4\n");
        EXPECT_EQ(stream.engine->GetError(nullptr), error);
        EXPECT_EQ(stream.engine->SendStanza(XmlElement(QN_PRESENCE)), RESULT_BAD_STATE);
        stream.engine->ConnectionClosed(5);
        EXPECT_EQ(stream.engine->GetError(nullptr), error) << "the first error must be kept";
    }

    EXPECT_EQ(XmppEngine::ERROR_USE_TLS, 14) << "the session reports these errors as numbers";

    EngineRecorder without_credentials;
    // Without a login handler the attempt fails during Connect itself, before any input, although
    // Connect still returns RESULT_OK.
    without_credentials.engine->SetSaslHandler(nullptr);
    without_credentials.connect();
    EXPECT_EQ(without_credentials.engine->GetError(nullptr), XmppEngine::ERROR_AUTH_FAILED);
}

TEST(XmppEngine, ClosesAnOpenStreamOnceAndReportsTheError) {
    using End = std::function<void(XmppEngine&)>;
    const auto receive = [](std::string text) -> End {
        return [text](XmppEngine& engine) { engine.HandleInput(text.data(), text.size()); };
    };
    // The closing tag is sent just when this side ends the stream with Disconnect. A lost
    // connection gives ERROR_CONNECTION_CLOSED for code 0, but ERROR_SOCKET with the code as
    // subcode for 5. Among stream errors, conflict has subcode 0 and system-shutdown 1. The iq
    // request after the conflict must get no answer, because the stream is closed by then.
    const struct {
        End end;
        std::string sent;
        XmppEngine::Error error;
        int subcode;
    } cases[] = {
        {[](XmppEngine& engine) { engine.Disconnect(); }, "</stream:stream>\n", XmppEngine::ERROR_NONE, 0},
        {[](XmppEngine& engine) { engine.ConnectionClosed(0); }, "", XmppEngine::ERROR_CONNECTION_CLOSED, 0},
        {[](XmppEngine& engine) { engine.ConnectionClosed(5); }, "", XmppEngine::ERROR_SOCKET, 5},
        {receive(
             "<stream:error><conflict xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></stream:error><iq type='get'/>"),
         "", XmppEngine::ERROR_STREAM, 0},
        {receive("<stream:error><system-shutdown xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></stream:error>"), "",
         XmppEngine::ERROR_STREAM, 1},
        {receive("</stream:stream>"), "", XmppEngine::ERROR_STREAM_CLOSED, 0},
        {receive("<a></b>"), "", XmppEngine::ERROR_MALFORMED_XML, 0},
    };
    for (const auto& each : cases) {
        EngineRecorder stream;
        stream.logIn();
        each.end(*stream.engine);
        // Starts at a value that no case expects, so a subcode of 0 proves that GetError has
        // written it.
        int subcode = -1;
        EXPECT_EQ(stream.engine->GetError(&subcode), each.error);
        EXPECT_EQ(subcode, each.subcode);
        EXPECT_EQ(stream.engine->GetStreamError() != nullptr, each.error == XmppEngine::ERROR_STREAM);
        // Disconnecting a closed engine must add nothing: the records still hold a single close
        // and a single state 4.
        stream.engine->Disconnect();
        EXPECT_EQ(stream.takeRecords(), each.sent + "close\nstate 4\n");

        // Repeats the same ending with an engine that is deleted in its state callback. The
        // engine's method is still running at that moment, so it must not touch its members after
        // reporting the closed state.
        EngineRecorder temporary;
        temporary.logIn();
        temporary.delete_when_closed = true;
        each.end(*temporary.engine);
        EXPECT_EQ(temporary.engine, nullptr);
    }
}

TEST(XmppEngine, OffersStanzasToHandlersInOrderOfTheirLevel) {
    EngineRecorder stream;
    stream.logIn();
    std::string seen;
    // A handler that returns true claims the stanza and keeps it from later levels, except at the
    // watch level, where the result does not stop anything.
    const auto makeHandler = [&](const std::string& name, bool claims) {
        return CallbackHandler([&seen, name, claims](const XmlElement&) {
            seen += name + " ";
            return claims;
        });
    };
    CallbackHandler never = makeHandler("never", true), watcher = makeHandler("watcher", true),
                    second_watcher = makeHandler("watcher2", true);
    CallbackHandler first = makeHandler("first", false), type = makeHandler("type", true),
                    last = makeHandler("last", true);
    // Changes the handler lists in the middle of a dispatch: it removes itself and a handler whose
    // turn is still to come, and adds one to the level being processed.
    CallbackHandler leaving([&](const XmlElement&) {
        seen += "leaving ";
        stream.engine->RemoveStanzaHandler(&leaving);
        stream.engine->RemoveStanzaHandler(&type);
        stream.engine->AddStanzaHandler(&first, XmppEngine::HL_SECOND);
        return false;
    });
    // Registered mostly from the last level to the first, so the order seen below must come from
    // the levels. The two watchers share a level and keep their order of registration.
    stream.engine->AddStanzaHandler(&last, XmppEngine::HL_LAST);
    stream.engine->AddStanzaHandler(&leaving, XmppEngine::HL_SECOND);
    stream.engine->AddStanzaHandler(&type, XmppEngine::HL_TYPE);
    stream.engine->AddStanzaHandler(&first, XmppEngine::HL_FIRST);
    stream.engine->AddStanzaHandler(&watcher, XmppEngine::HL_WATCH);
    stream.engine->AddStanzaHandler(&second_watcher, XmppEngine::HL_WATCH);
    stream.engine->AddStanzaHandler(&never, XmppEngine::HL_NONE);

    stream.receive("<message/>");
    // The type handler is gone before its turn, so the stanza reaches the last one. The handler
    // just added at the second level has to wait for the next stanza.
    EXPECT_EQ(std::exchange(seen, ""), "watcher watcher2 first leaving last ");
    stream.receive("<message/>");
    // "first" is now registered at two levels and declines at both, so it appears twice before
    // "last" claims the message.
    EXPECT_EQ(seen, "watcher watcher2 first first last ");
    EXPECT_EQ(stream.engine->RemoveStanzaHandler(&type), RESULT_BAD_ARGUMENT);
}

TEST(XmppEngine, LosesOnlyTheStanzaWhoseHandlerThrows) {
    EngineRecorder stream;
    stream.logIn();
    int messages = 0;
    CallbackHandler handler([&](const XmlElement&) {
        // The counter is raised before the throw, so just the first message fails and later ones
        // are answered.
        if (++messages == 1) throw std::runtime_error("this one is too much");
        stream.engine->SendStanza(XmlElement(QN_PRESENCE));
        return true;
    });
    stream.engine->AddStanzaHandler(&handler, XmppEngine::HL_TYPE);
    EXPECT_THROW(stream.receive("<message/><message/>"), std::runtime_error);
    // The message behind the failed one in the same input still counts: one presence answers it,
    // the other answers the new message, and both leave in one write.
    EXPECT_EQ(stream.receive("<message/>"), "<presence/><presence/>\n");
    EXPECT_EQ(messages, 3);
}

TEST(XmppEngine, RepliesToUnknownRequestsWithAnError) {
    EngineRecorder stream;
    stream.logIn();
    // The error goes back to the sender with the id and the content of the request, the loose text
    // "2" included, and the error element is added at the end.
    EXPECT_EQ(stream.receive("<iq type='get' to='anna@quiz.test/phone' id='9' from='quiz.test'>"
                             "<query xmlns='new:thing'>1</query>2</iq>"),
              "<iq type=\"error\" id=\"9\" to=\"quiz.test\"><query xmlns=\"new:thing\">1</query>2"
              "<error code=\"501\" type=\"cancel\">"
              "<feature-not-implemented xmlns=\"urn:ietf:params:xml:ns:xmpp-stanzas\"/></error></iq>\n");
    // Results, errors, messages and presences get no such reply. Answering an error with an error
    // could go on forever between two sides.
    EXPECT_EQ(stream.receive("<iq type='result' id='9'/><iq type='error' id='9'/><message/><presence/>"), "");

    stream.engine->SendStanzaError(XmlElement(QN_MESSAGE), XmppStanzaError::UnexpectedRequest, "Why?");
    EXPECT_THAT(stream.takeRecords(),
                testing::HasSubstr("<error code=\"400\" type=\"wait\"><unexpected-request xmlns=\"urn:ietf:"
                                   "params:xml:ns:xmpp-stanzas\"/><text xmlns=\"urn:ietf:params:xml:ns:"
                                   "xmpp-stanzas\">Why?</text></error>"));
}

TEST(IqRequests, PassEachReplyOnlyToTheHandlerOfItsRequest) {
    EngineRecorder stream;
    stream.logIn();
    int replies = 0;
    // Counts the replies; the comparison is true on each call.
    CallbackHandler handler([&](const XmlElement&) { return ++replies > 0; });
    const auto iq = XmlElement::FromStr("<iq xmlns='jabber:client' type='get' id='1' to='quiz.test'/>");
    IqRequests requests(*stream.engine);
    XmppIqCookie cookie = nullptr;
    // An iq without a type and an id cannot be matched to a reply, so it is refused.
    EXPECT_EQ(requests.SendIq(XmlElement(QN_IQ), &handler, nullptr), RESULT_BAD_ARGUMENT);
    EXPECT_EQ(requests.SendIq(*iq, &handler, &cookie), RESULT_OK);

    // The first reply has the right id but the wrong sender, the second the right sender but an
    // unknown id. Both must match.
    stream.receive("<iq type='result' id='1' from='mallory@quiz.test'/><iq type='result' id='2' from='quiz.test'/>");
    EXPECT_EQ(replies, 0);
    // An error counts as a reply as well. The first one uses up the request, so its duplicate no
    // longer reaches the handler and the count stays at 1.
    stream.receive("<iq type='error' id='1' from='quiz.test'/><iq type='error' id='1' from='quiz.test'/>");
    EXPECT_EQ(replies, 1);
    // The cookie went out of use together with the answered request.
    EXPECT_EQ(requests.RemoveIqHandler(cookie, nullptr), RESULT_BAD_ARGUMENT);

    // The id is free again after the reply, so the same stanza can be sent once more. Removing it
    // while it is pending hands its handler back.
    requests.SendIq(*iq, &handler, &cookie);
    XmppIqHandler* removed = nullptr;
    EXPECT_EQ(requests.RemoveIqHandler(cookie, &removed), RESULT_OK);
    EXPECT_EQ(removed, &handler);
}

TEST(XmppLoginTask, StoresOnlyTheLatestStreamFeatures) {
    XmppEngineImpl engine;
    XmppLoginTask login(engine);
    const auto offering = [](const QName& name, const QName& feature) {
        XmlElement element(name);
        element.AddElement(feature);
        return element;
    };
    // An element with another name is declined, and the feature inside it is not stored.
    EXPECT_FALSE(login.HandleFeatures(offering(QN_MESSAGE, QN_TLS_STARTTLS)));
    EXPECT_FALSE(login.GetFeature(QN_TLS_STARTTLS));
    EXPECT_TRUE(login.HandleFeatures(offering(QN_STREAM_FEATURES, QN_TLS_STARTTLS)));
    // The second set replaces the first instead of adding to it, so the bind feature is found
    // afterwards and the TLS one is gone.
    EXPECT_TRUE(login.HandleFeatures(offering(QN_STREAM_FEATURES, QN_BIND_BIND)));
    EXPECT_TRUE(login.GetFeature(QN_BIND_BIND));
    EXPECT_FALSE(login.GetFeature(QN_TLS_STARTTLS));
}

TEST(SaslHandlers, ChooseOnlySupportedAndSecureMechanisms) {
    const std::vector<std::string> all = {"PLAIN", "X-GOOGLE-COOKIE", "X-GOOGLE-TOKEN"};
    XmppEngineImpl engine;
    // With false as the second argument, PLAIN is chosen on an encrypted stream only. An empty
    // string means that no offered mechanism fits.
    engine.SetSaslHandler(std::make_unique<PlainSaslHandler>(PlainLoginData{}, false));
    EXPECT_EQ(engine.ChooseBestSaslMechanism(all, true), "PLAIN");
    EXPECT_EQ(engine.ChooseBestSaslMechanism(all, false), "") << "the password would be sent unencrypted";
    EXPECT_EQ(engine.ChooseBestSaslMechanism({"X-GOOGLE-TOKEN"}, true), "");

    const XmppClientSettings settings;
    XmppAuth auth(settings);
    EXPECT_EQ(auth.ChooseBestSaslMechanism(all, true), "PLAIN") << "there is no cookie yet";
    auth.StartPreXmppAuth(Jid("anna@quiz.test"), {}, {}, "cookie");
    // As soon as there is a cookie, the token mechanism is preferred to the other two, although
    // PLAIN is still offered.
    EXPECT_EQ(auth.ChooseBestSaslMechanism(all, true), "X-GOOGLE-TOKEN");
    EXPECT_EQ(auth.CreateSaslMechanism("X-GOOGLE-TOKEN")->StartSaslAuth()->BodyText(),
              "AGFubmFAcXVpei50ZXN0AGNvb2tpZQ==");
}

}  // namespace
}  // namespace buzz
