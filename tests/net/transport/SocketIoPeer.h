/*
 * Starts node with pipes as its standard input and output and talks to it line by line. The first
 * line that comes back is the port. After that, each statement brings a line for everything it
 * prints and one when it has run. Reading blocks, so every printed line must be read by exactly
 * one Read, or later calls get the wrong lines.
 */
#pragma once
// The socket.io package in a process of its own (tests/net/socketio/peer.js). Tests control it by statements in
// JavaScript.

#include "support/Folders.h"
#include "json/Json.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>

class SocketIoPeer
{
public:
    explicit SocketIoPeer(const std::string& options = "{}", int wantedPort = 0)
    {
        // The flag closes the pipes' own descriptors when node starts. The copies made below as 0
        // and 1 don't inherit it and stay open.
        int input[2], output[2];
        if (::pipe2(input, O_CLOEXEC) || ::pipe2(output, O_CLOEXEC))
            std::abort();
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, input[0], 0);
        posix_spawn_file_actions_adddup2(&files, output[1], 1);
        posix_spawn_file_actions_addchdir_np(&files, BuildPath("socketio").c_str());
        ::setenv("NODE_PATH", "node_modules", 1); // it's a list, so a path from the root couldn't have a colon

        std::string script = SourcePath("tests/net/socketio/peer.js"), wanted = std::to_string(wantedPort);
        std::string program = "node", copy = options;
        char* arguments[] = {program.data(), script.data(), copy.data(), wanted.data(), nullptr};
        if (::posix_spawnp(&process, "node", &files, nullptr, arguments, environ))
            std::abort();
        posix_spawn_file_actions_destroy(&files);
        ::close(input[0]);
        ::close(output[1]);
        statements = ::fdopen(input[1], "w");
        values = ::fdopen(output[0], "r");
        port = Read().to_number<int>();
    }

    ~SocketIoPeer()
    {
        // Comes before the wait: the end of its input is what tells node to finish, and waitpid
        // blocks until it has.
        std::fclose(statements);
        ::waitpid(process, nullptr, 0);
        std::fclose(values);
    }

    SocketIoPeer(const SocketIoPeer&) = delete;

    int Port() const { return port; }
    std::string Address() const { return "http://localhost:" + std::to_string(port); }

    // Returns once the statement has run.
    void Run(const std::string& statement)
    {
        Write(statement);
        Read();
    }

    Json::Value Evaluate(const std::string& expression)
    {
        Write("print(" + expression + ")");
        auto value = Read();
        // The first line was the value, and this one reports that the statement has run.
        Read();
        return value;
    }

    // Waits for what a callback of an earlier statement prints, and returns it.
    Json::Value Read()
    {
        std::string line;
        for (int c; (c = std::fgetc(values)) != EOF && c != '\n';)
            line += static_cast<char>(c);
        return Json::ParseText(line);
    }

private:
    void Write(const std::string& statement)
    {
        std::fputs((statement + "\n").c_str(), statements);
        // Without this the statement could stay in the buffer, and the Read that follows would
        // wait for ever.
        std::fflush(statements);
    }

    pid_t process = 0;
    std::FILE* statements = nullptr;
    std::FILE* values = nullptr;
    int port = 0;
};
