/*
 * Runs a game server inside the test, talks to it as a client and compares the stanzas, web pages
 * and account figures that come back. A guest logs in when it is built and keeps what it receives:
 * ask returns the reply, while send needs a later listen. Time passes on the game's own clock, so
 * a test advances it before expecting anything delayed. One fixture holds a game with a logged-in
 * guest, the other a data folder that several games open in turn. The question parser and the
 * product catalogue are tested without a server.
 */
#include <gtest/gtest-spi.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <future>
#include <set>

#include "guest.h"
#include "practice/house/catalogue.h"
#include "practice/server.h"
#include "practice/text.h"

namespace {

using namespace practice;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

constexpr double day = 24 * 60 * 60;

// Sends a receipt as JSON in Base64 and returns the reply, which has an error element if the
// purchase is refused. The server tells purchases apart by product and order together: with the
// default order, the same product again is a repeat and gets 409, while another product still goes
// through.
Element buy(Guest& guest, const std::string& product, const std::string& order = "1") {
    const auto purchase = R"({"productId": ")" + product + R"(", "purchaseToken": ")" + order + "\"}";
    return guest.ask("quobi:iq:payment", field("token", encodeBase64(purchase)) + field("signature", "signed"), "");
}

// Adds all URLs of the web server in this element and its children to `urls`.
void collectAddresses(const Element& element, std::set<std::string>& addresses) {
    if (element.text.starts_with("http:")) addresses.insert(element.text);
    for (const auto& child : element.children) collectAddresses(child, addresses);
}

// Returns the quoted texts of a web page or JSON file that begin with `beginning`.
std::vector<std::string> quoted(const std::string& text, const std::string& beginning, char quote) {
    auto pieces = split(text, quote);
    std::erase_if(pieces, [&](const std::string& piece) { return !piece.starts_with(beginning); });
    for (auto& piece : pieces) {
        // In a page the & of an address is written as &amp;. Erasing the four characters after the
        // & turns x&amp;y into x&y; one replacement is made per piece.
        if (const auto at = piece.find("&amp;"); at != piece.npos) piece.erase(at + 1, 4);
    }
    return pieces;
}

class Lobby : public testing::Test {
protected:
    std::string faceOf(const std::string& id) {
        return fetch(anna.ask("game:iq:getimageurl", field("fb_id", id))["query"]["image"].text).body;
    }

    const std::string card =
        "<vcard><PHOTO>" + field("BINVAL", "cGljdHVyZQ==") + "</PHOTO>" + field("NICKNAME", "Änna") + "</vcard>";
    // The guest refers to the game, so the game has to be declared first: it is then built earlier
    // and destroyed later.
    Game game{{.start_time = noon, .notices = true}};
    Guest anna{game, "anna"};
};

TEST_F(Lobby, ALoginBringsFriendsWithOneselfLastAndThenAllThatOneOwns) {
    EXPECT_THAT(anna.order(), ElementsAre("contacts", "updatemoney", "producturls", "energyupdate", "powerupupdate",
                                          "adminmessage", "reply"));
    EXPECT_EQ(anna.stanzas.back()["query"]["client_time"].text, "7");
    EXPECT_EQ(number(anna.stanzas.back()["query"]["server_time"]), noon);
    const auto contacts = each(anna.last("contacts"), "friend");
    EXPECT_THAT(texts(contacts, "fb_id"), ElementsAre("pixel", "bolt", "sprocket", "anna"));
    EXPECT_EQ(contacts.back()["jabber_id"].text, anna.id());
    EXPECT_THAT(texts(anna.last("updatemoney").children, ""), ElementsAre("5000", "1", "10", "0", "0", "false"));
}

TEST_F(Lobby, FriendsAreAnnouncedOnlyWhenTheyComeOrGo) {
    anna.forget();
    // Sent without waiting, because the server holds this reply back for the moment. A second
    // later it goes out, ahead of the contacts that the surprise causes.
    anna.send("yarvel:iq:leaderboard");
    EXPECT_THAT(anna.order(), IsEmpty()) << "the login's leaderboard must not overtake the contacts";
    game.advance(1);
    game.send(Surprise::FriendComesOrGoes);
    anna.listen();
    ASSERT_THAT(anna.order(), ElementsAre("reply", "contacts"));
    const auto contacts = each(anna.last("contacts"), "friend");
    // The update names the friend who changed and oneself, not the whole list that the login
    // brought.
    EXPECT_THAT(texts(contacts, "fb_id"), ElementsAre("sprocket", "anna"));
    EXPECT_EQ(contacts.front()["status"].text, "offline");

    const auto board = anna.ask("yarvel:iq:leaderboard")["query"];
    EXPECT_THAT(texts(each(board, "leader"), "name"), ElementsAre("Pixel", "Bolt", "Sprocket", "Guest anna"));
    EXPECT_EQ(each(board, "gleader_around").back()["rank"].text, "13");
}

