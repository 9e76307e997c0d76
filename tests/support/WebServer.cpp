#include "support/WebServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <sstream>
#include <stdexcept>

WebServer::WebServer(std::function<Answer(const Request&)> answer) : answer(std::move(answer)) {
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener, any, size) != 0 || listen(listener, 16) != 0 || getsockname(listener, any, &size) != 0)
        throw std::runtime_error("no web server can be started");
    port = ntohs(address.sin_port);
    thread = std::thread([this] { Run(); });
}

WebServer::~WebServer() {
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string WebServer::Address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port) + path;
}

std::vector<WebServer::Request> WebServer::Requests() const {
    std::lock_guard lock(mutex);
    return requests;
}

void WebServer::Run() {
    for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; close(connection)) Serve(connection);
}

void WebServer::Serve(int connection) {
    std::string text;
    auto receive = [&] {
        char part[4096];
        const ssize_t count = recv(connection, part, sizeof(part), 0);
        if (count > 0) text.append(part, size_t(count));
        return count > 0;
    };
    while (text.find("\r\n\r\n") == text.npos)
        if (!receive()) return;
    const size_t start = text.find("\r\n\r\n") + 4;

    Request request;
    std::istringstream lines(text.substr(0, start));
    std::string line;
    lines >> request.method >> request.path;
    std::getline(lines, line);
    while (std::getline(lines, line) && line.size() > 1) {
        std::string name = line.substr(0, line.find(':'));
        std::transform(name.begin(), name.end(), name.begin(), [](uint8_t letter) { return std::tolower(letter); });
        request.headers[name] = line.substr(name.size() + 2, line.size() - name.size() - 3);
    }
    const size_t length =
        request.headers.contains("content-length") ? std::stoul(request.headers["content-length"]) : 0;
    while (text.size() < start + length)
        if (!receive()) return;
    request.body = text.substr(start);
    {
        std::lock_guard lock(mutex);
        requests.push_back(request);
    }

    const Answer reply = answer(request);
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) +
                       " \r\nConnection: close\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n";
    for (auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
    auto transmit = [&](const std::string& bytes) {
        for (size_t sent = 0; sent < bytes.size();) {
            const ssize_t count = send(connection, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return;
            sent += size_t(count);
        }
    };
    transmit(head + "\r\n" + reply.body.substr(0, reply.body.size() / 2));
    std::this_thread::sleep_for(std::chrono::duration<float>(reply.pause));
    if (reply.rest.valid()) reply.rest.wait();
    transmit(reply.body.substr(reply.body.size() / 2));
}
