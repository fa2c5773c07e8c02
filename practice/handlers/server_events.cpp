/*
 * Sends one chosen event to one person, so that rare messages can be seen on demand. One menu
 * pairs event values with captions, and triggerServerEvent maps each value to an action; the other
 * menu carries its actions itself, as function pointers. Some events are built here from robots,
 * parties and tournaments, and others are handed to the modules that normally send them. Nothing
 * here checks whether the event fits the person's situation, except that the two table events do
 * nothing for a person without a table.
 */
#include "practice/handlers/server_events.h"

#include "practice/handlers/login.h"
#include "practice/handlers/notifications.h"
#include "practice/handlers/players.h"
#include "practice/state/achievements.h"
#include "practice/state/catalogue.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

// Party and tournament invitations share this namespace; a tournament invitation also sets
// "tabletype".
constexpr std::string_view invitation_space = "yarvel:iq:invitation";

// The comparison serves as an index: false gives robot friend 0 for the waiting party, true gives
// friend 1 for the running one. So there must be at least two robot friends, and the party with
// the given code must exist, because the result of the search is dereferenced.
Xml makeRobotInvitation(ServerState& state, TableRegistry& tables, const std::string& party_code = waiting_party_code) {
    const auto host = state.robots.friends()[party_code == playing_party_code];
    return tables.describeInvitation(makeQuery(invitation_space), *tables.findParty(party_code), *host);
}

// Uses the first tournament of the catalogue, which must therefore not be empty.
Xml makeTournamentInvitation(const ServerState& state, const Account& person) {
    const auto& tournament = tournaments().front();
    return makeQuery(invitation_space, {{"tabletype", "tournament"},
                                        {"entry_key", tournament.id},
                                        {"msg", tournament.name + " is about to begin!"},
                                        {"popup_msg", "Have a look at the tournaments?"},
                                        {"goto_url", pageUrl(state, "/tournaments", person)}});
}

// Only sets a flag and sends nothing. The unused state parameter is there because the function
// must fit the pointer type of FutureEventMenuItem::prepare.
void requestExtraRounds(ServerState&, Account& person) { person.wants_extra_rounds = true; }

// Sends a list of friends, and an alert that opens the dialog for asking them for energy. The game's own buttons open
// this dialog only after a Facebook login.
void sendFriendsWithEnergyAlert(ServerState& state, Account& person) {
    // The list goes out first, so that it precedes the alert that leads to the dialog.
    sendFriendsWithoutAccount(state, person);
    // The created id at the end keeps the alerts apart if the person asks for several.
    sendAdminMessage(state, person, "alert",
                     {makeElement("alert", {{"alertid", "alert-" + state.createId()},
                                            {"category", "INTERNAL_REF"},
                                            {"head", "Low on energy?"},
                                            {"message", "Your friends may have some."},
                                            {"buttontext", "Ask"},
                                            {"callto", "energybyinvite"}})});
}

}  // namespace

// Leaves out FriendPresenceChange, GuestMigrationOffer, LoginElsewhere and RemovalFromTable, which
// triggerServerEvent handles all the same. The list is built at the first call and lives until the
// program ends, so callers may keep the reference.
const std::vector<EventMenuItem>& eventMenu() {
    using enum ServerEvent;
    static const std::vector<EventMenuItem> all = {
        {Invitation, "An invitation to a party"},
        {InvitationToRunningGame, "An invitation to a party that has begun"},
        {InvitationWithdrawn, "The invitation withdrawn"},
        {TournamentInvitation, "An invitation to a tournament"},
        {Alerts, "An alert of each kind"},
        {DailyBonus, "The daily bonus"},
        {SpecialOffer, "A special offer"},
        {Achievement, "An achievement"},
        {Banner, "A banner"},
        {Popup, "A message"},
        {PersistentPopup, "A message that stays"},
        {WebPage, "A page"},
        {Maintenance, "Maintenance"},
        {ImportantBanner, "An important banner"},
        {RateUs, "A plea for a rating"},
        {BuyCoins, "A nudge to the store"},
        {AccountDeletion, "Account deletion"},
        {TableClosed, "The table closes"},
        {ConnectionLost, "A lost connection"},
    };
    return all;
}