TEST_F(Lobby, OnlyFacebookBringsFriends) {
    for (const auto& domain : {guest_domain, google_domain}) {
        Guest ben(game, "ben", domain);
        EXPECT_THAT(texts(each(ben.last("contacts"), "friend"), "fb_id"), ElementsAre("ben"));
        // The server delays its reply to the first leaderboard request after a login.
        ben.send("yarvel:iq:leaderboard");
        const auto board = ben.ask("yarvel:iq:leaderboard")["query"];
        EXPECT_THAT(texts(each(board, "leader"), "user"), ElementsAre(ben.id()));
    }
}

TEST_F(Lobby, ASecondLoginEndsTheFirst) {
    Guest again(game, "anna");
    EXPECT_THAT(anna.line->hearAll(), HasSubstr("<conflict"));
    EXPECT_EQ(game.online(), 1);
}

TEST_F(Lobby, EveryAddressThatIsHandedOutAnswers) {
    anna.ask("yarvel:iq:notifyregistration", field("tour_id", "open"));
    // Sent rather than asked, because the first leaderboard reply after a login is held back.
    // Advancing by a second and then listening gathers the answers together.
    for (const auto space : {"game:iq:getgameconfig", "yarvel:iq:achievement", "yarvel:iq:leaderboard"}) {
        anna.send(space);
    }
    game.advance(1);
    anna.listen();
    std::set<std::string> addresses;
    for (const auto& value : game.deployment()) {
        if (value.section == "pages") addresses.insert(value.value);
    }
    EXPECT_THAT(addresses, SizeIs(1)) << "the game's page in the store";
    for (const auto& stanza : anna.stanzas) collectAddresses(stanza, addresses);
    for (const auto& line : split(trimmed(fetch(game.address("/legends.txt")).body), '\n')) {
        // Takes what stands between the first and the last double colon. For a::middle::z, find
        // gives 1 and rfind 9, so substr(3, 6) yields middle.
        if (!line.empty()) addresses.insert(line.substr(line.find("::") + 2, line.rfind("::") - line.find("::") - 2));
    }
    EXPECT_GT(addresses.size(), 40u);
    for (const auto& address : addresses) {
        const auto fetched = fetch(address);
        EXPECT_EQ(fetched.status, 200) << address;
        EXPECT_THAT(address, Not(HasSubstr("category_other")));
        for (const auto& picture : quoted(fetched.body, "/art/", '"')) {
            EXPECT_EQ(fetch(game.address(picture)).status, 200) << picture;
        }
    }
    // None of these may yield content: two ways out of the art folder, plain and percent-encoded,
    // the folder itself, an unknown recipient and a percent sign without its two digits.
    for (const auto path : {"/art/../art.json", "/art/%2e%2e/art.json", "/art/", "/send?who=nobody&what=1", "/%"}) {
        EXPECT_EQ(fetch(game.address(path)).status, 404) << path;
    }
}

TEST_F(Lobby, AnInvitationsAddressLeadsIntoTheParty) {
    EXPECT_THAT(fetch(game.address("/help?message=1234")).body, HasSubstr("quobiyarvel://play?message=1234"));
}

TEST_F(Lobby, ThePiecesOfATournamentsMediaMakeAnArchiveOfItsPictures) {
    const auto reply = anna.ask("yarvel:iq:notifyregistration", field("tour_id", "open"))["query"];
    EXPECT_EQ(reply["tour_id"].text, "open");
    EXPECT_EQ(anna.ask("game:iq:getgameconfig")["query"]["tournaments_enrolled"]["tid"].text, "open");

    const auto description = fetch(reply["media_link"].text).body;
    std::string archive;
    // The bytes are simply strung together, so the pieces have to be fetched in the order in which
    // the description lists them.
    for (const auto& piece : quoted(description, game.address("/media.zip"), '"')) archive += fetch(piece).body;
    const auto file = testing::TempDir() + "practice-" + std::to_string(game.server().port());
    ASSERT_TRUE(replaceFile(file + ".zip", archive));
    // Python's zipfile module unpacks into a folder named like the archive without its ending, so
    // python3 must be on the path. The test stops here on failure, since the comparison below
    // needs that folder.
    ASSERT_EQ(std::system(("python3 -m zipfile -e " + file + ".zip " + file).c_str()), 0);
    const auto assets = quoted(description, game.address("/art/"), '"');
    EXPECT_THAT(assets, Not(IsEmpty()));
    // substr keeps the slash, so an asset ending in /owl.png is looked up as file + "/owl.png".
    // readFile returns an optional: a missing picture compares as unequal. EXPECT_TRUE keeps the
    // bytes of both out of the failure message.
    for (const auto& asset : assets) EXPECT_TRUE(readFile(file + asset.substr(asset.rfind('/'))) == fetch(asset).body);
    std::filesystem::remove_all(file);
    std::filesystem::remove(file + ".zip");
}

