#pragma once

#include <string>

// Asks the player to rate the game, and opens the store's web page if the player agrees. The settings store when the
// player was asked and whether the player has rated the game. Main thread only.
class ApplicationRatingManager {
public:
    static ApplicationRatingManager* getInstance();

    // Always asks, even if the player has already rated the game. `detail` is ignored.
    void userTapOnRateButton(const std::string& message, const std::string& detail);

private:
    void openRatingDialog();
    void constructDialog(const std::string& storeUrl);
    void userAgreeToRate();
    void incrementAndUpdateValues();

    std::string ratingMessage_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Call this at every launch. Asks the player to rate the game after every ten launches.
    void applicationLaunched();
    void performCalculations();
    void openRatingDialogForSpecialEvent() { openRatingDialog(); }
    bool canRate() const;
    bool userAlreadyRatedCurrentVersion() const;
    bool canRateOnTheBasisOfTime() const;
    bool canRateOnTheBasisOfNumberOfLaunches() const;
};
