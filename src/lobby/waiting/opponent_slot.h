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
class OpponentSlot : public engine::Node {
public:
    static constexpr int kSlotCount = 4;
    enum class AvatarOrder { Random, Sequential };

    // Returns the position of a slot. Index 0 is at the top, 3 at the bottom.
    static engine::Vec2 slotPosition(int index, float usableHeight);

    // The new slot is hidden.
    explicit OpponentSlot(engine::MenuItem::Handler onTapped = {});
    ~OpponentSlot() override;

    // Shows the slot with a short animation. A free slot then starts its search animation.
    void showWithAnimation(bool isTableWaitingForPlayers);
    void startSearchAnimation(AvatarOrder order = AvatarOrder::Random);
    void stopSearchAnimation();

    // If `isAnimated` is true, the name and chips slide into view a moment later, with a sound.
    void showPlayer(const std::string& playerId, const std::string& name, std::int64_t chips, bool isAnimated);
    void updatePlayerPicture();
    // Removes the player from the slot, and starts the search animation again.
    void resetPlayerHolder();
    const std::string& playerId() const { return playerId_; }
    bool isFree() const { return playerId_.empty(); }

    // Hides the texts and shrinks the picture to nothing.
    void hideWithAnimation(float delaySeconds, std::function<void()> onFinished);

private:
    void addSearchProgressBar();
    void shuffleAvatarsWhileSearching(int avatar, AvatarOrder order);
    void showNameAndMoneyForPlayerFound();
    void showNameAndChips();
    engine::Vec2 namePosition() const;
    engine::Vec2 chipsPosition() const;

    engine::Ref<engine::MenuItem> avatarButton_;
    engine::Ref<RoundPicture> searchAnimationPicture_;
    engine::Ref<RoundPicture> playerPicture_;  // null while the slot is free
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<QuobiLabel> chipsLabel_;
    engine::Ref<engine::Node> searchProgressBar_;
    engine::ActionHandle textAnimation_;
    std::string playerId_;
};

}  // namespace lobby
