#pragma once

#include <algorithm>
#include <arpa/inet.h>
#include <cstdlib>
#include <functional>
#include <map>
#include <mutex>
#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

struct HttpCall {
    std::string method;
    std::string target;                          ///< path and query, as sent
    std::map<std::string, std::string> headers;  ///< names in lower case
    std::string body;
};

struct HttpReply {
    enum class Sending {
        Whole,
        Silent,     ///< nothing ever comes
        Stalled,    ///< half of the body comes, then nothing
        Trickling,  ///< fifty bytes of the body a second, for ever
        Broken,     ///< half of the body comes, then the connection ends
        Raw,        ///< the body is all that comes, headers included, then the connection ends
    };

    int status = 200;
    std::string body = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    Sending sending = Sending::Whole;
};

/// A handler that gives the same reply to every request. The test may change the reply at any time.
class GivenReply {
public:
    GivenReply& operator=(HttpReply value) {
        std::lock_guard hold(mutex);
        reply = std::move(value);
        return *this;
    }
    HttpReply Get() const {
        std::lock_guard hold(mutex);
        return reply;
    }

private:
    mutable std::mutex mutex;
    HttpReply reply;
};

/// A web server on this machine, for as long as the test runs. The handler answers on threads of its own:
///
///     HttpServer server([](const HttpCall& call) { return HttpReply{404, "no " + call.target}; });
///     web.SendNow({.url = server.Url("/logo")});
class HttpServer {
public:
    using Handler = std::function<HttpReply(const HttpCall&)>;

    explicit HttpServer(Handler handler) : handler(std::move(handler)) {
        setenv("no_proxy", "127.0.0.1", 1);
        listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        auto generic = reinterpret_cast<sockaddr*>(&address);
        if (bind(listener, generic, size) != 0 || listen(listener, 64) != 0 ||
            getsockname(listener, generic, &size) != 0) {
            throw std::runtime_error("No server for the test.");
        }
        port = ntohs(address.sin_port);
        acceptor = std::thread([this] { Accept(); });
    }
    ~HttpServer() {
        {
            std::lock_guard hold(mutex);
            isClosing = true;
            for (auto connection : connections) shutdown(connection, SHUT_RDWR);
        }
        shutdown(listener, SHUT_RDWR);
        acceptor.join();
        for (auto& thread : threads) thread.join();
        for (auto connection : connections) close(connection);
        close(listener);
    }
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int Port() const { return port; }
    std::string Url(const std::string& target = "/") const {
        return "http://127.0.0.1:" + std::to_string(port) + target;
    }
    std::vector<HttpCall> Calls() const {  ///< all requests so far
        std::lock_guard hold(mutex);
        return calls;
    }
    size_t ConnectionCount() const {  ///< number of connections so far
        std::lock_guard hold(mutex);
        return connections.size();
    }

private:
    void Accept() {
        while (true) {
            auto connection = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
            if (connection < 0) return;
            std::lock_guard hold(mutex);
            connections.push_back(connection);
            if (isClosing) return;
            threads.emplace_back([this, connection] { Serve(connection); });
        }
    }

    void Serve(int connection) {
        std::string received;
        HttpCall call;
        while (Read(connection, received, call)) {
            {
                std::lock_guard hold(mutex);
                calls.push_back(call);
            }
            if (!Answer(connection, call, handler(call))) break;
        }
        shutdown(connection, SHUT_RDWR);
    }

    /// Removes one request from the front of `received`, and reads more from the connection if necessary.
    static bool Read(int connection, std::string& received, HttpCall& call) {
        size_t end;
        while ((end = received.find("\r\n\r\n")) == std::string::npos) {
            if (!Receive(connection, received)) return false;
        }
        call = {};
        auto at = received.find(' '), next = received.find(' ', at + 1);
        call.method = received.substr(0, at);
        call.target = received.substr(at + 1, next - at - 1);
        for (at = received.find("\r\n") + 2; at < end + 2; at = next + 2) {
            next = received.find("\r\n", at);
            auto colon = received.find(':', at);
            auto name = received.substr(at, colon - at);
            std::transform(name.begin(), name.end(), name.begin(),
                           [](unsigned char c) { return std::tolower(c); });
            auto value = received.find_first_not_of(' ', colon + 1);
            call.headers[name] = received.substr(value, next - value);
        }
        auto length =
            call.headers.contains("content-length") ? std::stoul(call.headers["content-length"]) : 0;
        while (received.size() < end + 4 + length) {
            if (!Receive(connection, received)) return false;
        }
        call.body = received.substr(end + 4, length);
        received.erase(0, end + 4 + length);
        return true;
    }

    static bool Receive(int connection, std::string& received) {
        char buffer[16384];
        auto size = recv(connection, buffer, sizeof buffer, 0);
        if (size > 0) received.append(buffer, static_cast<size_t>(size));
        return size > 0;
    }

    /// Returns false if the connection has to be closed.
    static bool Answer(int connection, const HttpCall& call, const HttpReply& reply) {
        using Sending = HttpReply::Sending;
        std::string text;
        if (reply.sending == Sending::Raw) {
            text = reply.body;
        } else if (reply.sending != Sending::Silent) {
            text = "HTTP/1.1 " + std::to_string(reply.status) + " Told\r\n";
            for (auto& [name, value] : reply.headers) text += name + ": " + value + "\r\n";
            text += "Content-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
            auto size = reply.sending == Sending::Whole       ? reply.body.size()
                        : reply.sending == Sending::Trickling ? 0
                                                              : reply.body.size() / 2;
            if (call.method != "HEAD") text += reply.body.substr(0, size);
        }
        for (size_t sent = 0; sent < text.size();) {
            auto size = send(connection, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (size <= 0) return false;
            sent += static_cast<size_t>(size);
        }
        while (reply.sending == Sending::Trickling) {
            pollfd client{connection, POLLIN, 0};
            if (poll(&client, 1, 20) != 0 || send(connection, "x", 1, MSG_NOSIGNAL) != 1) return false;
        }
        std::string ignored;
        while (reply.sending == Sending::Silent || reply.sending == Sending::Stalled) {
            if (!Receive(connection, ignored)) return false;
        }
        return reply.sending == Sending::Whole;
    }

    Handler handler;
    int listener;
    int port = 0;
    std::thread acceptor;
    mutable std::mutex mutex;
    bool isClosing = false;
    std::vector<int> connections;
    std::vector<std::thread> threads;
    std::vector<HttpCall> calls;
};