// Each entry holds the function that prepares its event, so a new entry needs no ServerEvent value
// and no case in triggerServerEvent.
const std::vector<FutureEventMenuItem>& futureEventMenu() {
    static const std::vector<FutureEventMenuItem> all = {
        {"A video, an ad and a survey", "Your next public game or party begins with them.", requestExtraRounds},
        {"Friends to ask for energy", "An alert in your inbox leads to them.", sendFriendsWithEnergyAlert},
    };
    return all;
}

// Every case returns, and there is no default. A new enumerator without a case would compile and
// silently do nothing, though compilers can warn about it. The calls after "return" must
// themselves return void.
void triggerServerEvent(ServerEvent event, ServerState& state, TableRegistry& tables, Account& person) {
    using enum ServerEvent;
    switch (event) {
        case Invitation:
            return state.connections.push(person, makeRobotInvitation(state, tables));
        case InvitationToRunningGame:
            return state.connections.push(person, makeRobotInvitation(state, tables, playing_party_code));
        case InvitationWithdrawn:
            // Repeats the invitation of the Invitation case, with the same party and host, and
            // marks it as destroyed.
            return state.connections.push(person, makeRobotInvitation(state, tables).addMarkup("<destroy/>"));
        case TournamentInvitation:
            return state.connections.push(person, makeTournamentInvitation(state, person));
        case Alerts:
            return sendAlerts(state, person);
        case DailyBonus:
            return payDailyBonus(state, person);
        case SpecialOffer:
            return sendSpecialOffer(state, person);
        case Achievement:
            return unlockNextAchievement(state, person);
        case Banner:
            return sendBanner(state, person, "Fresh questions have arrived!");
        case Popup:
            // The timeout is what sets this message apart from PersistentPopup, which sends the
            // same type without one and therefore stays.
            return sendAdminMessage(state, person, "server_popup",
                                    {{"message", "The owl says hello."}, {"notification_timeout", 4}});
        case PersistentPopup:
            return sendAdminMessage(state, person, "server_popup", {{"message", "The owl is thinking."}});
        case WebPage:
            return sendAdminMessage(state, person, "internalweb", {{"url", state.url("/faq")}});
        case Maintenance:
            return sendAdminMessage(state, person, "maintainence", {{"message", "The owl sweeps the floor tonight."}});
        case ImportantBanner:
            return sendAdminMessage(state, person, "important", {{"message", "One hour left until the feast!"}});
        case RateUs:
            return sendAdminMessage(state, person, "rate_us", {{"url", state.url("/help")}});
        case BuyCoins:
            return sendAdminMessage(state, person, "buy_chips", {{"message", "Fancy a few more coins?"}});
        case FriendPresenceChange:
            return toggleFriendPresence(state, person);
        case AccountDeletion:
            // The deletion is scheduled before the reminder about it goes out.
            scheduleAccountDeletion(state, person);
            return sendDeletionReminder(state, person);
        case TableClosed:
            // Without a table there is nothing to close. With one, the code relies on the person
            // having a seat there, because the result of seatOf is dereferenced.
            if (const auto table = tables.tableOf(person)) {
                table->removePlayer(*table->seatOf(person), "This table has closed.");
            }
            return;
        case ConnectionLost:
            return state.connections.disconnect(person);
        case GuestMigrationOffer:
            return offerGuestMigration(state, person);
        case LoginElsewhere:
            return state.connections.endStreamWithConflictError(person);
        case RemovalFromTable:
            if (const auto table = tables.tableOf(person)) {
                // The person is told about the removal while the seat is still theirs; only then
                // is it freed, in the mode that records no result. TableClosed instead leaves the
                // whole removal to the table and passes a text.
                state.connections.push(person, makeQuery("yarvel:iq:updateseat", {{"leave", person.id}}), table->id());
                table->freeSeat(*table->seatOf(person), Table::LeaveMode::WithoutResult);
            }
            return;
    }
}

}  // namespace practice
