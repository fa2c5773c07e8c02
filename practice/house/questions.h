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
    std::vector<std::string> wrong;  // three, or one to a claim
    std::string media;               // the name of a picture or a sound, if it has one
    std::string film;                // the name of a film; the picture is then its still

    std::string kind() const;  // "text", "image", "audio" or "video"
};

// What is wished of the questions of a game, the weightiest wish first.
struct QuestionWish {
    int count = 0;
    std::vector<std::string> kinds;  // empty: no matter; "claim" excludes all else
    std::vector<std::string> keys;
    std::vector<std::string> categories;
    // When the players last had them, by key. Of those that fit alike, the half that was asked longest ago comes first.
    std::map<std::string, Millis> asked;
    bool film_first = false;  // whatever else is wished
};

struct MeterPart {
    std::string name;
    std::vector<std::string> categories;
};

// All questions. Their file explains its own form.
class Questions {
public:
    explicit Questions(std::string_view file_text);

    const std::vector<Question>& all() const { return questions_; }
    const std::vector<std::string>& categories() const { return categories_; }
    const std::vector<MeterPart>& meter() const { return meter_; }          // of knowledge
    const std::vector<std::string>& problems() const { return problems_; }  // "line 7: ..."; such lines are left out

    // None comes twice, and each wished category comes as often. Where too few meet the wish, others fill up.
    std::vector<const Question*> draw(const QuestionWish& wish, Chance& chance) const;

private:
    void putOnMeter(const std::string& category, const std::string& part);
    std::string take(std::string_view line, const std::string& category);  // returns what is wrong with it

    std::vector<Question> questions_;
    std::vector<Question> claims_;  // made of those that are mere text
    std::vector<std::string> categories_;
    std::vector<MeterPart> meter_;
    std::vector<std::string> problems_;
};

}  // namespace practice
