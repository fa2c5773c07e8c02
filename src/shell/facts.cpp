#include "shell/facts.h"

#include <algorithm>
#include <limits>

#include "engine/core/random.h"
#include "engine/device/files.h"
#include "engine/device/settings.h"
#include "platform/device/game_helper.h"
#include "platform/log.h"
#include "platform/log_line.h"
#include "platform/settings_keys.h"
#include "widgets/kit/quobi_label.h"

namespace {

constexpr int kMaxFactLength = 90;

constexpr const char* kBuiltInFacts[] = {
    "Do you know an ostrich can run 70 kilometers per hour.",
    "Do you know Pigs are the fourth most intelligent animal in the world.",
    "Do you know that Dolphins can swim 60 kilometers per hour.",
    "Do you know the name 'India' is derived from the River Indus.",
    "A cat's tail contains 10 percent of the total number of bones in its body.",
    "India has the largest Postal Network in the world.",
    "The term 'Astronaut' comes from the Greek words that mean 'Star' and 'Sailor'.",
    "A snail can sleep for 3-4 years at a time!",
    "A Cheetah does not roar like a Lion, it purrs like a Cat (meow).",
    "Do you know that a group of Jellyfish is called a smack.",
    "The Nile Crocodile can hold its breath for up to 2 hours under water.",
    "Do you know that the wings of the Hummingbird can beat 200 times a second.",
    "A Seahorse can move its eyes in the opposite direction to scan the water for food.",
    "Do you know that less than 1 percent of Antarctica is ice-free.",
    "Do you know that Corn is grown on every continent except Antarctica.",
    "The eye of an Ostrich is bigger than its brain.",
    "Dolphins sleep in a semi-alert state. They rest half of their brain at a time.",
    "New Jersey has the highest concentration of shopping malls in the US.",
};

template <typename Facts>
std::string pickRandom(const Facts& facts) {
    return facts[engine::randomInt(0, static_cast<int>(std::size(facts)) - 1)];
}

// Returns an empty text if the file cannot be read, for example because it has not been downloaded yet.
std::string readFactsFile() {
    const std::string path = engine::writableFolder() + keys::kFactsFile;
    const std::optional<std::string> text = engine::tryReadFile(path);
    if (!text && engine::fileExists(path)) quobi::logLine("LINE 264", "File read fail");
    return text.value_or("");
}

}  // namespace

std::string pickFact() {
    std::string fact = getLeastRecentlyUsedFact(parseFacts(readFactsFile()));
    if (fact.ends_with('\r')) fact.pop_back();
    if (fact.empty()) fact = pickRandom(kBuiltInFacts);
    fact = GameHelper::getInstance()->getTrimmedStringWithRange(fact, kMaxFactLength);
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "LINE 270", "Final selected fact : : %s ", fact.c_str());
    return fact;
}

std::vector<std::string> parseFacts(std::string_view text) {
    const char delimiter = text.find('\n') != std::string_view::npos ? '\n' : '\r';
    std::vector<std::string> facts;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find(delimiter));
        if (!line.empty()) facts.emplace_back(line);
        text.remove_prefix(std::min(line.size() + 1, text.size()));
    }
    return facts;
}

std::string getLeastRecentlyUsedFact(const std::vector<std::string>& facts) {
    int minShowCount = std::numeric_limits<int>::max() - 1;
    std::vector<std::string> leastShownFacts;
    for (const std::string& fact : facts) {
        if (!QuobiLabel::checkIfUTF(fact) || keys::isReservedKey(fact)) continue;
        const int showCount = engine::settings().getInt(fact);
        if (showCount < minShowCount) leastShownFacts.clear();
        minShowCount = std::min(minShowCount, showCount);
        if (showCount == minShowCount) leastShownFacts.push_back(fact);
    }
    if (leastShownFacts.empty()) return "";
    const std::string picked = pickRandom(leastShownFacts);
    engine::settings().setInt(picked, minShowCount + 1);
    return picked;
}
