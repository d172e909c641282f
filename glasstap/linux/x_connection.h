#pragma once

#include <xcb/xcb.h>

#include <cstdlib>
#include <memory>
#include <string>

namespace desktop_capture {

struct FreeReply {
  void operator()(void* reply) const { std::free(reply); }
};

// What the X server has answered, or null.
template <typename Reply>
using Answer = std::unique_ptr<Reply, FreeReply>;

template <typename Reply>
Answer<Reply> Owned(Reply* reply) {
  return Answer<Reply>(reply);
}

// A line to the X server of its own. Throws CaptureError where there is none, and on a Wayland
// desktop, of which an X program sees nothing but black.
class XConnection {
 public:
  explicit XConnection(int screen = 0);
  ~XConnection() { xcb_disconnect(connection_); }
  XConnection(const XConnection&) = delete;
  XConnection& operator=(const XConnection&) = delete;

  operator xcb_connection_t*() const { return connection_; }
  xcb_window_t root() const { return screen_->root; }
  const xcb_screen_t& screen() const { return *screen_; }

  xcb_atom_t Atom(const std::string& name) const;
  std::string AtomName(xcb_atom_t atom) const;

  // All of a window's property; empty when it has none.
  std::string Property(xcb_window_t window, const std::string& name) const;

 private:
  xcb_connection_t* const connection_;
  const xcb_screen_t* screen_ = nullptr;
};

}  // namespace desktop_capture
