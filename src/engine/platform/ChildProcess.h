#pragma once

#include <string>
#include <vector>

namespace engine {

// Another program that runs beside the game. It gets its arguments as they are, without a shell.
class ChildProcess {
public:
    explicit ChildProcess(const std::vector<std::string>& command);  // throws std::runtime_error when it cannot start
    ~ChildProcess();                                                 // lets it run on
    ChildProcess(const ChildProcess&) = delete;

    bool IsDone();  // looks and never waits
    // One that nobody looks after: it goes on when the game ends, and what it writes is lost. Throws like the
    // constructor.
    static void StartAlone(const std::vector<std::string>& command);

    // What it wrote, once it is done; nothing when it failed.
    const std::string& Output() const { return output; }

private:
    int id = 0, pipe = -1;
    std::string output;
};

}  // namespace engine
