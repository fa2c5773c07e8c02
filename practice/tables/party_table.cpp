/*
 * Adds an owner, a code and a countdown to the pot table. The first person at a gathering party
 * starts the countdown, and robots fill up the party while it runs. When it ends, the game starts
 * if there are two players, or else the countdown is extended. The owner can also rename, extend
 * or start through handleRequest, and the ownership moves to another person when the owner leaves.
 */
#include "practice/tables/party_table.h"

#include <algorithm>
#include <utility>

namespace practice {
namespace {

constexpr Millis waiting_time = seconds(60);
// Must be 60 seconds, because the client always adds 60 seconds to the start time in its model of the table, and
// ignores the server's value.
constexpr Millis extension = seconds(60);
constexpr Millis time_between_robots = seconds(3);
constexpr Millis robot_host_start_delay = seconds(10);
constexpr int robot_guests = 2;

}  // namespace

PartyTable::PartyTable(ServerState& state, std::string code) : PotTable(state, "party"), party_code_(std::move(code)) {}

void PartyTable::addRobots(Account& host, bool has_started) {
    party_name_ = "Team " + host.name;  // The client's chat adds "'s Party" to this name.
    addPlayer(host);
    for (int guest = 0; guest < robot_guests; ++guest) addRobot();
    if (has_started) startInMiddleOfGame();
}

void PartyTable::onPlayerJoining(Seat& seat) {
    PotTable::onPlayerJoining(seat);
    if (!owner_ || !seatOf(*owner_)) owner_ = seat.account;
    // Starts the countdown for the first person only. A second person must not restart it.
    if (phase() == Phase::Gathering && seat.isPerson() && seatsOfPeople().size() == 1) startWaitingForPlayers();
}

void PartyTable::prepareNextGame() {
    if (!seatOf(*owner_)) owner_ = seatsOfPeople().front()->account;
    startWaitingForPlayers();
}

void PartyTable::startWaitingForPlayers() {
    // Sometimes sets no countdown for a robot's party, as if it had already run out. The robot starts the game anyway.
    const bool is_overdue = server_state_.options.creates_parties_in_rare_states && owner_->isRobot() &&
                            server_state_.random.trueWithProbability(0.3);
    if (!is_overdue) scheduleGameStart(waiting_time);
    // A robot host starts after 10 seconds, well before the 60 seconds of the countdown are over.
    if (owner_->isRobot()) scheduleInPhase(robot_host_start_delay, [this] { startGame(); });

    const int robots = playerCount() - static_cast<int>(seatsOfPeople().size());
    // A new party of one person lacks 2 robots, if the option allows that many. They come after 3
    // and 6 seconds. A robot's party has 3 already, so the number is negative and the loop does
    // not run.
    const int missing = std::min(robot_guests, server_state_.options.gameplay.robot_count) - robots;
    for (int guest = 1; guest <= missing; ++guest) {
        scheduleInPhase(guest * time_between_robots, [this] {
            // Checked again when the robot is due, because people may have taken the places by
            // then.
            if (playerCount() < maxPlayers()) addRobot();
        });
    }
}

void PartyTable::scheduleGameStart(Millis delay) {
    scheduleNextStep(delay, [this] {
        if (playerCount() > 1) {
            startGame();
        } else {
            extendCountdown();
        }
    });
}

void PartyTable::extendCountdown() {
    // Sets the new time before the message is made, so the message reports it. With 20 seconds
    // left, both use 80.
    scheduleGameStart(timeToNextStep() + extension);
    sendToAll(makeQuery("yarvel:iq:broadcast:extendautogamestart",
                        {{"extendtime", extension}, {"timetostart", timeToNextStep()}}));
}

Xml PartyTable::makePlayerLeftMessage(const Seat& seat) {
    auto update = PotTable::makePlayerLeftMessage(seat);
    // The ownership changes only if the owner leaves and a person remains. The message then names
    // the new owner, so that the clients learn of both changes together.
    if (seat.account != owner_ || seatsOfPeople().empty()) return update;
    owner_ = seatsOfPeople().front()->account;
    return update.add({{"table_owner", owner_->id}});
}

void PartyTable::addGameTypeDetails(Xml& table_info, const Seat& viewer) {
    PotTable::addGameTypeDetails(table_info, viewer);
    table_info.add({{"table_invite_password", party_code_}, {"table_owner", owner_->id}, {"party_name", party_name_}});
}

void PartyTable::handleRequest(Seat& seat, const Request& request) {
    const bool renames = request.topic() == "yarvel:iq:setpartyconfig";
    const bool starts = request.topic() == "yarvel:iq:startgame";
    const bool extends = request.topic() == "yarvel:iq:extendautogamestart";
    if (!renames && !starts && !extends) return PotTable::handleRequest(seat, request);

    if (seat.account != owner_) return request.refuse("Only the admin of the party can do that.");
    // Renaming is possible in every phase. Starting and extending need a party that is still
    // gathering.
    if (renames) return handleConfigRequest(request);
    if (phase() != Phase::Gathering) return request.refuse("The party has started already.");
    if (starts) return handleStartRequest(request);
    // The countdown has not been extended yet at this point, so the extension is added here. The
    // owner gets the same time as the broadcast that follows.
    request.accept({{"extendtime", wholeSeconds(extension)}, {"timetostart", timeToNextStep() + extension}});
    extendCountdown();
}

void PartyTable::handleConfigRequest(const Request& request) {
    party_name_ = request.text("party_name");
    const Xml::Children config = {{"party_name", party_name_}, {"near_by", request.text("near_by")}};
    request.accept(config);
    sendToAll(makeQuery("yarvel:iq:broadcast:setpartyconfig", config));
}

void PartyTable::handleStartRequest(const Request& request) {
    if (playerCount() < 2) return request.refuse("A party needs two players.");
    request.accept();
    startGame();
}

}  // namespace practice
