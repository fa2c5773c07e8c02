#pragma once

#include "controller/screens/main_layer_z.h"
#include "engine/core/geometry.h"

// The positions and sizes of the parts of the game scene. They are calculated once, when the scene is created.
struct PlayLayout {
    static constexpr float boardHeight = 300;
    static constexpr float yOffsetForQuestionBoardFromTop = 70;
    static constexpr float mineProfileYOffset = 150;

    PlayLayout(engine::Size screenSize, float topInset)
        : visibleSize(screenSize),
          topEdge(screenSize.height - topInset),
          boardWidth(truncate(0.95 * screenSize.width)),
          optionsWidth(boardWidth),
          offsetYFromBoard(truncate(0.088 * screenSize.height)),
          powerUpLayerYOffsetFromBoard(0.075f * screenSize.height) {}

    float centerX() const { return visibleSize.width / 2; }
    float boardBottom() const { return topEdge - yOffsetForQuestionBoardFromTop - boardHeight; }
    engine::Vec2 boardCenter() const { return {centerX(), boardBottom() + boardHeight / 2}; }
    engine::Vec2 ownPlayerPosition() const { return {centerX(), mineProfileYOffset}; }

    engine::Size visibleSize;
    float topEdge;  // below the camera's notch
    float boardWidth;
    float optionsWidth;
    float offsetYFromBoard;
    float powerUpLayerYOffsetFromBoard;

private:
    static float truncate(double points) { return static_cast<float>(static_cast<int>(points)); }
};

// The z orders of the game scene. Most components add their nodes directly to the scene's layer, so that a node of one
// component can be drawn between two nodes of another.
namespace play_z {
inline constexpr int kBoard = 0;  // also the scenery, the feedback and the power-ups
inline constexpr int kHeader = 1;
inline constexpr int kOptions = 1;
inline constexpr int kOptionMarks = 2;
inline constexpr int kPlayers = main_layer_z::kForeground;  // also the road
inline constexpr int kNotices = kPlayers;
inline constexpr int kResult = kPlayers;
inline constexpr int kOffline = 101;  // above the result
inline constexpr int kPenaltyWord = 101;
inline constexpr int kEmoticonPicker = 101;
inline constexpr int kOwnButtons = 102;
}  // namespace play_z
