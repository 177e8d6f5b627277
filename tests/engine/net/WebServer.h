// A web server on this machine that gives prepared answers, one a request, and then keeps silent.
#pragma once

#include <arpa/inet.h>
#include <fmt/format.h>
#include <mutex>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// One worker thread serves from construction to destruction, one connection after another. The
// lock covers only the requests heard; the answers are read without it, which is why they must be
// complete before a client connects.
class WebServer {
public:
    WebServer() : door(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);  // the system chooses the port
        socklen_t length = sizeof place;
        bind(door, reinterpret_cast<sockaddr*>(&place), length);
        listen(door, 4);
        // Asks which port the system has chosen; address() needs it.
        getsockname(door, reinterpret_cast<sockaddr*>(&place), &length);
        port = ntohs(place.sin_port);
        // Started last, when the socket listens and the members declared after the thread exist.
        worker = std::thread([this] { serve(); });
    }
    ~WebServer() {
        shutdown(door, SHUT_RDWR);  // wakes the worker
        // The worker fills the list of guests, so it must have ended before the list is read
        // below.
        worker.join();
        close(door);
        for (const int guest : guests) close(guest);
    }
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    static std::string page(const std::string& body) {
        return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", body.size(), body);
    }
    std::string address(const std::string& path) const { return fmt::format("http://127.0.0.1:{}{}", port, path); }

    std::vector<std::string> answers;  // set before the first request
    std::vector<std::string> requests() const {
        const std::scoped_lock lock(guard);
        return heard;
    }

private:
    void serve() {
        for (int guest = 0; (guest = accept(door, nullptr, nullptr)) >= 0;) {
            guests.push_back(guest);
            char request[4096];
            // One read of at most 4096 bytes counts as the whole request; a failed read is
            // recorded as an empty one.
            const ssize_t length = read(guest, request, sizeof request);
            size_t number = 0;
            {
                const std::scoped_lock lock(guard);
                heard.emplace_back(request, static_cast<size_t>(std::max<ssize_t>(length, 0)));
                number = heard.size();
            }
            // With two answers, the third request is recorded but gets no reply, and its
            // connection stays open until the destructor closes it.
            if (number > answers.size()) continue;
            const std::string& answer = answers[number - 1];
            if (write(guest, answer.data(), answer.size()) < 0) return;
            // Ends the connection for the client, while the descriptor stays in the list to be
            // closed at the end.
            shutdown(guest, SHUT_RDWR);
        }
    }

    int door, port = 0;
    std::thread worker;
    std::vector<int> guests;
    mutable std::mutex guard;  // of what it has heard
    std::vector<std::string> heard;
};
