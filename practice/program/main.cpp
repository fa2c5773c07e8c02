#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <iostream>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "practice/game_server.h"
#include "practice/server.h"
#include "practice/text.h"

namespace {

constexpr char usage[] =
    R"(practice_server [--data FOLDER] [--idle SECONDS] [--port N] [--seed N] [--quiet]

Runs a game server in real time, which accepts connections from this machine only. Prints its port when it is ready.

  --data    The folder in which the server saves the accounts. The server also writes FOLDER/deployment.ini there. To
            connect the game to this server, set QUIZ_DEPLOYMENT to the path of that file. If another server already
            uses the folder, prints "already running" and exits with status 0.
  --idle    Stops the server when nobody has played for this many seconds. The default is 600. Ctrl-C also stops it. A
            game that is not logged in, for example because its window is minimised, counts as played while it holds a
            shared lock on FOLDER/playing.
  --port    The port. The default is any free port.
  --seed    The seed of all random numbers. The default is a different seed for each start.
  --quiet   Does not print the connections and the received messages.
)";

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

struct Arguments {
    std::string data;
    int idle = 600;
    std::uint16_t port = 0;
    std::uint64_t seed = std::chrono::system_clock::now().time_since_epoch().count();
    bool quiet = false;

    std::string deploymentFile() const { return data + "/deployment.ini"; }
};

bool readNumber(std::string_view text, auto& number) {
    const auto end = text.data() + text.size();
    return std::from_chars(text.data(), end, number) == std::from_chars_result{end, std::errc{}};
}

std::optional<Arguments> readArguments(char** words) {
    Arguments arguments;
    while (*++words) {
        const std::string_view name = *words;
        if (name == "--quiet") {
            arguments.quiet = true;
            continue;
        }
        if (!*++words) return {};
        if (name == "--data") arguments.data = *words;
        const bool known = name == "--data" || (name == "--idle" && readNumber(*words, arguments.idle)) ||
                           (name == "--port" && readNumber(*words, arguments.port)) ||
                           (name == "--seed" && readNumber(*words, arguments.seed));
        if (!known) return {};
    }
    return arguments;
}

// Opens a file for flock(). The file stays open until the process ends. The system then releases the lock, even after a
// crash.
int openLockFile(const std::string& file) {
    const int lock = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock < 0) throw std::runtime_error("cannot write " + file);
    return lock;
}

// Locks the data folder for this server. Returns false if another server is already running with this folder. If
// another server is just starting or ending, waits up to 30 seconds until that server is running or has ended.
bool lockDataFolder(const Arguments& arguments) {
    std::filesystem::create_directories(arguments.data);
    const int lock = openLockFile(arguments.data + "/lock");
    for (const auto end = Clock::now() + 30s; flock(lock, LOCK_EX | LOCK_NB) != 0; std::this_thread::sleep_for(20ms)) {
        if (std::filesystem::exists(arguments.deploymentFile())) return false;
        if (Clock::now() > end)
            throw std::runtime_error("another server has locked " + arguments.data +
                                     ", but is not ready after 30 seconds");
    }
    std::filesystem::remove(arguments.deploymentFile());
    return true;
}

void writeDeployment(const practice::GameServer& game, const std::string& file) {
    std::string text = "# Connects the game to the practice server that is running now.\n";
    std::string section;
    for (const auto& value : game.deployment()) {
        if (value.section != section) text += "\n[" + value.section + "]\n";
        section = value.section;
        text += value.name + "=" + value.value + "\n";
    }
    if (!practice::replaceFile(file, text)) throw std::runtime_error("cannot write " + file);
}

double timeOfDay() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Includes the time during which the computer was suspended.
double secondsSinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Runs the server in real time until a signal arrives. While nobody plays, it also ends after `arguments.idle` seconds,
// or if the data folder has been deleted. `playing_lock` is the descriptor of a lock file. The script `run` holds a
// shared lock on this file while the client runs. Before the server ends without a signal, it locks the file
// exclusively. If `run` is started at that moment, the script waits until this server has ended, and then starts a new
// server.
void runUntilStopped(practice::GameServer& game, const Arguments& arguments, int playing_lock, const sigset_t& stop) {
    const timespec tick{.tv_sec = 0, .tv_nsec = 20'000'000};
    // Reads the time of day only once. If somebody set the computer's clock back, the game would otherwise stand still.
    const double boot_time = timeOfDay() - secondsSinceBoot();
    auto last_active_time = Clock::now();
    while (sigtimedwait(&stop, nullptr, &tick) < 0) {
        game.advanceClockTo(boot_time + secondsSinceBoot());
        // The lock is checked first. Otherwise, a client that logs in and then releases the lock could be missed.
        const bool is_window_open = flock(playing_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        if (is_window_open || game.onlinePlayerCount() > 0) {
            last_active_time = Clock::now();
        } else {
            // Players can delete the server's data folder to reset the game. This server still has the old state in
            // memory, so it must end.
            const bool is_deleted = playing_lock >= 0 && !std::filesystem::exists(arguments.deploymentFile());
            if (is_deleted || Clock::now() - last_active_time > std::chrono::seconds(arguments.idle)) return;
        }
        flock(playing_lock, LOCK_UN);
    }
}

void serve(const Arguments& arguments) {
    // Blocks the signals before the server's threads start, so that only runUntilStopped() receives them.
    sigset_t stop;
    sigemptyset(&stop);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&stop, signal);
    pthread_sigmask(SIG_BLOCK, &stop, nullptr);
    // Otherwise the server would be killed when it writes to a pipe that the reader has closed.
    signal(SIGPIPE, SIG_IGN);

    practice::ServerOptions server_options{.port = arguments.port};
    if (!arguments.quiet) server_options.log = [](std::string_view line) { std::cout << line << std::endl; };
    practice::Server server(server_options);
    practice::GameServer game(server, {.seed = arguments.seed,
                                       .data_folder = arguments.data,
                                       .sends_automatic_notifications = true,
                                       .keeps_history = false});

    const bool has_folder = !arguments.data.empty();
    const int playing_lock = has_folder ? openLockFile(arguments.data + "/playing") : -1;
    if (has_folder) writeDeployment(game, arguments.deploymentFile());
    std::cout << "listening on port " << server.port()
              << " of localhost, with and without TLS; CA certificate: " << practice::testCaCertificatePath()
              << "; help page: " << game.url("/help") << std::endl;
    runUntilStopped(game, arguments, playing_lock, stop);
    if (has_folder) std::filesystem::remove(arguments.deploymentFile());
}

}  // namespace

int main(int, char** words) {
    auto arguments = readArguments(words);
    if (!arguments) {
        std::cerr << usage;
        return 2;
    }
    try {
        if (!arguments->data.empty()) {
            if (!lockDataFolder(*arguments)) {
                std::cout << "already running; " << arguments->deploymentFile() << " contains the address" << std::endl;
                return 0;
            }
            // If a player deletes this folder and starts the game again, the new folder belongs to the next server.
            // With relative paths, this server cannot change it.
            std::filesystem::current_path(std::exchange(arguments->data, "."));
        }
        serve(*arguments);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
