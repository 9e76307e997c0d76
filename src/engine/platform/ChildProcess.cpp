#include "engine/platform/ChildProcess.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <stdexcept>

namespace engine {

ChildProcess::ChildProcess(const std::vector<std::string>& command) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) throw std::runtime_error("no pipe can be made");
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    std::vector<char*> arguments;
    for (auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    const int failure = posix_spawnp(&id, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    close(ends[1]);
    pipe = ends[0];
    if (failure == 0) return;
    close(pipe);
    throw std::runtime_error(command[0] + " cannot be started: " + std::strerror(failure));
}

ChildProcess::~ChildProcess() { close(pipe); }

bool ChildProcess::IsDone() {
    if (id == 0) return true;
    char part[4096];
    for (ssize_t count; (count = read(pipe, part, sizeof part)) > 0;) output.append(part, size_t(count));
    int status = 0;
    if (waitpid(id, &status, WNOHANG) == 0) return false;
    for (ssize_t count; (count = read(pipe, part, sizeof part)) > 0;) output.append(part, size_t(count));
    id = 0;
    if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) output.clear();
    return true;
}

}  // namespace engine
