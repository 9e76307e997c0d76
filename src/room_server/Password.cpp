#include "room_server/Password.h"

#include <crypt.h>

#include <memory>
#include <stdexcept>
#include <utility>

namespace room_server {

namespace {

std::string Digest(const std::string& password, const std::string& saltOrDigest) {
    auto work = std::make_unique<crypt_data>();
    const char* digest = crypt_r(password.c_str(), saltOrDigest.c_str(), work.get());
    return digest && digest[0] != '*' ? digest : "";
}

}  // namespace

std::string PasswordDigest(const std::string& password) {
    if (password.empty()) return {};
    // The lowest cost of this method: a server checks many passwords.
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    if (!crypt_gensalt_rn("$y$", 1, nullptr, 0, salt, sizeof salt)) throw std::runtime_error("no salt for a password");
    const std::string digest = Digest(password, salt);
    if (digest.empty()) throw std::runtime_error("no digest for a password");
    return digest;
}

bool MatchesPassword(const std::string& password, const std::string& digest) {
    return digest.empty() || Digest(password, digest) == digest;
}

void PasswordThread::Start() {
    running = true;
    thread = std::thread([this] {
        std::unique_lock lock(mutex);
        while (running) {
            wake.wait(lock, [this] { return !running || !waiting.empty(); });
            const auto works = std::exchange(waiting, {});
            lock.unlock();
            for (auto& work : works) work();
            lock.lock();
        }
    });
}

void PasswordThread::Stop() {
    {
        std::lock_guard lock(mutex);
        running = false;
    }
    wake.notify_all();
    if (thread.joinable()) thread.join();
}

void PasswordThread::Do(std::function<void()> work) {
    {
        std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
    }
    wake.notify_one();
}

void PasswordThread::Step() {
    std::vector<std::function<void()>> works;
    {
        std::lock_guard lock(mutex);
        works.swap(waiting);
    }
    for (auto& work : works) work();
}

}  // namespace room_server
