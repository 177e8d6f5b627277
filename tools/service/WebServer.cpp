/*
 * Answers HTTP on the loopback address. One thread accepts connections and starts another for
 * each, which reads a single request, replies and waits for the guest to go. On the way the
 * request is noted, delayed or spoiled as the manners ask, then answered by the handler or from
 * the prepared answers. A mutex guards what the threads share, and a condition variable ends
 * delays early when the manners change or the server closes.
 */
#include "service/WebServer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <charconv>
#include <chrono>
#include <fmt/format.h>
#include <stdexcept>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr std::string_view endOfHead = "\r\n\r\n";

// What has come so far and what comes next; false when the guest has gone.
bool hearMore(int line, std::string& text) {
    char more[16384];
    const ssize_t length = recv(line, more, sizeof more, 0);
    if (length > 0) text.append(more, static_cast<size_t>(length));
    return length > 0;
}

// MSG_NOSIGNAL turns a guest who has gone into an error here; a SIGPIPE would end the program.
void say(int line, std::string_view text) {
    while (!text.empty()) {
        const ssize_t length = send(line, text.data(), text.size(), MSG_NOSIGNAL);
        if (length <= 0) return;
        text.remove_prefix(static_cast<size_t>(length));
    }
}

std::optional<WebServer::Request> hear(int line) {
    std::string text;
    while (text.find(endOfHead) == std::string::npos)
        if (!hearMore(line, text)) return std::nullopt;

    const size_t headLength = text.find(endOfHead) + endOfHead.size();
    WebServer::Request request{.head = text.substr(0, headLength)};
    const std::string_view first = std::string_view(request.head).substr(0, request.head.find("\r\n"));
    // In "GET /news?a=1 HTTP/1.1" the spaces are at 3 and 13, so the target has 13 - 3 - 1 = 9
    // letters; the path gets "/news" and the query "?a=1". Without a space the target is empty, as
    // size() - 1 keeps the cut within the line.
    const size_t afterMethod = std::min(first.find(' '), first.size() - 1), afterTarget = first.rfind(' ');
    const std::string_view target = first.substr(afterMethod + 1, afterTarget - afterMethod - 1);
    const size_t question = std::min(target.find('?'), target.size());
    request.method = first.substr(0, afterMethod);
    request.path = unescapeFromWeb(target.substr(0, question));
    request.query = WebQuery(target.substr(question));

    // Stays 0 when the header is missing or no number, and the body is then empty. Part of the
    // body may have come with the head, so only the rest is waited for.
    size_t length = 0;
    const std::string written = request.header("Content-Length");
    std::from_chars(written.data(), written.data() + written.size(), length);
    while (text.size() < headLength + length)
        if (!hearMore(line, text)) return std::nullopt;
    request.body = text.substr(headLength, length);
    return request;
}

std::string written(const WebServer::Answer& answer) {
    std::string text =
        fmt::format("HTTP/1.1 {} -\r\nContent-Length: {}\r\nConnection: close\r\n", answer.status, answer.body.size());
    for (const auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
    return text + "\r\n" + answer.body;
}

}  // namespace

std::string WebServer::Request::header(std::string_view name) const {
    for (size_t end = head.find("\r\n"); end != std::string::npos;) {
        const size_t start = end + 2;
        end = head.find("\r\n", start);
        const std::string_view line = std::string_view(head).substr(start, end - start);
        if (line.size() <= name.size() || line[name.size()] != ':') continue;
        if (strncasecmp(line.data(), name.data(), name.size()) != 0) continue;
        const size_t value = std::min(line.find_first_not_of(' ', name.size() + 1), line.size());
        return std::string(line.substr(value));
    }
    return {};
}

WebServer::WebServer(Handler answering, int wantedPort) : handler(std::move(answering)), port(wantedPort) {
    openDoor();
    doorman = std::thread([this] { welcomeGuests(); });
}

