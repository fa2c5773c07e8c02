/*
 * Drives the practice server into one chosen kind of bad behaviour after another and checks what
 * the client receives and what its account holds afterwards. A test puts a Rudeness into the
 * shared game, lets anna send requests, and moves the game's clock with advance(). After that it
 * calls listen() before it looks at the stanzas. Calls of forget() mark where the stanzas of
 * interest begin, so counts and orders depend on their place.
 */
#include <set>

#include "guest.h"

namespace {

using namespace practice;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class Moods : public testing::Test {
protected:
    void setMood(Rudeness kind) { game.setMood({.rudeness = 1, .kinds = {kind}}); }
    // Needs an invitation that has been sent before, because back() takes the latest one and has
    // nothing to return otherwise. The password, the sender and the table address in the answer
    // are all copied from that invitation.
    Element acceptInvitation() {
        anna.listen();
        const auto invitation = game.told("invitation").back();
        return anna.ask("yarvel:iq:invitereply",
                        field("accept", "yes") +
                            field("table_invite_password", invitation["table_invite_password"].text) +
                            field("invitedfrom", invitation["sender"].text),
                        invitation["tableid"].text);
    }

    Game game{{.start_time = noon}};
    Guest anna{game, "anna"};
};

TEST_F(Moods, ALateAnswerKeepsBackThoseAfterItButNoOthers) {
    anna.join("party");
    setMood(Rudeness::AnswerLate);
    // Without this the reply to the join would be the first entry in every list below.
    anna.forget();
    const auto answered = [this] {
        std::vector<std::string> topics;
        for (const auto& stanza : anna.stanzas) {
            if (stanza.isReply()) topics.push_back(stanza["query"].space);
        }
        return topics;
    };
    anna.send("game:iq:productlist");
    anna.send("yarvel:iq:invitations");
    anna.send("yarvel:iq:setpartyconfig", field("party_name", "Us"), anna.table);
    // The first request is late and holds back the second, which goes to the same receiver. The
    // third is addressed to the table and is answered at once.
    EXPECT_EQ(game.postponed(), 2);
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig"));

    game.advance(10);
    anna.listen();
    EXPECT_EQ(game.postponed(), 0);
    // The two held replies arrive in the order of their requests, behind the one that overtook
    // them.
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig", "game:iq:productlist", "yarvel:iq:invitations"));
}

TEST_F(Moods, AGrantedSeatMayComeToNothing) {
    setMood(Rudeness::SendNoTable);
    EXPECT_EQ(refusalOf(anna.join("public")), "");
    game.advance(20);
    anna.listen();
    // The reply grants the seat, but no table follows: the account names none and still has its 10
    // energy.
    EXPECT_THAT(anna.all("tableinfo"), IsEmpty());
    EXPECT_EQ(anna.account().table, "");
    EXPECT_EQ(anna.account().energy, 10);
    EXPECT_EQ(refusalOf(anna.join("public")), "") << "it is rude once";
    EXPECT_NE(anna.account().table, "");
}

TEST_F(Moods, WhoIsRefusedTheirOwnSeatHasLostIt) {
    anna.join("party");
    setMood(Rudeness::Refuse);
    EXPECT_NE(refusalOf(anna.ask("yarvel:iq:leavetable", "", anna.table)), "");
    // The refused request was to leave, and yet the seat is gone. After JustRefuse, in the next
    // test, the same refusal leaves the player seated.
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(Moods, ARefusalAloneChangesNothingAndAFalseOneComesAfterTheDeed) {
    for (const bool is_done : {false, true}) {
        const auto mood = [&] { setMood(is_done ? Rudeness::DoAndRefuse : Rudeness::JustRefuse); };
        // Empty in the first pass. In the second it is the party table that the refused leave of
        // the first pass did not take away, so the join must lead to a different table.
        const auto home = anna.account().table;
        mood();
        EXPECT_NE(refusalOf(anna.join("party")), "");
        EXPECT_EQ(anna.account().table != home, is_done);
        // The mood is used up by the refusal above, so this join succeeds and both passes have a
        // seat to leave.
        anna.join("party");
        mood();
        EXPECT_NE(refusalOf(anna.ask("yarvel:iq:leavetable", "", anna.table)), "");
        EXPECT_EQ(anna.account().table.empty(), is_done);
    }
}

TEST_F(Moods, AFalseRefusalOfAnInvitationConfirmsTheSeat) {
    game.send(Surprise::Invitation);
    setMood(Rudeness::DoAndRefuse);
    const auto reply = acceptInvitation();
    EXPECT_EQ(reply.attribute("type"), "error");
    // Only the type says error. The content still accepts, and the account has the code of the
    // party.
    EXPECT_EQ(reply["accept"].text, "yes");
    EXPECT_EQ(anna.account().party_code, "1111");
}

TEST_F(Moods, OnlyRequestsAboutASeatMeetWithThemIfSoWished) {
    game.setMood({.rudeness = 1, .kinds = {Rudeness::JustRefuse}, .spares_all_but_seats = true});
    // The spared request does not use up the mood either, so the join after it still meets the
    // refusal.
    EXPECT_EQ(refusalOf(anna.ask("game:iq:productlist")), "");
    EXPECT_NE(refusalOf(anna.join("public")), "");
}

TEST_F(Moods, OneKindOfRequestMayBeIgnored) {
    game.setMood({.rudeness = 1, .kinds = {Rudeness::Ignore}, .topic = "game:iq:activetable"});
    anna.send("game:iq:activetable");
    EXPECT_EQ(refusalOf(anna.ask("game:iq:productlist")), "");
    // A minute without a reply tells an ignored request from a late one.
    game.advance(60);
    anna.listen();
    EXPECT_TRUE(std::ranges::none_of(
        anna.stanzas, [](const Element& stanza) { return stanza["query"].space == "game:iq:activetable"; }));
}

TEST_F(Moods, WhoSitsThereIsAnnouncedAgainWithTheirLetters) {
    anna.join("party", "2222");
    anna.forget();
    setMood(Rudeness::AnnounceAgain);
    anna.tell("setpartyconfig");
    const auto announced = texts(anna.all("playeradd"), "playerid");
    EXPECT_THAT(announced, testing::Contains(anna.id()));
    // One announcement for each of the others and one for anna herself. Those from the join were
    // forgotten above and would spoil the count.
    EXPECT_THAT(announced, SizeIs(anna.account().others.size() + 1));
}

TEST_F(Moods, AnInvitationLeadsFromOneTableStraightToAnotherThatIsInPlay) {
    std::set<std::vector<std::string>> orders;
    // The seed decides in which order the two tables speak. Twelve seeds are enough to meet all
    // the orders expected below.
    for (unsigned seed = 1; seed <= 12; ++seed) {
        anna.join("party");
        game.send(Surprise::InvitationToGameInPlay);
        anna.listen();
        game.setMood({.rudeness = 1, .kinds = {Rudeness::ChangeTableAtOnce}, .seed = seed});
        // The invitation is looked up in game.told(), so it survives this.
        anna.forget();
        EXPECT_EQ(refusalOf(acceptInvitation()), "");
        EXPECT_EQ(anna.account().party_code, "2222");
        auto order = anna.order();
        // Leaves just the stanzas that tell of the old table's end and the new table's state.
        std::erase_if(order, [](auto& topic) { return topic != "tableinfo" && topic != "tableupdate"; });
        orders.insert(order);
    }
    // The set merges repeated orders. In the third one the new table describes itself and no
    // tableupdate comes at all.
    EXPECT_THAT(orders,
                testing::UnorderedElementsAre(ElementsAre("tableupdate", "tableinfo"),
                                              ElementsAre("tableinfo", "tableupdate"), ElementsAre("tableinfo")));
}

TEST_F(Moods, ATableMayCloseAsItDescribesItself) {
    setMood(Rudeness::DescribeAndClose);
    anna.join("public");
    EXPECT_THAT(anna.all("tableinfo"), SizeIs(1));
    // Both stanzas arrive with the join, and the seat is gone right after it.
    EXPECT_THAT(anna.all("tableupdate"), SizeIs(1));
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(Moods, SendersOvertakeEachOtherButKeepTheirOwnOrder) {
    anna.join("party");
    std::set<std::vector<std::string>> orders;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        anna.forget();
        game.setDelays(5, seed);
        game.push("test:iq:first", "");
        game.setCoins(seed);  // The new balance is sent by the game server, not by the table.
        game.push("test:iq:second", "");
        // The third message has no delay of its own, but must still wait behind the first two from
        // the same sender.
        game.setDelays(0);
        game.push("test:iq:third", "");
        EXPECT_GT(game.postponed(), 0);
        game.advance(6);
        anna.listen();
        auto order = anna.order();
        const std::set<std::string> said = {"first", "second", "third", "updatemoney"};
        std::erase_if(order, [&](auto& topic) { return !said.contains(topic); });
        orders.insert(order);
    }
    // The balance may come before or after the table's messages, whose own order stays the same.
    EXPECT_THAT(orders, testing::UnorderedElementsAre(ElementsAre("first", "second", "third", "updatemoney"),
                                                      ElementsAre("updatemoney", "first", "second", "third")));
}

TEST_F(Moods, AResultComesWhenTheNextQuestionIsOpenOrThenOnceMore) {
    for (const auto kind : {Rudeness::DelayResult, Rudeness::RepeatResult}) {
        anna.join("public");
        anna.await("question");
        setMood(kind);
        anna.answer("no idea");
        anna.forget();
        anna.await("question");
        // The condition serves as a number: a repeated result has come once before the next
        // question opens, a delayed one not at all.
        EXPECT_THAT(anna.all("roundresult"), SizeIs(kind == Rudeness::RepeatResult));
        // This is the late or second result. It belongs to the previous question although another
        // is open by now.
        const auto id = anna.await("roundresult")["questionid"].text;
        EXPECT_TRUE(game.question());
        EXPECT_NE(id, game.question()->id);
    }
}

TEST_F(Moods, AStreamEndsInsteadOfAnAnswer) {
    for (const auto& [kind, words] :
         {std::pair(Rudeness::EndStream, "</stream:stream>"), std::pair(Rudeness::EndWithError, "<stream:error>")}) {
        setMood(kind);
        // The id makes a reply recognizable in the raw text, so its absence can be checked below.
        anna.line->say("<iq type='set' id='last'><query xmlns='yarvel:iq:leaderboard'/></iq>");
        const std::string last = anna.line->hearAll();
        EXPECT_THAT(last, HasSubstr(words));
        EXPECT_THAT(last, testing::Not(HasSubstr("id='last'")));
        // The stream has ended, so the next pass needs a new login.
        anna.logIn();
    }
    EXPECT_THAT(game.rudeDeeds(), SizeIs(2));
}

}  // namespace
