#pragma once

#include <string>

// Asks the player to rate the game, and opens the store's page on a yes. Keeps in the settings when it asked and what
// came of it. Main thread only.
class ApplicationRatingManager {
public:
    static ApplicationRatingManager* getInstance();

    // Asks at once, whatever has been. The detail is not shown.
    void userTapOnRateButton(const std::string& message, const std::string& detail);

private:
    void openRatingDialog();
    void constructDialog(const std::string& storeUrl);
    void userAgreeToRate();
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
