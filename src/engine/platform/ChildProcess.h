#pragma once

#include <string>
#include <vector>

namespace engine {

// Another program that runs beside the game. It gets its arguments as they are, without a shell.
class ChildProcess {
public:
    // Throws std::runtime_error when it cannot start. One that is `alone` goes on when the game ends, and what it
    // writes is lost.
    explicit ChildProcess(const std::vector<std::string>& command, bool alone = false);
    ~ChildProcess();  // ends it, unless it is alone
    ChildProcess(const ChildProcess&) = delete;

    bool IsDone();  // looks and never waits
    bool HasFailed() const { return failed; }

    // What it wrote, once it is done; nothing when it failed.
    const std::string& Output() const { return output; }

private:
    int id = 0, pipe = -1;
    bool failed = false;
    std::string output;
};

}  // namespace engine
