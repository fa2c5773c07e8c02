#pragma once

#include <string>
#include <vector>

// The option that the player has pressed and the power-ups that they have used in the current question. They are saved
// in the settings, because the same question may be shown again after a lost connection, a visit to the lobby or a
// restart of the program. Each new question starts without them.
class OwnMoves {
public:
    // Deletes the saved actions, unless the player has returned to the same game at the same table.
    void sitDownAt(const std::string& tableId, bool isBackInGame);
    // Selects the current question and restores the actions that were saved for it.
    void turnTo(const std::string& questionId);

    // Returns the text of the option, or "" if no option is pressed.
    const std::string& pressed() const { return pressed_; }
    const std::vector<std::string>& powerUps() const { return powerUps_; }

    void press(const std::string& option);
    void takePressBack() { press(""); }
    void use(const std::string& powerUp);

private:
    void keep() const;

    std::string questionId_;
    std::string pressed_;
    std::vector<std::string> powerUps_;
};
