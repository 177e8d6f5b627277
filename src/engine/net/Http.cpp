/*
 * Sends requests through curl on one background thread and answers each through its task. askWeb
 * refuses what must not go out, starts the thread when there is none and queues the request there.
 * The thread turns each request into a Transfer, lets curl work on all of them together, follows
 * moved pages and settles the tasks. Two locks divide the shared state: webGuard holds the pointer
 * to the thread's object, and the guard inside that object its queue and flags.
 */
#include "engine/net/Http.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <curl/curl.h>
#include <fmt/format.h>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <strings.h>
#include <thread>

#include "engine/net/WebAddress.h"

namespace {

// A long, because curl reads this option as one.
constexpr long secondsToConnect = 10;

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view space = " \t\r\n";
    // Text of nothing but space ends up empty: the first search is held to the size, and npos + 1
    // wraps round to 0, so substr starts at the very end.
    const size_t first = std::min(text.find_first_not_of(space), text.size());
    return text.substr(first, text.find_last_not_of(space) + 1 - first);
}

bool areSame(std::string_view left, std::string_view right) {
    // Views need not end in a zero, so the sizes are compared first and the length is passed
    // along.
    return left.size() == right.size() && strncasecmp(left.data(), right.data(), left.size()) == 0;
}

// One request on its way. It stays where it is, for curl keeps its place.
class Transfer {
public:
    // All fields exist before prepare runs, which matters because it gives curl pointers to
    // several of them.
    Transfer(HttpRequest asked, TaskSource<HttpReply> source) : request(std::move(asked)), answer(std::move(source)) {
        prepare();
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    CURL* handle() const { return curl.get(); }
    bool isCancelled() const { return answer.isCancelled(); }
    bool goesOn();  // its page has moved, and the same transfer asks there
    void finish(CURLcode result);

private:
    void prepare();
    template <class Value>
    void set(CURLoption option, Value value) {
        // curl_easy_setopt takes its value without a known type, so the caller must pass just what
        // the option expects: a long and not an int, a curl_off_t for large sizes.
        curl_easy_setopt(curl.get(), option, value);
    }
    static size_t hearHeader(const char* data, size_t size, size_t count, void* transfer);
    static size_t hearBody(const char* data, size_t size, size_t count, void* transfer);

    HttpRequest request;
    TaskSource<HttpReply> answer;
    HttpReply reply;
    bool isTooLong = false, isLedAstray = false;
    int moves = 0;
    // curl writes here while the transfer runs. It starts empty, so finish can tell whether there
    // is a message.
    char reason[CURL_ERROR_SIZE] = "";
    // Declared before the handle and therefore freed after it, as curl uses the list without
    // copying it.
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, curl_slist_free_all};
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl{curl_easy_init(), curl_easy_cleanup};
};

// Runs once for each transfer; a moved page later changes the address alone. For curl a time limit
// of 0 means none, so a tiny one is raised to a millisecond.
void Transfer::prepare() {
    set(CURLOPT_URL, request.address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
    set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.timeoutSeconds * 1000.0f)));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.silentSeconds));
    set(CURLOPT_NOSIGNAL, 1L);         // other threads are running
    set(CURLOPT_QUICK_EXIT, 1L);       // nobody waits for the name of a server that keeps silent
    set(CURLOPT_ACCEPT_ENCODING, "");  // packed in whatever way it knows

    // Setting the fields turns the request into a POST; for other methods only the word is
    // replaced. curl does not copy the body, so it has to stay unchanged in the request. With its
    // size given, a zero byte does not end it.
    if (request.method != "GET" || !request.body.empty()) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        set(CURLOPT_POSTFIELDS, request.body.c_str());
        if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }
    for (const auto& [name, value] : request.headers)
        headers.reset(curl_slist_append(headers.release(), fmt::format("{}: {}", name, value).c_str()));
    set(CURLOPT_HTTPHEADER, headers.get());

    set(CURLOPT_HEADERFUNCTION, hearHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, hearBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_PRIVATE, this);
}

// curl calls this once for each header line. The status line and the blank one at the end have no
// colon and add nothing. Returning anything but the full size would end the transfer.
size_t Transfer::hearHeader(const char* data, size_t size, size_t count, void* transfer) {
    HttpReply& reply = static_cast<Transfer*>(transfer)->reply;
    const std::string_view line(data, size * count);
    if (line.starts_with("HTTP/")) reply.headers.clear();  // those before it were of an address that has moved
    if (const size_t colon = line.find(':'); colon != std::string_view::npos)
        reply.headers.emplace_back(line.substr(0, colon), trimmed(line.substr(colon + 1)));
    return size * count;
}

