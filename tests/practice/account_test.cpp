/*
 * Runs the practice server within the test process and talks to it as game clients do, with XML
 * stanzas over a connection and with web requests. Most tests send a request, then compare the
 * reply, the messages pushed by the server and the stored account. Time is simulated, so refills,
 * bonuses and deadlines are reached by advancing the clock. The restart tests start several
 * servers one after another on one data folder to see what is kept. The last tests check the
 * question file and the store catalogue without a server.
 */
#include <gtest/gtest-spi.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <future>
#include <set>

#include "practice/server.h"
#include "practice/state/catalogue.h"
#include "practice/text.h"
#include "test_client.h"

namespace {

using namespace practice;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

constexpr double day = 24 * 60 * 60;

// Product and order together make up the receipt. With the default order, buying the same product
// twice repeats a receipt and is refused, while two different products are both accepted.
Element buy(TestClient& guest, const std::string& product, const std::string& order = "1") {
    const auto purchase = R"({"productId": ")" + product + R"(", "purchaseToken": ")" + order + "\"}";
    return guest.sendRequest("quobi:iq:payment",
                             makeElement("token", encodeBase64(purchase)) + makeElement("signature", "signed"), "");
}

// Adds all URLs of the web server in this element and its children to `urls`.
void collectUrls(const Element& element, std::set<std::string>& urls) {
    // Links with other schemes, such as those that open the game, are left out because the web
    // server cannot serve them.
    if (element.text.starts_with("http:")) urls.insert(element.text);
    for (const auto& child : element.children) collectUrls(child, urls);
}

// Returns the quoted texts of a web page or JSON file that begin with `beginning`.
std::vector<std::string> findQuotedTexts(const std::string& text, const std::string& beginning, char quote) {
    // Splitting also yields the text between the quotations; the beginning is what tells the
    // wanted pieces from it.
    auto quoted_texts = split(text, quote);
    std::erase_if(quoted_texts, [&](const std::string& piece) { return !piece.starts_with(beginning); });
    for (auto& piece : quoted_texts) {
        // Removes the four characters after the ampersand, so "a&amp;b" becomes "a&b". One
        // ampersand per piece is converted, which is enough for links with two parameters.
        if (const auto at = piece.find("&amp;"); at != piece.npos) piece.erase(at + 1, 4);
    }
    return quoted_texts;
}

class GameServerTest : public testing::Test {
protected:
    std::string pictureOf(const std::string& id) {
        // Takes two steps as in the game: the server names the address of the picture, which is
        // then fetched from the web server.
        return httpGet(anna.sendRequest("game:iq:getimageurl", makeElement("fb_id", id))["query"]["image"].text).body;
    }

    // The photo is the word "picture" in Base64, so tests can compare the downloaded body with
    // plain text. The name has a letter outside ASCII to show that the encoding survives storage
    // and transfer.
    const std::string vcard = "<vcard><PHOTO>" + makeElement("BINVAL", "cGljdHVyZQ==") + "</PHOTO>" +
                              makeElement("NICKNAME", "Änna") + "</vcard>";
    // The server has to be declared before the client, which connects to it during construction
    // and has to be destroyed first.
    GameServer game{{.unix_start_time = noon, .sends_automatic_notifications = true}};
    TestClient anna{game, "anna"};
};

TEST_F(GameServerTest, SendsTheFriendListAndBalancesAfterALogin) {
    // The order matters here: the pushes arrive in this sequence, and the reply to the client's
    // own request comes last.
    EXPECT_THAT(anna.receivedTopics(), ElementsAre("contacts", "updatemoney", "producturls", "energyupdate",
                                                   "powerupupdate", "adminmessage", "reply"));
    EXPECT_EQ(anna.stanzas.back()["query"]["client_time"].text, "7");
    EXPECT_EQ(toNumber(anna.stanzas.back()["query"]["server_time"]), noon);
    const auto contacts = childrenNamed(anna.lastPush("contacts"), "friend");
    // The player's own entry closes the list, which other tests use to read the name of the
    // account.
    EXPECT_THAT(textsOf(contacts, "fb_id"), ElementsAre("pixel", "bolt", "sprocket", "anna"));
    EXPECT_EQ(contacts.back()["jabber_id"].text, anna.id());
    EXPECT_THAT(textsOf(anna.lastPush("updatemoney").children, ""), ElementsAre("5000", "1", "10", "0", "0", "false"));
}

TEST_F(GameServerTest, SendsTheFriendListAgainOnlyWhenAFriendsPresenceChanges) {
    // Drops the stanzas of the login, so that only what the event causes is compared below.
    anna.clearStanzas();
    game.triggerEvent(ServerEvent::FriendPresenceChange);
    anna.readAll();
    ASSERT_THAT(anna.receivedTopics(), ElementsAre("contacts"));
    const auto contacts = childrenNamed(anna.lastPush("contacts"), "friend");
    // The new list is partial: it holds the friend whose presence changed and the player, but not
    // pixel and bolt, who are unchanged.
    EXPECT_THAT(textsOf(contacts, "fb_id"), ElementsAre("sprocket", "anna"));
    EXPECT_EQ(contacts.front()["status"].text, "offline");

    const auto board = anna.sendRequest("yarvel:iq:leaderboard")["query"];
    EXPECT_THAT(textsOf(childrenNamed(board, "leader"), "name"),
                ElementsAre("Pixel", "Bolt", "Sprocket", "Guest anna"));
    EXPECT_EQ(childrenNamed(board, "gleader_around").back()["rank"].text, "13");
}

