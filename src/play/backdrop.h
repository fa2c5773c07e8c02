#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "table/table_records.h"
#include "widgets/pictures/picture_downloads.h"
#include "widgets/scenery/scenery.h"

// The scenery behind the game: the sky, two rows of houses, drifting clouds, and the road on which the players stand.
// The theme of a table can replace all pictures except the road.
class Backdrop {
public:
    explicit Backdrop(engine::Node& layer);

    void changeGameplayTheme(const TableTheme& theme);
    engine::Node& road() const { return *road_; }

private:
    void loadSky(const std::string& url);
    void loadHouses(engine::Sprite& houses, const std::string& url);
    void startClouds(const std::string& url);

    engine::Ref<engine::Node> sky_;
    engine::Ref<engine::Sprite> farHouses_;
    engine::Ref<engine::Sprite> nearHouses_;
    engine::Ref<DriftingClouds> clouds_;
    engine::Ref<Road> road_;
    PictureDownloads downloads_;
};
