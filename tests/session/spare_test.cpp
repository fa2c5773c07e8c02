/*
 * Drives each task through one exchange with the practice server and compares what it reports with
 * a short text. A test fills in a task, starts it, reads the resulting stanza on the server's
 * side, then answers or refuses it. Tasks with signals are connected to a shared recorder, while
 * tasks that deliver a single result go through sendRequest and receivePush. A task must be filled
 * in and connected before it starts, and each request uses a new one.
 */
#include "protocol/message_test.h"
#include "session/spare/ad_pushes.h"
#include "session/spare/disco_info_task.h"
#include "session/spare/game_request_tasks.h"
#include "session/spare/gift_messages.h"
#include "session/spare/roster_tasks.h"
#include "session/spare/set_device_token_task.h"
#include "session/spare/social_requests.h"
#include "session/spare/theme_tasks.h"
#include "session/spare/vcard_task.h"
#include "talk/clock.h"

// Basic tests of the tasks that the game never starts.
namespace {

// Adds helpers that send something to the player and return the signals it caused. They return
// only after the player has handled the stanza, so the tests need no waits of their own.
class XmppTasks : public MessageTest {
protected:
    // Records the arguments of all signals that are connected to it.
    struct SignalRecorder : sigslot::has_slots<> {
        // The argument types are deduced from the signal, so one recorder can take signals of
        // different signatures.
        template <class... Args>
        void connectTo(sigslot::signal<Args...>& signal) {
            // A parameter pack that is given explicitly can still be extended by deduction. The
            // cast names the exact signature and thereby selects one function.
            signal.connect(this,
                           static_cast<void (SignalRecorder::*)(Args...)>(&SignalRecorder::recordSignal<Args...>));
        }
        template <class... Args>
        void recordSignal(Args... args) {
            // Fields are separated by a space and each signal ends with a bar, so an empty field
            // shows up as two adjacent spaces. A signal without content gives "|", whereas no
            // signal gives an empty text.
            text += joinFields(toPrintable(args)...) + "|";
        }
        // For an equally good match an ordinary function is preferred to a template. These three
        // types are therefore converted, and other values pass unchanged through the template
        // below.
        static std::string toPrintable(const buzz::Jid& jid) { return jid.Str(); }
        static std::string toPrintable(const VirtualTheme& theme) {
            return joinFields(theme.sender, theme.error, theme.name, theme.index, theme.cost);
        }
        static int toPrintable(buzz::RosterOutType type) { return static_cast<int>(type); }
        template <class T>
        static const T& toPrintable(const T& value) {
            return value;
        }
        std::string text;
    } recorder;

    // Takes the next request of any kind, so requests that the test is not interested in must have
    // been received before.
    practice::Element startAndReceiveRequest(buzz::XmppTask* task) {
        task->Start();
        return server.expectStanza("iq");
    }
    // The player's reply to the push proves that the push has been handled and the text is
    // complete. Pushes that the player ignores must be answered too, or this would fail.
    std::string signalsAfterPush(std::string_view payload, std::string_view from = "") {
        recorder.text.clear();
        server.expectReply(server.push(payload, from));
        return recorder.text;
    }
    std::string signalsAfterReply(const practice::Element& request, bool ok, std::string_view payload) {
        recorder.text.clear();
        ok ? server.answer(request, payload) : server.refuse(request, payload);
        // The player does not answer a reply, so there is nothing to wait for directly. This push
        // has no listener but is answered in order, which shows that the reply before it has been
        // handled.
        server.expectReply(server.push("<query xmlns='nobody:listens'/>"));
        return recorder.text;
    }