TEST_F(GameServerTest, OnlyFacebookPlayersHaveFriends) {
    for (const auto& domain : {guest_domain, google_domain}) {
        // Both accounts are named "ben" but belong to different domains, so neither may appear in
        // the other's lists.
        TestClient ben(game, "ben", domain);
        EXPECT_THAT(textsOf(childrenNamed(ben.lastPush("contacts"), "friend"), "fb_id"), ElementsAre("ben"));
        // The server delays its reply to the first leaderboard request after a login.
        ben.send("yarvel:iq:leaderboard");
        const auto board = ben.sendRequest("yarvel:iq:leaderboard")["query"];
        EXPECT_THAT(textsOf(childrenNamed(board, "leader"), "user"), ElementsAre(ben.id()));
    }
}

TEST_F(GameServerTest, SecondLoginOfAPlayerDisconnectsTheFirstClient) {
    TestClient again(game, "anna");
    // Reading to the end succeeds only because the server closes the older connection after
    // announcing the conflict.
    EXPECT_THAT(anna.connection->readToEnd(), HasSubstr("<conflict"));
    EXPECT_EQ(game.onlinePlayerCount(), 1);
}

TEST_F(GameServerTest, WebServerServesEveryUrlThatIsSentToClients) {
    // The registration and the requests below are made only for the addresses in their replies,
    // which are collected further down.
    anna.sendRequest("yarvel:iq:notifyregistration", makeElement("tour_id", "open"));
    for (const auto space : {"game:iq:getgameconfig", "yarvel:iq:achievement", "yarvel:iq:leaderboard"}) {
        anna.send(space);
    }
    // The first leaderboard reply is delayed, so the clock has to move before everything can be
    // read.
    game.advanceClock(1);
    anna.readAll();
    std::set<std::string> addresses;
    for (const auto& value : game.deployment()) {
        if (value.section == "pages") addresses.insert(value.value);
    }
    EXPECT_THAT(addresses, SizeIs(1)) << "only the game's page in the store";
    for (const auto& stanza : anna.stanzas) collectUrls(stanza, addresses);
    for (const auto& line : split(trim(httpGet(game.url("/legends.txt")).body), '\n')) {
        // Takes the part between the first and the last "::". In "ab::http:x::c" these are at 2
        // and 10, so 6 characters from index 4 give "http:x".
        if (!line.empty()) addresses.insert(line.substr(line.find("::") + 2, line.rfind("::") - line.find("::") - 2));
    }
    // Without a minimum, the loop below would also pass if hardly any address had been collected.
    EXPECT_GT(addresses.size(), 40u);
    for (const auto& address : addresses) {
        const auto fetched = httpGet(address);
        EXPECT_EQ(fetched.status, 200) << address;
        EXPECT_THAT(address, Not(HasSubstr("category_other")));
        // Pages name their pictures by path, without the server's address, so collectUrls() cannot
        // find them. They are followed one level deep.
        for (const auto& picture : findQuotedTexts(fetched.body, "/art/", '"')) {
            EXPECT_EQ(httpGet(game.url(picture)).status, 200) << picture;
        }
    }
    // The paths climb out of the art folder with plain and with percent-encoded dots, name the
    // folder itself, address an unknown player and end in the middle of an escape.
    for (const auto path : {"/art/../art.json", "/art/%2e%2e/art.json", "/art/", "/send?who=nobody&what=1", "/%"}) {
        EXPECT_EQ(httpGet(game.url(path)).status, 404) << path;
    }
}

TEST_F(GameServerTest, InvitationPageContainsTheLinkToTheParty) {
    EXPECT_THAT(httpGet(game.url("/help?message=1234")).body, HasSubstr("quobiyarvel://play?message=1234"));
}

TEST_F(GameServerTest, ServesTournamentPicturesInAZipArchiveSplitIntoParts) {
    const auto reply = anna.sendRequest("yarvel:iq:notifyregistration", makeElement("tour_id", "open"))["query"];
    EXPECT_EQ(reply["tour_id"].text, "open");
    EXPECT_EQ(anna.sendRequest("game:iq:getgameconfig")["query"]["tournaments_enrolled"]["tid"].text, "open");

    const auto description = httpGet(reply["media_link"].text).body;
    std::string archive;
    // The parts are plain slices of one archive, so they have to be joined in the order in which
    // the description lists them.
    for (const auto& piece : findQuotedTexts(description, game.url("/media.zip"), '"')) archive += httpGet(piece).body;
    // The port keeps the files of test processes that run at the same time apart.
    const auto file = testing::TempDir() + "practice-" + std::to_string(game.server().port());
    ASSERT_TRUE(replaceFile(file + ".zip", archive));
    ASSERT_EQ(std::system(("python3 -m zipfile -e " + file + ".zip " + file).c_str()), 0);
    const auto assets = findQuotedTexts(description, game.url("/art/"), '"');
    EXPECT_THAT(assets, Not(IsEmpty()));
    // The archive has no folders, so only the name after the last slash counts. A file that was
    // not unpacked compares unequal to any body.
    for (const auto& asset : assets)
        EXPECT_TRUE(readFile(file + asset.substr(asset.rfind('/'))) == httpGet(asset).body);
    std::filesystem::remove_all(file);
    std::filesystem::remove(file + ".zip");
}

