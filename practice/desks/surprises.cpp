/*
 * Carries out rare events on demand. spring maps each Surprise to a push, an admin message, or a
 * change to an account, a connection or a table, mostly by calling the other desks. The two lists
 * supply captions for a page, and each Preparation also carries the function to run. Preparations
 * differ from surprises in that they take only the house and the person, and their effect shows
 * later.
 */
#include "practice/desks/surprises.h"

#include "practice/desks/notices.h"
#include "practice/desks/people.h"
#include "practice/desks/reception.h"
#include "practice/house/achievements.h"
#include "practice/house/catalogue.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

constexpr std::string_view invitation_space = "yarvel:iq:invitation";

// Builds an invitation from a robot to one of the two standing parties. Both the party and its
// host must exist, because the results are used without a check.
Xml invitationOfRobot(House& house, Hall& hall, const std::string& party_code = waiting_party_code) {
    // The comparison serves as an index: false picks friend 0 for the waiting party, true picks
    // friend 1 for the one in play. The list therefore needs at least two robots.
    const auto host = house.robots.friends()[party_code == playing_party_code];
    return hall.describeInvitation(query(invitation_space), *hall.party(party_code), *host);
}

Xml invitationToTournament(const House& house, const Account& person) {
    // Takes the first tournament of the catalogue, which must not be empty.
    const auto& tournament = tournaments().front();
    return query(invitation_space, {{"tabletype", "tournament"},
                                    {"entry_key", tournament.id},
                                    {"msg", tournament.name + " is about to begin!"},
                                    {"popup_msg", "Have a look at the tournaments?"},
                                    {"goto_url", pageFor(house, "/tournaments", person)}});
}

// Only sets a flag, which has its effect later. The house is unused, but the signature must fit
// Preparation::make.
void bookRareRounds(House&, Account& person) { person.wants_rare_rounds = true; }

// Sends an alert that opens the dialog for asking friends for energy. Without a Facebook login, there is no other way
// to open this dialog.
void bringFriendsToAsk(House& house, Account& person) {
    // The friends are sent before the alert, so that the client knows them when the alert opens
    // the dialog.
    tellFriendsWithoutAccount(house, person);
    // The fresh id keeps alerts apart when the person asks for this more than once.
    sendAdminMessage(house, person, "alert",
                     {group("alert", {{"alertid", "alert-" + house.freshId()},
                                      {"category", "INTERNAL_REF"},
                                      {"head", "Low on energy?"},
                                      {"message", "Your friends may have some."},
                                      {"buttontext", "Ask"},
                                      {"callto", "energybyinvite"}})});
}

}  // namespace

// Leaves out four values that spring can handle: FriendComesOrGoes, Inheritance, AccountTaken and
// SeatTaken. A new Surprise needs a case in spring, and an entry here only if it is to be offered.
const std::vector<SurpriseOnOffer>& surprisesOnOffer() {
    using enum Surprise;
    // Built at the first call and kept until the program ends, so callers may hold on to the
    // reference.
    static const std::vector<SurpriseOnOffer> all = {
        {Invitation, "An invitation to a party"},
        {InvitationToGameInPlay, "An invitation to a party that has begun"},
        {InvitationWithdrawn, "The invitation withdrawn"},
        {TournamentInvitation, "An invitation to a tournament"},
        {Alerts, "An alert of each kind"},
        {DailyBonus, "The daily bonus"},
        {Offer, "A special offer"},
        {Achievement, "An achievement"},
        {Banner, "A banner"},
        {Popup, "A message"},
        {StayingPopup, "A message that stays"},
        {Page, "A page"},
        {Maintenance, "Maintenance"},
        {ImportantBanner, "An important banner"},
        {RateUs, "A plea for a rating"},
        {BuyCoins, "A nudge to the store"},
        {AccountDeletion, "Account deletion"},
        {TableClosed, "The table closes"},
        {CutLine, "A cut line"},
    };
    return all;
}

const std::vector<Preparation>& preparationsOnOffer() {
    // Each entry ends with a plain function pointer, so an action cannot capture anything and has
    // to work with the house and the person it is given.
    static const std::vector<Preparation> all = {
        {"A video, an ad and a survey", "Your next public game or party begins with them.", bookRareRounds},
        {"Friends to ask for energy", "An alert in your inbox leads to them.", bringFriendsToAsk},
    };
    return all;
}

void spring(Surprise surprise, House& house, Hall& hall, Account& person) {
    using enum Surprise;
    // There is no default, so that a compiler with switch warnings can point out a Surprise
    // without a case.
    switch (surprise) {
        case Invitation:
            return house.post.push(person, invitationOfRobot(house, hall));
        case InvitationToGameInPlay:
            return house.post.push(person, invitationOfRobot(house, hall, playing_party_code));
        case InvitationWithdrawn:
            // A withdrawal is the same invitation with "destroy" added. It uses the same default
            // party code as the plain Invitation, so it refers to the same party.
            return house.post.push(person, invitationOfRobot(house, hall).add({group("destroy")}));
        case TournamentInvitation:
            return house.post.push(person, invitationToTournament(house, person));
        case Alerts:
            return sendAlerts(house, person);
        case DailyBonus:
            return payDailyBonus(house, person);
        case Offer:
            return sendOffer(house, person);
        case Achievement:
            return unlockNextAchievement(house, person);
        case Banner:
            return sendBanner(house, person, "Fresh questions have arrived!");
        case Popup:
            // The timeout is the difference between this message and StayingPopup, which is of the
            // same kind but leaves the field out.
            return sendAdminMessage(house, person, "server_popup",
                                    {{"message", "The owl says hello."}, {"notification_timeout", 4}});
        case StayingPopup:
            return sendAdminMessage(house, person, "server_popup", {{"message", "The owl is thinking."}});
        case Page:
            return sendAdminMessage(house, person, "internalweb", {{"url", house.address("/faq")}});
        case Maintenance:
            return sendAdminMessage(house, person, "maintainence", {{"message", "The owl sweeps the floor tonight."}});
        case ImportantBanner:
            return sendAdminMessage(house, person, "important", {{"message", "One hour left until the feast!"}});
        case RateUs:
            return sendAdminMessage(house, person, "rate_us", {{"url", house.address("/help")}});
        case BuyCoins:
            return sendAdminMessage(house, person, "buy_chips", {{"message", "Fancy a few more coins?"}});
        case FriendComesOrGoes:
            return letFriendComeOrGo(house, person);
        case AccountDeletion:
            // The deletion is scheduled before the reminder, just as welcome sends a reminder only
            // if a due time is set.
            scheduleDeletion(house, person);
            return remindOfDeletion(house, person);
        case TableClosed:
            // Nothing happens if the person sits at no table. If there is a table, the person must
            // have a seat at it, because the result of seatOf is used without a check.
            if (const auto table = hall.tableOf(person)) {
                table->dismiss(*table->seatOf(person), "This table has closed.");
            }
            return;
        case CutLine:
            return house.post.cut(person);
        case Inheritance:
            // Has no effect unless the account is new and from Google. Otherwise it also marks the
            // account as asked, so that welcome repeats the offer at later logins even without
            // notices.
            return offerInheritance(house, person);
        case AccountTaken:
            return house.post.oust(person);
        case SeatTaken:
            if (const auto table = hall.tableOf(person)) {
                // The message goes out while the person still has the seat, and the table is left
                // only afterwards.
                house.post.push(person, query("yarvel:iq:updateseat", {{"leave", person.id}}), table->id());
                table->leave(*table->seatOf(person), Table::Leaving::Quietly);
            }
            return;
    }
}

}  // namespace practice
