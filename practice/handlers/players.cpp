/*
 * Answers requests about players, such as cards, photos, profiles, learning progress and
 * leaderboards, and pushes contact lists. The handlers that look up a single player refuse the
 * request if there is none, while the list of photos for a page leaves out unknown names. Contact
 * lists end in sendContactList, which adds the person and the closing mark. A person's friends are
 * either all robot friends or nobody, and the last robot friend is the one whose presence can
 * change. The leaderboards work on pointers to the stored accounts, so sorting them does not touch
 * the accounts.
 */
#include "practice/handlers/players.h"

#include <algorithm>
#include <utility>

#include "practice/text.h"

namespace practice {
namespace {

constexpr int leaders_at_the_top = 10;
// The global leaderboard shows this number of players above the person, and the same number below.
constexpr int neighbours = 2;
constexpr std::string_view unknown_player = "We do not know this player.";

Xml describeContact(const Account& account, bool online) {
    return makeElement("friend", {{"name", account.name},
                                  {"fb_id", account.user()},
                                  {"jabber_id", account.id},
                                  {"status", online ? "online" : "offline"},
                                  {"money", account.coins}});
}

// Also adds the person, because the client updates the data of its own player from this list.
void sendContactList(ServerState& state, const Account& person, Xml list) {
    state.connections.push(person, list.add({describeContact(person, true)}).addMarkup("<end/>"));
}

// Takes the friends as a parameter so that it can send the whole list or a single changed friend.
// With no friends, the list still has the person in it.
void sendFriendPresence(ServerState& state, const Account& person, const std::vector<Account*>& friends) {
    // Runs even if the person has no friends, so the robots' own list of friends must not be
    // empty.
    const auto changing_friend = state.robots.friends().back();
    auto list = makeQuery("quobi:game:contacts");
    for (const auto robot : friends)
        list.add({describeContact(*robot, robot != changing_friend || !person.is_friend_offline)});
    sendContactList(state, person, std::move(list));
}

std::vector<Account*> friendsOf(const ServerState& state, const Account& person) {
    return person.hasFriends() ? state.robots.friends() : std::vector<Account*>();
}

Account* findRequestedPlayer(ServerState& state, const Request& request) {
    const auto& domain = request.text("domain");
    return state.accounts.findByUserName(request.text("fb_id") + (domain.empty() ? "" : "@" + domain));
}

void storeCard(const Request& request) {
    auto& person = request.person();
    const auto& card = request.content()["vcard"];
    const auto& photo = card["PHOTO"]["BINVAL"].text;
    // An empty name or photo leaves the stored one alone, so a client can change one without
    // sending the other.
    if (!card["NICKNAME"].text.empty()) person.name = card["NICKNAME"].text;
    if (!photo.empty()) person.photo = photo;
    // The name in the reply is the stored one, but the photo is the one just received, which is
    // empty if the client sent none.
    request.accept({{"fb_id", person.user()},
                    makeElement("vcard", {{"NICKNAME", person.name},
                                          makeElement("PHOTO", {{"TYPE", "png"}, {"BINVAL", photo}})})});
}

void handleCard(ServerState& state, const Request& request) {
    if (request.isWriteRequest()) return storeCard(request);
    const auto player = findRequestedPlayer(state, request);
    if (!player) return request.refuse(unknown_player);
    // A name that still equals the initial one is sent as an empty nickname.
    const auto nickname = player->name == player->initialName() ? "" : player->name;
    request.accept({{"fb_id", player->user()}, {"NICKNAME", nickname}, {"vcard", photoAsBase64(*player)}});
}

void sendPhotoUrl(ServerState& state, const Request& request) {
    const auto player = findRequestedPlayer(state, request);
    if (!player) return request.refuse(unknown_player);
    request.accept(
        {{"fb_id", request.text("fb_id")}, {"domain", request.text("domain")}, {"image", state.photoUrl(*player)}});
}

void sendPhotoUrlsForPage(ServerState& state, const Request& request) {
    auto reply = request.reply();
    for (const auto& id : request.content().children) {
        // Unknown names are skipped without an error, so the reply can have fewer entries than the
        // request.
        const auto player = state.accounts.findByUserName(id.text);
        if (player) reply.add({{"vcard", state.photoUrl(*player)}});
    }
    request.answer(reply);
}

std::string titleOf(const Account& player) {
    constexpr const char* titles[] = {"Rookie", "Bright Spark", "Bookworm", "Scholar", "Mastermind"};
    // A title lasts for two levels, and the last one has no upper end: level 3 gives index 1,
    // "Bright Spark", while level 8 and above give index 4, "Mastermind".
    return titles[std::min<std::ptrdiff_t>(player.level() / 2, std::ssize(titles) - 1)];
}

std::string bestCategoryOf(const Account& player) {
    // Compares the counts and not the names. If several categories share the highest count, the
    // first one in the map's order wins. An empty map gives end(), which must not be dereferenced.
    const auto best = std::ranges::max_element(player.right_answer_counts, {}, &Counts::value_type::second);
    return best == player.right_answer_counts.end() ? "None yet" : best->first;
}

void sendProfile(ServerState& state, const Request& request) {
    const auto& asked = request.text("player");
    // The client may ask with a resource after the slash, which is not part of the user name.
    // Without a slash, find returns npos and substr keeps the whole text. The reply repeats the
    // text as it was asked.
    const auto player = state.accounts.findByUserName(asked.substr(0, asked.find('/')));
    if (!player) return request.refuse(unknown_player);
    auto achievements = makeElement("achievements");
    for (const auto& id : player->unlocked_achievement_ids) achievements.add({{"id", id}});
    // The streak is one signed number, split here into two fields: 3 gives a win streak of 3 and a
    // loss streak of 0, and -2 gives 0 and 2. Wrong answers are the asked questions minus the
    // right answers.
    request.accept({{"player", asked},
                    {"name", player->name},
                    {"title", titleOf(*player)},
                    {"level", player->level()},
                    {"playerxp", player->xp},
                    {"nextxp", player->levelProgressPercent()},
                    // The client shows this text unchanged, so it needs the commas.
                    {"money", withCommas(player->coins)},
                    {"max_chips", player->highest_balance},
                    {"trophy", player->trophies},
                    {"playertotalwin", player->wins},
                    {"playertotalloss", player->losses},
                    {"winstreak", std::max(player->win_loss_streak, 0)},
                    {"lossstreak", std::max(-player->win_loss_streak, 0)},
                    {"playercorrectq", total(player->right_answer_counts)},
                    {"playerwrongq", total(player->asked_question_counts) - total(player->right_answer_counts)},
                    {"favgenre", bestCategoryOf(*player)},
                    achievements});
}

void sendKnowledgeMeter(const ServerState& state, const Request& request) {
    auto& person = request.person();
    const int seen = total(person.asked_question_counts);
    const int known = total(person.right_answer_counts);
    auto reply = request.reply({{"total_seen", seen},
                                {"total_wrong", seen - known},
                                {"total_correct", known},
                                {"total_correct_change", "+" + std::to_string(person.relearning_right_answer_count)},
                                {"total_wrong_change", "+" + std::to_string(person.relearning_wrong_answer_count)},
                                {"description", "Take your time over ten questions. Those you have missed come first."},
                                {"button_text", "START LEARNING"},
                                {"popup_visible", false},
                                {"coin_visible", false}});
    for (const auto& part : state.question_pool.knowledgeMeter()) {
        // Takes the counts by value on purpose: operator[] adds a category that is not there yet
        // with a count of 0, and this must not happen in the person's account.
        const auto count = [&](Counts counts) {
            int sum = 0;
            for (const auto& category : part.categories) sum += counts[category];
            return std::to_string(sum);
        };
        // Right answers come before asked questions: 12 right out of 20 gives "12/20".
        const auto figures = count(person.right_answer_counts) + "/" + count(person.asked_question_counts);
        reply.add({makeElement("category_map_data", {{"category", part.name}, {"category_data", figures}})});
    }
    request.answer(reply);
}

// The sort is stable, so players with equal trophies keep their order. Among friends this puts the
// person after those with the same number of trophies, because sendLeaderboard adds the person
// last.
void sortByTrophies(std::vector<Account*>& players) {
    std::stable_sort(players.begin(), players.end(),
                     [](const Account* left, const Account* right) { return left->trophies > right->trophies; });
}

Xml describeLeader(std::string_view name, const ServerState& state, const Account& player) {
    return makeElement(name, {{"user", player.id},
                              {"name", player.name},
                              {"money", player.coins},
                              {"level", player.level()},
                              {"trophy", player.trophies},
                              {"image", state.photoUrl(player)}});
}

Xml describeGlobalLeaderboard(ServerState& state, const Request& request) {
    std::vector<Account*> players;
    // The reference matters: a copy would leave pointers to a temporary object, and the search for
    // the person below compares addresses.
    for (auto& [id, account] : state.accounts.all()) players.push_back(&account);
    sortByTrophies(players);
    const auto own = std::find(players.begin(), players.end(), &request.person()) - players.begin();

    auto reply = request.reply();
    for (int index = 0; index < std::ssize(players); ++index) {
        if (index < leaders_at_the_top) reply.add({describeLeader("gleader_top", state, *players[index])});
        // A person at index 10 gets the indexes 8 to 12, sent as ranks 9 to 13. At index 0 there
        // is nobody above, so just ranks 1 to 3 are sent. A player can appear both here and among
        // the leaders, as ranks 9 and 10 do in the first case.
        if (std::abs(index - own) > neighbours) continue;
        reply.add({describeLeader("gleader_around", state, *players[index]).add({{"rank", index + 1}})});
    }
    return reply;
}

void sendGlobalLeaderboard(ServerState& state, const Request& request) {
    request.answer(describeGlobalLeaderboard(state, request));
}

void sendLeaderboard(ServerState& state, const Request& request) {
    auto players = friendsOf(state, request.person());
    // friendsOf returns its own vector, so adding the person does not change the robots' list.
    players.push_back(&request.person());
    sortByTrophies(players);
    // The reply has the global leaders and neighbours as well, and the friends are added after
    // them.
    auto reply = describeGlobalLeaderboard(state, request);
    for (const auto player : players) reply.add({describeLeader("leader", state, *player)});
    request.answer(reply);
}

}  // namespace

void registerPlayerHandlers(ServerState& state, RequestHandlers& handlers) {
    handlers["quobi:game:vcards"] = std::bind_front(handleCard, std::ref(state));
    handlers["game:iq:getimageurl"] = std::bind_front(sendPhotoUrl, std::ref(state));
    handlers["game:iq:getimageurl_for_web"] = std::bind_front(sendPhotoUrlsForPage, std::ref(state));
    handlers["yarvel:iq:playerinfo"] = std::bind_front(sendProfile, std::ref(state));
    handlers["yarvel:iq:relearning"] = std::bind_front(sendKnowledgeMeter, std::ref(state));
    handlers["yarvel:iq:leaderboard"] = std::bind_front(sendLeaderboard, std::ref(state));
    handlers["yarvel:iq:globalleaderboard"] = std::bind_front(sendGlobalLeaderboard, std::ref(state));
}

void sendContacts(ServerState& state, const Account& person) {
    sendFriendPresence(state, person, friendsOf(state, person));
}

void sendFriendsWithoutAccount(ServerState& state, const Account& person) {
    auto list = makeQuery("quobi:game:contacts");
    for (const auto name : {"Ada", "Bruno", "Chiara", "Dev", "Elif"}) {
        // These friends have no JID, presence or coins, unlike the ones from describeContact.
        list.add({makeElement("friend", {{"name", name}, {"fb_id", "fb_" + toLowerCase(name)}})});
    }
    sendContactList(state, person, std::move(list));
}

// Sends only the friend whose presence has changed.
void toggleFriendPresence(ServerState& state, Account& person) {
    // The flag must change before the list is built, because sendFriendPresence reads it. The
    // friend passed below must be the last robot friend, since the flag has no effect on others.
    person.is_friend_offline = !person.is_friend_offline;
    sendFriendPresence(state, person, {state.robots.friends().back()});
}

}  // namespace practice
