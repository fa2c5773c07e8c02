/*
 * Answers the client's questions about players: cards, pictures, profiles, learning results and
 * leaderboards. routePeople() connects each handler with the namespace of its request, and a
 * handler finds the account, builds a reply and answers through the request. Contact lists take
 * another path: they are pushed to the person without a request, and endContacts() completes each
 * of them. The two paths meet in contacts_are_fresh, which tellContacts() sets and the next
 * request for the friends' leaderboard clears.
 */
#include "practice/desks/people.h"

#include <algorithm>
#include <utility>

#include "practice/desks/notices.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr int leaders_at_the_top = 10;
// The global leaderboard shows this number of players above the person, and the same number below.
constexpr int neighbours = 2;
constexpr Millis time_to_read_contacts = seconds(1);
constexpr std::string_view unknown_player = "We do not know this player.";

Xml describeContact(const Account& account, bool online) {
    return group("friend", {{"name", account.name},
                            {"fb_id", account.user()},
                            {"jabber_id", account.id},
                            {"status", online ? "online" : "offline"},
                            {"money", account.coins}});
}

// Adds the person as the last entry, because after a Google login the client treats the last entry as its own player.
void endContacts(House& house, const Account& person, Xml list) {
    house.post.push(person, list.add({describeContact(person, true), group("end")}));
}

void tellPresence(House& house, const Account& person, const std::vector<Account*>& friends) {
    // Only the last robot friend can be offline. This line also runs if `friends` is empty, so the
    // house must have at least one robot friend.
    const auto restless = house.robots.friends().back();
    auto list = query("quobi:game:contacts");
    for (const auto robot : friends) list.add({describeContact(*robot, robot != restless || !person.friend_away)});
    endContacts(house, person, std::move(list));
}

// The result is empty for a person without friends. The contact list and the friends' leaderboard
// then contain only the person.
std::vector<Account*> friendsOf(const House& house, const Account& person) {
    return person.hasFriends() ? house.robots.friends() : std::vector<Account*>();
}

Account* playerNamedIn(House& house, const Request& request) {
    const auto& domain = request.text("domain");
    return house.accounts.findUser(request.text("fb_id") + (domain.empty() ? "" : "@" + domain));
}

// An empty nickname or photo leaves the stored one unchanged. The reply goes out before a bonus is
// paid. A streak of 0 means that no bonus has been paid yet, since payDailyBonus() sets it to at
// least 1, so a later change of the name does not lead to a payment here.
void storeCard(House& house, const Request& request) {
    auto& person = request.person();
    const auto& card = request.content()["vcard"];
    const auto& photo = card["PHOTO"]["BINVAL"].text;
    if (!card["NICKNAME"].text.empty()) person.name = card["NICKNAME"].text;
    if (!photo.empty()) person.photo = photo;
    request.grant({{"fb_id", person.user()},
                   group("vcard", {{"NICKNAME", person.name}, group("PHOTO", {{"TYPE", "png"}, {"BINVAL", photo}})})});
    // The first daily bonus is paid when the person has entered a name.
    if (person.bonus_streak == 0) payDailyBonusIfDue(house, person);
}

// The same namespace serves both directions: a request of type "set" stores the person's own card,
// and any other request reads the card of the player that it names.
void handleCard(House& house, const Request& request) {
    if (request.isSet()) return storeCard(house, request);
    const auto player = playerNamedIn(house, request);
    if (!player) return request.refuse(unknown_player);
    request.grant({{"fb_id", player->user()}, {"NICKNAME", player->name}, {"vcard", photoOf(*player)}});
}

void tellPictureAddress(House& house, const Request& request) {
    const auto player = playerNamedIn(house, request);
    if (!player) return request.refuse(unknown_player);
    // Repeats both parts of the name as the client sent them, not as the account stores them.
    request.grant(
        {{"fb_id", request.text("fb_id")}, {"domain", request.text("domain")}, {"image", house.pictureOf(*player)}});
}

// Skips ids that belong to no player, so the reply can have fewer entries than the request. The
// others keep the order of the request.
void tellPictureAddressesForPage(House& house, const Request& request) {
    auto reply = request.reply();
    for (const auto& id : request.content().children) {
        const auto player = house.accounts.findUser(id.text);
        if (player) reply.add({{"vcard", house.pictureOf(*player)}});
    }
    request.answer(reply);
}

