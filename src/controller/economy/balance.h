#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace roles {

// One of the player's amounts: the figure that the server said last, and what the game has taken (below 0) or given
// ahead of it. Each of these advances has a cause, and counts until the server's figure includes it or the cause has
// come to nothing.
class Balance {
public:
    std::int64_t shown() const;  // never below 0

    // Includes the advances that have been settled.
    void setFigure(std::int64_t figure);

    // In place of the earlier one with this cause.
    void advance(const std::string& cause, std::int64_t amount) { advances_[cause] = {amount, figure_}; }
    // The server has taken or given it by now. Its next figure will say so, unless the present one does.
    void settle(const std::string& cause);
    // Nothing more will come of it; what has been settled waits for its figure all the same.
    void withdraw(const std::string& cause);
    void withdrawAllBut(const std::string& cause);

private:
    struct Advance {
        std::int64_t amount = 0;
        std::int64_t figure = 0;  // when it was made
        bool isSettled = false;
    };

    std::int64_t figure_ = 0;
    std::map<std::string, Advance> advances_;
};

}  // namespace roles
