#pragma once

#include <string>
#include <vector>

// What the player has pressed and used on the question that is on the board. It belongs to that question and is kept in
// the settings, since a cut line, the way through the lobby and a new start of the program all lead back to the same
// question. The next one begins without.
class OwnMoves {
public:
    // At another table or in the next game the same question is another one.
    void sitDownAt(const std::string& tableId, bool isBackInGame);
    // Gives back what is kept of this question.
    void turnTo(const std::string& questionId);

    const std::string& pressed() const { return pressed_; }                 // an option's text; empty when none is
    const std::vector<std::string>& powerUps() const { return powerUps_; }  // that have been used

    void press(const std::string& option);
    void takePressBack() { press(""); }
    void use(const std::string& powerUp);

private:
    void keep() const;

    std::string questionId_;
    std::string pressed_;
    std::vector<std::string> powerUps_;
};
