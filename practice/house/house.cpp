/*
 * Sets up the state that the game shares, and turns accounts into picture addresses and status
 * messages. The constructor completes the options first, because the clock, the random numbers and
 * the accounts are built from them. Status messages go out through `post`, so they are subject to
 * its delays and are dropped for people who are offline.
 */
#include "practice/house/house.h"

#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <utility>

#include "practice/text.h"

namespace practice {
namespace {

// The pictures are numbered from 0, so 4 means person_0.png to person_3.png. Another count gives
// many people a different portrait.
constexpr int portraits_of_people = 4;

// A start time of 0 means the present time, and without a `complain` function problems go to
// stderr. Later code can therefore call `complain` without checking it.
GameOptions completed(GameOptions options) {
    if (options.start_time == 0) options.start_time = static_cast<double>(std::time(nullptr));
    if (!options.complain) {
        options.complain = [](std::string_view problem) { std::fprintf(stderr, "%s\n", std::string(problem).c_str()); };
    }
    return options;
}

// Returns the file name of a drawn portrait.
std::string portraitOf(const Account& account) {
    if (!account.isRobot()) {
        // The same id gives the same portrait each time. A fingerprint that starts with "a",
        // character code 97, gives 97 % 4 = 1 and so person_1.png.
        return "person_" + std::to_string(fingerprint(account.id).front() % portraits_of_people) + ".png";
    }
    // Cuts at the first digit: "anna42" becomes robot_anna.png. A name without digits is used
    // whole.
    const auto user = account.user();
    // Robots with the same name and different numbers share a portrait.
    return "robot_" + user.substr(0, user.find_first_of("0123456789")) + ".png";
}

}  // namespace

// A missing file reads as empty text. For questions.txt this makes the constructor of `House`
// throw.
std::string contentFile(std::string_view name) {
    return readFile(PRACTICE_CONTENT "/" + std::string(name)).value_or("");
}

// The name may come from a client, so it must not lead to other folders.
std::optional<std::string> artFile(std::string_view name) {
    // Slashes are not in the list, and the check for a leading dot excludes "..". Capitals and
    // spaces are refused as well, as if the file did not exist.
    const bool plain = name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.") == name.npos;
    if (name.empty() || !plain || name.starts_with('.')) return {};
    return readFile(PRACTICE_ART "/" + std::string(name));
}

// A drawn portrait is encoded here, but a stored photo is returned as it is, so `account.photo`
// has to hold Base64 already.
std::string photoOf(const Account& account) {
    return account.photo.empty() ? encodeBase64(artFile(portraitOf(account)).value_or("")) : account.photo;
}

// Members are built in the order of their declaration in the class, whatever the order here.
// `ledger` and `post` keep references to `agenda`, and `start_` reads it, so `agenda` must stay
// declared before them.
House::House(GameOptions given)
    : options(completed(std::move(given))),
      agenda(seconds(options.start_time)),
      chance(options.seed),
      ledger(agenda),
      accounts(options, agenda, ledger),
      robots(accounts, chance, options.shape),
      questions(contentFile("questions.txt")),
      post(agenda),
      start_(agenda.now()) {
    // Invalid lines are only reported, and the game goes on without them. Only a file without a
    // single valid question stops the start.
    for (const auto& problem : questions.problems()) options.complain("questions.txt, " + problem);
    if (questions.all().empty()) throw std::runtime_error("no questions in " PRACTICE_CONTENT "/questions.txt");
}

// The counter separates the ids of one run, and the starting second separates runs:
// "1700000000-1", then "1700000000-2".
std::string House::freshId() { return std::to_string(wholeSeconds(start_)) + "-" + std::to_string(++ids_); }

// A category without its own picture gets a general one.
std::string House::categoryPicture(std::string_view category) const {
    // `artFile` accepts no spaces or capitals, hence the lower case. A category with a space in
    // its name gets the general picture.
    const auto own = "category_" + lowerCase(category) + ".png";
    return artAddress(artFile(own) ? own : "category_other.png");
}

// Clients store downloaded pictures by their URL. So the URL contains a hash of the photo, and changes with it.
std::string House::pictureOf(const Account& account) const {
    if (account.photo.empty()) return artAddress(portraitOf(account));
    return address(photo_path) + fingerprint(account.photo);
}

void House::tellMoney(Account& person, std::optional<int> shown_level) {
    // Energy grows with time, so it is brought up to date before it is read. `shown_level`
    // replaces the level in this message only and leaves the account unchanged.
    person.growEnergy(agenda.now());
    post.push(person, query("yarvel:iq:updatemoney", {{"money", person.coins},
                                                      {"level", shown_level.value_or(person.level())},
                                                      {"energy", person.energy},
                                                      {"xp", person.xp},
                                                      {"trophy", person.trophies},
                                                      {"has_unlimited_energy", person.has_unlimited_energy}}));
}

void House::tellPowerUps(Account& person) {
    auto list = query("yarvel:iq:powerupupdate");
    for (const auto& kind : power_up_kinds) {
        // The amount is the person's whole stock of that kind, not the change since the last
        // message.
        list.add({group("powerup", {{"name", kind}, {"amount", person.power_ups[kind]}, {"poweruponconsume", 1}})});
    }
    post.push(person, list);
}

void House::noteSeat(const Account& person, const std::string& table, SeatEntry::Event event, int energy) {
    seatings.push_back({agenda.now() / 1000.0, person.id, table, event, energy});
}

}  // namespace practice
