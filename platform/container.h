#pragma once

#include <QObject>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <typeindex>

// What a page's controller is told of its life. A controller is shared by whoever awaits something
// in it, so it may outlive its page: `isClosed` tells.
class PageController : public QObject, public std::enable_shared_from_this<PageController> {
  Q_OBJECT

 public:
  bool isClosed() const { return closed_; }

 protected:
  // Held by a coroutine across its waits.
  std::shared_ptr<PageController> keepAlive() { return shared_from_this(); }

  virtual void onInit() {}   // Built and registered.
  virtual void onReady() {}  // After the next frame.
  virtual void onClose() {}  // Nobody finds it any more.

 private:
  friend class Container;
  bool closed_ = false;
};

// Where pages and controllers find each other, by type and tag. A registration belongs to the page
// that was being opened when it was made, and goes with it. Of those that go together the last one
// built goes first: it may have been made with the others.
class Container {
 public:
  using Owner = quint64;  // A page; 0 is the application.

  Container();
  ~Container() { clear(); }
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

  // A key in use keeps what it has: go on with what find() answers. A page that is leaving gives
  // way.
  template <typename T>
  void put(std::shared_ptr<T> instance, const QString& tag = {}) {
    add(keyOf<T>(tag), {.owner = currentOwner(), .instance = std::move(instance)});
  }
  template <typename T>
  void putPermanent(std::shared_ptr<T> instance, const QString& tag = {}) {
    add(keyOf<T>(tag), {.owner = 0, .instance = std::move(instance)});
  }
  // Built at the first find(). With `keepFactory` the builder stays when the page has gone, and the
  // next find() builds afresh.
  template <typename T>
  void lazy(std::function<std::shared_ptr<T>()> build, bool keepFactory = false,
            const QString& tag = {}) {
    add(keyOf<T>(tag), {.owner = currentOwner(),
                        .instance = nullptr,
                        .build = [build]() -> std::shared_ptr<QObject> { return build(); },
                        .keepFactory = keepFactory});
  }

  // Throws std::logic_error when nobody registered a T.
  template <typename T>
  std::shared_ptr<T> find(const QString& tag = {}) {
    return std::static_pointer_cast<T>(findObject(keyOf<T>(tag)));
  }
  // Null when there is none, or none was built yet.
  template <typename T>
  std::shared_ptr<T> findIf(const QString& tag = {}) const {
    const auto entry = entries_.find(keyOf<T>(tag));
    return entry == entries_.end() ? nullptr : std::static_pointer_cast<T>(entry->second.instance);
  }
  template <typename T>
  bool isRegistered(const QString& tag = {}) const {
    return entries_.contains(keyOf<T>(tag));
  }
  // Frees the key at once.
  template <typename T>
  void remove(const QString& tag = {}) {
    removeKey(keyOf<T>(tag));
  }

  // The page to which registrations belong from now on is asked of the navigator.
  void setOwnerSource(std::function<Owner()> source) { ownerSource_ = std::move(source); }
  // Runs an action after the next frame; without a window, after the current event.
  void setAfterFrame(std::function<void(std::function<void()>)> after) {
    afterFrame_ = std::move(after);
  }
  // Deletes what items may look at until the window has drawn its next frame. A hidden one draws
  // none before it is seen again.
  void deleteAfterFrame(QObject* object);
  // The page is on its way out.
  void retire(Owner owner) { leaving_.insert(owner); }
  // The page has gone.
  void release(Owner owner);
  // The application ends. Nothing that was registered is left, unless somebody still holds it.
  void clear();

 private:
  using Key = std::pair<std::type_index, QString>;
  struct Entry {
    Owner owner = 0;
    std::shared_ptr<QObject> instance;
    std::function<std::shared_ptr<QObject>()> build = {};
    bool keepFactory = false;
    int place = 0;  // In the order in which they were built.
  };

  template <typename T>
  static Key keyOf(const QString& tag) {
    return {std::type_index(typeid(T)), tag};
  }
  Owner currentOwner() const { return ownerSource_ ? ownerSource_() : 0; }
  void add(const Key& key, Entry entry);
  std::shared_ptr<QObject> findObject(const Key& key);
  void removeKey(const Key& key);
  void begin(const Key& key, const std::shared_ptr<QObject>& instance);
  static void end(const std::shared_ptr<QObject>& instance);
  // Ends what the page has registered, which its items may go on reading.
  void endAll(Owner owner);

  std::map<Key, Entry> entries_;
  std::set<Owner> leaving_;
  std::multimap<Owner, std::shared_ptr<QObject>> ended_;
  int lastPlace_ = 0;
  std::function<Owner()> ownerSource_;
  std::function<void(std::function<void()>)> afterFrame_;
};

// For the builders of controllers: shared, deleted only after the event that lets go of it, and
// never by QML.
template <typename T, typename... Arguments>
std::shared_ptr<T> makeController(Arguments&&... arguments) {
  return std::shared_ptr<T>(new T(std::forward<Arguments>(arguments)...),
                            [](T* controller) { controller->deleteLater(); });
}
