#pragma once
// Fetches one file straight onto the disk, however large it is. It blocks, so it belongs on a worker thread.

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <stop_token>
#include <string>

struct FileTransfer
{
    enum class Outcome
    {
        RECEIVED,
        INTERRUPTED, // after some of the file had come
        FAILED,      // no connection in 5 s, no byte for 10 s, a status other than 200, over maxBytes, or stopped
    };

    Outcome outcome = Outcome::FAILED;
    uint32_t crc = 0; // CRC-32 of what was received

    // `name` is a path below `address`, not escaped. `progress` goes from 0 to 1.
    static FileTransfer Run(const std::string& address, const std::string& name, const std::filesystem::path& into,
                            uint64_t maxBytes, std::atomic<float>& progress, std::stop_token stop);
};