TEST_F(GameServerTest, CreditsEachPurchaseReceiptOnlyOnce) {
    const auto reply = buy(anna, "com.quobi.chips.500")["query"];
    EXPECT_EQ(reply["signature"].text, "signed");
    EXPECT_THAT(decodeBase64(reply["token"].text), HasSubstr("chips.500"));
    // 409 stands for a receipt that was already credited, and 400 for a product that does not
    // exist. Neither changes the balance: 5000 + 500 stays 5500.
    EXPECT_EQ(buy(anna, "com.quobi.chips.500")["error"].attribute("code"), "409");
    EXPECT_EQ(buy(anna, "com.quobi.moon")["error"].attribute("code"), "400");
    EXPECT_EQ(anna.lastPush("updatemoney")["money"].text, "5500");

    buy(anna, "com.quobi.power.mega");
    EXPECT_THAT(textsOf(childrenNamed(anna.lastPush("powerupupdate"), "powerup"), "amount"),
                ElementsAre("13", "13", "13"));
}

TEST_F(GameServerTest, GuestAccountCanBeMigratedToAGoogleAccountOnlyOnce) {
    // Returns the error text of the reply, which is empty if the request was accepted.
    const auto migrate = [](TestClient& google_player, const std::string& from, const std::string& choice) {
        return errorTextOf(google_player.sendRequest("yarvel:iq:migrate",
                                                     makeElement("old_id", from) + makeElement("migrate", choice)));
    };
    buy(anna, "com.quobi.chips.500");
    buy(anna, "com.quobi.power.mega");
    anna.sendRequest("quobi:game:vcards", vcard);
    // Only players who log in with a Google account are asked whether they have a guest account.
    EXPECT_THAT(anna.pushes("userexistence"), IsEmpty());

    TestClient declining(game, "cleo", google_domain);
    // Declining is an answer as well, so the same player cannot change it to a migration
    // afterwards.
    EXPECT_EQ(migrate(declining, "anna", "false"), "");
    EXPECT_NE(migrate(declining, "anna", "true"), "");

    TestClient google_player(game, "bert", google_domain);
    EXPECT_THAT(google_player.pushes("userexistence"), SizeIs(1));
    // None of these is a guest account that can be taken over: an unknown ID, a built-in friend,
    // another Google player and the player's own account. The refusals do not count as an answer,
    // as the valid request that follows still succeeds.
    for (const auto noGuest : {"nobody", "pixel", "cleo", "bert"})
        EXPECT_NE(migrate(google_player, noGuest, "true"), "");
    EXPECT_EQ(migrate(google_player, "anna", "true"), "");
    EXPECT_EQ(google_player.lastPush("updatemoney")["money"].text, "5500");
    EXPECT_THAT(textsOf(childrenNamed(google_player.lastPush("powerupupdate"), "powerup"), "amount"),
                ElementsAre("13", "13", "13"));
    EXPECT_EQ(childrenNamed(google_player.lastPush("contacts"), "friend").back()["name"].text, "Änna");
    EXPECT_EQ(anna.account().name, "Änna");
    // The name and picture are copied, so both accounts have them, while coins are moved.
    for (const auto& id : {anna.id(), google_player.id()}) {
        EXPECT_EQ(anna.sendRequest("quobi:game:vcards", makeElement("fb_id", id))["query"]["vcard"].text,
                  "cGljdHVyZQ==")
            << id;
        EXPECT_TRUE(pictureOf(id) == "picture") << id;
    }
    // The ledger has to agree with the balance on both sides: the new account ends with 5500, and
    // the guest starts over with 5000.
    EXPECT_EQ(computeLedgerBalance(game, google_player.id()), 5500);
    EXPECT_EQ(anna.account().coins, 5000);
    EXPECT_EQ(computeLedgerBalance(game, anna.id()), 5000);

    EXPECT_NE(migrate(google_player, "anna", "true"), "");
    google_player.logIn();
    EXPECT_THAT(google_player.pushes("userexistence"), IsEmpty());
}

TEST_F(GameServerTest, MigratingAGuestAccountNeitherLosesNorDuplicatesPurchases) {
    buy(anna, "com.quobi.chips.500", "as a guest");
    TestClient google_player(game, "bert", google_domain);
    // Receipts are known to the whole server and not just to the account that used them.
    EXPECT_EQ(buy(google_player, "com.quobi.chips.500", "as a guest")["error"].attribute("code"), "409");
    buy(google_player, "com.quobi.chips.500", "before the answer");
    buy(google_player, "com.quobi.power.mega", "before the answer");
    const std::string face = pictureOf(anna.id());
    // Generated pictures differ between accounts. Otherwise the comparison after the migration
    // would prove nothing.
    ASSERT_TRUE(face != pictureOf(google_player.id()));

    google_player.sendRequest("yarvel:iq:migrate", makeElement("old_id", "anna") + makeElement("migrate", "true"));
    // The guest's 5500 and the 500 bought by the Google player before the answer add up to 6000.
    // The initial 5000 coins of the Google account are not added.
    EXPECT_EQ(google_player.lastPush("updatemoney")["money"].text, "6000");
    EXPECT_TRUE(face == pictureOf(google_player.id())) << "a generated picture is transferred, too";
    EXPECT_EQ(computeLedgerBalance(game, google_player.id()), 6000);
    EXPECT_THAT(textsOf(childrenNamed(google_player.lastPush("powerupupdate"), "powerup"), "amount"),
                ElementsAre("13", "13", "13"));
    // Both receipts have to remain used for both accounts, or a migration would allow crediting
    // them again.
    for (const auto order : {"as a guest", "before the answer"}) {
        EXPECT_EQ(buy(google_player, "com.quobi.chips.500", order)["error"].attribute("code"), "409") << order;
        EXPECT_EQ(buy(anna, "com.quobi.chips.500", order)["error"].attribute("code"), "409") << order;
    }
}

