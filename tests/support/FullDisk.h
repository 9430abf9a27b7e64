#pragma once

#include <csignal>
#include <sys/resource.h>

// While a FullDisk lives, no file of this process can grow beyond this many bytes.
struct FullDisk
{
    explicit FullDisk(rlim_t bytes)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit full{.rlim_cur = bytes, .rlim_max = limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &limit); }

    rlimit limit{};
};
