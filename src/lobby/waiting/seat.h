#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "widgets/kit.h"

class RoundPicture;

namespace lobby {

// Shows one opponent during the matchmaking: a round picture, with the name and chips to its right. While the slot is
// free, avatars slide through the picture, and a bar moves below the text "Searching ...". The position of this node is
// the center of the picture.
class Seat : public engine::Node {
public:
    static constexpr int kCount = 4;
    enum class Order { AtRandom, InTurn };

    // Returns the position of a slot. Index 0 is at the top, 3 at the bottom.
    static engine::Vec2 placeOf(int index, float room);

    // The new slot and its texts are hidden.
    explicit Seat(engine::MenuItem::Handler whenTapped = {});
    ~Seat() override;

    // Shows the slot with a short animation. A free slot then starts its search animation.
    void popUp(bool isTableWaiting);
    void startSearching(Order order = Order::AtRandom);
    void stopSearching();

    // If `isAnimated` is true, the name and chips slide into view a moment later, with a sound.
    void take(const std::string& playerId, const std::string& name, std::int64_t chips, bool announced);
    void updatePlayerPicture();
    // Removes the player from the slot, and starts the search animation again.
    void resetPlayerHolder();
    const std::string& playerId() const { return playerId_; }
    bool isFree() const { return playerId_.empty(); }

    // Hides the texts and shrinks the picture to nothing.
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
    engine::Ref<RoundPicture> pictureWindow_;  // null while the slot is free
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<QuobiLabel> valueLabel_;
    engine::Ref<engine::Node> searchBar_;
    engine::ActionRun reveal_;
    std::string playerId_;
};

}  // namespace lobby