TEST_F(Lobby, AReceiptIsHonouredOnce) {
    const auto reply = buy(anna, "com.quobi.chips.500")["query"];
    EXPECT_EQ(reply["signature"].text, "signed");
    EXPECT_THAT(decodeBase64(reply["token"].text), HasSubstr("chips.500"));
    // The repeat is refused with 409, an unknown product with 400. One credit remains: 5000 + 500
    // = 5500.
    EXPECT_EQ(buy(anna, "com.quobi.chips.500")["error"].attribute("code"), "409");
    EXPECT_EQ(buy(anna, "com.quobi.moon")["error"].attribute("code"), "400");
    EXPECT_EQ(anna.last("updatemoney")["money"].text, "5500");

    buy(anna, "com.quobi.power.mega");
    EXPECT_THAT(texts(each(anna.last("powerupupdate"), "powerup"), "amount"), ElementsAre("13", "13", "13"));
}

TEST_F(Lobby, ANewGoogleAccountMayTakeOverFromAGuestOnce) {
    const auto migrate = [](Guest& heir, const std::string& from, const std::string& choice) {
        return refusalOf(heir.ask("yarvel:iq:migrate", field("old_id", from) + field("migrate", choice)));
    };
    buy(anna, "com.quobi.chips.500");
    buy(anna, "com.quobi.power.mega");
    anna.ask("quobi:game:vcards", card);
    EXPECT_THAT(anna.all("userexistence"), IsEmpty());

    Guest declines(game, "cleo", google_domain);
    // Declining is an answer too and settles the matter, so cleo's later yes is refused.
    EXPECT_EQ(migrate(declines, "anna", "false"), "");
    EXPECT_NE(migrate(declines, "anna", "true"), "");

    Guest heir(game, "bert", google_domain);
    EXPECT_THAT(heir.all("userexistence"), SizeIs(1));
    // An unknown name, a friend from the list, a Google account and the heir itself can't be taken
    // over. These refusals don't use up the heir's one answer, as the next line shows.
    for (const auto noGuest : {"nobody", "pixel", "cleo", "bert"}) EXPECT_NE(migrate(heir, noGuest, "true"), "");
    EXPECT_EQ(migrate(heir, "anna", "true"), "");
    // The heir has 5000 of its own and gains the 500 that the guest has above that start, not the
    // guest's whole 5500.
    EXPECT_EQ(heir.last("updatemoney")["money"].text, "5500");
    EXPECT_THAT(texts(each(heir.last("powerupupdate"), "powerup"), "amount"), ElementsAre("13", "13", "13"));
    EXPECT_EQ(each(heir.last("contacts"), "friend").back()["name"].text, "Änna");
    EXPECT_EQ(anna.account().name, "Änna");
    for (const auto& id : {anna.id(), heir.id()}) {
        EXPECT_EQ(anna.ask("quobi:game:vcards", field("fb_id", id))["query"]["vcard"].text, "cGljdHVyZQ==") << id;
        EXPECT_TRUE(faceOf(id) == "picture") << id;
    }
    EXPECT_EQ(balanceByLedger(game, heir.id()), 5500);
    // The winnings are moved, not copied: anna is back at 5000, though she keeps her name and
    // picture. The ledger has to show the transfer for both accounts.
    EXPECT_EQ(anna.account().coins, 5000);
    EXPECT_EQ(balanceByLedger(game, anna.id()), 5000);

    EXPECT_NE(migrate(heir, "anna", "true"), "");
    // A login starts the record of stanzas afresh, so the question counted above is gone and a new
    // one would show.
    heir.logIn();
    EXPECT_THAT(heir.all("userexistence"), IsEmpty());
}

TEST_F(Lobby, ATakeOverNeitherLosesNorRepeatsAPurchase) {
    buy(anna, "com.quobi.chips.500", "as a guest");
    Guest heir(game, "bert", google_domain);
    // Receipts are remembered for the whole game rather than per account, so bert can't use the
    // one that anna has redeemed.
    EXPECT_EQ(buy(heir, "com.quobi.chips.500", "as a guest")["error"].attribute("code"), "409");
    buy(heir, "com.quobi.chips.500", "before the answer");
    buy(heir, "com.quobi.power.mega", "before the answer");
    const std::string face = faceOf(anna.id());
    ASSERT_TRUE(face != faceOf(heir.id()));

    heir.ask("yarvel:iq:migrate", field("old_id", "anna") + field("migrate", "true"));
    // 5000 to start with, 500 bought by bert while the question was open and 500 from anna make
    // 6000. The take-over adds to his purchases instead of overwriting them.
    EXPECT_EQ(heir.last("updatemoney")["money"].text, "6000");
    EXPECT_TRUE(face == faceOf(heir.id())) << "also one that was only drawn";
    EXPECT_EQ(balanceByLedger(game, heir.id()), 6000);
    EXPECT_THAT(texts(each(heir.last("powerupupdate"), "powerup"), "amount"), ElementsAre("13", "13", "13"));
    for (const auto order : {"as a guest", "before the answer"}) {
        EXPECT_EQ(buy(heir, "com.quobi.chips.500", order)["error"].attribute("code"), "409") << order;
        EXPECT_EQ(buy(anna, "com.quobi.chips.500", order)["error"].attribute("code"), "409") << order;
    }
}

