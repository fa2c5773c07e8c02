/*
 * Checks the XMPP tasks of a client that is logged in to a practice server. Incoming stanzas are
 * first offered to a task, which may queue them, and are processed later in its own steps after
 * Start. The tests cover this queue, the matching of replies to requests, and a task that sends
 * presences. Tasks are created with new and handed to the client, and the tests do not delete
 * them.
 */
#include "xmpp/xmpp_task.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "client_world.h"
#include "xmpp/constants.h"
#include "xmpp/presence_out_task.h"

namespace buzz {
namespace {

// Accepts chat messages, and processes one message in each step.
class MessageListener : public XmppTask {
public:
    explicit MessageListener(XmppClient* client) : XmppTask(client, XmppEngine::HL_TYPE) {}
    using XmppTask::MatchResponseIq;
    using XmppTask::MatchResponseIqFromArbitrary;

    // Both results are static because the test reads them after the task is done, when the object
    // may no longer exist.
    static std::string received_text;
    static XmppResult sent_after_stop;

private:
    bool HandleStanza(const XmlElement& stanza) override {
        if (stanza.Name() != QN_MESSAGE) return false;
        // Queues the message and claims it, so the work is left to ProcessStart. Other stanzas are
        // passed on to later handlers.
        QueueStanza(stanza);
        return true;
    }
    int ProcessStart() override {
        const XmlElement* const message = NextStanza();
        // An empty queue is no end: the task sleeps here until another stanza is queued.
        if (!message) return STATE_BLOCKED;
        received_text += message->TextNamed(QN_BODY);
        // Returning STATE_START runs this method again for the next message, until a text ends in
        // a full stop. back() needs a text that is not empty, so the first message must have a
        // body.
        if (received_text.back() != '.') return STATE_START;
        // Stopping comes first on purpose, to record how a stopped task's attempt to send is
        // answered.
        Stop();
        sent_after_stop = SendStanza(XmlElement(QN_PRESENCE));
        return STATE_DONE;
    }
};
std::string MessageListener::received_text;
XmppResult MessageListener::sent_after_stop;

TEST(XmppTask, ProcessesQueuedStanzasFromItsStartUntilItStops) {
    ClientWorld world;
    practice::ClientConnection& player = world.logIn();
    auto* listener = new MessageListener(world.pump->client());
    player.send("<message><body>a</body></message><message><body>b</body></message>");
    // Works as a barrier: the server's stanzas arrive in order, so once the client has answered
    // this request, it has also dealt with the two messages before it.
    player.expectReply(player.push("<query xmlns='new:thing'/>"));
    EXPECT_EQ(MessageListener::received_text, "") << "the task must not process stanzas before its start";
    listener->Start();
    player.send("<message><body>.</body></message>");
    // "a" and "b" were queued before the start and the full stop came after it, which together
    // gives "ab.".
    EXPECT_TRUE(world.waitUntil([] { return MessageListener::received_text == "ab."; }));
    EXPECT_EQ(MessageListener::sent_after_stop, RESULT_BAD_STATE);
    player.send("<message><body>c</body></message>");
    player.expectReply(player.push("<query xmlns='new:thing'/>"));
    EXPECT_EQ(MessageListener::received_text, "ab.");
}

TEST(XmppTask, MatchesRepliesByIdAndSender) {
    ClientWorld world;
    world.logIn();
    const auto* task = new MessageListener(world.pump->client());
    // The two flags belong to MatchResponseIq and MatchResponseIqFromArbitrary. With an empty
    // recipient, the first accepts a reply without a sender, from the server or from the user's
    // own account, but not from ben. The second accepts ben too, yet still insists on the sender
    // when a recipient is given.
    const struct {
        const char* stanza;
        const char* to;
        bool from_there;
        bool from_anybody;
    } cases[] = {
        {"<iq id='7' from='quiz.test'/>", "quiz.test", true, true},
        {"<iq id='8' from='quiz.test'/>", "quiz.test", false, false},
        {"<message id='7' from='quiz.test'/>", "quiz.test", false, false},
        {"<iq id='7' from='other.test'/>", "quiz.test", false, false},
        {"<iq id='7'/>", "", true, true},
        {"<iq id='7' from='quiz.test'/>", "", true, true},
        {"<iq id='7' from='anna@quiz.test'/>", "", true, true},
        {"<iq id='7' from='ben@quiz.test'/>", "", false, true},
    };
    for (const auto& each : cases) {
        const auto stanza = XmlElement::FromStr(each.stanza, Constants::ns_client());
        EXPECT_EQ(task->MatchResponseIq(*stanza, Jid(each.to), "7"), each.from_there) << each.stanza;
        EXPECT_EQ(task->MatchResponseIqFromArbitrary(*stanza, Jid(each.to), "7"), each.from_anybody) << each.stanza;
    }
    const auto ask =
        XmlElement::FromStr("<iq type='get' id='7' from='ben@quiz.test'><a/></iq>", Constants::ns_client());
    // The result takes its recipient from the sender of the request and keeps the id, but not the
    // child element.
    EXPECT_EQ(XmppTask::MakeIqResult(*ask)->Str(),
              "<iq xmlns=\"jabber:client\" type=\"result\" to=\"ben@quiz.test\" id=\"7\"/>");
    // Empty arguments leave their attributes out instead of writing them with empty values.
    EXPECT_EQ(XmppTask::MakeIq("", JID_EMPTY, "")->Attrs().size(), 0);
    EXPECT_TRUE(XmppTask::MatchRequestIq(*ask, STR_GET, QName(Constants::ns_client(), "a")));
    EXPECT_FALSE(XmppTask::MatchRequestIq(*ask, STR_SET, QName(Constants::ns_client(), "a")));
}

TEST(PresenceOutTask, SendsThePresenceThatWasSetLast) {
    ClientWorld world;
    practice::ClientConnection& player = world.logIn();
    // Creates a new task for each presence, lets the callback set it before Start, and returns the
    // XML that the server received.
    const auto sent = [&](auto send) {
        auto* presence = new PresenceOutTask(world.pump->client());
        EXPECT_EQ(send(*presence), RESULT_OK);
        presence->Start();
        std::string text = player.expectStanza("presence").source;
        const std::size_t stamp = text.find("stamp=");
        // The time differs in each run, so it is replaced by a fixed word. The sample has 25
        // characters, quotes included, and the subtraction drops the terminating zero that sizeof
        // counts. Presences without a stamp are returned unchanged.
        return stamp == std::string::npos ? text : text.replace(stamp, sizeof("stamp='20240131T09:05:00'") - 1, "now");
    };
    const std::string delay = "<x xmlns=\"jabber:x:delay\" now/>";
    const Jid ben("ben@quiz.test/phone");
    Status online;
    online.is_available = true;
    online.show = Status::SHOW_ONLINE;
    online.status = "Available";
    Status detailed = online;
    // An available status with SHOW_NONE is written as "away", while SHOW_ONLINE gives no show
    // element. The empty text still gives an empty status element.
    detailed.show = Status::SHOW_NONE;
    detailed.status = "";
    detailed.nick = "Anna";
    detailed.priority = 5;
    detailed.are_capabilities_known = detailed.is_google_client = detailed.has_video_capability = true;
    detailed.version = "3";

    using Task = PresenceOutTask;
    // The comma discards the result of the probe, and the presence set after it replaces the probe
    // before the task starts.
    EXPECT_EQ(sent([&](Task& task) { return task.SendProbe(ben), task.Send(online); }),
              "<presence><status>Available</status><priority>0</priority>" + delay + "</presence>");
    EXPECT_EQ(sent([&](Task& task) { return task.SendDirected(ben, detailed); }),
              "<presence to=\"ben@quiz.test/phone\"><show>away</show><status/><nick xmlns=\"\">Anna</nick>"
              "<priority>5</priority><c xmlns=\"http://jabber.org/protocol/caps\" node=\"http://quiz.example/caps\" "
              "ver=\"3\" ext=\" video-v1\"/>" +
                  delay + "</presence>");
    EXPECT_EQ(sent([&](Task& task) { return task.Send(Status()); }), "<presence type=\"unavailable\"/>");
    // A subscription concerns the whole account, so the resource "/phone" is dropped here, while
    // the directed and the room presence keep it.
    EXPECT_EQ(sent([&](Task& task) { return task.SendSubscribed(ben, false); }),
              "<presence to=\"ben@quiz.test\" type=\"unsubscribed\"/>");
    EXPECT_EQ(sent([&](Task& task) { return task.SendRejoinRoom(ben, "60"); }),
              "<presence to=\"ben@quiz.test/phone\"><x xmlns=\"http://jabber.org/protocol/muc\">"
              "<history seconds=\"60\"/></x></presence>");

    auto* late = new PresenceOutTask(world.pump->client());
    late->Start();
    // A running task refuses a subscription request but still accepts a status and sends it.
    EXPECT_EQ(late->SendSubscribe(ben, true), RESULT_BAD_STATE);
    EXPECT_EQ(late->Send(online), RESULT_OK);
    player.expectStanza("presence");
}

}  // namespace
}  // namespace buzz
