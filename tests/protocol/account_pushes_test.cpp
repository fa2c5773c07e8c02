/*
 * Feeds pushes about accounts, invitations, messages, tournaments and the store to their listener
 * tasks and checks the fields that come out. Most tests fill each element with its own name as
 * text, so that the joined fields must give back the list of names and a field read from the wrong
 * element shows up as a wrong word. `receivePush` hands the XML to a new task and returns the
 * parsed result. Special cases such as repeated, empty, missing or oversized values are added by
 * hand to the same pushes.
 */
#include "protocol/account/account_pushes.h"
#include "engine/device/device_clock.h"
#include "message_test.h"
#include "protocol/account/admin_message_pushes.h"
#include "protocol/account/analytics_pushes.h"
#include "protocol/game/tournament_pushes.h"
#include "protocol/social/challenge_pushes.h"
#include "protocol/spare/tournament_listener_task.h"
#include "protocol/store/inventory_pushes.h"
#include "protocol/store/store_pushes.h"

namespace {

using AccountPushParsing = MessageTest;

TEST_F(AccountPushParsing, ReadsCoinBalancesAndItemInventories) {
    // The order of the names has to match the order of the fields in `joinFields` below, since the
    // two are compared as one string.
    const std::string texts = "money message level energy xp ticketcost trophy has_unlimited_energy";
    const auto money =
        receivePush(new game_tasks::PlayerUpdateMoneyListenerTask,
                    "<query xmlns='yarvel:iq:updatemoney'>" + makeElements(texts) + "<money>2</money></query>");
    EXPECT_EQ(joinFields(money->money, money->message, money->level, money->energy, money->xp, money->ticketcost,
                         money->trophy, money->has_unlimited_energy),
              texts);

    const auto energies =
        receivePush(new game_tasks::EnergyInventoryListenerTask, "<query xmlns='yarvel:iq:energyupdate'><energy>" +
                                                                     makeElements("name amount energyonconsume url") +
                                                                     "</energy><energy/></query>");
    // The empty `<energy/>` still counts as an entry, so the list keeps one entry per element,
    // with or without content. The power-ups below follow the same rule.
    ASSERT_EQ(energies->energies.size(), 2);
    const EnergyStruct& energy = energies->energies[0];
    EXPECT_EQ(joinFields(energy.name, energy.amount, energy.energyonconsume, energy.url),
              "name amount energyonconsume url");

    const auto power_ups =
        receivePush(new game_tasks::PowerUpInventoryListenerTask, "<query xmlns='yarvel:iq:powerupupdate'><powerup>" +
                                                                      makeElements("name amount poweruponconsume url") +
                                                                      "</powerup><powerup/></query>");
    ASSERT_EQ(power_ups->powerups.size(), 2);
    const PowerUpStruct& power_up = power_ups->powerups[0];
    EXPECT_EQ(joinFields(power_up.name, power_up.amount, power_up.poweruponconsume, power_up.url),
              "name amount poweruponconsume url");

    const auto offers = receivePush(new game_tasks::PowerUpListenerTask,
                                    "<query xmlns='yarvel:iq:powerlist'><powerup><id>50-50</id></powerup></query>");
    ASSERT_EQ(offers->powerUps.size(), 1);
    EXPECT_EQ(offers->powerUps[0].id, "50-50");
}

TEST_F(AccountPushParsing, ReadsUnlockedAchievements) {
    const std::string texts = "name title money xp gpgid id url";
    const auto achievement =
        receivePush(new game_tasks::AchievementListener,
                    "<query xmlns='yarvel:iq:broadcast:achivement'>" + makeElements(texts + " lock") + "</query>");
    EXPECT_EQ(joinFields(achievement->name, achievement->title, achievement->money, achievement->xp, achievement->gpgid,
                         achievement->id, achievement->url),
              texts);
    // The push does contain a `lock` element with the text "lock", yet the field stays empty. This
    // element is therefore left out of `texts` and added only to the XML.
    EXPECT_EQ(achievement->lock, "");
}

TEST_F(AccountPushParsing, ReadsSpecialOffersAndProductPictureUrls) {
    const auto paywall =
        receivePush(new game_tasks::PaywallReceivedListenerTask,
                    "<query xmlns='quobi:game:paywallinfo'>" + makeElements("header_message1 header_message2 sku") +
                        "<sku_list><sku>a</sku><sku>b</sku></sku_list></query>");
    EXPECT_EQ(joinFields(paywall->header_message1, paywall->header_message2), "header_message1 header_message2");
    // The push also has a `sku` element directly under the query. Its text must not get into the
    // list, which takes only the entries inside `sku_list`.
    EXPECT_EQ(paywall->sku_list, (std::vector<std::string>{"a", "b"}));

    const auto urls = receivePush(new game_tasks::ProductIdUrlListenenerTask,
                                  "<query xmlns='game:iq:producturls'><product>" + makeElements("productid url") +
                                      "</product><product><url>2</url></product></query>");
    ASSERT_EQ(urls->products.size(), 2);
    EXPECT_EQ(joinFields(urls->products[0].productid, urls->products[0].url), "productid url");
    // The second product has no `productid`. Joining both fields gives just "2", so the missing
    // one is empty and nothing is carried over from the product before it.
    EXPECT_EQ(urls->products[1].productid + urls->products[1].url, "2");
}

TEST_F(AccountPushParsing, ReadsAnalyticsParameters) {
    const std::string texts = "level chips is_paid_user is_first_time_login keys_ini_url events_ini_url";
    const auto parameters =
        receivePush(new talk_common::AnalyticsParameterTask,
                    "<query xmlns='game:iq:analyticsparameters'>" + makeElements(texts) + "</query>");
    // Even `level`, `chips` and the two flags come back as the words that were sent, so these
    // values are kept as texts and not converted to numbers or booleans.
    EXPECT_EQ(joinFields(parameters->level, parameters->chips, parameters->is_paid_user,
                         parameters->is_first_time_login, parameters->keys_ini_url, parameters->events_ini_url),
              texts);
}

TEST_F(AccountPushParsing, ReadsGameInvitationsAndTheRepliesOfFriends) {
    const std::string texts =
        "table_id sender sendername msg tabletype ticketcost goto_url popup_msg entry_key table_invite_password "
        "table_owner";
    // Wraps the given children in an invitation, so that the flag can be tested with and without
    // its element.
    const auto invite = [this](const std::string& children) {
        return receivePush(new game_tasks::GameChallengeListenerTask,
                           "<query xmlns='yarvel:iq:invitation'>" + children + "</query>");
    };
    const auto invitation = invite(makeElements(texts));
    EXPECT_EQ(joinFields(invitation->tableId, invitation->sender, invitation->senderName, invitation->message,
                         invitation->tableType, invitation->ticketCost, invitation->gotoUrl, invitation->popupMessage,
                         invitation->entryKey, invitation->tablePassword, invitation->tableOwner),
              texts);
    EXPECT_FALSE(invitation->destroy);
    // The presence of the element sets the flag and its text is ignored, so even "false" turns it
    // on. The invitation above has no such element and leaves it off.
    EXPECT_TRUE(invite("<destroy>false</destroy>")->destroy);

    const auto response = receivePush(
        new game_tasks::InvitationReplyListenerTask,
        "<query xmlns='yarvel:iq:broadcast:invitationreply'>" + makeElements("playerid invitation_reply") + "</query>");
    // The reply is also kept as the text that was sent, whatever the word is.
    EXPECT_EQ(joinFields(response->playerId, response->reply), "playerid invitation_reply");
}

TEST_F(AccountPushParsing, ReadsAdminMessagesWithBonusesAndAlerts) {
    const std::string texts = "type heading subheading url positivebtn negativebtn message offer action_url";
    const std::string alert_texts =
        "head message category imageurl buttontext buttonimage button2text button2image energyup callto alertid "
        "senderID";
    const auto message = receivePush(
        new game_tasks::YarvelAdminMessageListenerTask,
        "<query xmlns='quobi:game:adminmessage'>" + makeElements(texts) +
            "<today>3</today><notification_timeout>15s</notification_timeout><time_left>5000000000</time_left>"
            "<loyalty_bonus><day>3</day><amount>30</amount></loyalty_bonus>"
            "<loyalty_bonus><day>1</day><amount>5000000000</amount></loyalty_bonus>"
            "<loyalty_bonus><day>3</day><amount>99</amount></loyalty_bonus><alert>" +
            makeElements(alert_texts + " type") +
            "<buttoncolor>10::30:</buttoncolor><buttoncolor>1</buttoncolor></alert><alert><button2color/></"
            "alert></query>");
    EXPECT_EQ(
        joinFields(message->type, message->heading, message->subheading, message->url, message->positiveButtonText,
                   message->negativeButtonText, message->message, message->offer, message->actionUrl),
        texts);
    // The unit after "15s" is dropped, which leaves 15. The remaining time of 5000000000 does not
    // fit into 32 bits, so this field has to be wider.
    EXPECT_EQ(joinFields(message->today, message->notificationTimeoutSeconds, message->timeLeft), "3 15 5000000000");
    // The bonuses arrive for the days 3, 1 and 3 again. The map sorts them by day, and the first
    // entry of a day wins, so day 3 keeps 30 and the later 99 is ignored.
    EXPECT_EQ(message->loyaltyBonus, (std::map<int, std::int64_t>{{1, 5'000'000'000}, {3, 30}}));

    ASSERT_EQ(message->alerts.size(), 2);
    const AlertStruct& alert = message->alerts[0];
    EXPECT_EQ(
        joinFields(alert.head, alert.message, alert.category, alert.imageurl, alert.buttontext, alert.buttonimage,
                   alert.button2text, alert.button2image, alert.energyup, alert.callto, alert.alertid, alert.senderID),
        alert_texts);
    using Texts = std::vector<std::string>;
    // The text "10::30:" is split at each colon and empty parts are kept, so the gap in the middle
    // and the end after the last colon each give an empty text. The second `buttoncolor` element,
    // with the text 1, is ignored.
    EXPECT_EQ(alert.buttoncolor, (Texts{"10", "", "30", ""}));
    EXPECT_EQ(alert.button2color, Texts{});
    // An empty element gives a list with one empty text, while a missing element, as in the first
    // alert, gives an empty list. Code that reads the colors has to tell these two apart.
    EXPECT_EQ(message->alerts[1].button2color, Texts{""});

    // The conversion renames `type` to `kind` and moves `today` into the bonus structure, next to
    // the daily amounts.
    const YarvelAdminMessageStruct info = MakeAdminMessage(*message);
    EXPECT_EQ(joinFields(info.message, info.kind, info.url, info.notificationTimeoutSeconds), "message type url 15");
    EXPECT_EQ(info.loyaltyBonus.today, 3);
    ASSERT_EQ(info.loyaltyBonus.dailyBonuses.size(), 2);
    // The amounts follow the order of the days but not their numbers: index 0 holds day 1 and
    // index 1 holds day 3, as there is no bonus for day 2. An index can therefore not be used as a
    // day.
    EXPECT_EQ(info.loyaltyBonus.dailyBonuses[0].amount, 5'000'000'000);
    EXPECT_EQ(info.loyaltyBonus.dailyBonuses[1].amount, 30);
    ASSERT_EQ(info.alerts.size(), 2);
    EXPECT_EQ(info.alerts[0].alertid, "alertid");
}

TEST_F(AccountPushParsing, ReadsTheDeadlineOfAnAccountDeletion) {
    // Fixes the time at 1000 while the pushes are received, which makes the time of arrival and
    // the deadlines below predictable.
    const engine::TestClock clock(1000);
    const auto notify = [this](const std::string& children) {
        return receivePush(new game_tasks::AccountDeleteRequestedListenerTask,
                           "<query xmlns='rbz:iq:accountdeletion'>" + children + "</query>");
    };
    const auto notice = notify(makeElements("message heading") + "<time>86400.5</time><button2>" +
                               makeElements("buttontext actionlink") + "</button2><button2/>");
    // The element `time` holds seconds from the arrival, fractions included, so the deadline is
    // 1000 + 86400.5 = 87400.5.
    EXPECT_EQ(joinFields(notice->message2, notice->heading2, notice->received_at, notice->deadline),
              "message heading 1000 87400.5");
    // As with the inventories, the empty second `button2` becomes an entry of its own.
    ASSERT_EQ(notice->button2.size(), 2);
    EXPECT_EQ(joinFields(notice->button2[0].buttontext, notice->button2[0].actionlink), "buttontext actionlink");

    // Without a `time` element the deadline is 0, which differs from a deadline that has just been
    // reached. An element that is empty, not a number or infinite counts as 0 seconds and gives
    // the arrival time of 1000. A leading space, a plus sign and a trailing unit are accepted, so
    // " +1.5 s" gives 1001.5.
    const std::pair<const char*, double> deadlines[] = {
        {"", 0},
        {"<time/>", 1000},
        {"<time>soon</time>", 1000},
        {"<time>inf</time>", 1000},
        {"<time> +1.5 s</time>", 1001.5},
    };
    // Each text is printed on failure, because the cases share one line.
    for (const auto& [time, deadline] : deadlines) EXPECT_EQ(notify(time)->deadline, deadline) << time;
}

TEST_F(AccountPushParsing, ReadsTheOfferToMigrateAGuestAccount) {
    const auto offer =
        receivePush(new game_tasks::AskForUserExistencenceListenerTask,
                    "<query xmlns='yarvel:iq:userexistence'>" + makeElements("message info") + "</query>");
    // Both fields are plain texts and keep the names of their elements.
    EXPECT_EQ(joinFields(offer->message, offer->info), "message info");
}

TEST_F(AccountPushParsing, ReadsTournamentRegistrationsAndEvents) {
    const std::string texts = "reply tour_id redirection_url media_link ttl";
    const auto paid = receivePush(new game_tasks::RegisteredTournamentListenerTask,
                                  "<query xmlns='yarvel:iq:paidregistration'>" + makeElements(texts) + "</query>");
    // `ttl` is read as a text too, so its word comes back unchanged.
    EXPECT_EQ(joinFields(paid->reply, paid->tour_id, paid->redirection_url, paid->media_link, paid->ttl), texts);

    const std::string event_texts = "eventid eventurl eventthumb eventbg error";
    const auto event = receivePush(new game_tasks::TournamentListenerTask,
                                   "<query xmlns='yarvel:iq:get:eventinfo'>" + makeElements(event_texts) + "</query>");
    // The fields have longer names than their elements, for example `eventThumbnailUrl` for
    // `eventthumb`. The error is read in the same pass as the event, so one result can hold both.
    EXPECT_EQ(
        joinFields(event->eventId, event->eventUrl, event->eventThumbnailUrl, event->eventBackgroundUrl, event->error),
        event_texts);
}

}  // namespace