TEST_F(Lobby, TheTournamentPagesWaysAreThoseThatTheServerGrants) {
    const auto page = anna.ask("game:iq:getgameconfig")["query"]["tournament_url"].text;
    for (const auto way :
         {"yarveltournamentinfo://join?tid=open", "quobiyarvel://play?tournament=start:open",
          "quobiyarvel://play?tournament_sku=com.quobi.ticket.gold:gold", "quobiyarvel://play?tournament=start:gold"}) {
        EXPECT_THAT(fetch(page).body, HasSubstr(way));
    }
    const auto answer = anna.ask("yarvel:iq:notifyregistration", field("tour_id", "open"))["query"];
    EXPECT_EQ(answer["registration"].text, "true");
    EXPECT_THAT(fetch(answer["media_link"].text).body, HasSubstr("\"tournament_id\": \"open\""));

    EXPECT_NE(refusalOf(anna.ask("yarvel:iq:notifyregistration", field("tour_id", "gold"))), "");
    buy(anna, "com.quobi.ticket.gold");
    EXPECT_EQ(anna.last("paidregistration")["tour_id"].text, "gold");
    EXPECT_EQ(refusalOf(anna.join("tournament", "gold")), "");
}

TEST_F(Lobby, EnergyGrowsByTheMinuteAndComesFromItemsAndGifts) {
    game.setEnergy(0);
    // Energy grows by one point a minute: 150 s make two points and leave 30 s until the third,
    // which is due at noon + 180.
    game.advance(150);
    const auto refill = anna.ask("yarvel:iq:energyrefill")["query"];
    EXPECT_EQ(refill["energy"].text, "2");
    EXPECT_EQ(refill["next_etime"].text, "30");
    EXPECT_EQ(number(refill["utc_next_etime"]), noon + 180);

    anna.ask("yarvel:iq:claimenergy", field("energyid", "almond"));
    EXPECT_NE(refusalOf(anna.ask("yarvel:iq:claimenergy", field("energyid", "almond"))), "");
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "4");

    const auto gift = anna.last("adminmessage")["alert"];
    // The acceptance repeats the button's text and the alert's id. It adds one point to the four,
    // and a second try is refused.
    const auto acceptance = field("action", gift["buttontext"].text) + field("alertid", gift["alertid"].text);
    EXPECT_EQ(refusalOf(anna.ask("yarvel:iq:acceptsendenergy", acceptance)), "");
    EXPECT_NE(refusalOf(anna.ask("yarvel:iq:acceptsendenergy", acceptance)), "");
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "5");

    // A day fills the energy to 10 and joining takes one. The minute towards the next point starts
    // at that moment: counted on from noon, a minute would end 30 s after joining and the figure
    // would be 10 again.
    game.advance(day);
    anna.join("public");
    game.advance(59);
    EXPECT_EQ(anna.account().energy, 9) << "nothing grows while the energy is full";
}

TEST_F(Lobby, TheInboxStaysTheSameUntilItsGiftIsAnswered) {
    const auto inbox = [&] {
        const auto messages = anna.all("adminmessage");
        // Without a message the list is empty, since back() must not be called on an empty vector.
        return messages.empty() ? std::vector<std::string>() : texts(each(messages.back(), "alert"), "alertid");
    };
    const auto first = inbox();
    EXPECT_EQ(std::set(first.begin(), first.end()).size(), 10u);
    anna.logIn();
    EXPECT_EQ(inbox(), first) << "the client knows by the ids what has been read";
    // Answering the gift, even by declining, retires the whole inbox: the next login brings none
    // of the ten alerts.
    anna.ask("yarvel:iq:acceptsendenergy", field("action", "Decline") + field("alertid", first.front()));
    anna.logIn();
    EXPECT_THAT(inbox(), IsEmpty());
    game.send(Surprise::Alerts);
    anna.listen();
    EXPECT_THAT(inbox(), SizeIs(10));
    EXPECT_NE(inbox(), first);
}

TEST_F(Lobby, WithUnlimitedEnergyTheFigureDoesNotMatter) {
    game.setEnergy(0);
    EXPECT_NE(refusalOf(anna.join("public")), "");
    game.setUnlimitedEnergy(true);
    // Two minutes would otherwise bring two points. With unlimited energy the figure stays at 0,
    // and the seating is recorded with 0 as well.
    game.advance(120);
    EXPECT_EQ(refusalOf(anna.join("public")), "");
    anna.listen();
    EXPECT_EQ(anna.last("updatemoney")["has_unlimited_energy"].text, "true");
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "0");
    EXPECT_EQ(game.seatings().back().energy, 0);
}