size_t Transfer::hearBody(const char* data, size_t size, size_t count, void* transfer) {
    Transfer& self = *static_cast<Transfer*>(transfer);
    // Checked before appending, so the body cannot grow past the limit; an answer of exactly that
    // length still passes. curl hands over unpacked data, so a small packed answer can be too long
    // as well. The flag is kept for finish, since curl reports just a failed write.
    self.isTooLong = self.reply.body.size() + size * count > self.request.longestAnswer;
    if (self.isTooLong) return 0;  // which ends the transfer
    self.reply.body.append(data, size * count);
    return size * count;
}

bool isSafe(const std::string& text) {
    // Text that cannot be read as an address is refused too.
    const std::optional<WebAddress> address = WebAddress::parse(text);
    return address && address->isSafe();
}

bool Transfer::goesOn() {
    char* moved = nullptr;
    // curl is not told to follow moves by itself, so it only names the new address here, or null
    // if there is none. The text belongs to the handle and is copied below.
    curl_easy_getinfo(curl.get(), CURLINFO_REDIRECT_URL, &moved);
    if (!moved) return false;
    constexpr int mostMoves = 5;
    const bool carriesNothing = request.method == "GET" && request.headers.empty() && request.body.empty();
    // The new address must pass the same test as the first. The count goes up only when the other
    // tests have passed: five moves are followed, the sixth is refused.
    isLedAstray = !carriesNothing || !isSafe(moved) || ++moves > mostMoves;
    if (isLedAstray) return false;
    request.address = moved;
    // The page that told of the move had headers and perhaps a body of its own, which would
    // otherwise stand before the real answer.
    reply = {};
    set(CURLOPT_URL, request.address.c_str());
    return true;
}

void Transfer::finish(CURLcode result) {
    // These two come before curl's result: a refused move ends with CURLE_OK, and an answer that
    // is too long looks like a write error.
    if (isLedAstray) return answer.fail({.message = "the page has moved to where the game does not go"});
    if (isTooLong) return answer.fail({.message = "the answer is too long"});
    if (result != CURLE_OK) return answer.fail({.message = *reason ? reason : curl_easy_strerror(result)});
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    answer.succeed(std::move(reply));
}

// The curl handles and the list of transfers belong to the thread in run. Others leave requests in
// fresh, set flags under the guard and call wake, the one curl call here made from other threads.
class WebThread {
public:
    WebThread() : thread([this] { run(); }) {}
    ~WebThread() {
        {
            const std::scoped_lock lock(guard);
            isStopping = true;
        }
        // The lock is released by now, for the thread needs it to see the flag. Without the wake,
        // join could wait for the whole sleep.
        wake();
        thread.join();
    }
    WebThread(const WebThread&) = delete;
    WebThread& operator=(const WebThread&) = delete;

    void add(HttpRequest request, TaskSource<HttpReply> answer) {
        {
            const std::scoped_lock lock(guard);
            fresh.emplace_back(std::move(request), std::move(answer));
            // Set here and not by the thread, so that a wait right after adding does not find the
            // old idle state and return at once.
            isIdle = false;
        }
        wake();
    }
    void waitUntilIdle(double seconds) {
        std::unique_lock lock(guard);
        becameIdle.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return isIdle; });
    }
    // curl allows this from any thread. If the thread is not asleep yet, the next poll returns at
    // once, so no news is lost between its checks and its sleep.
    void wake() { curl_multi_wakeup(multi.get()); }

