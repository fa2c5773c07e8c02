#pragma once

#include <string>

#include "engine/scene/layer.h"

// Has the controller ask for a rating, and opens the store's page on a yes. It shows nothing itself.
class ApplicationRatingLayer : public engine::Layer {
public:
    // False while no scene runs.
    static bool showApplicationRatingLayer(const std::string& title, const std::string& message,
                                           const std::string& storeUrl);

    // Before it enters the stage. The title is not shown.
    void setRateAndReviewInformation(const std::string& title, std::string message, std::string storeUrl);

    void enter() override;

private:
    void constructDialog();

    std::string ratingMessage_;
    std::string storeUrl_;

public:  // Spare: nothing calls these.
    void animateToShow(bool show) { setVisible(show); }
};
