#include "engine/platform/ChildProcess.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

// Starts a program with only those open files that it is given.
class Spawning {
public:
    Spawning() {
        posix_spawn_file_actions_init(&files);
        posix_spawnattr_init(&attributes);
        posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    }
    ~Spawning() {
        posix_spawn_file_actions_destroy(&files);
        posix_spawnattr_destroy(&attributes);
    }

    int Start(const std::vector<std::string>& command) {
        posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
        std::vector<char*> arguments;
        for (auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
        arguments.push_back(nullptr);
        int id = 0;
        const int failure = posix_spawnp(&id, arguments[0], &files, &attributes, arguments.data(), environ);
        if (failure == 0) return id;
        throw std::runtime_error(command[0] + " cannot be started: " + std::strerror(failure));
    }

    posix_spawn_file_actions_t files;
    posix_spawnattr_t attributes;
};

}  // namespace

ChildProcess::ChildProcess(const std::vector<std::string>& command, bool alone) {
    if (alone) {
        Spawning spawning;
        posix_spawn_file_actions_addopen(&spawning.files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        posix_spawn_file_actions_addopen(&spawning.files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        posix_spawnattr_setflags(&spawning.attributes,
                                 POSIX_SPAWN_SETSID);  // otherwise it would end with the game's terminal
        id = spawning.Start(command);
        return;
    }
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) throw std::runtime_error("no pipe can be made");
    pipe = ends[0];
    Spawning spawning;
    posix_spawn_file_actions_adddup2(&spawning.files, ends[1], STDOUT_FILENO);
    try {
        id = spawning.Start(command);
    } catch (const std::runtime_error&) {
        close(ends[1]);
        close(pipe);
        throw;
    }
    close(ends[1]);
}

ChildProcess::~ChildProcess() {
    if (pipe < 0) return;
    close(pipe);
    if (id == 0) return;
    kill(id, SIGKILL);
    waitpid(id, nullptr, 0);
}

bool ChildProcess::IsDone() {
    if (id == 0) return true;
    char part[4096];
    for (ssize_t count; (count = read(pipe, part, sizeof part)) > 0;) output.append(part, size_t(count));
    int status = 0;
    if (waitpid(id, &status, WNOHANG) == 0) return false;
    for (ssize_t count; (count = read(pipe, part, sizeof part)) > 0;) output.append(part, size_t(count));
    id = 0;
    failed = !WIFEXITED(status) || WEXITSTATUS(status) != 0;
    if (failed) output.clear();
    return true;
}

}  // namespace engine
