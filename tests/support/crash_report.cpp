// A test that crashes or hangs tells where, in every test program. The address sanitizer does it
// better where it is at work.
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <initializer_list>

namespace {

// Before ctest ends the test.
constexpr unsigned kSecondsToHang = SECONDS_FOR_A_TEST - 10;

// Functions of libraries have names at run time; those of the program itself addr2line finds.
void printPlace(const char* address) {
  Dl_info place = {};
  if (!dladdr(address, &place)) return;
  if (place.dli_sname) {
    const char* const name = abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, nullptr);
    std::fprintf(stderr, "  %s\n", name ? name : place.dli_sname);
    return;
  }
  char command[4096];
  std::snprintf(command, sizeof(command), "echo \"  $(addr2line -Cfpe '%s' %#tx)\" >&2",
                place.dli_fname, address - static_cast<const char*>(place.dli_fbase));
  if (std::system(command) != 0) std::fprintf(stderr, "  %s\n", place.dli_fname);
}

// Much of this is forbidden in a signal handler. The process is lost anyway.
void report(int signal) {
  std::signal(signal, SIG_DFL);
  std::signal(SIGALRM, SIG_DFL);
  alarm(30);
  std::fprintf(stderr, "%s. It was here:\n",
               signal == SIGALRM ? "The test hangs" : strsignal(signal));
  void* frames[40];
  const int count = backtrace(frames, 40);
  // After this function and the system's own: the place itself, then those that it returns to,
  // each behind its call.
  for (int i = 2; i < count; ++i) printPlace(static_cast<const char*>(frames[i]) - (i > 2));
  raise(signal);
}

// Each test has it for itself, also when a program runs all of its own.
class FreshTime : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { alarm(kSecondsToHang); }
};

const bool installed = [] {
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) std::signal(signal, report);
#endif
  std::signal(SIGALRM, report);
  alarm(kSecondsToHang);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshTime);
  return true;
}();

}  // namespace
