/*
 * Checks the XML sent to invite friends to a game and the error text left by the reply, with a new
 * request for each case.
 */
#include "protocol/social/challenge_requests.h"
#include "message_test.h"

namespace {

using GameChallengeRequest = MessageTest;

TEST_F(GameChallengeRequest, SendsTheIdsOfInvitedFriendsAndReadsTheErrorText) {
    const auto invite = [this](const std::vector<std::string>& friends) {
        auto* request = new game_tasks::GameChallengeTask;
        request->SendGameChallenge(buzz::Jid("12@game.quiz.test"), friends);
        return sendRequest(request);
    };
    EXPECT_EQ(invite({"7", "8"}).query,
              "<query xmlns=\"yarvel:iq:invitefriend\"><user><id>7</id><source>Facebook</source></user>"
              "<user><id>8</id><source>Facebook</source></user></query>");
    // An empty list of friends is still sent, as a query without children.
    EXPECT_EQ(invite({}).query, "<query xmlns=\"yarvel:iq:invitefriend\"/>");

    EXPECT_EQ(invite({"7"}).replyWithResult("")->error, "");
    EXPECT_EQ(invite({"7"}).replyWithError("<error xmlns='yarvel:iq:invitefriend'>Too late</error>")->error,
              "Too late");
    // An error reply without a text gets this default sentence, so an empty `error` is left to
    // mean success.
    EXPECT_EQ(invite({"7"}).replyWithError("")->error, "An error occurred while sending game request.");
}

}  // namespace
