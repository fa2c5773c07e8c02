/*
 * Checks the Facebook login, the storage of its token and the paged download of invitable friends.
 * The tests set the account and the replies on the shared agent, call the handler, and let the
 * world process everything until it is idle. fetchFriends() turns each finished download into one
 * line of text, so a missing or repeated callback shows up in friendLists.
 */
#include "engine/device/protected_store.h"
#include "java/spare/facebook_agent.h"
#include "session/friend.h"
#include "social/spare/facebook_handler_yarvel.h"
#include "social_test.h"

using engine::FacebookAgent;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class FacebookHandler : public SocialTest {
protected:
    // `agent` refers to the shared instance, so this assignment resets that object itself.
    // Otherwise the account and unused replies would reach the next test.
    ~FacebookHandler() override { agent = {}; }

    // The account must be set before doLogin(). Taking the requests at the end leaves only the
    // later friend requests for a test to count.
    void logIn() {
        agent.setAccount({"secret", "1001"});
        handler.doLogin();
        world.processUntilIdle();
        agent.takeRequests();
    }
    // The callback runs later, so it keeps its own copy of `name`. An empty list would still add
    // "name:", while a callback that never runs adds nothing.
    void fetchFriends(const std::string& name) {
        handler.fetchInvitableFriends([this, name](const FacebookHandlerYarvel::Friends& friends) {
            std::string text = name + ":";
            for (const auto& one : friends)
                text += " " + one->GetFriendId() + one->GetFriendName() + one->getImageLink();
            friendLists.push_back(text);
        });
    }
    static std::string storedLoginData() {
        return engine::protectedStore().get(keys::kFacebookToken) + "," +
               engine::settings().getText(keys::kFacebookAccountId) + "," +
               engine::settings().getText(keys::kFacebookToken);
    }

    FacebookAgent& agent = FacebookAgent::instance();
    FacebookHandlerYarvel& handler = *FacebookHandlerYarvel::sharedInstance();
    std::vector<std::string> friendLists;
};

TEST_F(FacebookHandler, KeepsTheAccessTokenInProtectedStorageUntilLogout) {
    handler.doLogin();
    fetchFriends("too early");
    world.processUntilIdle();
    EXPECT_TRUE(world.shows("Error Logging into Facebook"));
    EXPECT_THAT(friendLists, IsEmpty());

    logIn();
    // The last field is the token in the ordinary settings. It must stay empty, because the token
    // belongs in the protected store only.
    EXPECT_EQ(storedLoginData(), "secret,1001,");
    handler.doLogOut();
    EXPECT_EQ(storedLoginData(), ",,");
    EXPECT_FALSE(agent.isLoggedIn());
}

TEST_F(FacebookHandler, LoadsAllPagesOfTheFriendListUntilAPageFails) {
    logIn();
    const std::string first =
        R"({"data": [{"id": "1", "name": "A", "picture": {"data": {"url": "u"}}}, 7, {"name": "X"},
                                           {"id": "2", "name": "B", "picture": []}],
                                  "paging": {"next": "more", "cursors": {"after": "c1"}}})";
    // The first download takes two replies: page one has a "next" entry, page two has only a
    // cursor and so ends the list. The second download gets page one again and then text that is
    // not JSON.
    agent.setReplies({first, R"({"data": [{"id": "3"}], "paging": {"cursors": {"after": "c2"}}})", first, "<html>"});
    fetchFriends("whole");
    world.processUntilIdle();
    const auto requests = agent.takeRequests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].parameters, (engine::TextMap{{"access_token", "secret"}}));
    EXPECT_EQ(requests[1].parameters.at("after"), "c1");

    fetchFriends("broken");
    world.processUntilIdle();
    // The number 7 and the entry without an ID are skipped, and a picture of the wrong type only
    // leaves out the link. A failed page does not discard the friends of the pages before it.
    EXPECT_THAT(friendLists, ElementsAre("whole: 1Au 2B 3", "broken: 1Au 2B"));
}

TEST_F(FacebookHandler, SecondDownloadOfTheFriendListReplacesTheFirst) {
    logIn();
    agent.setReplies({R"({"data": [{"id": "old"}]})", R"({"data": [{"id": "new"}]})"});
    // Both downloads begin before any reply is processed. Only the second callback may run, and
    // only with its own reply.
    fetchFriends("first");
    fetchFriends("second");
    world.processUntilIdle();
    EXPECT_THAT(friendLists, ElementsAre("second: new"));
}

}  // namespace