    const buzz::Jid game{"game.quiz.test"};
    const buzz::Jid ben{"ben@quiz.test"};
};

TEST_F(XmppTasks, ReadAndChangeTheRoster) {
    auto* const listener = new buzz::SubscriptionPushTask(world.pump->client());
    recorder.connectTo(listener->SignalItem);
    listener->Start();
    // The same list serves as a push and as a reply, because the two are reported differently for
    // an item that is removed.
    const std::string list =
        "<query xmlns='jabber:iq:roster'><item jid='ben@quiz.test' name='Ben'><group>g</group></item>"
        "<item jid='eva@quiz.test' subscription='remove'><group>g</group></item></query>";
    // The fields are address, subscription, name, group and a number. Ben has no subscription,
    // hence the two spaces. For Eva the push drops the group and reports 3, while the reply
    // further down keeps group g and reports 0.
    EXPECT_EQ(signalsAfterPush(list, "anna@quiz.test"), "ben@quiz.test  Ben g 0|eva@quiz.test remove   3|");
    EXPECT_EQ(signalsAfterPush(list, "ben@quiz.test"), "") << "other players must not change the list";

    // All three signals are connected each time, so an unexpected one would appear in the compared
    // text.
    const auto request = [this](auto build) {
        auto* const task = new buzz::RosterOutTask;
        recorder.connectTo(task->SignalItem);
        recorder.connectTo(task->SignalAcknowledged);
        recorder.connectTo(task->SignalAddFailed);
        build(*task);
        return startAndReceiveRequest(task);
    };
    EXPECT_EQ(signalsAfterReply(request([](auto& task) { task.Send(); }), true, list),
              "ben@quiz.test  Ben g 0|eva@quiz.test remove  g 0|");
    const practice::Element removal = request([&](auto& task) { task.SendRequest(ben, false, ""); });
    EXPECT_EQ(removal["query"]["item"].attribute("subscription"), "remove");
    EXPECT_EQ(signalsAfterReply(removal, true, ""), "ben@quiz.test false 3|");
    // A refused addition reports a single value, without the address that the successful removal
    // reports.
    EXPECT_EQ(signalsAfterReply(request([&](auto& task) { task.SendRequest(ben, true, "Ben"); }), false, ""), "0|");
}

TEST_F(XmppTasks, RegisterAndChangeAccounts) {
    // Connects the success and error signals together, so each expectation also shows that no
    // other of these signals was sent.
    const auto request = [this](auto build) {
        auto* const task = new buzz::DiscoInfoTask;
        recorder.connectTo(task->SignalRegistrationForm);
        recorder.connectTo(task->SignalError);
        recorder.connectTo(task->SignalUnregisterError);
        recorder.connectTo(task->SignalDone);
        build(*task);
        return startAndReceiveRequest(task);
    };
    using enum buzz::DiscoQueryType;
    EXPECT_EQ(signalsAfterReply(request([&](auto& task) { task.Send(Info, ben); }), true, ""), "ben@quiz.test|")
        << "an empty reply still reports the player";
    EXPECT_EQ(signalsAfterReply(request([&](auto& task) { task.Send(RegistrationForm, game); }), true,
                                "<query xmlns='jabber:iq:register'><username>u</username></query>"),
              "game.quiz.test u |");
    const practice::Element change = request([&](auto& task) { task.ChangePassword(ben, "new"); });
    EXPECT_EQ(change["query"]["username"].text + change["query"]["password"].text, "bennew");
    // The reported reason is the name of the element inside the error, here "conflict".
    EXPECT_EQ(
        signalsAfterReply(change, false, "<error><conflict xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'/></error>"),
        "ben@quiz.test conflict|");
    // None of these errors contains an element that names a reason. The failure must still be
    // reported, with the reason left empty.
    for (const char* const error : {"", "<error/>", "<error>text</error>"}) {
        EXPECT_EQ(signalsAfterReply(request([&](auto& task) { task.SendRequestUnregister(game); }), false, error),
                  "game.quiz.test |");
    }

    auto* const card = new buzz::VCardTask;
    recorder.connectTo(card->SignalVCardSet);
    card->SendSet({.nickname = "Anna"});
    const practice::Element set = startAndReceiveRequest(card);
    EXPECT_EQ(set["vCard"]["NICKNAME"].text, "Anna");
    // The bar alone proves that the signal was sent, since the text would be empty without it.
    EXPECT_EQ(signalsAfterReply(set, true, ""), "|");
}

TEST_F(XmppTasks, SendTheDeviceToken) {
    auto* const task = new buzz::SetDeviceTokenTask;
    recorder.connectTo(task->SignalTokenStored);
    task->SendSetDeviceToken("17");
    task->Start();
    // Waits for the request by its namespace, so that it cannot be confused with another one.
    const practice::Element request = server.expectStanza("jabber:iq:deviceid");
    EXPECT_EQ(request["query"]["token"].text, "17");
    EXPECT_EQ(signalsAfterReply(request, true, ""), "|");
}

TEST_F(XmppTasks, ListBuyAndReceiveGifts) {
    auto* const buy = new talk_common::BuyGiftItemTask;
    buy->BuyGiftItem(game, {.table_id = "1", .friend_ids = {"a", "b"}, .index = "2", .cost = "3"});
    auto bought = sendRequest(buy);
    // Serves first as the expected request and then as the server's reply, which checks writing
    // and reading against the same text. Each friend gets an element of its own, in the given
    // order.
    const std::string gift =
        R"(<query xmlns="game:iq:giftbuy"><table_id>1</table_id><friend_id>a</friend_id><friend_id>b</friend_id>)"
        R"(<index>2</index><cost>3</cost></query>)";
    EXPECT_EQ(bought.query, gift);
    const auto record = bought.replyWithResult(gift);
    // The outer pointer leads to the delivered result, which can itself be empty. Both must be
    // checked before a field is read.
    ASSERT_TRUE(*record);
    EXPECT_EQ((*record)->friend_ids, (std::vector<std::string>{"a", "b"}));

    auto* const items = new talk_common::GetGiftStoreItemsTask;
    items->GetGiftStoreItems(game, "hash");
    const auto store = sendRequest(items).replyWithResult(
        "<query xmlns='game:iq:giftitems'><category ctype='c'><giftitem><name>rose</name></giftitem></category>"
        "<category/></query>");
    // The category without content is kept, so there are two.
    ASSERT_EQ(store->categories.size(), 2);
    // The reply contains no hash. The value comes from the argument of the request.
    EXPECT_EQ(joinFields(store->hash, store->categories[0].ctype, store->categories[0].gifts.at(0).name),
              "hash c rose");

    auto* const hash = new talk_common::GetGiftStoreHashTask;
    hash->GetGiftStoreHash(game);
    // A missing hash element is reported as no value, which differs from an empty hash.
    EXPECT_EQ(*sendRequest(hash).replyWithResult("<query xmlns='game:iq:giftshash'/>"), std::nullopt);

    EXPECT_EQ(*receivePush(new talk_common::BuyGiftItemResponseListenerTask,
                           "<query xmlns='game:iq:buygiftRes'><cost>5</cost></query>"),
              "5");
    // Each element contains its own name as text, so two fields that were swapped while reading
    // would be noticed.
    const auto received =
        receivePush(new talk_common::ReceiveGiftItemListenerTask,
                    "<query xmlns='game:iq:recvgift'>" + makeElements("index to_id from_id") + "</query>");
    EXPECT_EQ(joinFields(received->index, received->to_id, received->from_id), "index to_id from_id");
}

TEST_F(XmppTasks, RequestPromotionsLeaderboardsAndChatBlocks) {
    auto* const promotions = new buzz::GamePromotionsTask;
    promotions->GetPromotionalGames(game, "android");
    const auto apps = sendRequest(promotions)
                          .replyWithResult("<query xmlns='game:iq:promotions'><app>" +
                                           makeElements("name imageurl applink") + "</app><app/></query>");
    // An app without any details still counts as an entry.
    ASSERT_EQ(apps->size(), 2);
    EXPECT_EQ(joinFields(apps->at(0).name, apps->at(0).imageurl, apps->at(0).applink), "name imageurl applink");

    auto* const invitation = new buzz::FacebookInvitationTask;
    invitation->SendFacebookInvitation({"a", "b"}, "17", game);
    auto invited = sendRequest(invitation);
    EXPECT_EQ(invited.query, R"(<query xmlns="game:iq:facebook:invitation"><player>a</player><player>b</player>)"
                             R"(<requestid>17</requestid></query>)");
    // A refusal hands back the request's id, so that the caller can tell which invitation failed.
    EXPECT_EQ(*invited.replyWithError(""), "17");

    // Creates a new task for each call, because one task stands for one request.
    const auto block = [this] {
        auto* const task = new talk_common::GameChatActionsTask;
        task->performChatActionFor(game, "5", "block");
        return sendRequest(task);
    };
    auto blocked = block();
    // The action is sent as the name of an element, not as text, so "block" becomes an empty block
    // element.
    EXPECT_EQ(blocked.query, R"(<query xmlns="game:iq:chatactions"><playerid>5</playerid><block/></query>)");
    // The request's own text is sent back as the reply. The sender is not part of that text and is
    // taken from the address of the reply.
    const auto action = blocked.replyWithResult(blocked.query);
    ASSERT_TRUE(*action);
    EXPECT_EQ(joinFields((*action)->sender, (*action)->playerid, (*action)->action), "game.quiz.test 5 block");
    // A successful reply without content gives no record.
    EXPECT_FALSE(*block().replyWithResult(""));

    const auto leaders = [this] {
        auto* const task = new talk_common::GetLeaderBoardTask;
        task->GetLeaderBoard(game);
        return sendRequest(task);
    };
    // Used both to create the elements and as the expected result, so the names must stay in the
    // order in which the fields are joined below.
    const std::string texts = "user name gender hash money level";
    const auto board = leaders().replyWithResult("<query xmlns='yarvel:iq:leaderboard'><leader>" + makeElements(texts) +
                                                 "</leader></query>");
    ASSERT_EQ(board->leaders.size(), 1);
    const LeaderInfoStruct& first = board->leaders[0];
    EXPECT_EQ(joinFields(first.user, first.name, first.gender, first.hash, first.money, first.level), texts);
    // The error element is empty, so the message is a fixed text of the task.
    EXPECT_EQ(leaders().replyWithError("<error/>")->error, "Error retrieving leaderboard");

    auto* const messages = new talk_common::GetPdmsTask;
    messages->GetPdms(game);
    EXPECT_EQ(sendRequest(messages).replyWithResult("<query xmlns='game:iq:pdm'><pdm>Hi</pdm><pdm/></query>")->messages,
              (std::vector<std::string>{"Hi", ""}));
}

TEST_F(XmppTasks, ListAndBuyThemes) {
    const auto buy = [this](const std::string& index) {
        auto* const task = new buzz::GamePurchaseThemeTask;
        recorder.connectTo(task->SignalError);
        recorder.connectTo(task->SignalSuccess);
        task->purchaseTheme(game, "Sea", index, "9");
        return startAndReceiveRequest(task);
    };
    // The fields are sender, error, name, index and cost. The reply contains none of the theme's
    // values: the name is still that of the request, but index and cost are -1 and 0, although 0
    // and 9 were requested.
    EXPECT_EQ(signalsAfterReply(buy("0"), true, "<query xmlns='game:iq:purchasetheme'/>"), "game.quiz.test  Sea -1 0|");
    // The index is handled as text. As a number, "00" would lose a digit on the way to the server
    // or back.
    const practice::Element bought = buy("00");
    EXPECT_EQ(bought["query"]["index"].text, "00");
    // After a refusal, name, index and cost are those of the request, together with the server's
    // error text.
    EXPECT_EQ(signalsAfterReply(bought, false, "<error xmlns='game:iq:purchasetheme'>Poor</error>"),
              "game.quiz.test Poor Sea 00 9|");

    auto* const hash = new buzz::GetThemeStoreHashTask;
    recorder.connectTo(hash->SignalSuccess);
    hash->GetThemeStoreHash(game);
    EXPECT_EQ(signalsAfterReply(startAndReceiveRequest(hash), true,
                                "<query xmlns='game:iq:themehash'><themehash>h</themehash></query>"),
              "h|");

    // The recorder cannot print a whole store, so this receiver picks out one value from each
    // level. A missing category or theme makes at() throw instead of reading past the end.
    struct Shop : sigslot::has_slots<> {
        void open(const std::string& hash, const VirtualThemeStore& store) {
            text = joinFields(hash, store.count, store.categories.at(0).ctype, store.categories[0].themes.at(0).ssurl);
        }
        std::string text;
    } shop;
    auto* const items = new buzz::GetThemeStoreItemsTask;
    items->SignalSuccess.connect(&shop, &Shop::open);
    items->GetThemeStoreItems(game, "h");
    // The returned text is not needed. The call makes sure that the shop has received its signal
    // before the text is compared.
    signalsAfterReply(
        startAndReceiveRequest(items), true,
        "<query xmlns='game:iq:themeitems'><count>1</count><category ctype='c'><themeitem><ssurl>u</ssurl>"
        "</themeitem></category></query>");
    // The hash "h" is that of the request, as the reply does not contain one.
    EXPECT_EQ(shop.text, "h 1 c u");

    auto* const featured = new buzz::FeaturedThemeListenerTask;
    recorder.connectTo(featured->SignalFeaturedTheme);
    featured->Start();
    // Just the name is given, so sender, error, index and cost stay empty. The index is not
    // replaced by -1 as it is after a purchase.
    EXPECT_EQ(
        signalsAfterPush("<query xmlns='game:iq:broadcast:featuredtheme'><theme><name>Sea</name></theme></query>"),
        "  Sea  |");
}

TEST_F(XmppTasks, MissingReplyCancelsTheRequestButKeepsTheConnection) {
    int ended_logins = 0;
    // Counts the timeouts that reach the login itself. A task with its own timeout signal must not
    // be among them.
    buzz::login_context().on_request_timeout = [&](buzz::XmppTask*) { ++ended_logins; };
    struct TimeoutRecorder : sigslot::has_slots<> {
        void onTimeout(buzz::XmppTask* task) { timedOutTask = task; }
        buzz::XmppTask* timedOutTask = nullptr;
    } timeouts;
    // Must exist before the task starts, so that the task's start time and the later advance refer
    // to the same clock.
    talk_base::ManualClock clock;
    auto* const hash = new buzz::GetThemeStoreHashTask;
    hash->SignalTaskTimeout.connect(&timeouts, &TimeoutRecorder::onTimeout);
    hash->GetThemeStoreHash(game);
    // Takes the request from the server's side and deliberately leaves it unanswered.
    startAndReceiveRequest(hash);
    clock.Advance(30'000);
    // Advancing the clock does not run any task. Polling lets the tasks notice the new time, and
    // the messages are then processed before the result is checked.
    world.pump->PollTasks();
    world.processMessages();
    // Compares the address without using the task, which may no longer exist after its timeout.
    EXPECT_EQ(timeouts.timedOutTask, hash);
    EXPECT_EQ(ended_logins, 0);
}

TEST_F(XmppTasks, ParseGameListsGameRequestsAndAds) {
    auto* const list = new buzz::GetGamesListTask;
    recorder.connectTo(list->SignalError);
    list->GetGamesList(game);
    EXPECT_EQ(signalsAfterReply(startAndReceiveRequest(list), false, ""),
              "Error occurred while retrieving games list|");

    struct Lobby : sigslot::has_slots<> {
        void open(const std::vector<GamesListItemStruct>& list) { games = list; }
        std::vector<GamesListItemStruct> games;
    } lobby;
    auto* const games = new buzz::GetGamesListTask;
    games->SignalGamesList.connect(&lobby, &Lobby::open);
    games->GetGamesList(game);
    signalsAfterReply(
        startAndReceiveRequest(games), true,
        "<query xmlns='game:iq:list'><game gameid='1' name='quiz'><name>Ben</name><dealer/></game></query>");
    ASSERT_EQ(lobby.games.size(), 1);
    const GamesListItemStruct& item = lobby.games[0];
    // The attribute "quiz" is the game's name, while the element with the same label holds "Ben".
    // The two flags depend on whether an element is present: dealer is there and baazi is not.
    EXPECT_EQ(joinFields(item.game_id, item.game_name, item.name, item.dealer, item.baazi), "1 quiz Ben true false");

    auto* const request = new buzz::GameRequestListenerTask;
    auto* const response = new buzz::GameRequestResponseListenerTask;
    auto* const own_ad = new buzz::QuobiAdListenerTask;
    auto* const ad = new buzz::ShowAdListenerTask;
    recorder.connectTo(request->SignalGameRequest);
    recorder.connectTo(response->SignalGameRequestResponse);
    recorder.connectTo(own_ad->SignalAd);
    recorder.connectTo(ad->SignalAd);
    // All four listeners are active during the pushes below and share the recorder. A listener
    // that reacted to another one's push would add a second entry to the text.
    for (buzz::XmppTask* const task : std::initializer_list<buzz::XmppTask*>{request, response, own_ad, ad}) {
        task->Start();
    }
    const std::string texts = makeElements("game gameid player");
    // The fourth field is set by an accept element and the fifth by a baazi element, so this push
    // gives false and true and the next one the reverse.
    EXPECT_EQ(signalsAfterPush("<query xmlns='game:iq:confirm'>" + texts + "<baazi/></query>"),
              "game gameid player false true|");
    EXPECT_EQ(signalsAfterPush("<query xmlns='game:iq:reply'>" + texts + "<accept/></query>"),
              "game gameid player true false|");
    // With gameid and player missing, the game's value 1 is dropped as well, which leaves three
    // empty fields. The accept flag is still reported.
    EXPECT_EQ(signalsAfterPush("<query xmlns='game:iq:reply'><game>1</game><accept/></query>"), "   true false|");
    EXPECT_EQ(signalsAfterPush("<query xmlns='game:iq:quobiad'>" + makeElements("clicklink") + "</query>"),
              " clicklink|");
    // Stops the time, so that the listener and the expected value below use the same current time.
    const talk_base::ManualClock clock;
    // The timeout is reported as a point in time: 2500 becomes the current time plus 2.5.
    EXPECT_EQ(signalsAfterPush("<query xmlns='game:iq:ad'><timeout>2500</timeout><provider>p</provider></query>"),
              joinFields(static_cast<double>(talk_base::Time()) + 2.5, "p") + "|");
}

}  // namespace
