/*
 * Downloads one address into a file with curl and computes the checksum on the way, so that the
 * file needn't be read again. Run sets up the transfer and blocks until it ends, while curl calls
 * back into a Reception for data and progress. The status, curl's result and the bytes received
 * together decide the outcome.
 */
#include "phone/downloads/FileTransfer.h"

#include "net/transport/Url.h"

#include <curl/curl.h>
#include <zlib.h>

#include <fstream>
#include <memory>

namespace {

// What curl's callbacks share with Run. It lives on Run's stack, which is enough because curl
// calls back only during curl_easy_perform.
struct Reception
{
    CURL* curl;
    std::ofstream file;
    uint64_t maxBytes;
    std::atomic<float>& progress;
    std::stop_token stop;
    uint64_t received = 0;
    uLong crc = 0;

    bool IsTheFile() const
    {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        return status == 200;
    }

    static size_t OnBytes(char* bytes, size_t, size_t count, Reception* self)
    {
        self->received += count;
        self->crc = crc32_z(self->crc, reinterpret_cast<const Bytef*>(bytes), count);
        // Returning 0 for bytes that weren't taken makes curl end the transfer with
        // CURLE_WRITE_ERROR. So an error page or a body that is too long never gets fully loaded.
        const bool isWanted = self->IsTheFile() && self->received <= self->maxBytes;
        return isWanted && self->file.write(bytes, static_cast<std::streamsize>(count)) ? count : 0;
    }

    static int OnProgress(Reception* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t)
    {
        // The total is 0 as long as the length isn't known, and must not be divided by.
        self->progress = total > 0 ? static_cast<float>(now) / static_cast<float>(total) : 0;
        // Anything but 0 makes curl abort, which is how a stop request ends a running transfer.
        return self->stop.stop_requested();
    }
};

} // namespace

FileTransfer FileTransfer::Run(const std::string& address, const std::string& name, const std::filesystem::path& into,
                               uint64_t maxBytes, std::atomic<float>& progress, std::stop_token stop)
{
    progress = 0;
    const std::string url = address + '/' + Tzor::Client::EscapePath(name);
    const auto parts = Tzor::Client::ParseUrl(url);
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    // Returns before the file is opened, so whatever is at the target path stays untouched.
    if (!curl || !parts || !parts->IsTrusted())
        return {};

    Reception reception{curl.get(), std::ofstream(into, std::ios::binary), maxBytes, progress, stop};
    // curl_easy_setopt is variadic and converts nothing, so numbers must be passed as long, hence
    // 1L and not 1.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    set(CURLOPT_URL, url.c_str());
    if (parts->IsLoopback())
        set(CURLOPT_PROXY, "");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT_MS, 5000L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, 10L);
    set(CURLOPT_WRITEFUNCTION, &Reception::OnBytes);
    set(CURLOPT_WRITEDATA, &reception);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &Reception::OnProgress);
    set(CURLOPT_XFERINFODATA, &reception);

    const CURLcode result = curl_easy_perform(curl.get());
    // curl reports success for a 404 as well, so the status is checked on its own. The flush finds
    // out whether the last bytes reached the file.
    if (!reception.IsTheFile() || result == CURLE_WRITE_ERROR || !reception.file.flush())
        return {};
    if (result == CURLE_OK)
        return {Outcome::RECEIVED, static_cast<uint32_t>(reception.crc)};
    return {reception.received > 0 ? Outcome::INTERRUPTED : Outcome::FAILED};
}