TEST_F(GameServerTest, GooglePlayerGetsTheEnergyBonusOnlyAtTheFirstLogin) {
    TestClient google_player(game, "bert", google_domain);
    // An account starts with 10 energy, and the first Google login adds 20. After the migration,
    // the guest's 4 replaces the 10, which gives 4 + 20 = 24.
    EXPECT_EQ(google_player.account().energy, 30);
    game.setEnergy(4, "anna");
    google_player.sendRequest("yarvel:iq:migrate", makeElement("old_id", "anna") + makeElement("migrate", "true"));
    EXPECT_EQ(google_player.account().energy, 24) << "the energy of the guest and the bonus";
    google_player.logIn();
    EXPECT_EQ(google_player.account().energy, 24);
}

TEST_F(GameServerTest, OnlyThePaidTournamentRequiresATicket) {
    const auto page = anna.sendRequest("game:iq:getgameconfig")["query"]["tournament_url"].text;
    for (const auto way :
         {"yarveltournamentinfo://join?tid=open", "quobiyarvel://play?tournament=start:open",
          "quobiyarvel://play?tournament_sku=com.quobi.ticket.gold:gold", "quobiyarvel://play?tournament=start:gold"}) {
        EXPECT_THAT(httpGet(page).body, HasSubstr(way));
    }
    const auto answer = anna.sendRequest("yarvel:iq:notifyregistration", makeElement("tour_id", "open"))["query"];
    EXPECT_EQ(answer["registration"].text, "true");
    EXPECT_THAT(httpGet(answer["media_link"].text).body, HasSubstr("\"tournament_id\": \"open\""));

    // Without a ticket, even the registration is refused. Buying one registers the player at once,
    // as the push shows, so joining needs no further request.
    EXPECT_NE(errorTextOf(anna.sendRequest("yarvel:iq:notifyregistration", makeElement("tour_id", "gold"))), "");
    buy(anna, "com.quobi.ticket.gold");
    EXPECT_EQ(anna.lastPush("paidregistration")["tour_id"].text, "gold");
    EXPECT_EQ(errorTextOf(anna.join("tournament", "gold")), "");
}

TEST_F(GameServerTest, PlayerGainsEnergyEachMinuteAndFromSnacksAndGifts) {
    game.setEnergy(0);
    // 150 seconds are two full minutes and a half: 2 energy are added, and the next is due in 30
    // seconds, at 180 seconds after the start.
    game.advanceClock(150);
    const auto refill = anna.sendRequest("yarvel:iq:energyrefill")["query"];
    EXPECT_EQ(refill["energy"].text, "2");
    EXPECT_EQ(refill["next_etime"].text, "30");
    EXPECT_EQ(toNumber(refill["utc_next_etime"]), noon + 180);

    // The snack gives 2 energy and can be claimed once, so the second request leaves the total at
    // 4.
    anna.sendRequest("yarvel:iq:claimenergy", makeElement("energyid", "almond"));
    EXPECT_NE(errorTextOf(anna.sendRequest("yarvel:iq:claimenergy", makeElement("energyid", "almond"))), "");
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "4");

    // The acceptance has to repeat the button text and ID of the alert that the server sent. It
    // adds 1 energy the first time and is refused after that.
    const auto gift = anna.lastPush("adminmessage")["alert"];
    const auto acceptance =
        makeElement("action", gift["buttontext"].text) + makeElement("alertid", gift["alertid"].text);
    EXPECT_EQ(errorTextOf(anna.sendRequest("yarvel:iq:acceptsendenergy", acceptance)), "");
    EXPECT_NE(errorTextOf(anna.sendRequest("yarvel:iq:acceptsendenergy", acceptance)), "");
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "5");

    // A day fills the energy to 10, and joining costs 1. The next minute counts from there: if it
    // continued the old rhythm, with 30 of 60 seconds already over, a tenth would appear within
    // the 59 seconds.
    game.advanceClock(day);
    anna.join("public");
    game.advanceClock(59);
    EXPECT_EQ(anna.account().energy, 9) << "no energy is added while it is full";
}

TEST_F(GameServerTest, ResendsInboxAlertsAtEachLoginUntilThePlayerAnswersOne) {
    // Looks only at the latest message, and returns an empty list if none has arrived since the
    // login.
    const auto inbox = [&] {
        const auto messages = anna.pushes("adminmessage");
        return messages.empty() ? std::vector<std::string>()
                                : textsOf(childrenNamed(messages.back(), "alert"), "alertid");
    };
    const auto first = inbox();
    EXPECT_EQ(std::set(first.begin(), first.end()).size(), 10u);
    anna.logIn();
    EXPECT_EQ(inbox(), first) << "the client recognizes read alerts by their IDs";
    // Declining a single alert counts as an answer, and from then on none of the ten is sent again
    // at a login.
    anna.sendRequest("yarvel:iq:acceptsendenergy",
                     makeElement("action", "Decline") + makeElement("alertid", first.front()));
    anna.logIn();
    EXPECT_THAT(inbox(), IsEmpty());
    // New alerts have new IDs, because the client would take repeated ones for alerts already
    // read.
    game.triggerEvent(ServerEvent::Alerts);
    anna.readAll();
    EXPECT_THAT(inbox(), SizeIs(10));
    EXPECT_NE(inbox(), first);
}

TEST_F(GameServerTest, PlayerWithUnlimitedEnergyCanPlayAtZeroEnergy) {
    game.setEnergy(0);
    EXPECT_NE(errorTextOf(anna.join("public")), "");
    game.setUnlimitedEnergy(true);
    // Two minutes would normally add 2 energy. With unlimited energy nothing is added, and the
    // seat costs nothing, so the amount stays 0.
    game.advanceClock(120);
    EXPECT_EQ(errorTextOf(anna.join("public")), "");
    anna.readAll();
    EXPECT_EQ(anna.lastPush("updatemoney")["has_unlimited_energy"].text, "true");
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "0");
    EXPECT_EQ(game.seatEvents().back().energy_cost, 0);
}

