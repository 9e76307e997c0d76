#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace room_server {

// A salted digest of a room's password. It never leaves the server: short passwords could be found from it. Empty for
// an empty password.
std::string PasswordDigest(const std::string& password);
// Whether the text is the password of this digest. Everything fits an empty digest.
bool MatchesPassword(const std::string& password, const std::string& digest);

// Does the work with passwords, which is slow on purpose, on a thread of its own.
class PasswordThread {
public:
    ~PasswordThread() { Stop(); }
    void Start();
    void Stop();  // work that still waits is dropped
    void Do(std::function<void()> work);
    // Does the waiting work on the calling thread, for a server that is stepped by hand.
    void Step();

private:
    std::mutex mutex;
    std::condition_variable wake;
    std::vector<std::function<void()>> waiting;
    std::thread thread;
    bool running = false;
};

}  // namespace room_server
