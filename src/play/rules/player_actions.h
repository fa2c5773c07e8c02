#pragma once

#include <string>
#include <vector>

// The option that the player has pressed and the power-ups that they have used in the current question. They are saved
// in the settings, because the same question may be shown again after a lost connection, a visit to the lobby or a
// restart of the program. Each new question starts without them.
class PlayerActions {
public:
    // Deletes the saved actions, unless the player has returned to a running game at the same table.
    void resetUnlessSameGame(const std::string& tableId, bool hasJoinedRunningGame);
    // Selects the current question and restores the actions that were saved for it.
    void loadForQuestion(const std::string& questionId);

    // Returns the text of the option, or "" if no option is pressed.
    const std::string& pressedOption() const { return pressedOption_; }
    const std::vector<std::string>& usedPowerUps() const { return usedPowerUps_; }

    void setPressedOption(const std::string& option);
    void clearPressedOption() { setPressedOption(""); }
    void addUsedPowerUp(const std::string& powerUp);

private:
    void save() const;

    std::string questionId_;
    std::string pressedOption_;
    std::vector<std::string> usedPowerUps_;
};