TEST_F(GameServerTest, DownloadSpeedLimitUsesTheSimulatedClock) {
    const auto address = game.url("/art/page_owl.png");
    // Fetched before the limit is set, while the download does not depend on the clock.
    const auto whole = httpGet(address).body;
    constexpr int pace = 10'000;
    game.setDownloadSpeed(pace);
    // The download needs its own thread, since it waits for simulated time that passes only while
    // this thread advances the clock.
    auto fetched = std::async(std::launch::async, [&] { return httpGet(address).body; });
    const auto begin = game.now();
    while (fetched.wait_for(std::chrono::milliseconds(2)) != std::future_status::ready) game.advanceClock(0.1);
    EXPECT_EQ(fetched.get(), whole);
    // At 10,000 bytes per second, a picture of 25,000 bytes takes at least 2.5 simulated seconds.
    EXPECT_GE(game.now() - begin, static_cast<double>(whole.size()) / pace);
    EXPECT_EQ(game.downloads().back().status, Download::Status::Complete);
}

TEST_F(GameServerTest, CanSimulateATruncatedFirstDownloadOfEachFile) {
    game.truncateFirstDownloads();
    const auto address = game.url("/facts.txt");
    // The announced Content-Length is larger than the body that arrives.
    EXPECT_NONFATAL_FAILURE(httpGet(address), "Content-Length");
    // Only the first download of a file is cut off. The second one, below, has to arrive complete.
    EXPECT_EQ(game.downloads().back().status, Download::Status::Truncated);
    httpGet(address);
    EXPECT_EQ(game.downloads().back().status, Download::Status::Complete);
}

TEST_F(GameServerTest, PaysAGrowingDailyBonusOnceADay) {
    // The bonus is 100 on the first day, 150 on the second and 200 on the third in a row. Leaving
    // out a day starts again at 100, so 5450 becomes 5550.
    for (const auto& [days_later, coins] : {std::pair(0, 5100), {0, 5100}, {1, 5250}, {1, 5450}, {2, 5550}}) {
        game.advanceClock(days_later * day);
        anna.sendRequest("yarvel:iq:invitations");
        // The repeated request shows that a bonus is paid once a day, however often the player
        // asks.
        anna.sendRequest("yarvel:iq:invitations");
        anna.readAll();
        EXPECT_EQ(toNumber(anna.lastPush("updatemoney")["money"]), coins);
    }
    // The first message is the inbox from the login and has no day. The others count the days in a
    // row and fall back to 1 after the gap.
    EXPECT_THAT(textsOf(anna.pushes("adminmessage"), "today"), ElementsAre("", "1", "2", "3", "1"));
}

TEST_F(GameServerTest, PaysTheNextDailyBonusAfterLocalMidnight) {
    setenv("TZ", "TEST+3", true);  // Midnight is at 03:00 UTC.
    tzset();
    // The clock starts at 09:00 local time. 14 hours later it is 23:00 on the same day, 2 hours
    // more lead to 01:00 and the next bonus, and the following steps reach 13:00 and then 01:00
    // again.
    for (const auto& [hours_later, coins] : {std::pair(0, 5100), {14, 5100}, {2, 5250}, {12, 5250}, {12, 5450}}) {
        game.advanceClock(hours_later * 60 * 60);
        anna.sendRequest("yarvel:iq:invitations");
        EXPECT_EQ(anna.account().coins, coins);
    }
    // The time zone belongs to the whole process, so it has to be reset for the tests that follow.
    unsetenv("TZ");
    tzset();
}

TEST_F(GameServerTest, UnlocksAnAchievementAfterAWinAndOffersToRefillPowerUps) {
    const auto claim = [&] {
        return anna.sendRequest("yarvel:iq:claimachievement", makeElement("achievementid", "first_win"));
    };
    const auto lock = [&] { return anna.sendRequest("yarvel:iq:achievement")["query"]["achievement"]["lock"].text; };
    // The achievement is still locked, so claiming it has to fail.
    EXPECT_NE(errorTextOf(claim()), "");
    // The only 50-50 is used up in the game, which leads to the offer checked at the end. Robots
    // that never answer correctly and a single question make the win certain.
    game.setPowerUps("50-50", 1);
    game.setGameplay({.robot_right_answer_probability = 0, .max_questions_per_game = 1});
    anna.join("public");
    anna.waitForPush("question");
    anna.sendTableRequest("notifypowerupused", makeElement("id", "50-50"));
    anna.playToTheEnd(true);

    EXPECT_EQ(lock(), "unlocked");
    const auto before = anna.account().coins;
    // The second claim has no effect: the balance grows by 500 once.
    claim();
    claim();
    EXPECT_EQ(toNumber(anna.lastPush("updatemoney")["money"]), before + 500);
    EXPECT_EQ(lock(), "claimed");
    EXPECT_THAT(textsOf(childrenNamed(anna.sendRequest("yarvel:iq:achievement")["query"], "achievement"), "money"),
                ElementsAre("500", "1500", "1000", "2000"))
        << "the order of the achievements must not change";

    const auto offered = textsOf(anna.lastPush("paywallinfo")["sku_list"].children, "");
    EXPECT_THAT(offered, SizeIs(2));
    // The game can sell only what is in its product list, so both offered products have to occur
    // there.
    EXPECT_THAT(textsOf(anna.sendRequest("game:iq:productlist")["query"]["hproductid"].children, ""),
                testing::IsSupersetOf(offered));
}

