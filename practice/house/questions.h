#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "practice/house/agenda.h"
#include "practice/house/chance.h"

namespace practice {

struct Question {
    std::string key;  // the same in every run
    std::string category;
    std::string text;
    std::string right;
    std::vector<std::string> wrong;  // three, or one if the answer is True or False
    std::string media;               // a picture or sound; empty if there is none
    std::string film;                // If this is set, `media_file` is its preview picture.

    std::string kind() const;  // "text", "image", "audio" or "video"
};

// Criteria for choosing the questions of a game. The kinds matter most, then the keys, and then the categories.
struct QuestionWish {
    int count = 0;
    // An empty list means all kinds. "claim" selects only True/False questions.
    std::vector<std::string> kinds;
    std::vector<std::string> keys;
    std::vector<std::string> categories;
    // The time when each question was last asked, by the question's key. Among questions that match equally well, the
    // half that was asked longest ago comes first.
    std::map<std::string, Millis> asked;
    bool film_first = false;  // The first question is a video question if there is one.
};

struct MeterPart {
    std::string name;
    std::vector<std::string> categories;
};

// All questions, read from a file. The head of the file explains its format.
class Questions {
public:
    explicit Questions(std::string_view file_text);

    const std::vector<Question>& all() const { return questions_; }
    const std::vector<std::string>& categories() const { return categories_; }
    const std::vector<MeterPart>& meter() const { return meter_; }
    // Returns messages about invalid lines, such as "line 7: ...". These lines are ignored.
    const std::vector<std::string>& problems() const { return problems_; }

    // Returns `preferences.count` different questions, with the same number from each preferred category. If too few
    // questions match the preferences, adds others.
    std::vector<const Question*> draw(const QuestionWish& wish, Chance& chance) const;

private:
    void putOnMeter(const std::string& category, const std::string& part);
    // Returns an error message if the line is invalid.
    std::string take(std::string_view line, const std::string& category);

    std::vector<Question> questions_;
    std::vector<Question> claims_;  // created from the questions without media
    std::vector<std::string> categories_;
    std::vector<MeterPart> meter_;
    std::vector<std::string> problems_;
};

}  // namespace practice