private:
    void run() {
        constexpr int longestSleep = 1000;  // milliseconds; whoever has news wakes it
        while (takeFresh()) {
            // Comes after taking new requests and before any work, so one cancelled while still
            // queued sends nothing.
            dropCancelled();
            int running = 0;
            curl_multi_perform(multi.get(), &running);
            finishDone();
            tellIfIdle();
            curl_multi_poll(multi.get(), nullptr, 0, longestSleep, nullptr);
        }
        // Handles have to leave the multi handle before they are destroyed.
        for (const Transfer& transfer : transfers) curl_multi_remove_handle(multi.get(), transfer.handle());
        transfers.clear();  // which fails them
    }

    bool takeFresh() {
        std::list<std::pair<HttpRequest, TaskSource<HttpReply>>> taken;
        {
            const std::scoped_lock lock(guard);
            if (isStopping) return false;
            // Swapping keeps the lock short: askWeb need not wait while transfers are set up.
            taken.swap(fresh);
        }
        for (auto& [request, answer] : taken) {
            // A list never moves its elements, so the pointers that curl got in prepare stay good
            // as others come and go.
            const Transfer& transfer = transfers.emplace_back(std::move(request), std::move(answer));
            curl_multi_add_handle(multi.get(), transfer.handle());
        }
        return true;
    }

    void dropCancelled() {
        transfers.remove_if([this](const Transfer& transfer) {
            const bool isCancelled = transfer.isCancelled();
            if (isCancelled) curl_multi_remove_handle(multi.get(), transfer.handle());
            return isCancelled;
        });
    }

    void finishDone() {
        for (int left = 0; const CURLMsg* message = curl_multi_info_read(multi.get(), &left);) {
            if (message->msg != CURLMSG_DONE) continue;
            const CURLcode result = message->data.result;  // the message goes with its handle
            Transfer* done = nullptr;
            // Finds the transfer from curl's handle through the pointer that prepare stored there.
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &done);
            curl_multi_remove_handle(multi.get(), done->handle());
            if (result == CURLE_OK && done->goesOn()) {
                // Taking a handle out and adding it again is what starts it anew, now with the new
                // address.
                curl_multi_add_handle(multi.get(), done->handle());
                continue;
            }
            done->finish(result);
            transfers.remove_if([done](const Transfer& transfer) { return &transfer == done; });
        }
    }

    void tellIfIdle() {
        const std::scoped_lock lock(guard);
        // Looks at the queue as well, since a request may have come in after takeFresh.
        isIdle = transfers.empty() && fresh.empty();
        if (isIdle) becameIdle.notify_all();
    }

    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), curl_multi_cleanup};
    std::list<Transfer> transfers;

    std::mutex guard;  // of the next three
    std::list<std::pair<HttpRequest, TaskSource<HttpReply>>> fresh;
    bool isStopping = false, isIdle = true;
    std::condition_variable becameIdle;

    std::thread thread;  // last: it uses all of these
};

std::mutex webGuard;  // of the next
std::unique_ptr<WebThread> web;

bool breaksItsLine(const HttpHeaders::value_type& header) {
    // A line break in either half would start another header line within the request.
    return (header.first + header.second).find_first_of("\r\n") != std::string::npos;
}

}  // namespace

std::string_view HttpReply::header(std::string_view name) const {
    // If a name occurs more than once, the first one counts. The result points into this reply and
    // must not outlive it.
    const auto found = std::ranges::find_if(headers, [&](const auto& header) { return areSame(header.first, name); });
    return found == headers.end() ? std::string_view() : found->second;
}

Task<HttpReply> askWeb(HttpRequest request) {
    // Runs once, on the first request, even if several threads ask at the same time. A failure is
    // kept, and each later request fails with it.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (started != CURLE_OK) return failed<HttpReply>({.message = "the device has no net"});
    if (std::ranges::any_of(request.headers, breaksItsLine))
        return failed<HttpReply>({.message = "a header has more than one line"});
    if (!isSafe(request.address)) return failed<HttpReply>({.message = "the address is not safe"});

    const TaskSource<HttpReply> answer;
    // Only wakes the thread, which then finds the cancelled transfer and drops it; otherwise this
    // could take until the sleep ends. The lock keeps the thread's object alive during the call.
    answer.onCancel([] {
        const std::scoped_lock lock(webGuard);
        if (web) web->wake();
    });
    // Held until the request is queued, so stopWeb cannot remove the thread in between.
    const std::scoped_lock lock(webGuard);
    if (!web) web = std::make_unique<WebThread>();
    web->add(std::move(request), answer);
    return answer.task();
}

std::string problemOf(const Task<HttpReply>& ended) {
    if (!ended.hasSucceeded()) return ended.failure().message;
    return ended.value().isGood() ? "" : fmt::format("the server answers {}", ended.value().status);
}

void waitForWeb(double seconds) {
    WebThread* running = nullptr;
    {
        const std::scoped_lock lock(webGuard);
        // The wait happens without the lock, so requests can still be added or cancelled
        // meanwhile. The pointer is good only as long as no other thread calls stopWeb.
        running = web.get();
    }
    if (running) running->waitUntilIdle(seconds);  // it goes on this thread alone
}

void stopWeb() {
    // Declared before the lock and so destroyed after its release. Its destructor waits for the
    // thread, and holding webGuard then would block for ever if something on that thread called
    // askWeb.
    std::unique_ptr<WebThread> stopping;
    const std::scoped_lock lock(webGuard);
    stopping.swap(web);
}