TEST_F(GameServerTest, OtherPlayersSeeTheNameAndPictureFromAPlayersVcard) {
    EXPECT_EQ(anna.sendRequest("quobi:game:vcards", vcard)["query"]["vcard"]["PHOTO"]["BINVAL"].text, "cGljdHVyZQ==");
    TestClient ben(game, "ben");
    const auto seen = ben.sendRequest("quobi:game:vcards",
                                      makeElement("fb_id", "anna") + makeElement("domain", "quiz.test"))["query"];
    EXPECT_EQ(seen["NICKNAME"].text, "Änna");
    // Requests for a stored card return the bare Base64 text of the picture, unlike the reply to
    // saving it, which repeats the whole card.
    EXPECT_EQ(seen["vcard"].text, "cGljdHVyZQ==");
    // A player without an uploaded picture gets a generated one, recognized here by the first
    // bytes of a PNG file.
    EXPECT_THAT(decodeBase64(ben.sendRequest("quobi:game:vcards", makeElement("fb_id", "bolt"))["query"]["vcard"].text),
                StartsWith("\x89PNG"));
    const auto profile = ben.sendRequest("yarvel:iq:playerinfo", makeElement("player", anna.id()))["query"];
    EXPECT_EQ(profile["player"].text, anna.id());
    EXPECT_EQ(profile["name"].text, "Änna");
    EXPECT_EQ(profile["money"].text, "5,000") << "the game shows the amount without formatting it";
}

TEST_F(GameServerTest, AccountDeletionCanBeCancelledForAWeek) {
    // An unusual balance tells the old account from a new one, which would have 5000 coins.
    game.setCoins(77);
    const auto reply = anna.sendRequest("rbz:iq:deletedata", makeElement("reject", "false"))["query"];
    EXPECT_THAT(childrenNamed(reply, "button1"), SizeIs(2));
    EXPECT_THAT(childrenNamed(reply, "button2").at(1)["actionlink"].text, HasSubstr("delete_account_request_cancel"));
    game.advanceClock(day);
    anna.logIn();
    // The waiting time is 7 days, and one has passed.
    EXPECT_EQ(toNumber(anna.lastPush("accountdeletion")["time"]), 6 * day);
    EXPECT_EQ(anna.sendRequest("rbz:iq:deletedata", makeElement("reject", "true"))["query"]["reject"].text, "true");
    // The original deadline passes during this week, so the coins would be gone if the
    // cancellation had not worked.
    game.advanceClock(7 * day);
    anna.logIn();
    EXPECT_EQ(anna.account().coins, 77);

    anna.sendRequest("rbz:iq:deletedata", makeElement("reject", "false"));
    game.advanceClock(7 * day);
    anna.logIn();
    EXPECT_THAT(anna.pushes("accountdeletion"), IsEmpty());
    // The login after the deadline creates a fresh account. Its ledger has to start again as well,
    // without the entries of the deleted one.
    EXPECT_EQ(anna.account().coins, 5000);
    EXPECT_EQ(computeLedgerBalance(game, anna.id()), 5000);
}

TEST_F(GameServerTest, EachLinkOfThePromotionPageTriggersAServerEvent) {
    const auto page = anna.sendRequest("game:iq:getgameconfig")["query"]["tournament_promo_button_goto_url"].text;
    // The links stand in single quotes in this page, and they lead to the address that triggers
    // events.
    auto links = findQuotedTexts(httpGet(page).body, game.url("/send"), '\'');
    // The last link ends the connection, so it is kept back until the others have been tried.
    const auto disconnect_link = links.back();
    links.pop_back();
    // Without robots the table waits for players, so no question is pushed between the events.
    game.setGameplay({.robot_count = 0});
    anna.join("public");

    std::vector<std::string> sent;
    for (const auto& link : links) {
        anna.clearStanzas();
        httpGet(link);
        game.advanceClock(3);
        anna.readAll();
        // at() throws if a link had no effect at all, which ends the test with a failure.
        sent.push_back(anna.receivedTopics().at(0));
    }
    EXPECT_THAT(sent, testing::IsSupersetOf({"invitation", "adminmessage", "paywallinfo", "achivement",
                                             "accountdeletion", "tableupdate"}));
    httpGet(disconnect_link);
    game.advanceClock(3);
    // The server closes the connection without any farewell stanza, as if the network had failed.
    EXPECT_EQ(anna.connection->readToEnd(), "");
    EXPECT_EQ(anna.connection->lastReadResult(), RawClient::ReadResult::Closed);
}

