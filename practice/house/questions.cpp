/*
 * Reads the question file, makes True/False claims from it, and draws questions for a game. Each
 * line is checked before it is stored, and the claims are made once all lines are read. A draw
 * groups the questions by how well they fit the wish, mixes and orders each group, and joins the
 * groups, best first. The drawn pointers lead into lists that do not change after construction, so
 * they are valid as long as the `Questions` object.
 */
#include "practice/house/questions.h"

#include <algorithm>
#include <map>
#include <set>

#include "practice/house/house.h"
#include "practice/text.h"

namespace practice {
namespace {

bool among(const std::vector<std::string>& texts, const std::string& text) {
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}

// The weights 4, 2 and 1 let a matching kind outweigh key and category together, as 2 + 1 is less
// than 4. Each sum also stands for exactly one combination of matches, which `draw` relies on. An
// empty list in the wish matches nothing and so favours no question.
int fit(const Question& question, const QuestionWish& wish) {
    return 4 * among(wish.kinds, question.kind()) + 2 * among(wish.keys, question.key) +
           among(wish.categories, question.category);
}

// Only halves, and no strict order: players who have had all questions would meet them in the same order again.
void putLatelyAskedLast(std::vector<const Question*>& questions, const std::map<std::string, Millis>& asked) {
    const auto time_of = [&](const Question* question) {
        const auto found = asked.find(question->key);
        // A question that was never asked counts as asked at 0, before all others.
        return found == asked.end() ? 0 : found->second;
    };
    std::vector<Millis> times;
    for (const auto question : questions) times.push_back(time_of(question));
    // The lower median. For the times 0, 20, 50 and 70 it is 20, so the first two questions go to
    // the front half.
    const auto middle = times.begin() + (std::ssize(times) - 1) / 2;
    std::ranges::nth_element(times, middle);
    // Stable, so both halves keep their shuffled order. Questions with the median time itself stay
    // in front: if none was ever asked, nothing moves.
    std::ranges::stable_partition(questions, [&](const Question* question) { return time_of(question) <= *middle; });
}

// The first of each category, then the second of each, and so on. So all are asked as often, until one has no more.
void takeCategoriesInTurn(std::vector<const Question*>& questions) {
    std::map<std::string, int> counts;
    std::map<const Question*, int> places;
    // Places are counted before sorting, while the order is still the one to keep. For A1, A2, B1
    // they are 0, 1, 0, and the stable sort makes this A1, B1, A2.
    for (const auto question : questions) places[question] = counts[question->category]++;
    std::ranges::stable_sort(questions, {}, [&](const Question* question) { return places[question]; });
}

// "The largest ocean? Arctic": False.
Question claimFrom(const Question& question, bool is_true) {
    const std::string text = question.text + " " + (is_true ? question.right : question.wrong.front());
    // The key comes from the whole claim with its answer, so a claim and the question it was made
    // from are remembered separately in `asked`.
    return {fingerprint(text), question.category, text, is_true ? "True" : "False", {is_true ? "False" : "True"}};
}

}  // namespace

std::string Question::kind() const {
    if (media.empty()) return "text";
    // The film is checked first, because the media of a video question is its .png preview and
    // would make it an image.
    return !film.empty() ? "video" : media.ends_with(".mp3") ? "audio" : "image";
}

Questions::Questions(std::string_view file_text) {
    std::string category;
    int number = 0;
    for (const auto& line : split(file_text, '\n')) {
        ++number;
        if (line.empty() || line.starts_with('#')) continue;
        if (line.starts_with('[') && line.ends_with(']')) {
            // "[rivers:nature]" puts the category "rivers" into the part "nature". Without a
            // colon, front and back are the same text, and the category becomes a part of its own
            // name.
            const auto heading = split(line.substr(1, line.size() - 2), ':');
            category = heading.front();
            putOnMeter(category, heading.back());
        } else if (const auto problem = take(line, category); !problem.empty()) {
            problems_.push_back("line " + std::to_string(number) + ": " + problem);
        }
    }
    for (const auto& question : questions_) {
        // Counts the claims and not the questions, so that True and False alternate, beginning
        // with True, even when questions with media are skipped in between.
        if (question.media.empty()) claims_.push_back(claimFrom(question, claims_.size() % 2 == 0));
    }
}

void Questions::putOnMeter(const std::string& category, const std::string& part) {
    auto place = std::ranges::find(meter_, part, &MeterPart::name);
    // `insert` may move the elements, so `place` has to be set anew. Parts keep the order in which
    // the file first names them.
    if (place == meter_.end()) place = meter_.insert(place, {part, {}});
    if (!among(place->categories, category)) place->categories.push_back(category);
}

// The fields are the question, the right answer, three wrong ones and perhaps a media file.
// Nothing is stored until every check has passed, and an empty result means success.
std::string Questions::take(std::string_view line, const std::string& category) {
    const auto fields = split(line, '|');
    if (category.empty()) return "no [category] stands above it";
    if (fields.size() != 5 && fields.size() != 6) return "a question needs four answers, with a | before each";
    if (among(fields, "")) return "a field is empty";

    // The game finds the right option without regard to case.
    std::set<std::string> answers;
    // "Nile" and "nile" become one entry, which leaves three instead of four and rejects the line.
    for (int field = 1; field <= 4; ++field) answers.insert(lowerCase(fields[field]));
    if (answers.size() != 4) return "two answers are the same";

    auto media = fields.size() == 6 ? fields[5] : "";
    const auto film = media.ends_with(".webm") ? media : "";
    // "falls.webm" stays as the film, and the media becomes "falls.png". Both files have to exist.
    if (!film.empty()) media.replace(media.rfind('.'), media.npos, ".png");
    if (!media.empty() && !media.ends_with(".png") && !media.ends_with(".mp3")) {
        return media + " is no .png, .mp3 or .webm";
    }
    for (const auto& file : {film, media}) {
        if (!file.empty() && !artFile(file)) return "there is no " + file;
    }

    // The answers are not part of the key, so correcting one keeps the history of the question.
    // The same text with another picture is a different question.
    const auto key = fingerprint(fields[0] + media);
    for (const auto& earlier : questions_) {
        if (earlier.key == key) return "this question is there already";
    }
    questions_.push_back({key, category, fields[0], fields[1], {fields[2], fields[3], fields[4]}, media, film});
    // Only a category with a valid question gets here, whereas the meter also lists those that
    // have just a heading.
    if (!among(categories_, category)) categories_.push_back(category);
    return "";
}

std::vector<const Question*> Questions::draw(const QuestionWish& wish, Chance& chance) const {
    std::map<int, std::vector<const Question*>, std::greater<>> by_fit;
    // One "claim" among the kinds is enough to draw from the claims alone, even if other kinds are
    // listed too.
    const auto& all = among(wish.kinds, "claim") ? claims_ : questions_;
    for (const auto& question : all) by_fit[fit(question, wish)].push_back(&question);

    std::vector<const Question*> drawn;
    for (auto& [fit, questions] : by_fit) {
        // Shuffling has to come first, since the next two steps only regroup and otherwise keep
        // the order they find.
        chance.shuffle(questions);
        putLatelyAskedLast(questions, wish.asked);
        // All questions of a group have the same fit, so either all of them are in a wished
        // category or none is. Looking at the first is enough.
        if (among(wish.categories, questions.front()->category)) takeCategoriesInTurn(questions);
        drawn.insert(drawn.end(), questions.begin(), questions.end());
    }
    if (wish.film_first) {
        // Searches before the list is cut, so a video is found even if it fits badly. It swaps
        // places with the first question, which may then be cut off.
        const auto film = std::ranges::find(drawn, "video", &Question::kind);
        if (film != drawn.end()) std::iter_swap(drawn.begin(), film);
    }
    // A count of 0 still gives one question. If there are fewer than wished, all of them are
    // returned.
    drawn.resize(std::min<std::size_t>(drawn.size(), std::max(wish.count, 1)));
    return drawn;
}

}  // namespace practice
