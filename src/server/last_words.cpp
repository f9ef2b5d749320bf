#include "server/last_words.h"

#include <execinfo.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <cstring>
#include <string_view>

namespace {

void say(std::string_view text) { static_cast<void>(!::write(STDERR_FILENO, text.data(), text.size())); }

/// Nothing here may need memory: there may be none, or it may be broken.
void tell(int signal) {
    const char* const name = ::sigabbrev_np(signal);
    say("dalvorn: ERROR конец от сигнала SIG");
    say(name ? name : "?");
    say(", вызовы (addr2line -Cfpie):\n");
    std::array<void*, 40> calls{};
    ::backtrace_symbols_fd(calls.data(), ::backtrace(calls.data(), static_cast<int>(calls.size())),
                           STDERR_FILENO);
    ::raise(signal);
}

}  // namespace

void tell_last_words() {
    static std::array<char, 64 << 10> stack;  // the usual one may be full
    const stack_t other{.ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size()};
    ::sigaltstack(&other, nullptr);
    void* first = nullptr;
    ::backtrace(&first, 1);  // loads what it needs
    struct sigaction action {};
    action.sa_handler = tell;
    action.sa_flags = static_cast<int>(SA_RESETHAND | SA_ONSTACK | SA_NODEFER);
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) ::sigaction(signal, &action, nullptr);
}