TEST_F(Lobby, FilesComeAtThePaceOfALineByTheGamesClock) {
    const auto address = game.address("/art/page_owl.png");
    const auto whole = fetch(address).body;
    constexpr int pace = 10'000;
    game.setPace(pace);
    // The fetch needs a thread of its own: it can't finish until the game's clock moves, and this
    // thread moves the clock in the loop below.
    auto fetched = std::async(std::launch::async, [&] { return fetch(address).body; });
    const auto begin = game.now();
    while (fetched.wait_for(std::chrono::milliseconds(2)) != std::future_status::ready) game.advance(0.1);
    EXPECT_EQ(fetched.get(), whole);
    // At 10,000 bytes a second, 25,000 bytes need at least 2.5 s. The cast keeps the fraction,
    // which integer division would cut to 2.
    EXPECT_GE(game.now() - begin, static_cast<double>(whole.size()) / pace);
    EXPECT_EQ(game.downloads().back().fate, Download::Fate::Whole);
}

TEST_F(Lobby, FilesCanBeCutShortTheFirstTime) {
    // The next fetch ends early, and the one after it, of the same address, comes whole. fetch
    // reports a short body as a test failure of its own, which the macro below catches and
    // demands.
    game.cutShort();
    const auto address = game.address("/facts.txt");
    // The announced Content-Length is larger than the body that arrives.
    EXPECT_NONFATAL_FAILURE(fetch(address), "Content-Length");
    EXPECT_EQ(game.downloads().back().fate, Download::Fate::CutShort);
    fetch(address);
    EXPECT_EQ(game.downloads().back().fate, Download::Fate::Whole);
}

TEST_F(Lobby, TheDailyBonusIsPaidOnceADayAndGrowsWithTheStreak) {
    // The first request after the login pays nothing, not even a minute later; the bonus begins
    // with the next one.
    anna.ask("yarvel:iq:invitations");
    game.advance(60);
    EXPECT_EQ(anna.account().coins, 5000) << "the first lobby is left to the question for a name";

    // Pairs of the days that pass and the coins afterwards. The bonus is 100, then 150, then 200
    // on consecutive days. After a gap of two days the streak is broken and it is 100 again: 5450
    // + 100 = 5550. The second pair, with no day in between, adds nothing.
    for (const auto& [days_later, coins] : {std::pair(0, 5100), {0, 5100}, {1, 5250}, {1, 5450}, {2, 5550}}) {
        game.advance(days_later * day);
        anna.ask("yarvel:iq:invitations");
        anna.ask("yarvel:iq:invitations");
        anna.listen();
        EXPECT_EQ(number(anna.last("updatemoney")["money"]), coins);
    }
    // The empty text comes from the login's message, which has no such child; the others are the
    // days of the streak.
    EXPECT_THAT(texts(anna.all("adminmessage"), "today"), ElementsAre("", "1", "2", "3", "1"));
}

TEST_F(Lobby, TheFirstDailyBonusFollowsTheAnswerToTheQuestionForAName) {
    const auto giveName = [&] { anna.ask("quobi:game:vcards", "<vcard>" + field("NICKNAME", "Anna") + "</vcard>"); };
    // Before the lobby's request a name earns nothing. After it the first answer pays 100 and the
    // repeat nothing more.
    giveName();
    EXPECT_EQ(anna.account().coins, 5000) << "a client makes one up as it logs in";
    anna.ask("yarvel:iq:invitations");
    giveName();
    giveName();
    EXPECT_EQ(anna.account().coins, 5100);
}

TEST_F(Lobby, AWinUnlocksARewardAndAnEmptyPowerUpBringsTheOffer) {
    const auto claim = [&] { return anna.ask("yarvel:iq:claimachievement", field("achievementid", "first_win")); };
    const auto lock = [&] { return anna.ask("yarvel:iq:achievement")["query"]["achievement"]["lock"].text; };
    EXPECT_NE(refusalOf(claim()), "");
    // With one piece left, using it empties the stock, and that brings the offer awaited at the
    // end.
    game.setPowerUps("50-50", 1);
    game.shape({.skill = 0, .questions = 1});
    anna.join("public");
    anna.await("question");
    anna.tell("notifypowerupused", field("id", "50-50"));
    anna.playToTheEnd(true);

    EXPECT_EQ(lock(), "unlocked");
    const auto before = anna.account().coins;
    claim();
    claim();
    EXPECT_EQ(number(anna.last("updatemoney")["money"]), before + 500);
    EXPECT_EQ(lock(), "claimed");
    EXPECT_THAT(texts(each(anna.ask("yarvel:iq:achievement")["query"], "achievement"), "money"),
                ElementsAre("500", "1500", "1000", "2000"))
        << "the game counts with it";

    const auto offered = texts(anna.await("paywallinfo")["sku_list"].children, "");
    EXPECT_THAT(offered, SizeIs(2));
    EXPECT_THAT(texts(anna.ask("game:iq:productlist")["query"]["hproductid"].children, ""),
                testing::IsSupersetOf(offered));
}

