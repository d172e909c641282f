#include "container.h"

#include <QPointer>
#include <algorithm>

#include "qml_ownership.h"
#include "turns.h"

Container::Container()
    : afterFrame_([](std::function<void()> action) { soon(std::move(action)); }) {}

void Container::clear() {
  const auto place = [](const auto& entry) { return entry.second.place; };
  while (!entries_.empty()) removeKey(std::ranges::max_element(entries_, {}, place)->first);
  ended_.clear();
  // The last event loop may be over already: nobody else would delete the controllers.
  finishDeletions();
}

void Container::add(const Key& key, Entry entry) {
  const auto known = entries_.find(key);
  if (known != entries_.end() && leaving_.contains(known->second.owner)) {
    endAll(known->second.owner);
    entries_.erase(key);
  }
  const auto [place, isNew] = entries_.try_emplace(key, std::move(entry));
  if (isNew && place->second.instance) begin(key, place->second.instance);
}

std::shared_ptr<QObject> Container::findObject(const Key& key) {
  const auto entry = entries_.find(key);
  if (entry == entries_.end()) {
    throw std::logic_error(std::string("Nothing is registered for ") + key.first.name());
  }
  if (!entry->second.instance) {
    // The builder may look up others, and so move the entry: find it again.
    const auto instance = entry->second.build();
    entries_.at(key).instance = instance;
    begin(key, instance);
    return instance;
  }
  return entry->second.instance;
}

void Container::removeKey(const Key& key) {
  const auto entry = entries_.extract(key);
  if (entry.empty() || !entry.mapped().instance) return;
  const Entry& gone = entry.mapped();
  if (leaving_.contains(gone.owner)) ended_.emplace(gone.owner, gone.instance);  // Still shown.
  end(gone.instance);
}

void Container::deleteAfterFrame(QObject* object) {
  afterFrame_([gone = QPointer(object)] {
    if (gone) gone->deleteLater();  // Behind the items, for which the same was asked before.
  });
}

void Container::release(Owner owner) {
  endAll(owner);
  ended_.erase(owner);
  leaving_.erase(owner);
}

void Container::endAll(Owner owner) {
  std::multimap<int, std::shared_ptr<QObject>, std::greater<>> gone;  // By their places.
  for (auto entry = entries_.begin(); entry != entries_.end();) {
    if (entry->second.owner != owner || owner == 0) {
      ++entry;
      continue;
    }
    if (entry->second.instance) gone.emplace(entry->second.place, entry->second.instance);
    entry->second.instance = nullptr;
    // A kept builder serves whichever page asks next.
    entry = entry->second.keepFactory ? std::next(entry) : entries_.erase(entry);
  }
  for (const auto& [place, instance] : gone) {
    ended_.emplace(owner, instance);
    end(instance);
  }
}

void Container::begin(const Key& key, const std::shared_ptr<QObject>& instance) {
  keepFromQml(instance.get());
  if (const auto controller = std::dynamic_pointer_cast<PageController>(instance)) {
    controller->closed_ = false;  // One that is still busy may serve its page again.
    controller->onInit();
    afterFrame_([waiting = std::weak_ptr(controller)] {
      const auto alive = waiting.lock();
      if (alive && !alive->isClosed()) alive->onReady();
    });
  }
  // Not before: what it has looked up for itself was there first.
  const auto entry = entries_.find(key);
  if (entry != entries_.end()) entry->second.place = ++lastPlace_;
}

void Container::end(const std::shared_ptr<QObject>& instance) {
  const auto controller = std::dynamic_pointer_cast<PageController>(instance);
  if (!controller || controller->closed_) return;
  controller->closed_ = true;
  controller->onClose();
}

#include "moc_container.cpp"
