#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "widgets/kit.h"

class RoundPicture;

namespace lobby {

// A place for one opponent: a round window, and two texts to its right. While it is free, faces pass through the window
// and a bar sweeps under "Searching ...". It has no size: its position is the middle of the window.
class Seat : public engine::Node {
public:
    static constexpr int kCount = 4;
    enum class Order { AtRandom, InTurn };

    // Of seat 0 to 3, from the top, when `room` is the height above the road.
    static engine::Vec2 placeOf(int index, float room);

    // Hidden, with its texts.
    explicit Seat(engine::MenuItem::Handler whenTapped = {});
    ~Seat() override;

    // Pops into view; if it is free, it then begins to search.
    void popUp(bool isTableWaiting);
    void startSearching(Order order = Order::AtRandom);
    void stopSearching();

    // Announced, name and coins slide out a moment later, with a sound.
    void take(const std::string& playerId, const std::string& name, std::int64_t chips, bool announced);
    void updatePlayerPicture();
    // The picture fades, and the search begins again.
    void resetPlayerHolder();
    const std::string& playerId() const { return playerId_; }
    bool isFree() const { return playerId_.empty(); }

    // Draws its texts in and shrinks away.
    void leaveForTheRoad(float delay, std::function<void()> whenGone);

private:
    void addSearchBar();
    void shuffleAvatarsWhileSearching(int avatar, Order order);
    void showNameAndMoneyForPlayerFound();
    void showTexts();
    engine::Vec2 namePlace() const;
    engine::Vec2 valuePlace() const;

    engine::Ref<engine::MenuItem> avatarButton_;
    engine::Ref<RoundPicture> searchWindow_;
    engine::Ref<RoundPicture> pictureWindow_;  // null while the seat is free
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<QuobiLabel> valueLabel_;
    engine::Ref<engine::Node> searchBar_;
    engine::ActionRun reveal_;
    std::string playerId_;
};

}  // namespace lobby
