#include "scene/Test_1.h"

#include <execinfo.h>

#include <cstdlib>

#include "core/Format.h"
#include "engine/base/Log.h"

namespace game {

// Returns the calls that led here, with addresses that addr2line can read.
static std::string CallStack() {
    void* calls[64];
    const int count = backtrace(calls, 64);
    char** lines = backtrace_symbols(calls, count);
    std::string text;
    for (int i = 2; lines && i < count; ++i) text += std::string(lines[i]) + "\n";
    std::free(lines);
    return text;
}

void Test_1::Tell(const char* what) const {
    Log::Info(Format("Object {0} was {1} from:\n{2}", Name(), what, CallStack()));
}

}  // namespace game
