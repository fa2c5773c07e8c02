#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "practice/state/random_source.h"
#include "practice/state/scheduler.h"

namespace practice {

struct Question {
    std::string key;  // the same in every run
    std::string category;
    std::string text;
    std::string right_answer;
    std::vector<std::string> wrong_answers;  // three, or one if the answer is True or False
    std::string media_file;                  // a picture or sound; empty if there is none
    std::string video_file;                  // If this is set, `media_file` is its preview picture.

    std::string kind() const;  // "text", "image", "audio" or "video"
};

// Criteria for choosing the questions of a game. The kinds matter most, then the keys, and then the categories.
struct QuestionPreferences {
    int count = 0;
    // An empty list means no preference. "claim" selects only True/False questions.
    std::vector<std::string> question_kinds;
    std::vector<std::string> question_keys;
    std::vector<std::string> categories;
    // The time when each question was last asked, by the question's key. Questions that were asked recently are avoided
    // if others match equally well.
    std::map<std::string, Millis> question_last_asked_times;
    bool starts_with_video = false;  // The first question is a video question if there is one.
};

struct KnowledgeMeterSection {
    std::string name;
    std::vector<std::string> categories;
};

// All questions, read from a file. The head of the file explains its format.
class QuestionPool {
public:
    explicit QuestionPool(std::string_view file_text);

    const std::vector<Question>& all() const { return questions_; }
    const std::vector<std::string>& categories() const { return categories_; }
    const std::vector<KnowledgeMeterSection>& knowledgeMeter() const { return knowledge_meter_; }
    // Returns messages about invalid lines, such as "line 7: ...". These lines are ignored.
    const std::vector<std::string>& parseErrors() const { return parse_errors_; }

    // Returns up to `preferences.count` different questions, which are distributed evenly among the preferred
    // categories. If too few questions match the preferences, adds others.
    std::vector<const Question*> pickQuestions(const QuestionPreferences& preferences, RandomSource& random) const;

private:
    void addCategoryToKnowledgeMeter(const std::string& category, const std::string& section);
    // Returns an error message if the line is invalid.
    std::string parseLineAndReturnError(std::string_view line, const std::string& category);

    std::vector<Question> questions_;
    std::vector<Question> true_false_questions_;  // created from the questions without media
    std::vector<std::string> categories_;
    std::vector<KnowledgeMeterSection> knowledge_meter_;
    std::vector<std::string> parse_errors_;
};

}  // namespace practice