TEST_F(Lobby, ACardNamesAGuestForTheOthers) {
    EXPECT_EQ(anna.ask("quobi:game:vcards", card)["query"]["vcard"]["PHOTO"]["BINVAL"].text, "cGljdHVyZQ==");
    Guest ben(game, "ben");
    const auto seen = ben.ask("quobi:game:vcards", field("fb_id", "anna") + field("domain", "quiz.test"))["query"];
    EXPECT_EQ(seen["NICKNAME"].text, "Änna");
    EXPECT_EQ(seen["vcard"].text, "cGljdHVyZQ==");
    EXPECT_THAT(decodeBase64(ben.ask("quobi:game:vcards", field("fb_id", "bolt"))["query"]["vcard"].text),
                StartsWith("\x89PNG"));
    const auto profile = ben.ask("yarvel:iq:playerinfo", field("player", anna.id()))["query"];
    EXPECT_EQ(profile["player"].text, anna.id());
    EXPECT_EQ(profile["name"].text, "Änna");
    EXPECT_EQ(profile["money"].text, "5,000") << "the game shows it as it comes";
}

TEST_F(Lobby, ADeletionCanBeWithdrawnForAWeek) {
    // This sum marks the old account: as long as it is found, the account has not been replaced by
    // a new one, which has 5000.
    game.setCoins(77);
    const auto reply = anna.ask("rbz:iq:deletedata", field("reject", "false"))["query"];
    EXPECT_THAT(each(reply, "button1"), SizeIs(2));
    EXPECT_THAT(each(reply, "button2").at(1)["actionlink"].text, HasSubstr("delete_account_request_cancel"));
    game.advance(day);
    anna.logIn();
    // One of the seven days is over, so six remain.
    EXPECT_EQ(number(anna.last("accountdeletion")["time"]), 6 * day);
    EXPECT_EQ(anna.ask("rbz:iq:deletedata", field("reject", "true"))["query"]["reject"].text, "true");
    game.advance(7 * day);
    anna.logIn();
    EXPECT_EQ(anna.account().coins, 77);

    anna.ask("rbz:iq:deletedata", field("reject", "false"));
    // This time the week runs out. The login finds a new account with no deletion pending, and the
    // ledger has to follow the reset.
    game.advance(7 * day);
    anna.logIn();
    EXPECT_THAT(anna.all("accountdeletion"), IsEmpty());
    EXPECT_EQ(anna.account().coins, 5000);
    EXPECT_EQ(balanceByLedger(game, anna.id()), 5000);
}

TEST_F(Lobby, EachLinkOfThePromotionPageSendsSomething) {
    const auto page = anna.ask("game:iq:getgameconfig")["query"]["tournament_promo_button_goto_url"].text;
    // The addresses stand in single quotes in this page. The last one cuts the connection, so it
    // is set aside and fetched at the end.
    auto links = quoted(fetch(page).body, game.address("/send"), '\'');
    const auto cut_line = links.back();
    links.pop_back();
    game.shape({.robots = 0});
    anna.join("public");

    std::vector<std::string> sent;
    for (const auto& link : links) {
        // Emptied before each link, so the first topic afterwards is due to that link. at(0)
        // throws if nothing has come.
        anna.forget();
        fetch(link);
        game.advance(3);
        anna.listen();
        sent.push_back(anna.order().at(0));
    }
    EXPECT_THAT(sent, testing::IsSupersetOf({"invitation", "adminmessage", "paywallinfo", "achivement",
                                             "accountdeletion", "tableupdate"}));
    fetch(cut_line);
    game.advance(3);
    EXPECT_EQ(anna.line->hearAll(), "");
    EXPECT_EQ(anna.line->ending(), RawClient::Ending::Closed);
}

TEST_F(Lobby, NonsenseGetsAnAnswerInEveryStateOfEveryMode) {
    // The amount is the lowest 64-bit integer, whose negation overflows. The fields added below
    // hold a number too large for a signed 64-bit integer, followed by characters that belong in
    // no number.
    std::string nonsense = "<bid><amount>-9223372036854775808</amount></bid><user/><offline_data/><vcard/>";
    for (const auto name : {"id", "amount", "token", "answer", "player", "playerid", "activate", "fb_id", "energyid"}) {
        nonsense += field(name, "99999999999999999999\\%s/@");
    }
    // The literals are joined before the split, so each but the last has to end in a space, or two
    // names would merge.
    const auto spaces = split(
        "yarvel:iq:answer yarvel:iq:bid yarvel:iq:offlineanswerslist yarvel:iq:notifypowerupused yarvel:iq:nextround "
        "yarvel:iq:activatepartyjoin yarvel:iq:setpartyconfig yarvel:iq:startgame yarvel:iq:invitefriend "
        "yarvel:iq:invitereply game:iq:joinactivetable yarvel:iq:playerinfo yarvel:iq:get:playertableinfo "
        "quobi:iq:payment quobi:game:vcards game:iq:getimageurl yarvel:iq:claimenergy yarvel:iq:claimachievement "
        "yarvel:iq:get:rewardForVideo yarvel:iq:acceptsendenergy yarvel:iq:notifyregistration unheard:of",
        ' ');
    game.shape({.questions = 1});
    for (const std::string mode : {"public", "party", "tournament", "relearning"}) {
        anna.send("yarvel:iq:jointable", field("type", mode) + field("game_id", mode == "tournament" ? "open" : ""));
        // Fourteen steps of 4 s carry the table on by 56 s, and the whole list of requests is sent
        // at each step to meet the states in turn. Replies may be errors; what counts is that ask
        // returns without throwing.
        for (int step = 0; step < 14; ++step) {
            for (const auto& space : spaces) EXPECT_NO_THROW(anna.ask(space, nonsense, anna.table)) << space;
            anna.forget();
            game.advance(4);
            anna.listen();
        }
    }
    EXPECT_EQ(anna.account().coins, balanceByLedger(game, anna.id()));

    // 5000 open elements without an end. The server has to end the nesting with a stream error.
    std::string abyss;
    for (int depth = 0; depth < 5000; ++depth) abyss += "<a>";
    anna.line->say(abyss);
    EXPECT_THAT(anna.line->hearAll(), HasSubstr("xml-not-well-formed"));

    RawClient stranger(game.server().port());
    stranger.say("<stream xmlns='jabber:client'><iq type='set' id='1'><query xmlns='yarvel:iq:jointable'/></iq>");
    EXPECT_THAT(stranger.hear("</iq>"), HasSubstr("Please log in first."));
}

