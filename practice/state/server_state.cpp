/*
 * Builds the state that the server's parts share, and offers helpers for files, picture URLs and
 * messages to a person. The constructor first fills in missing options, then creates the other
 * members, and throws an exception if there is no valid question. The picture helpers fall back
 * from a person's photo to a drawn portrait, and from a category's own picture to a general one.
 */
#include "practice/state/server_state.h"

#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <utility>

#include "practice/text.h"

namespace practice {
namespace {

constexpr int portraits_of_people = 4;

GameOptions withDefaults(GameOptions options) {
    // A start time of 0 stands for the current time of the system clock. Another value sets the
    // time at which the game's clock starts.
    if (options.unix_start_time == 0) options.unix_start_time = static_cast<double>(std::time(nullptr));
    if (!options.report_problem) {
        options.report_problem = [](std::string_view problem) {
            std::fprintf(stderr, "%s\n", std::string(problem).c_str());
        };
    }
    return options;
}

// Returns the file name of a drawn portrait.
std::string portraitOf(const Account& account) {
    if (!account.isRobot()) {
        // The portrait depends only on the id, so a person keeps it. For example, a fingerprint
        // that starts with 'a' (97) gives 97 % 4 = 1 and so person_1.png.
        return "person_" + std::to_string(fingerprint(account.id).front() % portraits_of_people) + ".png";
    }
    const auto user = account.user();
    // Robots with the same name and different numbers share a portrait.
    return "robot_" + user.substr(0, user.find_first_of("0123456789")) + ".png";
}

}  // namespace

std::string readContentFile(std::string_view name) {
    // A missing file gives an empty text. For questions.txt this leads to the exception in the
    // constructor of ServerState.
    return readFile(PRACTICE_CONTENT "/" + std::string(name)).value_or("");
}

// The name may come from a client, so it must not lead to other folders.
std::optional<std::string> readArtFile(std::string_view name) {
    const bool plain = name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.") == name.npos;
    // The permitted characters include the dot but no slash. A name such as ".." consists of
    // permitted characters, so it takes the test for a leading dot to reject it.
    if (name.empty() || !plain || name.starts_with('.')) return {};
    return readFile(PRACTICE_ART "/" + std::string(name));
}

std::string photoAsBase64(const Account& account) {
    return account.photo.empty() ? encodeBase64(readArtFile(portraitOf(account)).value_or("")) : account.photo;
}

// Members are initialized in the order of their declaration in the class, not in the order of this
// list. The options must stay first, since other members are created from them, and the robots
// must follow the accounts, because their constructor adds accounts.
ServerState::ServerState(GameOptions game_options)
    : options(withDefaults(std::move(game_options))),
      scheduler(seconds(options.unix_start_time)),
      random(options.seed),
      ledger(scheduler),
      accounts(options, scheduler, ledger),
      robots(accounts, random, options.gameplay),
      question_pool(readContentFile("questions.txt")),
      connections(scheduler, options.variant),
      start_time_(scheduler.now()) {
    for (const auto& problem : question_pool.parseErrors()) options.report_problem("questions.txt, " + problem);
    if (question_pool.all().empty())
        throw std::runtime_error("no valid questions in " PRACTICE_CONTENT "/questions.txt");
}

std::string ServerState::createId() {
    return std::to_string(wholeSeconds(start_time_)) + "-" + std::to_string(++created_id_count_);
}

// A category without its own picture gets a general one.
std::string ServerState::categoryPictureUrl(std::string_view category) const {
    // readArtFile() accepts no capital letters, hence the lower case. It accepts no spaces either,
    // so a category with a space in its name gets the general picture.
    const auto own = "category_" + toLowerCase(category) + ".png";
    return artUrl(readArtFile(own) ? own : "category_other.png");
}

// Clients store downloaded pictures by their URL. So the URL contains a hash of the photo, and changes with it.
std::string ServerState::photoUrl(const Account& account) const {
    if (account.photo.empty()) return artUrl(portraitOf(account));
    return url(photo_path) + fingerprint(account.photo);
}

void ServerState::sendCoinsEnergyAndLevel(Account& person) {
    person.updateEnergy(scheduler.now());
    connections.push(person,
                     makeQuery("yarvel:iq:updatemoney", {{"money", person.coins},
                                                         {"level", person.level()},
                                                         {"energy", person.energy},
                                                         {"xp", person.xp},
                                                         {"trophy", person.trophies},
                                                         {"has_unlimited_energy", person.has_unlimited_energy}}));
}

void ServerState::sendPowerUps(Account& person) {
    auto list = makeQuery("yarvel:iq:powerupupdate");
    for (const auto& kind : power_up_kinds) {
        list.add(
            {makeElement("powerup", {{"name", kind}, {"amount", person.power_ups[kind]}, {"poweruponconsume", 1}})});
    }
    connections.push(person, list);
}

void ServerState::recordSeatEvent(const Account& person, const std::string& table_id, SeatEvent::Kind kind,
                                  int energy_cost) {
    // Dividing by 1000.0 keeps the fraction: 1500 milliseconds become 1.5 seconds.
    seat_events.push_back({scheduler.now() / 1000.0, person.id, table_id, kind, energy_cost});
}

}  // namespace practice
