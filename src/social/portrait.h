#pragma once

#include <string>

#include "widgets/pictures/round_picture.h"

// The picture in a row of a social panel. Its download ends with it. The breadcrumbs are for the crash reporter, who
// is told when a picture comes.
class Portrait : public RoundPicture {
public:
    using RoundPicture::RoundPicture;

    // What is shown stays until the picture has come; an empty address does nothing.
    void fetch(const std::string& pictureUrl, const char* breadcrumb);
    // From the player's new address; without one, from the file that has just come with their card.
    void renew(const std::string& playerId, const std::string& pictureUrl, const char* breadcrumb);

private:
    PictureLoads download_;
};