TEST_F(Lobby, NobodyAnswersForAnotherDomain) {
    // This answer would be used if a request reached the game. Both go to foreign domains instead,
    // get the XMPP error for an unknown server and leave no trace among the leaderboard requests
    // heard.
    game.answerOnce("leaderboard", "");
    for (const auto to : {"web.quiz.example", "7@tables.example"}) {
        EXPECT_EQ(anna.ask("yarvel:iq:leaderboard", "", to)["error"]["remote-server-not-found"].space,
                  "urn:ietf:params:xml:ns:xmpp-stanzas");
    }
    EXPECT_THAT(game.heard("leaderboard"), IsEmpty());
}

TEST_F(Lobby, ATestOverrulesOneAnswerAndSeesWhatWasSaid) {
    // The refusal and the prepared answer serve one request each. The second jointable is handled
    // as usual, yet heard lists both, the refused one first.
    game.refuseOnce("jointable", "Closed for lunch");
    game.answerOnce("game:iq:activetable", "<table>elsewhere</table>");
    EXPECT_EQ(refusalOf(anna.join("party")), "Closed for lunch");
    EXPECT_EQ(anna.ask("game:iq:activetable")["query"]["table"].text, "elsewhere");
    EXPECT_EQ(refusalOf(anna.join("public")), "");
    ASSERT_THAT(game.heard("jointable"), SizeIs(2));
    EXPECT_EQ(game.heard("jointable")[0]["query"]["type"].text, "party");
    EXPECT_EQ(game.told("tableinfo").at(0)["type"].text, "public");
}

TEST_F(Lobby, SettlingWaitsForAClientThatIsSlowToReadAndToAsk) {
    int turns = 0;
    // Runs while settle waits. The client reads with little patience and answers when it finds a
    // catch-up query; on its first turn it also slips in a further request. settle has to go on
    // until that one has been heard too, which takes at least three turns.
    game.server().meanwhile([&] {
        anna.line->setPatience(1);
        if (anna.line->hear("catchup").find("catchup") == std::string::npos) return;
        anna.line->say("<iq type='error' id='catch-up'/>");
        if (++turns == 1) anna.line->say("<iq type='get' id='late'><query xmlns='yarvel:iq:relearning'/></iq>");
    });
    game.settle();
    // The callback refers to locals of this test, so it is removed before they go out of scope.
    game.server().meanwhile({});
    EXPECT_THAT(game.heard("relearning"), SizeIs(1));
    EXPECT_GE(turns, 3);
}

class DataFolder : public testing::Test {
protected:
    // options is declared further down, but members are complete before this body runs.
    DataFolder() { std::filesystem::create_directories(options.data_folder); }
    ~DataFolder() override { std::filesystem::remove_all(options.data_folder); }

    GameOptions options{.start_time = noon, .data_folder = testing::TempDir() + "practice-" + std::to_string(getpid())};
};

TEST_F(DataFolder, KeepsAccountsAndGivesBackTheStakesOfAGameThatWasCutShort) {
    Person before;
    {
        // The block ends in the middle of the second game and destroys the guest, then the game.
        // What the next Game knows of anna has to come from the folder.
        Game game(options);
        Guest anna(game, "anna");
        buy(anna, "com.quobi.power.fifty");
        game.shape({.skill = 0});
        anna.join("public");
        anna.playToTheEnd(true);
        before = anna.account();
        anna.join("public");
        anna.await("question");
        // Shows that the second game has taken its stake; without that, equal coins after the
        // restart would prove nothing.
        ASSERT_LT(anna.account().coins, before.coins);
    }
    Game game(options);
    Guest anna(game, "anna");
    EXPECT_EQ(anna.account().coins, before.coins);
    EXPECT_EQ(anna.account().level, 2);
    EXPECT_EQ(anna.account().power_ups, before.power_ups);
    EXPECT_EQ(buy(anna, "com.quobi.power.fifty")["error"].attribute("code"), "409");
}

