#pragma once
// The game server as a process of its own, which a test may kill at any moment.

#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include <algorithm>

class ServerProcess
{
public:
    // The server writes its address and its errors to files in the folder. Waits until it answers or has ended.
    ServerProcess(const std::filesystem::path& folder, std::vector<std::string> options)
        : output(folder / "address"), errors(folder / "errors")
    {
        const std::string program = BuildPath("bin/vortiglade-server");
        const std::string content = SourcePath("content");
        options.insert(options.begin(), {program, "--port", "0", "--content", content});
        std::vector<char*> arguments;
        for (std::string& option : options)
            arguments.push_back(option.data());
        arguments.push_back(nullptr);

        std::filesystem::remove(output);
        process = fork();
        if (process == 0) {
            dup2(open(output.c_str(), O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600), STDOUT_FILENO);
            dup2(open(errors.c_str(), O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600), STDERR_FILENO);
            close_range(STDERR_FILENO + 1, ~0U, 0); // closes the sockets of the test's own servers
            execv(program.c_str(), arguments.data());
            _exit(127);
        }
        while (Address().empty() && IsRunning())
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    ~ServerProcess() { End(SIGKILL); }
    ServerProcess(const ServerProcess&) = delete;

    std::string Address() const // empty if it hasn't started
    {
        const std::string line = Tzor::Trevane::ReadFile(output);
        return line.ends_with('\n') ? line.substr(0, line.size() - 1) : "";
    }
    std::string Errors() const { return Tzor::Trevane::ReadFile(errors); }

    // Sends the signal, and returns the exit code: -1 for a process that was killed.
    int End(int signal = SIGTERM)
    {
        if (IsRunning()) {
            kill(process, signal);
            waitpid(process, &status, 0);
            process = 0;
        }
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

    bool IsRunning()
    {
        if (process > 0 && waitpid(process, &status, WNOHANG) == process)
            process = 0;
        return process > 0;
    }

    // Limits the size of each file that the process writes, as a full disk does.
    void LimitFiles(rlim_t bytes) { Limit(RLIMIT_FSIZE, bytes); }
    void LimitOpenFiles(rlim_t count) { Limit(RLIMIT_NOFILE, count); }

    // A value from the process's status in /proc, such as "VmRSS" in kB.
    long Status(const std::string& name) const
    {
        const std::string text = Tzor::Trevane::ReadFile("/proc/" + std::to_string(process) + "/status");
        const size_t at = text.find(name + ":");
        return at == std::string::npos ? 0 : std::atol(text.c_str() + at + name.size() + 1);
    }

    double CpuSeconds() const
    {
        const std::string text = Tzor::Trevane::ReadFile("/proc/" + std::to_string(process) + "/stat");
        long user = 0, system = 0;
        std::sscanf(text.c_str() + text.rfind(')'), ") %*c %*d %*d %*d %*d %*d %*u %*u %*u %*u %*u %ld %ld", &user,
                    &system);
        return double(user + system) / double(sysconf(_SC_CLK_TCK));
    }

private:
    void Limit(int resource, rlim_t value)
    {
        rlimit limit{};
        prlimit(process, static_cast<__rlimit_resource>(resource), nullptr, &limit);
        limit.rlim_cur = std::min(value, limit.rlim_max);
        prlimit(process, static_cast<__rlimit_resource>(resource), &limit, nullptr);
    }

    std::filesystem::path output, errors;
    pid_t process = 0;
    int status = 0;
};
