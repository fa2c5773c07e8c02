#include "practice/tables/public_table.h"

namespace practice {
namespace {

constexpr Millis time_between_robots = seconds(0.75);
constexpr Millis time_to_look_around = seconds(2);
constexpr Millis robots_farewell = seconds(12);

}  // namespace

bool PublicTable::seeksPeople() { return phase() == Phase::Gathering && std::ssize(people()) < mostPlayers(); }

void PublicTable::onSittingDown(Seat& seat) {
    if (phase() == Phase::Gathering && playerCount() > mostPlayers() && !robots().empty()) {
        const auto robot = robots().back();
        tellAll(describeLeaving(*robot), &seat);
        seats_.remove_if([robot](const Seat& any) { return &any == robot; });
    }
    PotTable::onSittingDown(seat);
}

void PublicTable::gather() {
    if (playerCount() < mostPlayers() && std::ssize(robots()) < house_.options.shape.robots) {
        return next(time_between_robots, [this] { admitRobot(); });
    }
    next(time_to_look_around, [this] {
        if (playerCount() > 1) begin();
    });
}

// The robots leave after each game. Without this message, a client that plays again would still show them.
void PublicTable::onFinished() {
    duringPhase(robots_farewell, [this] {
        for (const auto robot : robots()) tellAll(describeLeaving(*robot));
    });
}

void PublicTable::reopen() {
    seats_.remove_if([](const Seat& seat) { return !seat.isPerson(); });
}

std::vector<Seat*> PublicTable::robots() {
    return seats([](const Seat& seat) { return !seat.isPerson(); });
}

}  // namespace practice
