#pragma once

#include <string>

// Asks the player to rate the game, and keeps in the settings when it did and what came of it. Main thread only.
class ApplicationRatingManager {
public:
    static ApplicationRatingManager* getInstance();

    // Asks at once, whatever has been.
    void userTapOnRateButton(const std::string& message, const std::string& detail);
    void userAgreeToRate();

    // The game asks only on request. These would let it ask by itself, every tenth launch.
    void applicationLaunched();
    void openRatingDialogForSpecialEvent() { openRatingDialog(); }
    bool canRate() const;
    bool userAlreadyRatedCurrentVersion() const;
    bool canRateOnTheBasisOfTime() const;
    bool canRateOnTheBasisOfNumberOfLaunches() const;

private:
    void openRatingDialog();
    void incrementAndUpdateValues();
    void performCalculations();

    std::string ratingMessage_;
    std::string ratingDetail_;  // not shown
};
