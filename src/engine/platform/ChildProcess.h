#pragma once

#include <string>
#include <vector>

namespace engine {

// Another program that runs beside the game. It is started without a shell, so it gets its arguments unchanged.
class ChildProcess {
public:
    // Throws std::runtime_error if the program can't start. With `alone` it goes on when the game ends, and its output
    // is lost.
    explicit ChildProcess(const std::vector<std::string>& command, bool alone = false);
    ~ChildProcess();  // ends the program, unless it is alone
    ChildProcess(const ChildProcess&) = delete;

    bool IsDone();  // never waits
    bool HasFailed() const { return failed; }

    // Everything that the program has written. Complete once it is done; empty if it failed.
    const std::string& Output() const { return output; }

private:
    int id = 0, pipe = -1;
    bool failed = false;
    std::string output;
};

}  // namespace engine
