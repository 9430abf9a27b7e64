#pragma once
// The client without a screen as a process of its own, which plays one match in real time. Its output goes to a file.

#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <csignal>
#include <fcntl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include <chrono>

class ConsolePlayer
{
public:
    ConsolePlayer(const std::string& server, const std::filesystem::path& folder, const std::string& name)
        : data(folder / name), log(folder / (name + ".log")), replay(folder / (name + ".replay"))
    {
        const std::string address = server + "/";
        process = fork();
        if (process != 0)
            return;
        const int file = open(log.c_str(), O_CREAT | O_WRONLY | O_APPEND, 0600);
        dup2(file, STDOUT_FILENO);
        dup2(file, STDERR_FILENO);
        close_range(STDERR_FILENO + 1, ~0U, 0); // closes the test's sockets, or its server couldn't use its port again
        execl(BuildPath("bin/vortiglade").c_str(), "vortiglade", "--console", "--server", address.c_str(), "--data",
              data.c_str(), "--replay", replay.c_str(), nullptr);
        _exit(127);
    }
    ~ConsolePlayer() { Kill(); }
    ConsolePlayer(const ConsolePlayer&) = delete;

    void Kill()
    {
        if (process > 0)
            kill(process, SIGKILL);
        Wait();
    }

    // Waits until the client has ended. Kills it if that takes longer than several matches.
    int Wait()
    {
        constexpr int SECONDS = 300;
        int status = -1;
        for (int i = 0; process > 0 && i < SECONDS * 10; ++i) {
            if (waitpid(process, &status, WNOHANG) == process)
                process = 0;
            else
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        if (process > 0)
            Kill();
        return status;
    }

    std::string Log() const { return Tzor::Trevane::ReadFile(log); }

    bool HasSaid(const std::string& text) const { return Log().find(text) != std::string::npos; }

    // The player's name. It is known once the client has signed in.
    std::string Nickname() const
    {
        constexpr std::string_view BEFORE = "signed in as ";
        const std::string text = Log();
        const size_t start = text.find(BEFORE) + BEFORE.size();
        return text.substr(start, text.find('\n', start) - start);
    }

    bool Says(const std::string& text, int seconds) const
    {
        for (int i = 0; i < seconds * 10; ++i) {
            if (HasSaid(text))
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        return false;
    }

    const std::filesystem::path& ReplayFile() const { return replay; }

    // The last line about the match's end, such as "tick 901, digest 98481b37b1a05640".
    std::string End() const
    {
        const std::string text = Log();
        const size_t start = text.rfind("tick ");
        return start == std::string::npos ? "" : text.substr(start, text.find('\n', start) - start);
    }

private:
    std::filesystem::path data, log, replay;
    pid_t process = 0;
};
