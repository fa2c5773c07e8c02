/*
 * Decides whether a client may log in, pushes the first data after a login, and answers requests
 * for the configuration, the time and the takeover of a guest's account. handleLogin accepts or
 * refuses, and sendLoginData then pushes contacts, possessions and open notices. The migration
 * takes two steps: offerGuestMigration pushes a question, and the answer comes back later as a
 * separate request to handleMigration. Both steps depend on the account's
 * is_migration_decision_pending, which is cleared once the answer has been carried out or was a
 * no.
 */
#include "practice/handlers/login.h"

#include "practice/client_connection.h"
#include "practice/handlers/notifications.h"
#include "practice/handlers/players.h"
#include "practice/handlers/shop.h"
#include "practice/text.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

constexpr const char* chat_phrases[] = {"Hello!",     "Good luck!",      "Ready when you are.", "One more game?",
                                        "Well done!", "That was close!", "Thanks, bye!"};

// Builds the default fields anew for each request, because some depend on the person and the two
// hashes must follow their texts.
std::map<std::string, std::string> gameConfig(const ServerState& state, const Account& person) {
    return {
        {"max_energy", std::to_string(person.energyCapacity())},
        {"public_energy", std::to_string(public_game_energy_cost)},
        {"party_energy", "0"},
        {"minimumbid", "The three categories with\nthe most coins are played."},
        {"power_up_store_message", "A little help goes a long way"},
        {"tapjoyenabledcoin", "true"},
        {"tapjoyenabledenergy", "true"},
        {"facebook_reward_money", std::to_string(google_energy_bonus)},
        {"energy_by_invite", "true"},
        {"show_relearning_button", "true"},
        {"enable_tournament", "true"},
        {"tournament_url", pageUrl(state, "/tournaments", person)},
        {"show_tournament_promo_button", "true"},
        {"tournament_promo_button_goto_url", pageUrl(state, "/surprises", person)},
        {"tournament_promo_button_image_url", state.artUrl("button_surprises.png")},
        {"interestingfact", state.url("/facts.txt")},
        {"interestingfactfilehash", fingerprint(factsText())},
        {"legend", state.url("/legends.txt")},
        {"legendfilehash", fingerprint(legendsText(state))},
        {"faqurl", state.url("/faq")},
        {"tutorialurl", state.url("/help")},
        {"help_support", state.url("/support")},
        {"conditionsurl", state.url("/terms")},
        {"tncurl", state.url("/terms")},
        {"support_email", "help@quiz.example"},
        {"sharevia_url", state.url("/help?")},
        {"sharevia_home_subject", "Yarvel Quiz"},
        {"sharevia_home_text", "Do you know more than I do? Prove it!"},
        {"sharevia_party_subject", "Join my quiz party"},
        {"sharevia_party_text", "Come to my quiz party!"},
        {"sharevia_result_subject", "My quiz result"},
        {"sharevia_result_text", "Can you beat this?"},
    };
}

void sendGameConfig(const ServerState& state, const Request& request) {
    auto fields = state.options.config;
    // merge moves over just the names that fields lacks, so a value from the options wins over the
    // default. An option with an empty text wins too, and the loop below then drops it, which
    // leaves the field out of the reply.
    fields.merge(gameConfig(state, request.person()));
    auto reply = request.reply({
        makeElement("rewarded_video",
                    {{"enable", true}, {"channel", "admob"}, {"appid", "practice"}, {"unitid", "practice"}}),
        makeElement("tournaments_button_image_list",
                    {{"tournaments_button_url", state.artUrl("button_tournament.png")}}),
    });
    for (const auto& [name, text] : fields) {
        if (!text.empty()) reply.add({{name, text}});
    }
    // The phrases share one name, so they cannot go into the map, which holds a single text for
    // each name.
    for (const auto phrase : chat_phrases) reply.add({{"pdm", phrase}});
    for (const auto& id : request.person().registered_tournament_ids) {
        reply.add({describeTournamentMedia(makeElement("tournaments_enrolled", {{"tid", id}}), state, id)});
    }
    request.answer(reply);
}

