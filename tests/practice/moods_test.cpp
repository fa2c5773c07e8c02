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

    Game game{{.start_time = noon}};
    Guest anna{game, "anna"};
};

TEST_F(Moods, ALateAnswerKeepsBackThoseAfterItButNoOthers) {
    anna.join("party");
    setMood(Rudeness::AnswerLate);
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
    EXPECT_EQ(game.postponed(), 2);
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig"));

    game.advance(10);
    anna.listen();
    EXPECT_EQ(game.postponed(), 0);
    EXPECT_THAT(answered(), ElementsAre("yarvel:iq:setpartyconfig", "game:iq:productlist", "yarvel:iq:invitations"));
}

TEST_F(Moods, AGrantedSeatMayComeToNothing) {
    setMood(Rudeness::SendNoTable);
    EXPECT_EQ(refusalOf(anna.join("public")), "");
    game.advance(20);
    anna.listen();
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
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(Moods, AStreamEndsInsteadOfAnAnswer) {
    for (const auto& [kind, words] :
         {std::pair(Rudeness::EndStream, "</stream:stream>"), std::pair(Rudeness::EndWithError, "<stream:error>")}) {
        setMood(kind);
        anna.line->say("<iq type='set' id='last'><query xmlns='yarvel:iq:leaderboard'/></iq>");
        const std::string last = anna.line->hearAll();
        EXPECT_THAT(last, HasSubstr(words));
        EXPECT_THAT(last, testing::Not(HasSubstr("id='last'")));
        anna.logIn();
    }
    EXPECT_THAT(game.rudeDeeds(), SizeIs(2));
}

}  // namespace
