#pragma once

#include <string>

// Asks the player to rate the game, and opens the store's web page if the player agrees. The settings store when the
// latest prompt was due, and whether the player has agreed. Main thread only.
class ApplicationRatingManager {
public:
    static ApplicationRatingManager* getInstance();

    // Asks even if the player has already rated the game. `detail` is ignored.
    void userTapOnRateButton(const std::string& message, const std::string& detail);

private:
    void openRatingDialog();
    void constructDialog(const std::string& storeUrl);
    void userAgreeToRate();
    void incrementAndUpdateValues();

    std::string ratingMessage_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Call this at every launch. Asks the player at the second launch, and then after every ten launches, until the
    // player has agreed to rate this version of the game.
    void applicationLaunched();
    void performCalculations();
    void openRatingDialogForSpecialEvent() { openRatingDialog(); }
    bool canRate() const;
    bool userAlreadyRatedCurrentVersion() const;
    bool canRateOnTheBasisOfTime() const;
    bool canRateOnTheBasisOfNumberOfLaunches() const;
};
