#pragma once

#include <string>

// Asks the player to rate the game, and keeps in the settings when it did and what came of it. Main thread only.
class ApplicationRatingManager {
public:
    static ApplicationRatingManager* getInstance();

    // Asks at once, whatever has been. The detail is not shown.
    void userTapOnRateButton(const std::string& message, const std::string& detail);
    void userAgreeToRate();

private:
    void openRatingDialog();
    void incrementAndUpdateValues();

    std::string ratingMessage_;

public:  // Spare: nothing calls these.
    // They would let the game ask by itself, every tenth launch.
    void applicationLaunched();
    void performCalculations();
    void openRatingDialogForSpecialEvent() { openRatingDialog(); }
    bool canRate() const;
    bool userAlreadyRatedCurrentVersion() const;
    bool canRateOnTheBasisOfTime() const;
    bool canRateOnTheBasisOfNumberOfLaunches() const;
};
