#include "x_connection.h"

#include "capture_error.h"

namespace desktop_capture {
namespace {

xcb_connection_t* Connect(int* screen) {
  if (std::getenv("WAYLAND_DISPLAY")) {
    throw CaptureError("the screen of a Wayland desktop cannot be captured");
  }
  xcb_connection_t* const connection = xcb_connect(nullptr, screen);
  if (!xcb_connection_has_error(connection)) return connection;
  xcb_disconnect(connection);
  throw CaptureError("there is no X server to capture from");
}

}  // namespace

XConnection::XConnection(int number) : connection_(Connect(&number)) {
  auto screens = xcb_setup_roots_iterator(xcb_get_setup(connection_));
  while (number-- > 0) xcb_screen_next(&screens);
  screen_ = screens.data;
}

xcb_atom_t XConnection::Atom(const std::string& name) const {
  const auto request = xcb_intern_atom(connection_, false, uint16_t(name.size()), name.data());
  const auto reply = Owned(xcb_intern_atom_reply(connection_, request, nullptr));
  return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

std::string XConnection::AtomName(xcb_atom_t atom) const {
  const auto request = xcb_get_atom_name(connection_, atom);
  const auto reply = Owned(xcb_get_atom_name_reply(connection_, request, nullptr));
  if (!reply) return {};
  return {xcb_get_atom_name_name(reply.get()), size_t(xcb_get_atom_name_name_length(reply.get()))};
}

std::string XConnection::Property(xcb_window_t window, const std::string& name) const {
  constexpr uint32_t kLongest = 1 << 18;  // Units of 4 bytes.
  const auto request = xcb_get_property(connection_, false, window, Atom(name),
                                        XCB_GET_PROPERTY_TYPE_ANY, 0, kLongest);
  const auto reply = Owned(xcb_get_property_reply(connection_, request, nullptr));
  if (!reply) return {};
  return {static_cast<const char*>(xcb_get_property_value(reply.get())),
          size_t(xcb_get_property_value_length(reply.get()))};
}

}  // namespace desktop_capture
