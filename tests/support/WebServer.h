#pragma once

#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A web server on this machine that answers as a test wants, one request after the other.
class WebServer {
public:
    struct Request {
        std::string method, path, body;
        std::map<std::string, std::string> headers;  // names are in lower case
    };
    struct Answer {
        explicit Answer(std::string body, int status = 200) : status(status), body(std::move(body)) {}
        static Answer Redirection(int status, const std::string& address) {
            Answer answer("", status);
            answer.headers["Location"] = address;
            return answer;
        }

        int status;
        std::string body;
        std::map<std::string, std::string> headers;
        float pause = 0;                // seconds between the two halves of the body
        std::shared_future<void> rest;  // if there is one, the second half of the body waits for it
    };

    // `answer` is called on the server's own thread.
    explicit WebServer(std::function<Answer(const Request&)> answer);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::string Address(const std::string& path = "/") const;
    std::vector<Request> Requests() const;  // all requests so far

private:
    void Run();
    void Serve(int connection);

    std::function<Answer(const Request&)> answer;
    int listener = -1, port = 0;
    mutable std::mutex mutex;
    std::vector<Request> requests;
    std::thread thread;
};
