#ifdef GAME_JAR

#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>

#include "app/stress_run.h"
#include "engine/device/files.h"
#include "fresh_data_folder.h"
#include "practice/game_server.h"
#include "practice/server.h"
#include "practice/state/random_source.h"

using namespace std::chrono_literals;

namespace {

constexpr int kKillsOfOneInstallation = 3;
constexpr int kStatusOfSanitizer = 99;
constexpr char kLinkToTable[] = "quobiyarvel://play?join_table=1";

// Returns the path of the address sanitizer's library, or "" in builds without the sanitizer. A program must load this
// library first, before it can load a library that was built with the sanitizer.
std::string sanitizerLibraryPath() {
    const void* part = dlsym(RTLD_DEFAULT, "__asan_init");
    Dl_info library{};
    return part && dladdr(part, &library) ? library.dli_fname : "";
}

// Runs the real program, without a display and without sound.
class Program {
public:
    explicit Program(const std::string& folder, const char* link = nullptr) {
        const std::string variables[] = {
            "QUIZ_DATA_FOLDER=" + folder + "/data", "QUIZ_DEPLOYMENT=" + folder + "/deployment.ini",
            "XDG_RUNTIME_DIR=" + folder, "LD_PRELOAD=" + sanitizerLibraryPath(),
            "ASAN_OPTIONS=handle_segv=0:intercept_tls_get_addr=0:detect_leaks=0:exitcode=" +
                std::to_string(kStatusOfSanitizer)};
        const int log = open((folder + "/output").c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        process_ = fork();
        if (process_ == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(log, STDOUT_FILENO);
            dup2(log, STDERR_FILENO);
            execlp("env", "env", variables[0].c_str(), variables[1].c_str(), variables[2].c_str(), variables[3].c_str(),
                   variables[4].c_str(), "SDL_VIDEODRIVER=offscreen", "java", "-XX:TieredStopAtLevel=1",
                   "-XX:+UseSerialGC", "-XX:-UsePerfData", "-jar", GAME_JAR, link, nullptr);
            _exit(127);
        }
        close(log);
    }
    ~Program() {
        if (process_ < 0) return;
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    bool isRunning() const {
        siginfo_t end{};
        return process_ > 0 && waitid(P_PID, process_, &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid == 0;
    }

    // Requests a normal exit, as Ctrl-C and closing the window do.
    void askToEnd() const { kill(process_, SIGTERM); }

    // Waits until the program has ended.
    bool hasCrashed() const {
        siginfo_t end{};
        waitid(P_PID, process_, &end, WEXITED | WNOWAIT);
        return end.si_code != CLD_EXITED || end.si_status == kStatusOfSanitizer;
    }

private:
    pid_t process_;
};

// The steps of a start. The program is killed at a random time after one of them, and not after its launch. So the kill
// interrupts the same work on busy and on idle machines.
enum class Milestone { FirstFile, DeviceId, Connected, LoggedIn, Seated, InLobby };

// A new device, and a server that records which players have logged in.
class Installation {
public:
    explicit Installation(std::uint64_t seed) : gameServer_(xmppServer_, {.seed = seed}) {
        std::ofstream file(folder_.path() + "/deployment.ini");
        for (const auto& [section, name, value] : gameServer_.deployment()) {
            file << "[" << section << "]\n" << name << "=" << value << "\n";
        }
        xmppServer_.setNewConnectionHandler([this](practice::ClientConnection&) { connected_ = true; });
        xmppServer_.setLoginHandler([this](practice::ClientConnection& player) {
            const practice::Login login = player.login();
            players_.insert(login.user + "@" + login.domain + " with " + login.password);
            player.acceptLogin();
            loggedIn_ = true;
        });
    }
    ~Installation() {
        xmppServer_.runOnServerThread([this] {
            xmppServer_.setNewConnectionHandler({});
            xmppServer_.setLoginHandler({});
        });
    }

    testing::AssertionResult runUntilKilled(Milestone milestone, std::chrono::milliseconds delay) {
        connected_ = loggedIn_ = false;
        const std::size_t seatsBefore = countSeats();
        const Program program(folder_.path(), kLinkToTable);
        return waitForMilestone(program, milestone, delay, seatsBefore);
    }

    // Closes the program in the lobby, while the server keeps sending pushes.
    testing::AssertionResult runUntilClosed() {
        const Program program(folder_.path());
        if (const auto reached = waitForMilestone(program, Milestone::InLobby, 0ms); !reached) return reached;
        program.askToEnd();
        while (program.isRunning()) gameServer_.push("yarvel:iq:coins", "<coins>5000</coins>");
        return program.hasCrashed() ? failure("the program crashed while it was closing") : testing::AssertionSuccess();
    }

    // Writes an invalid escape sequence into the file with the device's answers, as a typing error would.
    void damageDeviceAnswerFile() const {
        std::ofstream(folder_.path() + "/data/desktop.properties") << "Helper.getDeviceId=\\u12";
    }

    std::set<std::string> playersSeen() {
        std::set<std::string> players;
        xmppServer_.runOnServerThread([&] { players = players_; });
        return players;
    }

private:
    testing::AssertionResult waitForMilestone(const Program& program, Milestone milestone,
                                              std::chrono::milliseconds delay, std::size_t seatsBefore = 0) {
        const auto deadline = std::chrono::steady_clock::now() + 100s;
        while (program.isRunning() && !hasReached(milestone, seatsBefore)) {
            if (std::chrono::steady_clock::now() > deadline) return failure("the program did not reach the milestone");
            std::this_thread::sleep_for(milestone >= Milestone::Seated ? 20ms : 1ms);
        }
        std::this_thread::sleep_for(delay);
        return program.isRunning() ? testing::AssertionSuccess() : failure("the program ended before it was killed");
    }

    std::size_t countSeats() const {
        return gameServer_.receivedStanzas("jointable").size() + gameServer_.receivedStanzas("joinactivetable").size();
    }

    bool hasReached(Milestone milestone, std::size_t seatsBefore) const {
        switch (milestone) {
            case Milestone::FirstFile:
                return std::filesystem::exists(folder_.path() + "/data");
            case Milestone::DeviceId:
                return std::filesystem::exists(folder_.path() + "/data/desktop.properties");
            case Milestone::Connected:
                return connected_;
            case Milestone::LoggedIn:
                return loggedIn_;
            case Milestone::Seated:
                return countSeats() > seatsBefore;
            case Milestone::InLobby:
                return !gameServer_.receivedStanzas("invitations").empty();
        }
        return false;
    }

    testing::AssertionResult failure(const char* what) const {
        return testing::AssertionFailure() << what << stress_run::recentActions() << "\noutput of the program:\n"
                                           << engine::readFile(folder_.path() + "/output");
    }

    const FreshDataFolder folder_;
    std::atomic<bool> connected_ = false;
    std::atomic<bool> loggedIn_ = false;
    std::set<std::string> players_;  // used on the server's thread
    practice::Server xmppServer_;
    practice::GameServer gameServer_;
};

TEST(KilledProgram, LogsInAsTheSamePlayerAfterARestart) {
    const int kills = stress_run::length(2);
    std::uint64_t seed = stress_run::seed();
    for (int done = 0; done < kills; ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        practice::RandomSource dice(seed);
        Installation installation(seed);
        for (int kill = 0; kill < kKillsOfOneInstallation && done < kills; ++kill, ++done) {
            // The first start creates the player. The second one must get as far as a login, because the test compares
            // the players that have logged in.
            const auto milestone = kill == 1 ? dice.between(3, 4) : dice.between(0, 3);
            const std::chrono::milliseconds delay(dice.between(0, dice.trueWithProbability(0.5) ? 30 : 600));
            stress_run::logAction("kill " + std::to_string(delay.count()) + " ms after milestone " +
                                  std::to_string(milestone));
            ASSERT_TRUE(installation.runUntilKilled(static_cast<Milestone>(milestone), delay));
        }
        ASSERT_TRUE(installation.runUntilKilled(Milestone::LoggedIn, 0ms));
        ASSERT_EQ(installation.playersSeen().size(), 1u) << stress_run::recentActions();
        stress_run::report(std::to_string(done) + " kills");
    }
}

TEST(ProgramStart, LogsInAsTheSamePlayerWhenTheDevicePropertiesFileIsInvalid) {
    Installation installation(stress_run::seed());
    ASSERT_TRUE(installation.runUntilKilled(Milestone::LoggedIn, 0ms));
    installation.damageDeviceAnswerFile();
    ASSERT_TRUE(installation.runUntilKilled(Milestone::LoggedIn, 0ms));
    EXPECT_EQ(installation.playersSeen().size(), 1u);
}

// A thread that outlives the game would read memory that was freed during the exit. The address sanitizer reports that.
TEST(ProgramExit, DoesNotCrash) { EXPECT_TRUE(Installation(stress_run::seed()).runUntilClosed()); }

}  // namespace

#endif