TEST_F(GameServerTest, RepliesToInvalidRequestsInEveryStateOfAGame) {
    // The amount is the smallest 64-bit integer, whose negation does not fit into 64 bits. The 20
    // digits below exceed that range as well and are followed by characters with a special meaning
    // in escapes, formats, paths and addresses.
    std::string invalid_fields = "<bid><amount>-9223372036854775808</amount></bid><user/><offline_data/><vcard/>";
    for (const auto name : {"id", "amount", "token", "answer", "player", "playerid", "activate", "fb_id", "energyid"}) {
        invalid_fields += makeElement(name, "99999999999999999999\\%s/@");
    }
    const auto spaces = split(
        "yarvel:iq:answer yarvel:iq:bid yarvel:iq:offlineanswerslist yarvel:iq:notifypowerupused yarvel:iq:nextround "
        "yarvel:iq:activatepartyjoin yarvel:iq:setpartyconfig yarvel:iq:startgame yarvel:iq:invitefriend "
        "yarvel:iq:invitereply game:iq:joinactivetable yarvel:iq:playerinfo yarvel:iq:get:playertableinfo "
        "quobi:iq:payment quobi:game:vcards game:iq:getimageurl yarvel:iq:claimenergy yarvel:iq:claimachievement "
        "yarvel:iq:get:rewardForVideo yarvel:iq:acceptsendenergy yarvel:iq:notifyregistration unheard:of",
        ' ');
    game.setGameplay({.max_questions_per_game = 1});
    for (const std::string mode : {"public", "party", "tournament", "relearning"}) {
        anna.send("yarvel:iq:jointable",
                  makeElement("type", mode) + makeElement("game_id", mode == "tournament" ? "open" : ""));
        // 14 steps of 4 seconds take the game of one question through its states. In each step all
        // 22 requests are sent, so that none is tried in a single state only.
        for (int step = 0; step < 14; ++step) {
            for (const auto& space : spaces)
                EXPECT_NO_THROW(anna.sendRequest(space, invalid_fields, anna.table)) << space;
            anna.clearStanzas();
            game.advanceClock(4);
            anna.readAll();
        }
    }
    // The ledger has to match the balance even after more than a thousand refused requests.
    EXPECT_EQ(anna.account().coins, computeLedgerBalance(game, anna.id()));

    std::string deep_xml;
    // The elements are opened 5000 deep and never closed. The server has to end the stream with an
    // error instead of following them.
    for (int depth = 0; depth < 5000; ++depth) deep_xml += "<a>";
    anna.connection->sendText(deep_xml);
    EXPECT_THAT(anna.connection->readToEnd(), HasSubstr("xml-not-well-formed"));

    RawClient client_without_login(game.server().port());
    // The error reply carries a hint, so a client that skipped the login is not left waiting.
    client_without_login.sendText(
        "<stream xmlns='jabber:client'><iq type='set' id='1'><query xmlns='yarvel:iq:jointable'/></iq>");
    EXPECT_THAT(client_without_login.readUntil("</iq>"), HasSubstr("Please log in first."));
}

TEST_F(GameServerTest, RejectsRequestsAddressedToOtherDomains) {
    // Prepares a reply that must stay unused: requests to other domains are refused before they
    // are recorded or answered.
    game.answerOnce("leaderboard", "");
    for (const auto to : {"web.quiz.example", "7@tables.example"}) {
        EXPECT_EQ(anna.sendRequest("yarvel:iq:leaderboard", "", to)["error"]["remote-server-not-found"].namespace_uri,
                  "urn:ietf:params:xml:ns:xmpp-stanzas");
    }
    EXPECT_THAT(game.receivedStanzas("leaderboard"), IsEmpty());
}

TEST_F(GameServerTest, TestCanReplaceTheNextReplyAndReadReceivedRequests) {
    game.refuseOnce("jointable", "Closed for lunch");
    game.answerOnce("game:iq:activetable", "<table>elsewhere</table>");
    EXPECT_EQ(errorTextOf(anna.join("party")), "Closed for lunch");
    EXPECT_EQ(anna.sendRequest("game:iq:activetable")["query"]["table"].text, "elsewhere");
    EXPECT_EQ(errorTextOf(anna.join("public")), "");
    // Both attempts are recorded, although the first was refused. The refusal applies to one
    // request, so the second join is handled normally.
    ASSERT_THAT(game.receivedStanzas("jointable"), SizeIs(2));
    EXPECT_EQ(game.receivedStanzas("jointable")[0]["query"]["type"].text, "party");
    EXPECT_EQ(game.sentPushes("tableinfo").at(0)["type"].text, "public");
}

TEST_F(GameServerTest, WaitUntilIdleWaitsForLateRequestsOfASlowClient) {
    int turns = 0;
    // Plays a slow client while the server waits. It answers each check of the server, and the
    // first time it sends another request after the answer, so the server has to check again
    // before it may count as idle.
    game.server().setTaskWhileWaiting([&] {
        anna.connection->setReadTimeout(1);
        if (anna.connection->readUntil("catchup").find("catchup") == std::string::npos) return;
        anna.connection->sendText("<iq type='error' id='catch-up'/>");
        if (++turns == 1)
            anna.connection->sendText("<iq type='get' id='late'><query xmlns='yarvel:iq:relearning'/></iq>");
    });
    game.waitUntilIdle();
    // The task refers to local variables of this test, so it has to be removed before they go out
    // of scope.
    game.server().setTaskWhileWaiting({});
    EXPECT_THAT(game.receivedStanzas("relearning"), SizeIs(1));
    EXPECT_GE(turns, 3);
}

class GameServerRestart : public testing::Test {
protected:
    // The options are initialized before the body runs, so the folder name is known here. The
    // process ID in it keeps parallel runs apart.
    GameServerRestart() { std::filesystem::create_directories(options.data_folder); }
    ~GameServerRestart() override { std::filesystem::remove_all(options.data_folder); }

    GameOptions options{.unix_start_time = noon,
                        .data_folder = testing::TempDir() + "practice-" + std::to_string(getpid())};
};

TEST_F(GameServerRestart, KeepsAccountsAndRefundsAnUnfinishedGame) {
    PlayerInfo before;
    {
        // The block destroys the client and the server in the middle of the second game, before
        // the next server opens the same folder.
        GameServer game(options);
        TestClient anna(game, "anna");
        buy(anna, "com.quobi.power.fifty");
        game.setGameplay({.robot_right_answer_probability = 0});
        anna.join("public");
        anna.playToTheEnd(true);
        before = anna.account();
        anna.join("public");
        anna.waitForPush("question");
        // The second game has taken its price already. Otherwise the refund below would go
        // unnoticed.
        ASSERT_LT(anna.account().coins, before.coins);
    }
    GameServer game(options);
    TestClient anna(game, "anna");
    EXPECT_EQ(anna.account().coins, before.coins);
    EXPECT_EQ(anna.account().level, 2);
    EXPECT_EQ(anna.account().power_ups, before.power_ups);
    // Used receipts are stored, too, so a restart does not make them valid again.
    EXPECT_EQ(buy(anna, "com.quobi.power.fifty")["error"].attribute("code"), "409");
}

