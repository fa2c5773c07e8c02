#pragma once

#include <optional>
#include <string>

#include "play/feedback_panel.h"
#include "play/mini_leaderboard.h"
#include "play/mode_strip.h"
#include "play/option_list.h"
#include "play/play_header.h"
#include "play/play_sound.h"
#include "play/players_at_table.h"
#include "play/power_up_layer.h"
#include "play/question_board.h"
#include "play/question_timer.h"
#include "play/rules/own_moves.h"
#include "play/rules/question_stage.h"
#include "sdk/facebook_native_ad.h"

class ResultLayer;

// What has become known of a question since it was asked. It outlasts a cut line, after which the question is shown
// again.
struct QuestionNotes {
    std::string questionId;
    int number = 0;             // in the game; 0 when nobody has told it
    std::string fastestPlayer;  // or "false"
};

// What the scene and its two flows all need to know.
struct PlayStatus {
    engine::Ref<ResultLayer> resultLayer;                  // null until the game is over
    TableQuestion question;                                // on the board
    std::optional<quobi::FacebookNativeAd> advertisement;  // which stands there in its place
    QuestionNotes notes;                                   // on it
    OwnMoves moves;                                        // on it too
    QuestionStage stage = QuestionStage::Asked;
};

// The components of a game under way. They stand in the order in which they are built, which decides who is in front at
// the same height. They do not know each other: the flows and the scene connect them.
struct PlayParts {
    PlayParts(engine::Node& layer, const PlayLayout& layout, engine::Node& road, PlayHeader& header, PlaySound& sound);

    engine::Node& layer;
    PlayHeader& header;
    PlaySound& sound;
    engine::Ref<PowerUPLayer> powerUpLayer;
    QuestionBoard board;
    QuestionTimer timer;
    ModeStrip modeStrip;
    OptionList options;
    FeedbackPanel feedback;
    PlayersAtTable players;
    engine::Ref<MiniLeaderboard> miniLeaderboard;
};
