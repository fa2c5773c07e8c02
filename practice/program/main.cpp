#include <signal.h>

#include <atomic>
#include <charconv>
#include <chrono>
#include <iostream>
#include <string_view>

#include "practice/game.h"

// practice_server [--port N]: a game server on this machine that says what it hears.
// Stops on Ctrl-C, and by itself when nothing has been heard for ten minutes.
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto longest_silence = std::chrono::minutes(10);

bool readPort(int count, char** arguments, std::uint16_t& port) {
    if (count == 1) return true;
    if (count != 3 || std::string_view(arguments[1]) != "--port") return false;
    const std::string_view text = arguments[2];
    const auto end = text.data() + text.size();
    return std::from_chars(text.data(), end, port) == std::from_chars_result{end, std::errc{}};
}

}  // namespace

int main(int count, char** arguments) {
    std::uint16_t port = 0;
    if (!readPort(count, arguments, port)) {
        std::cerr << "practice_server [--port N]\n";
        return 2;
    }

    // Blocked before the server's thread begins, so that only the wait below receives them.
    sigset_t stop;
    sigemptyset(&stop);
    sigaddset(&stop, SIGINT);
    sigaddset(&stop, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &stop, nullptr);

    std::atomic<Clock::time_point> last_heard = Clock::now();
    try {
        practice::Server server({.port = port, .log = [&](std::string_view line) {
                                     last_heard = Clock::now();
                                     std::cout << line << std::endl;
                                 }});
        practice::playGame(server);
        std::cout << "listening on port " << server.port() << ", plain and TLS, as localhost; its root is "
                  << practice::testRoot() << std::endl;

        const timespec moment{.tv_sec = 1, .tv_nsec = 0};
        while (sigtimedwait(&stop, nullptr, &moment) < 0 && Clock::now() - last_heard.load() < longest_silence) {
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
