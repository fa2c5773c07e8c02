#pragma once

#include <optional>
#include <string>

#include "play/feedback_panel.h"
#include "play/game_mode_strip.h"
#include "play/game_sound.h"
#include "play/mini_leaderboard.h"
#include "play/option_list.h"
#include "play/play_header.h"
#include "play/players_at_table.h"
#include "play/power_up_layer.h"
#include "play/question_board.h"
#include "play/question_timer.h"
#include "play/rules/player_actions.h"
#include "play/rules/question_stage.h"
#include "sdk/facebook_native_ad.h"

class ResultLayer;

// Facts about the current question that the server may not send again. They are kept during a lost connection, because
// the question is shown again afterwards.
struct QuestionDetails {
    std::string questionId;
    int number = 0;               // the question's number in the game, or 0 if it is unknown
    std::string fastestPlayerId;  // a player's id, "false" if nobody was the fastest, or "" if unknown
};

// The state of the running game. GamePlayScene, QuestionFlow and AnswerFlow share it.
struct PlaySceneState {
    engine::Ref<ResultLayer> resultLayer;                  // null unless the result is shown
    TableQuestion question;                                // the question on the board
    std::optional<quobi::FacebookNativeAd> advertisement;  // shown on the board instead of the question
    QuestionDetails questionDetails;
    PlayerActions playerActions;
    QuestionStage stage = QuestionStage::AwaitingOptions;
};

// The widgets of a running game, in the order in which they are built. Nodes with the same z order are drawn in this
// order. The widgets do not call each other: the flows and the scene connect them.
struct PlaySceneWidgets {
    PlaySceneWidgets(engine::Node& layer, const PlayLayout& layout, engine::Node& road, PlayHeader& header,
                     GameSound& sound);

    engine::Node& layer;
    PlayHeader& header;
    GameSound& sound;
    engine::Ref<PowerUPLayer> powerUpLayer;
    QuestionBoard board;
    QuestionTimer timer;
    GameModeStrip gameModeStrip;
    OptionList options;
    FeedbackPanel feedback;
    PlayersAtTable players;
    engine::Ref<MiniLeaderboard> miniLeaderboard;
};
