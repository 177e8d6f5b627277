#include "engine/net/Http.h"

#include <atomic>
#include <curl/curl.h>
#include <fmt/format.h>
#include <memory>

namespace {

constexpr long secondsToConnect = 10, secondsInAll = 30, mostMoves = 5;
constexpr size_t longestBody = 16 << 20;  // bytes; nothing that a phone should load in one piece is larger

std::atomic<bool> isStopped = false;

size_t append(const char* data, size_t size, size_t count, void* body) {
    std::string& text = *static_cast<std::string*>(body);
    if (text.size() + size * count > longestBody) return 0;  // which ends the transfer
    text.append(data, size * count);
    return size * count;
}

int shouldStop(void* /*unused*/, curl_off_t, curl_off_t, curl_off_t, curl_off_t) { return isStopped ? 1 : 0; }

}  // namespace

HttpReply httpGet(const std::string& address) {
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), curl_easy_cleanup);
    if (started != CURLE_OK || !request) return {.error = "the device has no net"};

    HttpReply reply;
    char reason[CURL_ERROR_SIZE] = "";
    curl_easy_setopt(request.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(request.get(), CURLOPT_MAXREDIRS, mostMoves);
    curl_easy_setopt(request.get(), CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_CONNECTTIMEOUT, secondsToConnect);
    curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, secondsInAll);
    curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);  // other threads are running
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &reply.body);
    curl_easy_setopt(request.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(request.get(), CURLOPT_XFERINFOFUNCTION, shouldStop);
    curl_easy_setopt(request.get(), CURLOPT_ERRORBUFFER, reason);

    const CURLcode result = curl_easy_perform(request.get());
    long status = 0;
    curl_easy_getinfo(request.get(), CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    constexpr int firstFailure = 400;
    if (result != CURLE_OK)
        reply.error = *reason ? reason : curl_easy_strerror(result);
    else if (reply.status >= firstFailure)
        reply.error = fmt::format("the server answers {}", reply.status);
    return reply;
}

void setHttpStopped(bool stopped) { isStopped = stopped; }
