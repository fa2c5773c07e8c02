#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <string>

#include "raw_client.h"

namespace {

std::string readLine(FILE* file) {
    char line[4096] = "";
    return fgets(line, sizeof line, file) ? line : "";
}

TEST(PracticeServerProgram, LogsWhatItHearsUntilItIsStopped) {
    int pipe_ends[2];
    ASSERT_EQ(pipe(pipe_ends), 0);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, pipe_ends[1], STDOUT_FILENO);
    std::string program = PRACTICE_SERVER;
    char* arguments[] = {program.data(), nullptr};
    pid_t process;
    ASSERT_EQ(posix_spawn(&process, program.c_str(), &actions, nullptr, arguments, environ), 0);
    posix_spawn_file_actions_destroy(&actions);
    close(pipe_ends[1]);
    FILE* const output = fdopen(pipe_ends[0], "r");

    unsigned port = 0;
    EXPECT_EQ(sscanf(readLine(output).c_str(), "listening on port %u", &port), 1);
    RawClient client(port);
    client.sayLogin();
    client.hear("</success>");
    client.say("<iq type='get' id='1'><query xmlns='yarvel:iq:nobodyknows'/></iq>");
    EXPECT_THAT(client.hear("nobodyknows"), testing::HasSubstr("yarvel:iq:nobodyknows"));
    EXPECT_EQ(readLine(output), "1: connected\n");
    EXPECT_THAT(readLine(output), testing::StartsWith("1: login of anna"));
    EXPECT_EQ(readLine(output), "1: <iq type='get' id='1'><query xmlns='yarvel:iq:nobodyknows'/></iq>\n");

    kill(process, SIGTERM);
    int status = -1;
    waitpid(process, &status, 0);
    EXPECT_EQ(status, 0);
    fclose(output);
}

}  // namespace
