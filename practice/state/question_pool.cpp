/*
 * Turns the text of a question file into questions and picks those for a game. The constructor
 * reads the lines in order, because a heading sets the category for the lines below it, and then
 * derives the True/False questions from the accepted ones. Picking groups the questions by how
 * well they match, shuffles and reorders within each group, and joins the groups from best to
 * worst. The results are pointers into the pool's vectors, which change only during construction,
 * so they must not outlive the pool.
 */
#include "practice/state/question_pool.h"

#include <algorithm>
#include <map>
#include <set>

#include "practice/state/server_state.h"
#include "practice/text.h"

namespace practice {
namespace {

bool contains(const std::vector<std::string>& texts, const std::string& text) {
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}

int matchScore(const Question& question, const QuestionPreferences& preferences) {
    // Each weight exceeds the sum of the smaller ones (4 > 2 + 1), so a matching kind outweighs a
    // matching key and category together. The sum also tells which criteria matched: 5 means the
    // kind and the category, but not the key.
    return 4 * contains(preferences.question_kinds, question.kind()) +
           2 * contains(preferences.question_keys, question.key) + contains(preferences.categories, question.category);
}

// Moves the half of the questions that was asked most recently to the end. Does not sort the questions by time, because
// players who have had all of them would get them in the same order again.
void moveRecentlyAskedToEnd(std::vector<const Question*>& questions, const std::map<std::string, Millis>& asked) {
    const auto time_of = [&](const Question* question) {
        const auto found = asked.find(question->key);
        return found == asked.end() ? 0 : found->second;
    };
    std::vector<Millis> times;
    for (const auto question : questions) times.push_back(time_of(question));
    // For four questions the index is (4 - 1) / 2 = 1. With the times 0, 0, 50 and 90 the limit is
    // 0, so the last two move back. If none was asked before, all times are 0 and the shuffled
    // order stays.
    const auto middle = times.begin() + (std::ssize(times) - 1) / 2;
    std::ranges::nth_element(times, middle);
    std::ranges::stable_partition(questions, [&](const Question* question) { return time_of(question) <= *middle; });
}

// Sorts the questions so that one question of each category comes first, then a second one of each, and so on. So each
// category comes equally often until it has no more questions.
void alternateCategories(std::vector<const Question*>& questions) {
    std::map<std::string, int> counts;
    std::map<const Question*, int> places;
    // Questions of the categories A, A, B, A, B get the places 0, 1, 0, 2, 1, which sorts them as
    // A, B, A, B, A. The sort is stable, so the earlier order stays within each round.
    for (const auto question : questions) places[question] = counts[question->category]++;
    std::ranges::stable_sort(questions, {}, [&](const Question* question) { return places[question]; });
}

// Returns a question such as "Which is the largest ocean? Arctic", with the answer False.
Question makeTrueFalseQuestion(const Question& question, bool is_true) {
    const std::string text = question.text + " " + (is_true ? question.right_answer : question.wrong_answers.front());
    return {fingerprint(text), question.category, text, is_true ? "True" : "False", {is_true ? "False" : "True"}};
}

}  // namespace

std::string Question::kind() const {
    if (media_file.empty()) return "text";
    // The video is tested first, because a video question also has a .png as its media file.
    return !video_file.empty() ? "video" : media_file.ends_with(".mp3") ? "audio" : "image";
}

QuestionPool::QuestionPool(std::string_view file_text) {
    std::string category;
    int number = 0;
    for (const auto& line : split(file_text, '\n')) {
        ++number;
        if (line.empty() || line.starts_with('#')) continue;
        if (line.starts_with('[') && line.ends_with(']')) {
            const auto heading = split(line.substr(1, line.size() - 2), ':');
            category = heading.front();
            addCategoryToKnowledgeMeter(category, heading.back());
        } else if (const auto problem = parseLineAndReturnError(line, category); !problem.empty()) {
            parse_errors_.push_back("line " + std::to_string(number) + ": " + problem);
        }
    }
    // True and false claims alternate, starting with a true one. A question without media that is
    // inserted early in the file therefore flips the claims after it, which changes their texts
    // and keys.
    for (const auto& question : questions_) {
        if (question.media_file.empty())
            true_false_questions_.push_back(makeTrueFalseQuestion(question, true_false_questions_.size() % 2 == 0));
    }
}

void QuestionPool::addCategoryToKnowledgeMeter(const std::string& category, const std::string& section) {
    auto place = std::ranges::find(knowledge_meter_, section, &KnowledgeMeterSection::name);
    if (place == knowledge_meter_.end()) place = knowledge_meter_.insert(place, {section, {}});
    if (!contains(place->categories, category)) place->categories.push_back(category);
}

std::string QuestionPool::parseLineAndReturnError(std::string_view line, const std::string& category) {
    const auto fields = split(line, '|');
    if (category.empty()) return "there is no [category] above this line";
    if (fields.size() != 5 && fields.size() != 6) return "a question needs four answers, with a | before each";
    if (contains(fields, "")) return "a field is empty";

    // If no option matches the right answer exactly, the client ignores case. So answers must not differ only in case.
    std::set<std::string> answers;
    for (int field = 1; field <= 4; ++field) answers.insert(toLowerCase(fields[field]));
    if (answers.size() != 4) return "two answers are the same";

    auto media = fields.size() == 6 ? fields[5] : "";
    const auto film = media.ends_with(".webm") ? media : "";
    if (!film.empty()) media.replace(media.rfind('.'), media.npos, ".png");
    if (!media.empty() && !media.ends_with(".png") && !media.ends_with(".mp3")) {
        return media + " is not a .png, .mp3 or .webm file";
    }
    for (const auto& file : {film, media}) {
        if (!file.empty() && !readArtFile(file)) return "the file " + file + " does not exist";
    }

    // The key covers the text and the media but not the answers, so a question with a corrected
    // answer keeps its key and its last asked time.
    const auto key = fingerprint(fields[0] + media);
    for (const auto& earlier : questions_) {
        if (earlier.key == key) return "this question already exists";
    }
    questions_.push_back({key, category, fields[0], fields[1], {fields[2], fields[3], fields[4]}, media, film});
    if (!contains(categories_, category)) categories_.push_back(category);
    return "";
}

std::vector<const Question*> QuestionPool::pickQuestions(const QuestionPreferences& preferences,
                                                         RandomSource& random) const {
    std::map<int, std::vector<const Question*>, std::greater<>> by_fit;
    const auto& all = contains(preferences.question_kinds, "claim") ? true_false_questions_ : questions_;
    for (const auto& question : all) by_fit[matchScore(question, preferences)].push_back(&question);

    std::vector<const Question*> drawn;
    for (auto& [fit, questions] : by_fit) {
        random.shuffle(questions);
        moveRecentlyAskedToEnd(questions, preferences.question_last_asked_times);
        // All questions of a group have the same score, and its lowest bit is the category match.
        // So the first question can stand for the whole group.
        if (contains(preferences.categories, questions.front()->category)) alternateCategories(questions);
        drawn.insert(drawn.end(), questions.begin(), questions.end());
    }
    if (preferences.starts_with_video) {
        const auto film = std::ranges::find(drawn, "video", &Question::kind);
        // This must happen before the list is cut, since the first video may lie beyond the count.
        // The best match moves to the video's old position, and may be cut there.
        if (film != drawn.end()) std::iter_swap(drawn.begin(), film);
    }
    // A count of 0 or less still gives one question, if there is one.
    drawn.resize(std::min<std::size_t>(drawn.size(), std::max(preferences.count, 1)));
    return drawn;
}

}  // namespace practice
