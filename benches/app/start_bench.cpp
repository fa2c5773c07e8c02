/*
 * Starts the game's jar in a child process against a practice server in this process, and measures
 * how long it takes to reach its first frame and its lobby. A line in the program's output marks
 * the first frame, and a request that reaches the server marks the lobby. The program finds the
 * server through a file named in the environment, so both must be ready before the child starts.
 */
#include <signal.h>

#include <chrono>
#include <cstdio>
#include <fstream>
#include <memory>
#include <string>
#include <thread>

#include "fresh_data_folder.h"
#include "goals.h"
#include "practice/game_server.h"

// Measures the start of the real program, in the same way as ./run starts it. Each start has a new player.
namespace {

using Clock = std::chrono::steady_clock;

struct StartTimes {
    double firstFrame = 0;
    double lobby = 0;
};

// Writes a section header for each setting, so the settings need no grouping. The file is closed
// on return and is therefore complete before the program starts.
void writeDeployment(const practice::GameServer& house, const std::string& path) {
    std::ofstream file(path);
    for (const auto& [section, name, value] : house.deployment()) {
        file << '[' << section << "]\n" << name << '=' << value << '\n';
    }
}

// Reads the output up to a line that contains these words. Returns false if the output ends before that.
bool skipToLineWith(std::FILE* output, std::string_view words) {
    for (char line[1000]; std::fgets(line, sizeof line, output);) {
        if (std::string_view(line).find(words) != std::string_view::npos) return true;
    }
    return false;
}

std::optional<StartTimes> startOnce() {
    const FreshDataFolder folder;
    practice::GameServer house;
    writeDeployment(house, folder.path() + "/deployment.ini");
    setenv("QUIZ_DATA_FOLDER", folder.path().c_str(), 1);
    setenv("QUIZ_DEPLOYMENT", (folder.path() + "/deployment.ini").c_str(), 1);
    const auto begun = Clock::now();
    const auto seconds = [&] { return std::chrono::duration<double>(Clock::now() - begun).count(); };
    // The shell prints its process number, and exec then hands that number to timeout. A SIGTERM
    // to it is passed on to Java.
    const char* command = "echo $$; SDL_VIDEODRIVER=offscreen exec timeout 30 java -jar '" GAME_JAR "' 2>&1";
    const std::unique_ptr<std::FILE, decltype(&pclose)> output(popen(command, "r"), pclose);
    // The child already has its own copy of the environment.
    unsetenv("QUIZ_DEPLOYMENT");

    pid_t program = 0;
    if (std::fscanf(output.get(), "%d", &program) != 1 || !skipToLineWith(output.get(), "first frame")) return {};
    StartTimes start{.firstFrame = seconds()};
    // The lobby requests the invitations when it opens.
    while (house.receivedStanzas("invitations").empty() && seconds() < 30)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Without a request, this is about 30 seconds, which misses the goal.
    start.lobby = seconds();
    kill(program, SIGTERM);
    // fgets returns at most one line, so these words never match and the output is read to its
    // end.
    skipToLineWith(output.get(), "\n\n");
    return start;
}

void startOfTheProgram(benchmark::State& state) {
    std::vector<double> firstFrames, lobbies;
    for (auto _ : state) {
        const auto start = startOnce();
        if (!start) return state.SkipWithError("the program did not show its first frame");
        firstFrames.push_back(start->firstFrame);
        lobbies.push_back(start->lobby);
    }
    bench::report("time from the start of the program to its first frame", bench::median(firstFrames),
                  bench::Goal::AtMost, 1.2, "s");
    bench::report("time from the start of the program to the lobby", bench::median(lobbies), bench::Goal::AtMost, 5,
                  "s");
}
BENCHMARK(startOfTheProgram)->Iterations(5)->Unit(benchmark::kSecond);

}  // namespace
