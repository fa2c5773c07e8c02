#pragma once

#include <ctime>

// Returns the processor time that `work` needs in all threads. It does not depend on the load of the machine.
template <class Work>
double processorSeconds(Work work) {
    const std::clock_t start = std::clock();
    work();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}
