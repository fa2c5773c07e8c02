#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/game/questions.h"

// Which option the server means, and what makes an answer right.

// The place of the one that is written so, or else of the first that differs only in the case of ASCII letters.
std::optional<std::size_t> findOption(const std::vector<YarvelOption>& options, std::string_view text);

enum class Verdict { Right, Wrong, NotAnswered };

// By the game's own knowledge; an empty text means that nothing was pressed.
Verdict judgeAnswer(const std::vector<YarvelOption>& options, std::string_view pressed, std::string_view correctAnswer);
// By the server's word: "true", "notanswered", or anything else for a wrong answer.
Verdict readVerdict(std::string_view answerCorrect);

// What "50-50" dims: two of the wrong options, or as many as there are. The lot falls on the same ones whenever the
// question is shown: others would tell more.
std::vector<std::string> drawFiftyFifty(const std::vector<YarvelOption>& options, std::string_view correctAnswer,
                                        const std::string& questionId);
