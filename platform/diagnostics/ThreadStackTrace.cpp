#include <semaphore.h>
#include <signal.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cerrno>
#include <ctime>
#include <mutex>

#include "platform/diagnostics/StackTrace.h"

namespace zarn {
namespace {

/// A question to one thread, which answers it in a signal handler.
struct Question {
    std::atomic<int> Thread = 0;  // one that was asked before may look late
    std::array<const void*, 48> Addresses;
    std::size_t Count = 0;
    sem_t Answered;
};

std::atomic<Question*> g_question = nullptr;

/// Whoever takes the question away may use it: the thread, or the one who asked and waits no longer.
bool Take(Question* question) { return g_question.compare_exchange_strong(question, nullptr); }

void OnSignal(int) {
    const int error = errno;
    Question* question = g_question;
    if (question && question->Thread == gettid() && Take(question)) {
        question->Count = StackTrace::Capture(question->Addresses);
        sem_post(&question->Answered);
    }
    errno = error;
}

int PrepareSignal() {
    const int signal = SIGRTMIN + 5;
    struct sigaction action{};
    action.sa_handler = &OnSignal;
    action.sa_flags = SA_RESTART;
    sigaction(signal, &action, nullptr);
    StackTrace::Here();  // what the first trace loads must not be loaded in the handler
    return signal;
}

bool WaitForAnswer(sem_t& answered, long milliseconds) {
    timespec end{};
    clock_gettime(CLOCK_REALTIME, &end);
    end.tv_nsec += milliseconds * 1'000'000;
    end.tv_sec += end.tv_nsec / 1'000'000'000;
    end.tv_nsec %= 1'000'000'000;
    int result;
    do {
        result = sem_timedwait(&answered, &end);
    } while (result != 0 && errno == EINTR);
    return result == 0;
}

}  // namespace

StackTrace StackTrace::OfThread(int thread) {
    if (thread == gettid()) return Here();
    static std::mutex oneAtATime;
    static Question question;
    const std::lock_guard lock(oneAtATime);
    static const int signal = PrepareSignal();

    sem_init(&question.Answered, 0, 0);
    question.Thread = thread;
    question.Count = 0;
    g_question = &question;
    const bool isAsked = syscall(SYS_tgkill, getpid(), thread, signal) == 0;
    const bool isAnswered = isAsked && WaitForAnswer(question.Answered, 200);
    if (!isAnswered && !Take(&question)) sem_wait(&question.Answered);  // it is just answering

    StackTrace trace;
    trace.m_addresses.assign(question.Addresses.begin(), question.Addresses.begin() + question.Count);
    return trace;
}

}  // namespace zarn