TEST_F(DataFolder, TheQuestionAboutAGuestsWinningsIsAskedUntilItIsAnswered) {
    options.notices = true;
    const auto timesAsked = [](Guest& guest) { return guest.all("userexistence").size(); };
    {
        // Three games open the same folder in turn. The first ends with the question unanswered,
        // so the second asks again; the no given there is stored and keeps the third from asking.
        Game game(options);
        Guest bert(game, "bert", google_domain);
        EXPECT_EQ(timesAsked(bert), 1u);
    }
    {
        Game game(options);
        Guest bert(game, "bert", google_domain);
        EXPECT_EQ(timesAsked(bert), 1u);
        bert.ask("yarvel:iq:migrate", field("old_id", "anna") + field("migrate", "false"));
    }
    Game game(options);
    Guest bert(game, "bert", google_domain);
    EXPECT_EQ(timesAsked(bert), 0u);
}

TEST_F(DataFolder, ADamagedFileIsPutAsideAndReported) {
    // The text breaks off within the second account. The first one is complete and has to be
    // recovered.
    const std::string text = "<accounts><account><id>anna@quiz.test</id><coins>42</coins></account><account><id>b";
    ASSERT_TRUE(replaceFile(options.data_folder + "/accounts.xml", text));
    std::string complaint;
    // Set before the game is built and takes the options. The string is declared earlier than the
    // game and so outlives it.
    options.complain = [&](std::string_view problem) { complaint = problem; };
    Game game(options);
    EXPECT_EQ(Guest(game, "anna").account().coins, 42);
    EXPECT_THAT(complaint, HasSubstr("damaged"));
    EXPECT_EQ(readFile(options.data_folder + "/accounts.xml.damaged"), text);
}

TEST(QuestionFile, BadLinesAreNamedAndLeftOut) {
    const Questions questions(
        "Early? | a | b | c | d\n# A remark\n[Things]\r\nGood? | a | b | c | d\r\n\nShort? | a | b | c\n"
        "Twins? | a | A | c | d\nGood? | e | f | g | h\nGap? | a | | c | d\nFilm? | a | b | c | d | x.avi\n"
        "Lost? | a | b | c | d | no_such.webm\n");
    EXPECT_THAT(questions.all(), SizeIs(1));
    EXPECT_THAT(questions.problems(),
                ElementsAre(StartsWith("line 1:"), StartsWith("line 6:"), StartsWith("line 7:"), StartsWith("line 8:"),
                            StartsWith("line 9:"), StartsWith("line 10:"), "line 11: there is no no_such.webm"));
}

TEST(QuestionFile, EachWishedCategoryIsAskedAsOftenAsItHasQuestions) {
    std::string file;
    for (const auto& [category, size] : Counts{{"Art", 90}, {"Birds", 40}, {"Cats", 7}, {"Dogs", 2}, {"Else", 50}}) {
        file += "[" + category + "]\n";
        for (int number = 0; number < size; ++number) {
            file += category + std::to_string(number) + "? | a | b | c | d\n";
        }
    }
    const Questions questions(file);
    Chance chance(1);
    // Shares are equal as far as the categories reach: 15 questions from three make 5 each. Of 16,
    // Dogs can give 2, and the other 14 split into 7 and 7, which uses up Cats.
    for (const auto& expected :
         {Counts{{"Art", 5}, {"Birds", 5}, {"Cats", 5}}, {{"Art", 7}, {"Cats", 7}, {"Dogs", 2}}}) {
        QuestionWish wish{.count = total(expected)};
        for (const auto& [category, count] : expected) wish.categories.push_back(category);
        const auto drawn = questions.draw(wish, chance);
        Counts counts;
        for (const auto question : drawn) ++counts[question->category];
        EXPECT_EQ(counts, expected);
        EXPECT_THAT(std::set(drawn.begin(), drawn.end()), SizeIs(wish.count)) << "none twice";
    }
}

TEST(QuestionFile, OursIsSoundAndHasItsPicturesSoundsAndFilms) {
    const Questions questions(contentFile("questions.txt"));
    EXPECT_THAT(questions.problems(), IsEmpty());
    EXPECT_GE(questions.all().size(), 300u);
    for (const auto& question : questions.all()) {
        // Both names are optional, but one that is given has to belong to an existing file.
        for (const auto& file : {question.media, question.film}) EXPECT_TRUE(file.empty() || artFile(file)) << file;
    }
}

TEST(Catalogue, TheDesktopsStoreNamesEveryProduct) {
    const auto catalogue = readFile(TEST_DATA "/../../assets/store_catalogue.ini").value();
    // The search text runs across the line break, so the title has to follow directly on the
    // section's heading.
    for (const auto& product : products()) EXPECT_THAT(catalogue, HasSubstr("[" + product.id + "]\ntitle="));
}

}  // namespace
