/*
 * Answers requests for the configuration, the server time and the takeover of a guest account, and
 * pushes the data that a client needs after its login. Requests come in through the handlers that
 * routeReception binds, while welcome is called directly and pushes without being asked. The offer
 * and the takeover depend on the same test in mayInherit. An answer to migrate that is not refused
 * clears is_new, and from then on neither does anything more for that account.
 */
#include "practice/desks/reception.h"

#include "practice/desks/notices.h"
#include "practice/desks/people.h"
#include "practice/desks/shop.h"
#include "practice/text.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

constexpr const char* chat_phrases[] = {"Hello!",     "Good luck!",      "Ready when you are.", "One more game?",
                                        "Well done!", "That was close!", "Thanks, bye!"};

// The map is built anew for each request, because the energy capacity and the page addresses
// depend on the person, and the fingerprints on the current texts.
std::map<std::string, std::string> settings(const House& house, const Account& person) {
    return {
        {"max_energy", std::to_string(person.energyCapacity())},
        {"public_energy", std::to_string(public_game_energy)},
        {"party_energy", "0"},
        {"minimumbid", "The three categories with\nthe most coins are played."},
        {"power_up_store_message", "A little help goes a long way"},
        {"tapjoyenabledcoin", "true"},
        {"tapjoyenabledenergy", "true"},
        {"facebook_reward_money", std::to_string(capacity_for_a_login)},
        {"energy_by_invite", "true"},
        {"show_relearning_button", "true"},
        {"enable_tournament", "true"},
        {"tournament_url", pageFor(house, "/tournaments", person)},
        {"show_tournament_promo_button", "true"},
        {"tournament_promo_button_goto_url", pageFor(house, "/surprises", person)},
        {"tournament_promo_button_image_url", house.artAddress("button_surprises.png")},
        {"interestingfact", house.address("/facts.txt")},
        {"interestingfactfilehash", fingerprint(facts())},
        {"legend", house.address("/legends.txt")},
        {"legendfilehash", fingerprint(legends(house))},
        {"faqurl", house.address("/faq")},
        {"tutorialurl", house.address("/help")},
        {"help_support", house.address("/support")},
        {"conditionsurl", house.address("/terms")},
        {"tncurl", house.address("/terms")},
        {"support_email", "help@quiz.example"},
        {"sharevia_url", house.address("/help?")},
        {"sharevia_home_subject", "Yarvel Quiz"},
        {"sharevia_home_text", "Do you know more than I do? Prove it!"},
        {"sharevia_party_subject", "Join my quiz party"},
        {"sharevia_party_text", "Come to my quiz party!"},
        {"sharevia_result_subject", "My quiz result"},
        {"sharevia_result_text", "Can you beat this?"},
    };
}

void tellConfig(const House& house, const Request& request) {
    // Works on a copy of the options. merge takes over only the keys that the copy lacks, so an
    // option beats the default of the same name: if the options set "enable_tournament" to
    // "false", the "true" from settings is dropped.
    auto fields = house.options.config;
    fields.merge(settings(house, request.person()));
    auto reply = request.reply({
        group("rewarded_video",
              {{"enable", true}, {"channel", "admob"}, {"appid", "practice"}, {"unitid", "practice"}}),
        group("tournaments_button_image_list", {{"tournaments_button_url", house.artAddress("button_tournament.png")}}),
    });
    for (const auto& [name, text] : fields) {
        // An empty text removes a field. An option can thus suppress a default, because the empty
        // option wins the merge and is then skipped here.
        if (!text.empty()) reply.add({{name, text}});
    }
    // These fields all bear the same name, so they cannot be part of the map, which holds one text
    // per key.
    for (const auto phrase : chat_phrases) reply.add({{"pdm", phrase}});
    for (const auto& id : request.person().tournaments) {
        reply.add({describeTournamentMedia(group("tournaments_enrolled", {{"tid", id}}), house, id)});
    }
    request.answer(reply);
}

void tellTime(const House& house, const Request& request) {
    request.grant({{"server_time", wholeSeconds(house.agenda.now())}, {"client_time", request.text("client_time")}});
}

// Shared by welcome and migrate, since both leave the client with an outdated or empty picture of
// what the person owns.
void tellBelongings(House& house, Account& person) {
    house.tellMoney(person);
    tellProductPictures(house, person);
    tellEnergyItems(house, person);
    house.tellPowerUps(person);
}

bool mayInherit(const Account& person) { return person.is_new && person.isFromGoogle(); }

void migrate(House& house, const Request& request) {
    auto& person = request.person();
    // This also refuses a second takeover, because the first one has cleared is_new.
    if (!mayInherit(person)) return request.refuseWithCode(400, "Only a new account can take over from a guest.");
    if (request.text("migrate") == "true") {
        const auto guest = house.accounts.findUser(request.text("old_id"));
        // Both refusals return before is_new is cleared, so a person who names a wrong guest can
        // try again.
        if (!guest || guest->isRobot() || guest->isFromGoogle()) {
            return request.refuseWithCode(400, "There is no such guest.");
        }
        // A guest without a photo has a portrait that depends on the JID. Save this portrait as the photo, so that the
        // new account keeps it.
        guest->photo = photoOf(*guest);
        // The pushes below must follow this call, because they describe the account as it is after
        // the takeover.
        house.accounts.handOver(*guest, person);
        tellContacts(house, person);  // The contacts contain the person's new name.
        tellBelongings(house, person);
    }
    // Also reached when the person declines: whatever "migrate" says other than "true" counts as a
    // no. The decision is final, since mayInherit is false from here on.
    person.is_new = false;
    request.grant();
}

}  // namespace

void routeReception(House& house, Routes& routes) {
    // bind_front would store a copy of the house. With std::ref it stores a reference, so the
    // house must outlive the routes.
    routes["game:iq:getgameconfig"] = std::bind_front(tellConfig, std::ref(house));
    routes["game:iq:getgameservertime"] = std::bind_front(tellTime, std::ref(house));
    routes["yarvel:iq:migrate"] = std::bind_front(migrate, std::ref(house));
}

void welcome(House& house, Account& person) {
    // Comes first, so that all pushes below describe the fresh account. A deletion_due of 0 means
    // that no deletion is planned. With a due time of 500, a login at 500 starts afresh, while one
    // at 499 leads to the reminder at the end.
    if (person.deletion_due != 0 && person.deletion_due <= house.agenda.now()) house.accounts.startAfresh(person);
    tellContacts(house, person);
    tellBelongings(house, person);
    // Even without notices, an account that has been asked once is asked again at each login until
    // it decides.
    if (house.options.notices || person.is_asked_to_inherit) offerInheritance(house, person);
    if (house.options.notices) sendInbox(house, person);
    if (person.deletion_due != 0) remindOfDeletion(house, person);
}

// Sends the offer to the owner of every new Google account, because only the client knows whether the person has played
// as a guest, and with which guest account.
void offerInheritance(House& house, Account& person) {
    // Returning here leaves is_asked_to_inherit as it was, so accounts that cannot inherit are not
    // marked.
    if (!mayInherit(person)) return;
    person.is_asked_to_inherit = true;
    house.post.push(person, query("yarvel:iq:userexistence",
                                  {{"message", "Bring along the coins and all else that you had as a guest?"}}));
}

}  // namespace practice
