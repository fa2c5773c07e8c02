#pragma once

#include "controller/screens/main_layer_z.h"
#include "engine/core/geometry.h"

// The positions and sizes of the parts of the game scene. They are calculated once, when the scene is created.
struct PlayLayout {
    static constexpr float boardHeight = 300;
    static constexpr float yOffsetForQuestionBoardFromTop = 70;
    static constexpr float mineProfileYOffset = 150;

    PlayLayout(engine::Size visible, float topInset)
        : visibleSize(visible),
          top(visible.height - topInset),
          boardWidth(whole(0.95 * visible.width)),
          optionsWidth(boardWidth),
          offsetYFromBoard(whole(0.088 * visible.height)),
          powerUpLayerYOffsetFromBoard(0.075f * visible.height) {}

    float centreX() const { return visibleSize.width / 2; }
    float boardBottom() const { return top - yOffsetForQuestionBoardFromTop - boardHeight; }
    engine::Vec2 boardCentre() const { return {centreX(), boardBottom() + boardHeight / 2}; }
    engine::Vec2 ownHolder() const { return {centreX(), mineProfileYOffset}; }

    engine::Size visibleSize;
    float top;  // below the camera's notch
    float boardWidth;
    float optionsWidth;
    float offsetYFromBoard;
    float powerUpLayerYOffsetFromBoard;

private:
    static float whole(double points) { return static_cast<float>(static_cast<int>(points)); }
};

// The z orders of the game scene. All components add their nodes directly to the scene's layer, so that a node of one
// component can be drawn between two nodes of another.
namespace play_z {
inline constexpr int kBoard = 0;  // also the scenery, the feedback and the power-ups
inline constexpr int kHeader = 1;
inline constexpr int kOptions = 1;
inline constexpr int kOptionMarks = 2;
inline constexpr int kPlayers = main_layer_z::kOverPage;  // also the road
inline constexpr int kNotices = kPlayers;
inline constexpr int kResult = kPlayers;
inline constexpr int kOffline = 101;  // above the counters of the result
inline constexpr int kPenaltyWord = 101;
inline constexpr int kEmoticonPicker = 101;
inline constexpr int kOwnButtons = 102;
}  // namespace play_z