std::string titleOf(const Account& player) {
    constexpr const char* titles[] = {"Rookie", "Bright Spark", "Bookworm", "Scholar", "Mastermind"};
    // Each title covers two levels, and the last one covers all higher levels too. Level 5 gives
    // index 2, "Bookworm", and level 20 gives index 10, which is cut to 4, "Mastermind".
    return titles[std::min<std::ptrdiff_t>(player.level() / 2, std::ssize(titles) - 1)];
}

std::string bestCategoryOf(const Account& player) {
    // Compares the numbers of known answers, not the names. If several categories share the
    // highest number, the first one wins. Without entries, the result is end(), which must not be
    // dereferenced.
    const auto best = std::ranges::max_element(player.known, {}, &Counts::value_type::second);
    return best == player.known.end() ? "None yet" : best->first;
}

void tellProfile(House& house, const Request& request) {
    const auto& asked = request.text("player");
    const auto player = house.accounts.findUser(asked.substr(0, asked.find('/')));
    if (!player) return request.refuse(unknown_player);
    auto achievements = group("achievements");
    for (const auto& id : player->unlocked) achievements.add({{"id", id}});
    // One signed number holds both streaks: 3 gives a win streak of 3 and a loss streak of 0,
    // while -2 gives 0 and 2.
    request.grant({{"player", asked},
                   {"name", player->name},
                   {"title", titleOf(*player)},
                   {"level", player->level()},
                   {"playerxp", player->xp},
                   {"nextxp", player->percentToNextLevel()},
                   // The client shows this text unchanged, so it needs the commas.
                   {"money", withCommas(player->coins)},
                   {"max_chips", player->most_coins},
                   {"trophy", player->trophies},
                   {"playertotalwin", player->wins},
                   {"playertotalloss", player->losses},
                   {"winstreak", std::max(player->streak, 0)},
                   {"lossstreak", std::max(-player->streak, 0)},
                   {"playercorrectq", total(player->known)},
                   {"playerwrongq", total(player->seen) - total(player->known)},
                   {"favgenre", bestCategoryOf(*player)},
                   achievements});
}

// `seen` includes the questions answered correctly, so the wrong answers are the difference: 12
// seen and 9 known give 3 wrong.
void tellKnowledge(const House& house, const Request& request) {
    auto& person = request.person();
    const int seen = total(person.seen);
    const int known = total(person.known);
    auto reply = request.reply({{"total_seen", seen},
                                {"total_wrong", seen - known},
                                {"total_correct", known},
                                {"total_correct_change", "+" + std::to_string(person.right_when_relearning)},
                                {"total_wrong_change", "+" + std::to_string(person.wrong_when_relearning)},
                                {"description", "Take your time over ten questions. Those you have missed come first."},
                                {"button_text", "START LEARNING"},
                                {"popup_visible", false},
                                {"coin_visible", false}});
    for (const auto& part : house.questions.meter()) {
        // Takes a copy, because operator[] adds an entry for a category that is not there yet. The
        // person's own counts must not change when they are only displayed.
        const auto count = [&](Counts counts) {
            int sum = 0;
            for (const auto& category : part.categories) sum += counts[category];
            return std::to_string(sum);
        };
        // The known answers come first, then the seen ones, for example "9/12".
        const auto figures = count(person.known) + "/" + count(person.seen);
        reply.add({group("category_map_data", {{"category", part.name}, {"category_data", figures}})});
    }
    request.answer(reply);
}

// The highest number of trophies comes first. Players with equal trophies keep their earlier
// order, so the ranks do not change between two calls without a reason.
void sortByTrophies(std::vector<Account*>& players) {
    std::stable_sort(players.begin(), players.end(),
                     [](const Account* one, const Account* other) { return one->trophies > other->trophies; });
}

Xml describeLeader(std::string_view name, const House& house, const Account& player) {
    return group(name, {{"user", player.id},
                        {"name", player.name},
                        {"money", player.coins},
                        {"level", player.level()},
                        {"trophy", player.trophies},
                        {"image", house.pictureOf(player)}});
}

