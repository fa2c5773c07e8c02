#include "practice/tables/party_table.h"

#include <algorithm>
#include <utility>

namespace practice {
namespace {

constexpr Millis waiting_time = seconds(60);
// Must be 60 seconds, because the client always extends its countdown by 60 seconds and ignores the server's value.
constexpr Millis extension = seconds(60);
constexpr Millis time_between_robots = seconds(3);
constexpr Millis patience_of_robot_hosts = seconds(10);
constexpr int robot_guests = 2;

}  // namespace

PartyTable::PartyTable(House& house, std::string code) : PotTable(house, "party"), code_(std::move(code)) {}

void PartyTable::furnish(Account& host, bool playing) {
    name_ = "Team " + host.name;  // The client's chat adds "'s Party" to this name.
    admit(host);
    for (int guest = 0; guest < robot_guests; ++guest) admitRobot();
    if (playing) beginInTheMiddle();
}

void PartyTable::onSittingDown(Seat& seat) {
    PotTable::onSittingDown(seat);
    if (!owner_ || !seatOf(*owner_)) owner_ = seat.account;
    if (phase() == Phase::Gathering && seat.isPerson() && people().size() == 1) openRoom();
}

void PartyTable::reopen() {
    if (!seatOf(*owner_)) owner_ = people().front()->account;
    openRoom();
}

void PartyTable::openRoom() {
    // Sometimes sets no countdown for a robot's party, as if it had already run out. The robot still starts the game a
    // few seconds later.
    const bool is_overdue = house_.options.eventful && owner_->isRobot() && house_.chance.happens(0.3);
    if (!is_overdue) countDown(waiting_time);
    if (owner_->isRobot()) duringPhase(patience_of_robot_hosts, [this] { begin(); });

    const int robots = playerCount() - static_cast<int>(people().size());
    const int missing = std::min(robot_guests, house_.options.shape.robots) - robots;
    for (int guest = 1; guest <= missing; ++guest) {
        duringPhase(guest * time_between_robots, [this] {
            if (playerCount() < mostPlayers()) admitRobot();
        });
    }
}

void PartyTable::countDown(Millis time) {
    next(time, [this] {
        if (playerCount() > 1) {
            begin();
        } else {
            extend();
        }
    });
}

void PartyTable::extend() {
    countDown(timeToNext() + extension);
    tellAll(
        query("yarvel:iq:broadcast:extendautogamestart", {{"extendtime", extension}, {"timetostart", timeToNext()}}));
}

Xml PartyTable::describeLeaving(const Seat& seat) {
    auto update = PotTable::describeLeaving(seat);
    if (seat.account != owner_ || people().empty()) return update;
    owner_ = people().front()->account;
    return update.add({{"table_owner", owner_->id}});
}

void PartyTable::describeMode(Xml& info, const Seat& viewer) {
    PotTable::describeMode(info, viewer);
    info.add({{"table_invite_password", code_}, {"table_owner", owner_->id}, {"party_name", name_}});
}

void PartyTable::hear(Seat& seat, const Request& request) {
    const bool renames = request.topic() == "yarvel:iq:setpartyconfig";
    const bool starts = request.topic() == "yarvel:iq:startgame";
    const bool extends = request.topic() == "yarvel:iq:extendautogamestart";
    if (!renames && !starts && !extends) return PotTable::hear(seat, request);

    if (seat.account != owner_) return request.refuse("Only the admin of the party can do that.");
    if (renames) return rename(request);
    if (starts) return start(request);
    if (phase() != Phase::Gathering) return request.refuse("The party has started already.");
    request.grant({{"extendtime", wholeSeconds(extension)}, {"timetostart", timeToNext() + extension}});
    extend();
}

void PartyTable::rename(const Request& request) {
    name_ = request.text("party_name");
    const Xml::Children config = {{"party_name", name_}, {"near_by", request.text("near_by")}};
    request.grant(config);
    tellAll(query("yarvel:iq:broadcast:setpartyconfig", config));
}

// The owner's client also sends this request when the countdown ends. If the server has already started the game, it
// accepts the request and does nothing.
void PartyTable::start(const Request& request) {
    if (phase() != Phase::Gathering) return request.grant();
    if (playerCount() < 2) return request.refuse("A party needs two players.");
    request.grant();
    begin();
}

}  // namespace practice
