#pragma once

#include <ctime>

// What `work` takes of the processor, in all threads, so that a busy machine does not count.
template <class Work>
double processorSeconds(Work work) {
    const std::clock_t start = std::clock();
    work();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}