void sendServerTime(const ServerState& state, const Request& request) {
    request.accept(
        {{"server_time", wholeSeconds(state.scheduler.now())}, {"client_time", request.text("client_time")}});
}

void sendPossessions(ServerState& state, Account& person) {
    state.sendCoinsEnergyAndLevel(person);
    sendProductPictureUrls(state, person);
    sendEnergyItems(state, person);
    state.sendPowerUps(person);
}

// Checked before the offer and again when the answer arrives, because the request can come without
// an offer or after the decision.
bool canMigrateGuest(const Account& person) { return person.is_migration_decision_pending && person.isGoogleAccount(); }

void handleMigration(ServerState& state, const Request& request) {
    auto& person = request.person();
    if (!canMigrateGuest(person))
        return request.refuseWithErrorCode(400, "Only a new account can take over from a guest.");
    // Any text other than "true" counts as a no: nothing is moved, but the decision is final all
    // the same.
    if (request.text("migrate") == "true") {
        const auto guest = state.accounts.findByUserName(request.text("old_id"));
        // This refusal leaves the decision pending, so the client can try again with another
        // guest.
        if (!guest || guest->isRobot() || guest->isGoogleAccount()) {
            return request.refuseWithErrorCode(400, "There is no such guest.");
        }
        // A guest without a photo has a portrait that depends on the JID. Save this portrait as the photo, so that the
        // new account keeps it.
        guest->photo = photoAsBase64(*guest);
        state.accounts.migrateGuest(*guest, person);
        sendContacts(state, person);  // The contacts contain the person's new name.
        sendPossessions(state, person);
    }
    person.is_migration_decision_pending = false;
    request.accept();
}

}  // namespace

void registerLoginHandlers(ServerState& state, RequestHandlers& handlers) {
    // Without std::ref, bind_front would store a copy of the state. The state must therefore
    // outlive the handlers.
    handlers["game:iq:getgameconfig"] = std::bind_front(sendGameConfig, std::ref(state));
    handlers["game:iq:getgameservertime"] = std::bind_front(sendServerTime, std::ref(state));
    handlers["yarvel:iq:migrate"] = std::bind_front(handleMigration, std::ref(state));
}

void handleLogin(ServerState& state, ClientConnection& connection) {
    const auto login = connection.login();
    if (!state.options.variant.expires_google_tokens || login.domain != google_domain) return connection.acceptLogin();
    // The password of such a login is the token. try_emplace leaves the count of a known token as
    // it is, so the number of logins is drawn once for each token.
    const auto [token, is_new] = state.remaining_token_logins.try_emplace(login.password);
    if (is_new) token->second = static_cast<int>(state.random.between(1, 3));
    // The count is compared before it is lowered. A token that starts with 2 is accepted at 2 and
    // at 1, then refused from 0 on.
    token->second-- > 0 ? connection.acceptLogin() : connection.refuseLogin();
}

void sendLoginData(ServerState& state, Account& person) {
    // A deletion that has come due is carried out before anything is sent, so that the client
    // receives the account as it is after the reset.
    if (person.deletion_time != 0 && person.deletion_time <= state.scheduler.now()) state.accounts.resetAccount(person);
    sendContacts(state, person);
    sendPossessions(state, person);
    // An offer that has been made once is repeated at each login, even without automatic
    // notifications, until canMigrateGuest no longer holds.
    if (state.options.sends_automatic_notifications || person.has_migration_offer) offerGuestMigration(state, person);
    if (state.options.sends_automatic_notifications) resendOpenGiftAlerts(state, person);
    if (person.deletion_time != 0) sendDeletionReminder(state, person);
}

// Does not check whether the person has played as a guest before, because only the client knows this.
void offerGuestMigration(ServerState& state, Account& person) {
    if (!canMigrateGuest(person)) return;
    person.has_migration_offer = true;
    state.connections.push(person,
                           makeQuery("yarvel:iq:userexistence",
                                     {{"message", "Bring along the coins and all else that you had as a guest?"}}));
}

}  // namespace practice
