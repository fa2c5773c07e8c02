#include "practice/tables/public_table.h"

namespace practice {
namespace {

constexpr Millis time_between_robots = seconds(0.75);
constexpr Millis time_to_look_around = seconds(2);
constexpr Millis robot_leave_delay = seconds(12);

}  // namespace

bool PublicTable::isWaitingForPlayers() {
    return phase() == Phase::Gathering && std::ssize(seatsOfPeople()) < maxPlayers();
}

void PublicTable::onPlayerJoining(Seat& seat) {
    if (phase() == Phase::Gathering && playerCount() > maxPlayers() && !seatsOfRobots().empty()) {
        const auto robot = seatsOfRobots().back();
        sendToAll(makePlayerLeftMessage(*robot), &seat);
        seats_.remove_if([robot](const Seat& other_seat) { return &other_seat == robot; });
    }
    PotTable::onPlayerJoining(seat);
}

void PublicTable::onWaitingPlayersChanged() {
    if (playerCount() < maxPlayers() && std::ssize(seatsOfRobots()) < server_state_.options.gameplay.robot_count) {
        return scheduleNextStep(time_between_robots, [this] { addRobot(); });
    }
    scheduleNextStep(time_to_look_around, [this] {
        if (playerCount() > 1) startGame();
    });
}

// The robots do not play again. They leave while the people still look at the result.
void PublicTable::onGameFinished() {
    scheduleInPhase(robot_leave_delay, [this] {
        for (const auto robot : seatsOfRobots()) sendToAll(makePlayerLeftMessage(*robot));
    });
}

void PublicTable::prepareNextGame() {
    seats_.remove_if([](const Seat& seat) { return !seat.isPerson(); });
    if (server_state_.options.variant.changes_table_after_game) assignNewId();
}

std::vector<Seat*> PublicTable::seatsOfRobots() {
    return seatsWhere([](const Seat& seat) { return !seat.isPerson(); });
}

}  // namespace practice