TEST_F(GameServerRestart, AsksGooglePlayersAboutTheirGuestAccountUntilTheyAnswer) {
    options.sends_automatic_notifications = true;
    const auto timesAsked = [](TestClient& guest) { return guest.pushes("userexistence").size(); };
    {
        GameServer game(options);
        TestClient bert(game, "bert", google_domain);
        EXPECT_EQ(timesAsked(bert), 1u);
    }
    {
        // The question was not answered at the first server, so it has to come again after the
        // restart.
        GameServer game(options);
        TestClient bert(game, "bert", google_domain);
        EXPECT_EQ(timesAsked(bert), 1u);
        bert.sendRequest("yarvel:iq:migrate", makeElement("old_id", "anna") + makeElement("migrate", "false"));
    }
    GameServer game(options);
    TestClient bert(game, "bert", google_domain);
    EXPECT_EQ(timesAsked(bert), 0u);
}

TEST_F(GameServerRestart, BacksUpAndReportsADamagedAccountFile) {
    // The text breaks off within the second account. The first one is complete and has to be
    // recovered.
    const std::string text = "<accounts><account><id>anna@quiz.test</id><coins>42</coins></account><account><id>b";
    ASSERT_TRUE(replaceFile(options.data_folder + "/accounts.xml", text));
    std::string reported_problem;
    // The callback has to be set before the server is created, because the server reads the
    // accounts while it starts.
    options.report_problem = [&](std::string_view problem) { reported_problem = problem; };
    GameServer game(options);
    EXPECT_EQ(TestClient(game, "anna").account().coins, 42);
    EXPECT_THAT(reported_problem, HasSubstr("damaged"));
    // The copy has the text as it was found, so the part that could not be read is not lost.
    EXPECT_EQ(readFile(options.data_folder + "/accounts.xml.damaged"), text);
}

TEST(QuestionPool, ReportsAndSkipsInvalidLinesOfTheQuestionFile) {
    const QuestionPool questions(
        "Early? | a | b | c | d\n# A remark\n[Things]\r\nGood? | a | b | c | d\r\n\nShort? | a | b | c\n"
        "Twins? | a | A | c | d\nGood? | e | f | g | h\nGap? | a | | c | d\nFilm? | a | b | c | d | x.avi\n"
        "Lost? | a | b | c | d | no_such.webm\n");
    EXPECT_THAT(questions.all(), SizeIs(1));
    // Remarks and blank lines count, so the numbers match those in an editor. The errors are, in
    // order: no category yet, three answers, two answers that differ only in case, a repeated
    // question, an empty answer, an unsupported kind of film and a missing file.
    EXPECT_THAT(
        questions.parseErrors(),
        ElementsAre(StartsWith("line 1:"), StartsWith("line 6:"), StartsWith("line 7:"), StartsWith("line 8:"),
                    StartsWith("line 9:"), StartsWith("line 10:"), "line 11: the file no_such.webm does not exist"));
}

TEST(QuestionPool, PicksQuestionsEvenlyFromTheRequestedCategories) {
    std::string file;
    for (const auto& [category, size] : Counts{{"Art", 90}, {"Birds", 40}, {"Cats", 7}, {"Dogs", 2}, {"Else", 50}}) {
        file += "[" + category + "]\n";
        for (int number = 0; number < size; ++number) {
            file += category + std::to_string(number) + "? | a | b | c | d\n";
        }
    }
    const QuestionPool questions(file);
    RandomSource chance(1);
    // 15 questions from three categories give 5 each, although the categories differ in size. For
    // 16 questions, Dogs has only 2, so the other 14 are split between Art and Cats, which uses up
    // all 7 of Cats.
    for (const auto& expected :
         {Counts{{"Art", 5}, {"Birds", 5}, {"Cats", 5}}, {{"Art", 7}, {"Cats", 7}, {"Dogs", 2}}}) {
        QuestionPreferences preferences{.count = total(expected)};
        for (const auto& [category, count] : expected) preferences.categories.push_back(category);
        const auto picked = questions.pickQuestions(preferences, chance);
        Counts counts;
        for (const auto question : picked) ++counts[question->category];
        EXPECT_EQ(counts, expected);
        // The set holds pointers into the pool, so a question picked twice would make it smaller
        // than the requested count.
        EXPECT_THAT(std::set(picked.begin(), picked.end()), SizeIs(preferences.count)) << "a question was picked twice";
    }
}

TEST(QuestionPool, BuiltInQuestionsAreValidAndHaveTheirMediaFiles) {
    const QuestionPool questions(readContentFile("questions.txt"));
    EXPECT_THAT(questions.parseErrors(), IsEmpty());
    EXPECT_GE(questions.all().size(), 300u);
    for (const auto& question : questions.all()) {
        // An empty name means that the question has no such file.
        for (const auto& file : {question.media_file, question.video_file})
            EXPECT_TRUE(file.empty() || readArtFile(file)) << file;
    }
}

TEST(StoreCatalogue, ContainsEveryProductThatThePracticeServerSells) {
    const auto catalogue = readFile(TEST_DATA "/../../assets/store_catalogue.ini").value();
    // The title has to follow the section line directly, so a product without one is found as
    // well.
    for (const auto& product : products()) EXPECT_THAT(catalogue, HasSubstr("[" + product.id + "]\ntitle="));
}

}  // namespace
