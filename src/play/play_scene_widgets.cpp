/*
 * Constructs the widgets of a running game on one layer and sets their initial visibility. Members
 * are initialized in the order of their declaration, and the timer needs the node of the board, so
 * the board must stay declared before it.
 */
#include "play/play_scene_widgets.h"

#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

PlaySceneWidgets::PlaySceneWidgets(Node& layer, const PlayLayout& layout, Node& road, PlayHeader& header,
                                   GameSound& sound)
    : layer(layer),
      header(header),
      sound(sound),
      powerUpLayer(put(layer, PowerUPLayer::createPowerUPLayer(),
                       {0, layout.boardBottom() - layout.powerUpLayerYOffsetFromBoard})),
      board(layer, layout),
      timer(layer, board.node()),
      gameModeStrip(layer, layout),
      options(layer, layout),
      feedback(layer, layout),
      players(layer, road, layout) {
    const Size screen = layout.visibleSize;
    miniLeaderboard = MiniLeaderboard::createMiniLeaderboard({screen.width, 0.3f * screen.height});
    // On a screen 1000 high, the leaderboard is 300 high and placed at y = 230.
    put(layer, miniLeaderboard, {0, 0.25f * screen.height - 20});
    miniLeaderboard->setVisible(false);
    powerUpLayer->setVisible(false);
    board.showSoundState(sound.isSoundOn());
    if (isRelearningGame()) timer.hide();
}
