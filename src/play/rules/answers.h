#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/game/questions.h"

// Rules about the options of a question and the player's answer.

// Returns the index of the option with exactly this text. If there is none, returns the first option that differs only
// in the case of ASCII letters.
std::optional<std::size_t> findOptionIndex(const std::vector<YarvelOption>& options, std::string_view text);

enum class Verdict { Right, Wrong, NotAnswered };

// Judges the answer without the server's result. An empty `pressedOption` means that the player has not answered.
Verdict judgeAnswer(const std::vector<YarvelOption>& options, std::string_view pressedOption,
                    std::string_view correctAnswer);
// Converts the server's judgement: "true", "notanswered", or any other text for a wrong answer.
Verdict parseVerdict(std::string_view answerCorrect);

// Returns the options that the power-up "50-50" dims: two wrong options, or fewer if there are not two. The same
// options are chosen each time the question is shown. Otherwise the player could learn of more wrong options.
std::vector<std::string> chooseFiftyFiftyOptions(const std::vector<YarvelOption>& options,
                                                 std::string_view correctAnswer, const std::string& questionId);