void WebServer::openDoor() {
    door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(door, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(static_cast<uint16_t>(port));
    socklen_t length = sizeof place;
    const bool isOpen = bind(door, reinterpret_cast<sockaddr*>(&place), length) == 0 && listen(door, 16) == 0 &&
                        getsockname(door, reinterpret_cast<sockaddr*>(&place), &length) == 0;
    const int given = ntohs(place.sin_port);
    // The cast cuts a port to 16 bits: 70000 would open 4464, and the comparison makes that a
    // failure. The destructor does not run when the constructor throws, hence the close.
    if (!isOpen || (port != 0 && port != given)) {
        close(door);
        throw std::runtime_error(fmt::format("port {} is not to be had", port));
    }
    port = given;
}

WebServer::~WebServer() {
    {
        const std::scoped_lock lock(guard);
        isClosing = true;
    }
    changing.notify_all();
    shutdown(door, SHUT_RDWR);  // wakes the doorman
    doorman.join();
    // The doorman is joined by now, so the list no longer changes. The guard must not be held: a
    // guest's thread takes it before it ends, and the join would wait forever.
    for (Guest& guest : guests) seeOff(guest);
    close(door);
}

void WebServer::seeOff(Guest& guest) {
    // Ends a recv that the thread may be waiting in. Closing comes after the join, or a new
    // connection could get the same number while the thread still uses it.
    shutdown(guest.line, SHUT_RDWR);
    guest.host.join();
    close(guest.line);
}

std::string WebServer::address(std::string_view path) const { return fmt::format("http://127.0.0.1:{}{}", port, path); }

void WebServer::prepare(std::vector<Answer> answers) {
    const std::scoped_lock lock(guard);
    prepared.assign(answers.rbegin(), answers.rend());
}

void WebServer::setManners(Manners newManners) {
    {
        const std::scoped_lock lock(guard);
        manners = newManners;
        ++lessonsInManners;
    }
    changing.notify_all();
}

std::vector<WebServer::Request> WebServer::requests() const {
    const std::scoped_lock lock(guard);
    return heard;
}

void WebServer::welcomeGuests() {
    for (int line = 0; (line = accept(door, nullptr, nullptr)) >= 0;) {
        const std::scoped_lock lock(guard);
        guests.remove_if([](Guest& guest) {
            // This join is short even under the guard, because setting hasLeft under that same
            // guard is the thread's last step.
            if (guest.hasLeft) seeOff(guest);
            return guest.hasLeft;
        });
        Guest& guest = guests.emplace_back(line);
        guest.host = std::thread([this, &guest] { serve(guest); });
    }
}

void WebServer::serve(Guest& guest) {
    if (const std::optional<Request> request = hear(guest.line)) {
        if (const std::optional<std::string> answer = reply(*request)) {
            say(guest.line, *answer);
            shutdown(guest.line, SHUT_WR);
        }
        for (std::string rest; hearMore(guest.line, rest);) rest.clear();  // until the guest has enough
    }
    const std::scoped_lock lock(guard);
    guest.hasLeft = true;
}

// Nothing: it keeps silent. An empty answer: it hangs up.
std::optional<std::string> WebServer::reply(const Request& request) {
    Manners now;
    std::optional<Answer> answer;
    {
        std::unique_lock lock(guard);
        heard.push_back(request);
        const bool isMeant = request.path.find(manners.toWhom) != std::string::npos;
        // With goodAnswers at 2, the first two requests that are meant get default manners and the
        // third gets the set ones.
        if (isMeant && manners.goodAnswers > 0)
            --manners.goodAnswers;
        else if (isMeant)
            now = manners;
        // The wait lets go of the guard. New manners cut the delay short, but this request keeps
        // those copied above.
        const auto isOver = [this, lessons = lessonsInManners] { return isClosing || lessonsInManners != lessons; };
        changing.wait_for(lock, std::chrono::duration<float>(now.secondsLate), isOver);
        if (isClosing) return std::nullopt;
        // Taken before the manners are applied, so a request that meets silence or a 503 uses up a
        // prepared answer too.
        if (!handler && !prepared.empty()) {
            answer = std::move(prepared.back());
            prepared.pop_back();
        }
    }
    if (now.keepsSilent) return std::nullopt;
    if (now.hangsUp) return "";
    if (now.fails) answer = Answer{.status = 503};
    // Runs without the guard, so a handler may call requests() or setManners(), and several may
    // run at once.
    if (!answer && handler) answer = handler(request);
    return answer ? std::optional(written(*answer)) : std::nullopt;
}
