/*
 * Runs the practice server as a separate program and checks its output, exit status, memory use
 * and data folder. Process starts it with standard output on a pipe, and readPort() must take the
 * first line before a RawClient can connect. Unlike a game with its own clock, the server runs in
 * real time here, so waitForEnd() blocks until the program has ended.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "practice/text.h"
#include "raw_client.h"

namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::StartsWith;

// Starts a program whose output can be read. The destructor ends the program.
class Process {
public:
    // Takes the command by value because the argument pointers lead into its strings, which must
    // live until posix_spawnp() returns.
    explicit Process(std::vector<std::string> command) {
        int pipe_ends[2];
        EXPECT_EQ(pipe(pipe_ends), 0);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, pipe_ends[1], STDOUT_FILENO);
        std::vector<char*> arguments;
        for (auto& word : command) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        EXPECT_EQ(posix_spawnp(&id_, arguments[0], &actions, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&actions);
        // The program holds its own copy of this end. If the test kept one too, readLine() would
        // block after the program's end instead of returning an empty string.
        close(pipe_ends[1]);
        output_ = fdopen(pipe_ends[0], "r");
    }
    ~Process() {
        // After waitForEnd() the id is 0, and kill() with 0 would signal the test's own process
        // group.
        if (id_ > 0) stop(SIGKILL);
        fclose(output_);
    }

    std::string readLine() {
        char line[4096] = "";
        return fgets(line, sizeof line, output_) ? line : "";
    }
    // Consumes a line, so it must come before other reads. It returns 0 and fails the test if the
    // line has another form.
    unsigned readPort() {
        unsigned port = 0;
        EXPECT_EQ(sscanf(readLine().c_str(), "listening on port %u", &port), 1);
        return port;
    }
    // Reads the resident memory, which Linux gives in kB, while the program is still running. The
    // division rounds down: 61439 kB count as 59.
    int megabytesInUse() const {
        const auto status = practice::readFile("/proc/" + std::to_string(id_) + "/status").value();
        return std::stoi(status.substr(status.find("VmRSS:") + 6)) / 1024;
    }
    // Returns the raw wait status: 0 means an exit with code 0, and an end by a signal gives
    // another value. Clearing the id keeps the destructor from waiting again.
    int waitForEnd() {
        int status = -1;
        waitpid(std::exchange(id_, 0), &status, 0);
        return status;
    }
    int stop(int signal) {
        kill(id_, signal);
        return waitForEnd();
    }

private:
    pid_t id_ = 0;
    FILE* output_;
};

class PracticeServerProgram : public testing::Test {
protected:
    ~PracticeServerProgram() override { std::filesystem::remove_all(folder); }

    // Locks the data folder like a game window. Returns the descriptor of the lock file.
    int openGameWindow() const {
        std::filesystem::create_directories(folder);
        // The lock belongs to the open file. Without O_CLOEXEC a server started later would
        // inherit it, and close(window) in the test would not release it.
        const int window = open((folder + "/playing").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        EXPECT_EQ(flock(window, LOCK_SH), 0);
        return window;
    }

    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "practice-program-" + std::to_string(getpid());
    const std::string deployment = folder + "/deployment.ini";
};

TEST_F(PracticeServerProgram, LogsReceivedStanzasAndExitsWithoutAnErrorOnSigterm) {
    Process server({PRACTICE_SERVER});
    RawClient client(server.readPort());
    client.sendLogin();
    client.readUntil("</success>");
    client.sendText("<iq type='get' id='1'><query xmlns='yarvel:iq:nobodyknows'/></iq>");
    EXPECT_THAT(client.readUntil("nobodyknows"), HasSubstr("<iq type='result' id='1'"));
    EXPECT_EQ(server.readLine(), "1: connected\n");
    EXPECT_THAT(server.readLine(), StartsWith("1: login of anna"));
    EXPECT_EQ(server.readLine(), "1: <iq type='get' id='1'><query xmlns='yarvel:iq:nobodyknows'/></iq>\n");
    // An unhandled SIGTERM would give a status other than 0.
    EXPECT_EQ(server.stop(SIGTERM), 0);
}

// The sanitizers do not return freed memory to the system.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
TEST_F(PracticeServerProgram, ReleasesTheMemoryOfMessagesAndClosedConnections) {
    // Nobody reads the output after the port. Logged messages of this size would fill the pipe and
    // block the server.
    Process server({PRACTICE_SERVER, "--quiet"});
    const auto port = server.readPort();
    // The 100 clients send 40 MB together, so text kept after a connection has closed shows in the
    // memory use.
    const std::string text(400'000, 'x');
    for (int connection = 0; connection < 100; ++connection) {
        RawClient client(port);
        client.sendLogin();
        client.sendText("<iq type='get' id='1'><query xmlns='yarvel:iq:nobodyknows'>" + text + "</query></iq>");
        client.readUntil("nobodyknows");
    }
    EXPECT_LT(server.megabytesInUse(), 60);
}
#endif

TEST_F(PracticeServerProgram, RunsOnlyOnceForEachDataFolderAndExitsWhenIdle) {
    Process first({PRACTICE_SERVER, "--data", folder});
    const auto port = first.readPort();
    Process second({PRACTICE_SERVER, "--data", folder});
    EXPECT_THAT(second.readLine(), StartsWith("already running"));
    EXPECT_EQ(second.waitForEnd(), 0);
    // The second program has ended without replacing the port of the first.
    EXPECT_THAT(practice::readFile(deployment).value(), HasSubstr("\nport=" + std::to_string(port) + "\n"));

    // SIGKILL leaves no chance to clean up. The next server must start in spite of what remains in
    // the folder.
    first.stop(SIGKILL);
    Process third({PRACTICE_SERVER, "--data", folder, "--idle", "0"});
    third.readPort();
    EXPECT_EQ(third.waitForEnd(), 0);
    EXPECT_FALSE(std::filesystem::exists(deployment));

    Process fourth({PRACTICE_SERVER, "--data", folder});
    fourth.readPort();
    // This server has no --idle option; it ends because its folder is gone.
    std::filesystem::remove_all(folder);
    EXPECT_EQ(fourth.waitForEnd(), 0);
    EXPECT_FALSE(std::filesystem::exists(folder)) << "the server has written its accounts again";
}

TEST_F(PracticeServerProgram, DoesNotTouchANewFolderAfterItsOwnWasDeleted) {
    const int window = openGameWindow();
    Process first({PRACTICE_SERVER, "--data", folder});
    first.readPort();
    std::filesystem::remove_all(folder);
    Process second({PRACTICE_SERVER, "--data", folder});
    second.readPort();
    EXPECT_EQ(first.stop(SIGTERM), 0);
    // A server's deployment file goes when it exits, but the file at this path now belongs to the
    // second server.
    EXPECT_TRUE(std::filesystem::exists(deployment));
    close(window);
}

TEST_F(PracticeServerProgram, KeepsRunningWhileAClientIsConnectedOrAGameWindowIsOpen) {
    const int window = openGameWindow();
    Process server({PRACTICE_SERVER, "--data", folder, "--idle", "0", "--quiet"});
    const auto port = server.readPort();
    // The temporary client disconnects at the end of this statement, so the server has had a
    // client and lost it.
    RawClient(port).sendLogin();
    // No client is connected, as when the game's window is minimized. The server must keep running.
    std::this_thread::sleep_for(200ms);
    {
        RawClient client(port);
        client.sendLogin();
        client.sendText("<iq type='set' id='1'><query xmlns='yarvel:iq:jointable'><type>public</type></query></iq>");
        client.readUntil("yarvel:iq:tableinfo");
        // From here on only the connection keeps the server running, and the table must go on
        // sending.
        close(window);
        EXPECT_THAT(client.readUntil("yarvel:iq:playeradd"), HasSubstr("playeradd"));
    }
    EXPECT_EQ(server.waitForEnd(), 0);
    // The join has cost one of the 10 energy, and the server has written this before its exit.
    EXPECT_THAT(practice::readFile(folder + "/accounts.xml").value(), HasSubstr("<energy>9</energy>"));
}

}  // namespace
