#include "engine/device/files.h"
#include "fresh_data_folder.h"
#include "protocol/message_test.h"
#include "session/active_table_requests.h"
#include "session/push_token_request.h"
#include "session/session_pushes.h"
#include "session/store_requests.h"
#include "session/vcard_request.h"
#include "support/full_disk.h"

namespace {

using PushTasks = MessageTest;

TEST_F(PushTasks, ParseDeepLinksAndFacebookPosts) {
    const auto link = receivePush(new talk_common::ProcessDeeplinkTask,
                                  "<query xmlns='quobi:game:deeplink'><deeplink>quiz://party?id=1</deeplink></query>");
    EXPECT_EQ(link->link, "quiz://party?id=1");
    EXPECT_EQ(
        *receivePush(new buzz::GameFBPostListenerTask, "<query xmlns='game:iq:fbpost'><post>I won</post></query>"),
        "I won");
}

TEST_F(PushTasks, ParseTheFriendList) {
    const std::string texts = "name fb_id jabber_id vcard status money";
    const auto list =
        receivePush(new buzz::FriendsInfoTask, "<query xmlns='quobi:game:contacts'><friend>" + makeElements(texts) +
                                                   "</friend><friend/><end/></query>");
    ASSERT_EQ(list->friends.size(), 2);
    const FriendInfo& first = list->friends[0];
    EXPECT_EQ(joinFields(first.name, first.fb_id, first.jabber_id, first.vcard, first.status, first.money), texts);
    EXPECT_FALSE(first.has_no_vcard);
    EXPECT_TRUE(list->friends[1].has_no_vcard);
    EXPECT_TRUE(list->end);
}

TEST_F(PushTasks, ParseAdminMessagesWithTheirDailyBonus) {
    const std::string texts = "type heading subheading positivebtn negativebtn message offer action_url";
    const auto message = receivePush(new talk_common::GameAdminMessageListenerTask,
                                     "<query xmlns='quobi:game:adminmessage1'>" + makeElements(texts) +
                                         "<today>3</today><time_left>5000000000</time_left>"
                                         "<loyalty_bonus><amount>7</amount></loyalty_bonus></query>");
    EXPECT_EQ(joinFields(message->type, message->heading, message->subheading, message->positivebtn,
                         message->negativebtn, message->message, message->offer, message->action_url),
              texts);
    EXPECT_EQ(joinFields(message->today, message->time_left), "3 5000000000");
    EXPECT_EQ(message->loyalty_bonus, (std::map<int, std::int64_t>{{0, 7}}));
}

class SessionRequests : public MessageTest {
protected:
    const buzz::Jid game{"game.quiz.test"};
};

TEST_F(SessionRequests, ProductListReplyIsParsedCompletely) {
    const auto request = [this] {
        auto* const task = new talk_common::GetProductListTask;
        task->GetProductList(game, "android", "1.2");
        return sendRequest(task);
    };
    auto asked = request();
    EXPECT_EQ(asked.query,
              R"(<query xmlns="game:iq:productlist"><platform>android</platform><version>1.2</version></query>)");
    const auto list = asked.replyWithResult(
        "<query xmlns='game:iq:productlist'><bestbuy>chips1</bestbuy><popular>hidden1</popular>"
        "<offervideo>video</offervideo><subscription value='3'>vip</subscription><productid>chips1</productid>"
        "<productid value='2'>chips1</productid><offerwall>wall</offerwall>"
        "<hproductid value='4'><productid>hidden1</productid></hproductid>"
        "<hproductid><productid>hidden2</productid></hproductid></query>");
    std::string products;
    for (const ProductInfoStruct& each : list->products) {
        products +=
            joinFields(each.productId, each.value, each.isSubscription, each.isPopular, each.isBestBuy, each.isListed) +
            "\n";
    }
    EXPECT_EQ(products,
              "chips1  false false true true\nchips1 2 false false true true\nvip 3 true false false true\n"
              "hidden1 4 false false false false\n");
    ASSERT_EQ(list->offers.size(), 2);
    EXPECT_EQ(joinFields(list->offers[0].text, list->offers[0].count, list->offers[1].label), "wall 0 video");
    EXPECT_EQ(list->offers[1].kind, OfferKind::Video);

    EXPECT_EQ(request().replyWithError("<error xmlns='game:iq:productlist'>Closed</error>")->errorText, "Closed");
    EXPECT_EQ(request().replyWithError("")->errorText, "Error occurred while retrieving product list");
}

TEST_F(SessionRequests, PaymentReceiptContainsThePurchaseAndTheDevice) {
    const auto send = [this] {
        auto* const task = new talk_common::PaymentRecieptTask;
        task->SendPaymentReceipt(buzz::JID_EMPTY, {.purchase_json = "{\"id\":1}",
                                                   .signature = "signature",
                                                   .deviceid = "deviceid",
                                                   .deviceid_secondary = "deviceid_secondary",
                                                   .platform = "platform",
                                                   .adv_id = "adv_id",
                                                   .device_oem = "device_oem",
                                                   .carrier = "carrier"});
        return sendRequest(task);
    };
    auto sent = send();
    EXPECT_EQ(sent.query, "<query xmlns=\"quobi:iq:payment\">" +
                              makeElements("deviceid deviceid_secondary platform adv_id device_oem carrier") +
                              "<token>eyJpZCI6MX0=</token>" + makeElements("signature") +
                              "<inappversion>v3</inappversion></query>");
    const auto accepted = sent.replyWithResult(
        "<query xmlns='quobi:iq:payment'><token>eyJpZ\nCI6MX0=</token><signature>signed</signature></query>");
    EXPECT_EQ(joinFields(accepted->purchaseData, accepted->signature), "{\"id\":1} signed");

    const auto refused = send().replyWithError("<error code='409'>Used before</error>");
    EXPECT_EQ(joinFields(refused->purchaseData, refused->signature, refused->errorCode, refused->errorText),
              "{\"id\":1} signature 409 Used before");
}

TEST_F(SessionRequests, ClientCanFindAndRejoinTheTableOfARunningGame) {
    const auto check = [this] {
        auto* const task = new talk_common::CheckActiveGameTask;
        task->GetActiveTable(game);
        return sendRequest(task);
    };
    const std::string both =
        "<query xmlns='game:iq:activetable'><table>12@game.quiz.test</table><error>No</error></query>";
    const auto active = check().replyWithResult(both);
    EXPECT_EQ(joinFields(active->table.Str(), active->error), "12@game.quiz.test ");
    const auto none = check().replyWithError(both);
    EXPECT_EQ(joinFields(none->table.Str(), none->error), " No");

    const auto join = [this] {
        auto* const task = new talk_common::JoinActiveGameTask;
        task->JoinActiveTable(buzz::Jid("12@game.quiz.test"), "yes");
        return sendRequest(task);
    };
    auto joined = join();
    EXPECT_EQ(joined.query, R"(<query xmlns="game:iq:joinactivetable"><choice>yes</choice></query>)");
    const std::string answer =
        "<query xmlns='game:iq:joinactivetable'><choice>yes</choice></query>"
        "<error xmlns='game:iq:joinactivetable'>Over</error>";
    const auto back = joined.replyWithResult(answer, "12@game.quiz.test/1");
    EXPECT_EQ(joinFields(back->table.Str(), back->choice, back->error), "12@game.quiz.test yes ");
    EXPECT_EQ(join().replyWithError(answer)->error, "Over");
}

TEST_F(SessionRequests, InvalidVCardPictureDoesNotReplaceTheSavedOne) {
    const FreshDataFolder folder;
    const auto read = [&](const std::string& player, const std::string& domain = "") {
        auto* const task = new buzz::GetVcardInfoTask;
        task->SendGetVcard({.avatar_path = folder.path() + "/", .fb_id = player, .domain = domain}, game);
        return sendRequest(task);
    };
    const auto picture = [](const std::string& base64) {
        return "<query xmlns='quobi:game:vcards'><vcard>" + base64 + "</vcard><NICKNAME>Ben</NICKNAME></query>";
    };
    auto ben = read("12345", "quiz.test");
    EXPECT_EQ(ben.query, R"(<query xmlns="quobi:game:vcards"><domain>quiz.test</domain><fb_id>12345</fb_id></query>)");
    const auto card = ben.replyWithResult(picture("cGlj\n dHVy\r\nZQ=="));
    EXPECT_EQ(joinFields(card->nickname, card->avatar_path), "Ben " + folder.path() + "/12345.jpg");
    EXPECT_EQ(engine::readFile(card->avatar_path), "picture");

    for (const char* const useless : {"AAAA!AAA", " \n "}) {
        EXPECT_EQ(read("12345").replyWithResult(picture(useless))->avatar_path, folder.path() + "/") << useless;
        EXPECT_EQ(engine::readFile(card->avatar_path), "picture") << "an invalid picture must not replace a valid one";
    }
    {
        const FullDisk full(200);
        EXPECT_EQ(read("12345").replyWithResult(picture(std::string(400, 'A')))->avatar_path, folder.path() + "/");
    }
    EXPECT_EQ(engine::readFile(card->avatar_path), "picture");
    EXPECT_EQ(read("12345").replyWithResult(picture(""))->avatar_path, folder.path() + "/");
    EXPECT_EQ(read("5.png").replyWithResult(picture("AAAA"))->avatar_path, folder.path() + "/5.png");

    // An ID that contains a path is rejected, even if the path leads back into the folder.
    const std::string name = folder.path().substr(folder.path().rfind('/'));
    for (const std::string& id : {".." + name + "/stolen", std::string("..")}) {
        EXPECT_EQ(read(id).replyWithResult(picture("AAAA"))->avatar_path, folder.path() + "/") << id;
    }
    EXPECT_FALSE(engine::fileExists(folder.path() + "/stolen.jpg"));
}

TEST_F(SessionRequests, VCardPictureIsSavedOnlyUnderASafeFileName) {
    const FreshDataFolder folder;
    const auto store = [&] {
        auto* const task = new buzz::GetVcardInfoTask;
        task->SendSetVcard(
            {.avatar_path = folder.path() + "/", .photo = "cGljdHVyZQ==", .nickname = "Anna", .fb_id = "7"}, game);
        return sendRequest(task);
    };
    const auto answer = [](const std::string& type) {
        return "<query xmlns='quobi:game:vcards'><vcard><PHOTO><BINVAL>cGljdHVyZQ==</BINVAL><TYPE>" + type +
               "</TYPE></PHOTO></vcard></query>";
    };
    auto stored = store();
    EXPECT_EQ(stored.query, R"(<query xmlns="quobi:game:vcards"><fb_id>7</fb_id><vcard><PHOTO><TYPE>png</TYPE>)"
                            R"(<BINVAL>cGljdHVyZQ==</BINVAL></PHOTO><NICKNAME>Anna</NICKNAME></vcard></query>)");
    const auto card = stored.replyWithResult(answer("png"));
    EXPECT_EQ(card->avatar_path, folder.path() + "/anna.png");
    EXPECT_EQ(engine::readFile(card->avatar_path), "picture");
    for (const char* const type : {"/../stolen", "..", "p.g"}) {
        EXPECT_EQ(store().replyWithResult(answer(type))->avatar_path, folder.path() + "/") << type;
    }

    auto* const task = new buzz::GetVcardInfoTask;
    bool answered = false;
    task->callback = [&](bool, auto) { answered = true; };
    task->SendSetVcard({.avatar_path = folder.path() + "/"}, game);
    task->Start();
    server.send("<iq type='result' to='webcache@quiz.test' from='" + game.Str() + "' id='" +
                server.expectStanza("quobi:game:vcards").attribute("id") + "'>" + answer("data") + "</iq>");
    ASSERT_TRUE(world.waitUntil([&] { return answered; }));
    EXPECT_FALSE(engine::fileExists(folder.path() + "/webcache.data"))
        << "a picture must not replace the file of the download cache";
}

TEST_F(SessionRequests, PushNotificationTokenIsSentAndTheServersReplyReported) {
    std::string reply;
    const auto send = [&](const std::string& token) {
        auto* const task = new buzz::SetPushTokenTask;
        task->callback = [&](bool ok, auto) { reply = ok ? "stored" : "refused"; };
        EXPECT_EQ(task->SendSetPushToken(token), buzz::RESULT_OK);
        task->Start();
        EXPECT_EQ(task->SendSetPushToken("late"), buzz::RESULT_BAD_STATE);
        return server.expectStanza("jabber:iq:devicetoken");
    };
    const practice::Element first = send("abc");
    EXPECT_EQ(first.source,
              R"(<iq type="set" id="SetPushTokenTask0"><query xmlns="jabber:iq:devicetoken"><token>abc</token>)"
              R"(<platform>android_gcm</platform></query></iq>)");
    server.answer(first);
    EXPECT_TRUE(world.waitUntil([&] { return reply == "stored"; }));

    const practice::Element second = send("");
    EXPECT_EQ(second.attribute("id"), "SetPushTokenTask1");
    server.refuse(second);
    EXPECT_TRUE(world.waitUntil([&] { return reply == "refused"; }));
}

}  // namespace
