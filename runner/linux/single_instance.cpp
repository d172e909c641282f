/*
 * Lets one instance run per folder. A lock on a file decides who that is, and a socket beside it
 * lets later starts call the holder: a connection is the whole message, no data is sent. Listen
 * needs the lock to be held, since it removes the socket file that it finds. Release stops
 * listening before it gives up the lock.
 */
#include "single_instance.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstring>
#include <string>

namespace {

constexpr char kLockFile[] = "vantrel.lock";
constexpr char kSocketFile[] = "vantrel.socket";

// Connects or binds. The name of a socket has room for 107 bytes, which a folder's path may exceed:
// so it goes through the open folder.
bool WithAddress(const std::filesystem::path& folder, int socket,
                 int (*use)(int, const sockaddr*, socklen_t)) {
  // O_PATH is enough, as the folder serves only as a step in the name below.
  const int opened = open(folder.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
  if (opened < 0) return false;
  sockaddr_un address = {};
  address.sun_family = AF_UNIX;
  // Short however long the folder's path is: /proc/self/fd/5/vantrel.socket has 30 bytes.
  const std::string name = "/proc/self/fd/" + std::to_string(opened) + "/" + kSocketFile;
  std::strncpy(address.sun_path, name.c_str(), sizeof(address.sun_path) - 1);
  const int result = use(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
  close(opened);
  return result == 0;
}

}  // namespace

bool SingleInstance::Claim() {
  std::error_code ignored;
  std::filesystem::create_directories(folder_, ignored);
  lock_ = open((folder_ / kLockFile).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  // False only when another holds the lock. If the file cannot be opened or locked for another
  // reason, the program may start all the same. The system frees the lock when its holder dies, so
  // a file left behind blocks nobody.
  return lock_ < 0 || flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool SingleInstance::Claim(std::chrono::milliseconds patience) {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (!Claim()) {
    // A holder that answers is there to stay. One that doesn't may be ending, or not listening
    // yet, so the claim is tried again every 20 milliseconds until patience runs out.
    if (Call() || std::chrono::steady_clock::now() > end) return false;
    Release();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return true;
}

void SingleInstance::Release() {
  StopListening();
  if (lock_ >= 0) close(lock_);
  lock_ = -1;
}

bool SingleInstance::Call() {
  const int caller = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (caller < 0) return false;
  // Succeeds once the connection is in the listener's queue, even before accept() takes it.
  const bool is_heard = WithAddress(folder_, caller, connect);
  close(caller);
  return is_heard;
}

void SingleInstance::Listen(std::function<void()> called) {
  socket_ = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (socket_ < 0) return;
  // What lies there is left over: the lock is ours.
  std::error_code ignored;
  std::filesystem::remove(folder_ / kSocketFile, ignored);
  if (!WithAddress(folder_, socket_, bind) || listen(socket_, 8) != 0) return StopListening();
  // `called` runs on this thread and must not call StopListening, which would wait for itself.
  listener_ = std::thread([socket = socket_, called = std::move(called)] {
    // Fails as soon as the socket is shut down.
    for (int caller; (caller = accept(socket, nullptr, nullptr)) >= 0 || errno == EINTR;) {
      if (caller < 0) continue;
      close(caller);
      called();
    }
  });
}

void SingleInstance::StopListening() {
  if (socket_ < 0) return;
  // Wakes the thread from accept(). The descriptor is closed after the join, so its number cannot
  // pass to another file while the thread still uses it.
  shutdown(socket_, SHUT_RDWR);
  if (listener_.joinable()) listener_.join();
  close(socket_);
  socket_ = -1;
  std::error_code ignored;
  // Still under the lock when Release calls this, so it cannot remove the socket of a successor.
  std::filesystem::remove(folder_ / kSocketFile, ignored);
}
