#include <set>

#include "test_client.h"

namespace {

using namespace practice;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class FaultInjector : public testing::Test {
protected:
    void setFault(Fault fault) { game.setFaultMode({.probability = 1, .faults = {fault}}); }
    Element acceptInvitation() {
        anna.readAll();
        return anna.acceptInvitation(game.sentPushes("invitation").back());
    }

    GameServer game{{.unix_start_time = noon}};
    TestClient anna{game, "anna"};
};

TEST_F(FaultInjector, DelayedReplyAlsoDelaysLaterRepliesOfTheSameSender) {
    anna.join("party");
    setFault(Fault::DelayRequest);
    anna.clearStanzas();
    const auto answered = [this] {
        std::vector<std::string> topics;
        for (const auto& stanza : anna.stanzas) {
            if (stanza.isReply()) topics.push_back(stanza["query"].namespace_uri);
        }
        return topics;
    };
    anna.send("game:iq:productlist");
    anna.send("yarvel:iq:invitations");
    anna.send("yarvel:iq:setpartyconfig", makeElement("party_name", "Us"), anna.table);
    EXPECT_EQ(game.pendingMessageCount(), 2);
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig"));

    game.advanceClock(10);
    anna.readAll();
    EXPECT_EQ(game.pendingMessageCount(), 0);
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig", "game:iq:productlist", "yarvel:iq:invitations"));
}

TEST_F(FaultInjector, CanAcceptAJoinRequestWithoutGivingThePlayerASeat) {
    setFault(Fault::AcceptWithoutSeat);
    EXPECT_EQ(errorTextOf(anna.join("public")), "");
    game.advanceClock(20);
    anna.readAll();
    EXPECT_THAT(anna.pushes("tableinfo"), IsEmpty());
    EXPECT_EQ(anna.account().table, "");
    EXPECT_EQ(anna.account().energy, 10);
    EXPECT_EQ(errorTextOf(anna.join("public")), "") << "each fault is injected only once";
    EXPECT_NE(anna.account().table, "");
}

TEST_F(FaultInjector, CanRejectARequestAndRemoveThePlayerFromTheTable) {
    anna.join("party");
    setFault(Fault::RefuseAndFreeSeat);
    EXPECT_NE(errorTextOf(anna.sendRequest("yarvel:iq:leavetable", "", anna.table)), "");
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(FaultInjector, CanRejectARequestWithOrWithoutExecutingIt) {
    for (const bool is_done : {false, true}) {
        const auto rejectNextRequest = [&] {
            setFault(is_done ? Fault::ExecuteButRefuse : Fault::RefuseWithoutEffect);
        };
        const auto previous_table = anna.account().table;
        rejectNextRequest();
        EXPECT_NE(errorTextOf(anna.join("party")), "");
        EXPECT_EQ(anna.account().table != previous_table, is_done);
        anna.join("party");
        rejectNextRequest();
        EXPECT_NE(errorTextOf(anna.sendRequest("yarvel:iq:leavetable", "", anna.table)), "");
        EXPECT_EQ(anna.account().table.empty(), is_done);
    }
}

TEST_F(FaultInjector, ErrorReplyToAnAcceptedInvitationCanStillConfirmTheSeat) {
    game.triggerEvent(ServerEvent::Invitation);
    setFault(Fault::ExecuteButRefuse);
    const auto reply = acceptInvitation();
    EXPECT_EQ(reply.attribute("type"), "error");
    EXPECT_EQ(reply["accept"].text, "yes");
    EXPECT_EQ(anna.account().party_code, "1111");
}

TEST_F(FaultInjector, CanLimitFaultsToRequestsAboutAPlayersSeat) {
    game.setFaultMode({.probability = 1, .faults = {Fault::RefuseWithoutEffect}, .affects_only_seat_requests = true});
    EXPECT_EQ(errorTextOf(anna.sendRequest("game:iq:productlist")), "");
    EXPECT_NE(errorTextOf(anna.join("public")), "");
}

TEST_F(FaultInjector, CanIgnoreRequestsOfOneTopic) {
    game.setFaultMode({.probability = 1, .faults = {Fault::IgnoreRequest}, .topic = "game:iq:activetable"});
    anna.send("game:iq:activetable");
    EXPECT_EQ(errorTextOf(anna.sendRequest("game:iq:productlist")), "");
    game.advanceClock(60);
    anna.readAll();
    EXPECT_TRUE(std::ranges::none_of(
        anna.stanzas, [](const Element& stanza) { return stanza["query"].namespace_uri == "game:iq:activetable"; }));
}

TEST_F(FaultInjector, CanAnnounceAllPlayersOfATableASecondTime) {
    anna.join("party", "2222");
    anna.clearStanzas();
    setFault(Fault::AnnouncePlayersAgain);
    anna.sendTableRequest("setpartyconfig");
    const auto announced = textsOf(anna.pushes("playeradd"), "playerid");
    EXPECT_THAT(announced, testing::Contains(anna.id()));
    EXPECT_THAT(announced, SizeIs(anna.account().other_player_ids.size() + 1));
}

TEST_F(FaultInjector, CanDelayOrOmitTheNoticeOfRemovalFromTheOldTable) {
    std::set<std::vector<std::string>> orders;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        anna.join("party");
        game.triggerEvent(ServerEvent::InvitationToRunningGame);
        anna.readAll();
        game.setFaultMode({.probability = 1, .faults = {Fault::DelayRemovalNotice}, .seed = seed});
        anna.clearStanzas();
        EXPECT_EQ(errorTextOf(acceptInvitation()), "");
        EXPECT_EQ(anna.account().party_code, "2222");
        auto order = anna.receivedTopics();
        std::erase_if(order, [](auto& topic) { return topic != "tableinfo" && topic != "tableupdate"; });
        orders.insert(order);
    }
    EXPECT_THAT(orders,
                testing::UnorderedElementsAre(ElementsAre("tableinfo", "tableupdate"), ElementsAre("tableinfo")));
}

TEST_F(FaultInjector, CanCloseATableRightAfterSendingItsDescription) {
    setFault(Fault::CloseNewTable);
    anna.join("public");
    EXPECT_THAT(anna.pushes("tableinfo"), SizeIs(1));
    EXPECT_THAT(anna.pushes("tableupdate"), SizeIs(1));
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(FaultInjector, DelayedMessagesOfTheSameSenderStayInOrder) {
    anna.join("party");
    std::set<std::vector<std::string>> orders;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        anna.clearStanzas();
        game.setMessageDelays(5, seed);
        game.push("test:iq:first", "");
        game.setCoins(seed);  // The new balance is sent by the game server, not by the table.
        game.push("test:iq:second", "");
        game.setMessageDelays(0);
        game.push("test:iq:third", "");
        EXPECT_GT(game.pendingMessageCount(), 0);
        game.advanceClock(6);
        anna.readAll();
        auto order = anna.receivedTopics();
        const std::set<std::string> test_topics = {"first", "second", "third", "updatemoney"};
        std::erase_if(order, [&](auto& topic) { return !test_topics.contains(topic); });
        orders.insert(order);
    }
    EXPECT_THAT(orders, testing::UnorderedElementsAre(ElementsAre("first", "second", "third", "updatemoney"),
                                                      ElementsAre("updatemoney", "first", "second", "third")));
}

TEST_F(FaultInjector, CanSendARoundResultLateOrTwice) {
    for (const auto kind : {Fault::DelayRoundResult, Fault::RepeatRoundResult}) {
        anna.join("public");
        anna.waitForPush("question");
        setFault(kind);
        anna.answer("no idea");
        anna.clearStanzas();
        anna.waitForPush("question");
        EXPECT_THAT(anna.pushes("roundresult"), SizeIs(kind == Fault::RepeatRoundResult));
        const auto id = anna.waitForPush("roundresult")["questionid"].text;
        EXPECT_TRUE(game.currentQuestion());
        EXPECT_NE(id, game.currentQuestion()->id);
    }
}

TEST_F(FaultInjector, CanEndTheXmppStreamInsteadOfReplying) {
    for (const auto& [kind, words] :
         {std::pair(Fault::EndStream, "</stream:stream>"), std::pair(Fault::EndStreamWithError, "<stream:error>")}) {
        setFault(kind);
        anna.connection->sendText("<iq type='set' id='last'><query xmlns='yarvel:iq:leaderboard'/></iq>");
        const std::string last = anna.connection->readToEnd();
        EXPECT_THAT(last, HasSubstr(words));
        EXPECT_THAT(last, testing::Not(HasSubstr("id='last'")));
        anna.logIn();
    }
    EXPECT_THAT(game.injectedFaults(), SizeIs(2));
}

}  // namespace