Xml describeWorld(House& house, const Request& request) {
    std::vector<Account*> players;
    for (auto& [id, account] : house.accounts.all()) players.push_back(&account);
    sortByTrophies(players);
    // Compares addresses, not ids. This works because `players` points to the accounts themselves,
    // so the pointers must not be replaced by pointers to copies.
    const auto own = std::find(players.begin(), players.end(), &request.person()) - players.begin();

    auto reply = request.reply();
    for (int index = 0; index < std::ssize(players); ++index) {
        if (index < leaders_at_the_top) reply.add({describeLeader("gleader_top", house, *players[index])});
        // For a person at index 7, this keeps the indexes 5 to 9, sent as ranks 6 to 10. At index
        // 0, nobody is above, so only three players remain. A player can appear both here and
        // among the top ten, so the loop cannot stop after the top.
        if (std::abs(index - own) > neighbours) continue;
        reply.add({describeLeader("gleader_around", house, *players[index]).add({{"rank", index + 1}})});
    }
    return reply;
}

void tellWorldLeaders(House& house, const Request& request) { request.answer(describeWorld(house, request)); }

void tellLeaders(House& house, const Request& request) {
    auto circle = friendsOf(house, request.person());
    // The person comes after the friends, so a friend with equally many trophies is listed first.
    circle.push_back(&request.person());
    sortByTrophies(circle);
    // The reply contains the world leaders too, followed by the person's own circle.
    auto reply = describeWorld(house, request);
    for (const auto player : circle) reply.add({describeLeader("leader", house, *player)});
    request.answer(reply);
}

// Delays the first leaderboard after a login, so that the client reads its contacts first. Otherwise the client would
// show a banner for each friend in the leaderboard, as if the friend had just come online. The delay is necessary
// because the client reads contacts one frame later than replies.
void tellLeadersAfterContacts(House& house, const Request& request) {
    // Reads and clears the flag in one step, so only the first request after tellContacts() is
    // delayed.
    if (!std::exchange(request.person().contacts_are_fresh, false)) return tellLeaders(house, request);
    // Captures the request by value, because the task runs after this handler has returned. The
    // leaderboard is built only then, so it shows the trophies of that moment.
    house.agenda.after(time_to_read_contacts, [&house, request] { tellLeaders(house, request); });
}

}  // namespace

void routePeople(House& house, Routes& routes) {
    // std::ref is necessary in all these routes, because std::bind_front would otherwise store a
    // copy of the house.
    routes["quobi:game:vcards"] = std::bind_front(handleCard, std::ref(house));
    routes["game:iq:getimageurl"] = std::bind_front(tellPictureAddress, std::ref(house));
    routes["game:iq:getimageurl_for_web"] = std::bind_front(tellPictureAddressesForPage, std::ref(house));
    routes["yarvel:iq:playerinfo"] = std::bind_front(tellProfile, std::ref(house));
    routes["yarvel:iq:relearning"] = std::bind_front(tellKnowledge, std::ref(house));
    routes["yarvel:iq:leaderboard"] = std::bind_front(tellLeadersAfterContacts, std::ref(house));
    routes["yarvel:iq:globalleaderboard"] = std::bind_front(tellWorldLeaders, std::ref(house));
}

void tellContacts(House& house, Account& person) {
    tellPresence(house, person, friendsOf(house, person));
    person.contacts_are_fresh = true;
}

// These friends have only a name and an id such as "fb_ada". They have no account, so the entries
// lack the address, status and money that describeContact() adds.
void tellFriendsWithoutAccount(House& house, const Account& person) {
    auto list = query("quobi:game:contacts");
    for (const auto name : {"Ada", "Bruno", "Chiara", "Dev", "Elif"}) {
        list.add({group("friend", {{"name", name}, {"fb_id", "fb_" + lowerCase(name)}})});
    }
    endContacts(house, person, std::move(list));
}

// Sends a list with only the friend whose presence changes, because the client announces everybody in the list.
void letFriendComeOrGo(House& house, Account& person) {
    // Must come first, because tellPresence() reads this flag to describe the friend's new state.
    person.friend_away = !person.friend_away;
    tellPresence(house, person, {house.robots.friends().back()});
}

}  // namespace practice
