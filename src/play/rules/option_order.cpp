/*
 * Decides which options are shown and in which slot. arrangeOptions() first shuffles in a fixed
 * way, then cuts the list to the number of slots, and finally distributes the rest with the seed.
 * Without the first shuffle, the surplus options would come from the end of the given list.
 */
#include "play/rules/option_order.h"

#include <algorithm>
#include <bit>
#include <numeric>
#include <optional>
#include <random>

#include "platform/log.h"
#include "play/rules/answers.h"

namespace {

constexpr char kLogTag[] = "YarvelQuiz";

// Returns a random number from 0 to `maximum`. The standard distributions are not used, because their results differ
// between standard libraries.
std::size_t randomNumberUpTo(std::minstd_rand& generator, std::size_t maximum) {
    // The mask is the smallest number of the form 2^n - 1 that covers `maximum`. For 2 it is 3,
    // and a drawn 3 is rejected. A remainder would prefer some numbers slightly.
    const std::size_t mask = std::bit_ceil(maximum + 1) - 1;
    while (true) {
        const std::size_t number = (generator() - generator.min()) & mask;
        if (number <= maximum) return number;
    }
}

// Converts "1" to slot 0 and "4" to slot 3. For "0" the difference is -1, which becomes a huge
// unsigned number and fails the range check.
std::optional<std::size_t> pinnedSlot(const YarvelOption& option) {
    if (option.position.size() != 1) return std::nullopt;
    const auto slot = static_cast<std::size_t>(option.position.front() - '1');
    if (slot >= kOptionSlots) return std::nullopt;
    return slot;
}

// If there are more options than slots, removes the surplus options. Keeps all required options. Fills the remaining
// slots with the options that have a fixed position, and then with the others.
void removeSurplusOptions(std::vector<YarvelOption>& options, std::initializer_list<std::string_view> requiredTexts) {
    if (options.size() <= kOptionSlots) return;
    std::ranges::stable_partition(options, [](const YarvelOption& option) { return pinnedSlot(option).has_value(); });
    for (const std::string_view text : requiredTexts) {
        const auto found = findOptionIndex(options, text);
        // Moves the option to the front and shifts those before it back by one: A B C D with C
        // required becomes C A B D. The cut below then spares it.
        if (found) std::rotate(options.begin(), options.begin() + *found, options.begin() + *found + 1);
    }
    options.resize(kOptionSlots);
}

}  // namespace

void shuffleOptions(std::vector<YarvelOption>& options) {
    // Default construction always uses the same seed, which makes the order repeatable.
    std::minstd_rand generator;
    for (std::size_t i = 0; i + 1 < options.size(); ++i) {
        const std::size_t distance = randomNumberUpTo(generator, options.size() - 1 - i);
        if (distance != 0) std::swap(options[i], options[i + distance]);
    }
}

std::vector<YarvelOption> randomizeOptions(const std::vector<YarvelOption>& options, std::uint32_t seed) {
    auto* log = quobi::Log::getInstance();
    std::vector<YarvelOption> slots(options.size());
    std::vector<std::size_t> freeSlots(options.size());
    std::iota(freeSlots.begin(), freeSlots.end(), 0);

    std::vector<YarvelOption> unpinned;
    for (const YarvelOption& option : options) {
        const auto slot = pinnedSlot(option);
        // Erases nothing if the slot is taken or does not exist. If two options want "2", the
        // first gets it, and the second is distributed at random.
        if (slot && std::erase(freeSlots, *slot) > 0) {
            log->writeLog(quobi::Log::Error, kLogTag, "Option at : %s is %s", option.position.c_str(),
                          option.text.c_str());
            slots[*slot] = option;
        } else {
            unpinned.push_back({option.text, "0", option.callTo});
        }
    }

    std::mt19937 generator(seed);
    for (const YarvelOption& option : unpinned) {
        log->writeLog(quobi::Log::Error, kLogTag, "Option : %s", option.text.c_str());
        // There are as many free slots as options left to place, so the divisor is never 0. With
        // free slots 0, 2 and 3, a drawn 7 gives index 1, which is slot 2.
        const std::size_t slot = freeSlots[generator() % freeSlots.size()];
        slots[slot] = option;
        std::erase(freeSlots, slot);
    }

    int number = 0;
    for (const YarvelOption& option : slots) {
        log->writeLog(quobi::Log::Error, kLogTag, "Option at : %d is %s", number++, option.text.c_str());
    }
    return slots;
}

std::vector<YarvelOption> arrangeOptions(std::vector<YarvelOption> options,
                                         std::initializer_list<std::string_view> requiredTexts, std::uint32_t seed) {
    shuffleOptions(options);
    removeSurplusOptions(options, requiredTexts);
    return randomizeOptions(options, seed);
}

std::vector<YarvelOption> makeAdvertisementOptions(const std::string& callToAction,
                                                   const std::vector<YarvelOption>& alternates) {
    // Stands first in the list, so randomizeOptions() gives it the top slot even if an alternate
    // also has position "1".
    std::vector<YarvelOption> options{{.text = callToAction, .position = "1"}};
    for (const YarvelOption& alternate : alternates) {
        if (options.size() < kOptionSlots) options.push_back(alternate);
    }
    return options;
}
