#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <filesystem>
#include <iostream>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

#include "practice/game.h"
#include "practice/server.h"
#include "practice/text.h"

namespace {

constexpr char usage[] =
    R"(practice_server [--data FOLDER] [--idle SECONDS] [--port N] [--seed N] [--quiet]

A game server on this machine, in real time. Its first line of output comes when it is ready.

  --data    Keeps the accounts there, and writes deployment.ini there: name that file in QUIZ_DEPLOYMENT.
            If a server runs on this folder already, says "already running" and ends with 0.
  --idle    Ends when nobody has been there for so long; 600 unless given. Ctrl-C ends it, too. A game without a
            login, such as one whose window is minimised, is there while it holds a shared lock on FOLDER/playing.
  --quiet   Does not print what it hears.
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

// Open to the end of the process, however that comes, and so is what it locks.
int openLock(const std::string& file) {
    const int lock = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock < 0) throw std::runtime_error("cannot write " + file);
    return lock;
}

// False when another server serves from the folder. One that is starting or ending is waited for.
bool claimFolder(const Arguments& arguments) {
    std::filesystem::create_directories(arguments.data);
    const int lock = openLock(arguments.data + "/lock");
    for (const auto end = Clock::now() + 30s; flock(lock, LOCK_EX | LOCK_NB) != 0; std::this_thread::sleep_for(20ms)) {
        if (std::filesystem::exists(arguments.deploymentFile())) return false;
        if (Clock::now() > end) throw std::runtime_error("a server that does not answer holds " + arguments.data);
    }
    std::filesystem::remove(arguments.deploymentFile());
    return true;
}

void writeDeployment(const practice::Game& game, const std::string& file) {
    std::string text = "# Leads the game to the practice server that is running now.\n";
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

// Once it has decided to end, the server keeps the lock that games hold while they run. A game that is started now
// waits until this server is gone, and then starts another one.
void keepTime(practice::Game& game, const Arguments& arguments, int playing, const sigset_t& stop) {
    const timespec tick{.tv_sec = 0, .tv_nsec = 20'000'000};
    auto last_company = Clock::now();
    while (sigtimedwait(&stop, nullptr, &tick) < 0) {
        game.advanceTo(timeOfDay());
        if (game.online() > 0 || (flock(playing, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)) {
            last_company = Clock::now();
            continue;
        }
        // A player who deletes the folder wants to begin anew, so this server has to go.
        const bool is_deleted = playing >= 0 && !std::filesystem::exists(arguments.deploymentFile());
        if (is_deleted || Clock::now() - last_company > std::chrono::seconds(arguments.idle)) return;
        flock(playing, LOCK_UN);
    }
}

void serve(const Arguments& arguments) {
    // Blocked before the server's threads begin, so that only keepTime receives them.
    sigset_t stop;
    sigemptyset(&stop);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&stop, signal);
    pthread_sigmask(SIG_BLOCK, &stop, nullptr);
    signal(SIGPIPE, SIG_IGN);  // whoever started us may have read the first line only

    practice::Options line{.port = arguments.port};
    if (!arguments.quiet) line.log = [](std::string_view heard) { std::cout << heard << std::endl; };
    practice::Server server(line);
    practice::Game game(server, {.seed = arguments.seed, .data_folder = arguments.data, .notices = true});

    const bool has_folder = !arguments.data.empty();
    const int playing = has_folder ? openLock(arguments.data + "/playing") : -1;
    if (has_folder) writeDeployment(game, arguments.deploymentFile());
    std::cout << "listening on port " << server.port() << ", plain and TLS, as localhost; its root is "
              << practice::testRoot() << "; its pages begin at " << game.address("/help") << std::endl;
    keepTime(game, arguments, playing, stop);
    if (has_folder) std::filesystem::remove(arguments.deploymentFile());
}

}  // namespace

int main(int, char** words) {
    const auto arguments = readArguments(words);
    if (!arguments) {
        std::cerr << usage;
        return 2;
    }
    try {
        if (arguments->data.empty() || claimFolder(*arguments)) {
            serve(*arguments);
        } else {
            std::cout << "already running: see " << arguments->deploymentFile() << std::endl;
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
