#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// What makes an answer right, and how a pressed option is remembered.

enum class Verdict { Right, Wrong, NotAnswered };

// By the game's own knowledge; an empty text means that nothing was pressed.
Verdict judgeAnswer(std::string_view pressed, std::string_view correctAnswer);
// By the server's word: "true", "notanswered", or anything else for a wrong answer.
Verdict readVerdict(std::string_view answerCorrect);

// The slots that "50-50" dims: two of the wrong options at random, or as many as there are.
std::vector<std::size_t> drawFiftyFifty(const std::vector<std::string>& shownOptions, std::string_view correctAnswer);

// The last press. It is kept in the settings, so that it outlasts the scene and the program.
struct StoredPress {
    std::string text;
    std::string questionId;

    static StoredPress load();
    void store() const;
    static void forget();
};
