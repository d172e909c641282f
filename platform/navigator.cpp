/*
 * Keeps the open pages as a stack and serves it as a list model, the topmost in the last row.
 * show() runs a route's binding under a new id and appends the entry; close() marks it as closing
 * and completes its result. The row goes in left(), which the view calls, or close() itself
 * without a view. What the container holds for a page is retired at close and released after the
 * row has gone. Ids only grow.
 */
#include "navigator.h"

#include <QScopeGuard>
#include <algorithm>
#include <utility>

Navigator::Navigator(Container& container, QObject* parent)
    : QAbstractListModel(parent), container_(container) {
  // While a binding runs, its page is not in the stack yet, so `binding_` names the owner;
  // otherwise it is the page on top, or 0 without one.
  container_.setOwnerSource([this] { return binding_ ? binding_ : topId(); });
}

Navigator::~Navigator() {
  // The container may outlive the navigator, and the source holds `this`.
  container_.setOwnerSource({});
  for (Entry& entry : entries_) entry.result.complete(QVariant());
}

void Navigator::define(Route route) {
  const QString name = route.name;
  routes_[name] = std::move(route);
}

QFuture<QVariant> Navigator::push(const QString& name, const RouteArguments& arguments) {
  // Closing pages are passed over, so one that is sliding out can be opened anew. On a match the
  // new arguments are dropped.
  const int top = topRow();
  if (top >= 0 && entries_[top].route.name == name) return entries_[top].result.future();
  return show(routeOf(name), arguments);
}

Navigator::Route Navigator::routeOf(const QString& name) const {
  const auto known = routes_.find(name);
  Route route = known == routes_.end() ? fallback_ : known->second;
  // The fallback takes the name that was asked for, so that topName() and push() recognise it.
  route.name = name;
  return route;
}

// Runs the page's binding: what it registers belongs to `owner`.
QVariantMap Navigator::bind(const Route& route, const RouteArguments& arguments, quint64 owner) {
  // Bindings may nest, when one opens another page; the outer owner comes back even after an
  // exception.
  const auto bindingBefore = std::exchange(binding_, owner);
  const auto done = qScopeGuard([&] { binding_ = bindingBefore; });
  if (route.binding) route.binding(container_, arguments);
  return route.properties ? route.properties(container_, arguments) : QVariantMap();
}

QVariantMap Navigator::embed(const QString& name) {
  const Route route = routeOf(name);
  // Adds no row. The owner is whatever page is on top now, so the holder must be on top when it
  // asks.
  return {{QStringLiteral("page"), route.page},
          {QStringLiteral("properties"), bind(route, {}, topId())}};
}

QFuture<QVariant> Navigator::show(Route route, const RouteArguments& arguments) {
  const QString below = topName();
  const quint64 id = ++lastId_;
  QVariantMap properties;
  try {
    properties = bind(route, arguments, id);
  } catch (...) {
    // Drops what the binding registered before it threw; no row exists yet.
    container_.release(id);
    throw;
  }

  const int row = int(entries_.size());
  beginInsertRows({}, row, row);
  entries_.push_back({.id = id,
                      .route = std::move(route),
                      .properties = std::move(properties),
                      .result = {},
                      .entered = !hasView_});
  endInsertRows();
  // Copied before the signals, whose slots may push or close and so move the entries.
  const QFuture<QVariant> result = entries_.back().result.future();
  const QString name = entries_.back().route.name;
  announce();
  emit changed({Change::What::Pushed, name, below});
  return result;
}

void Navigator::open(const QString& name, const QVariant& argument, const QVariantMap& parameters) {
  push(name, {argument, parameters});
}

void Navigator::pop(const QVariant& result) {
  if (canPop()) close(topId(), result);
}

void Navigator::close(quint64 id, const QVariant& result) {
  const int row = rowOf(id);
  // The first result stands: closing again does nothing. Unlike pop(), this can also close the
  // last open page.
  if (row < 0 || entries_[row].closing) return;
  const bool wasTop = row == topRow();
  const QString name = entries_[row].route.name;
  // Marked before anyone is told, so that slots and whoever waits already see the stack without
  // it.
  entries_[row].closing = true;
  container_.retire(id);
  Deferred<QVariant> waiting = entries_[row].result;
  announce();
  waiting.complete(result);
  if (wasTop) emit changed({Change::What::Popped, name, topName()});
  if (!hasView_) left(id);
}

void Navigator::popUntil(const std::function<bool(const QString& name)>& keep) {
  while (canPop() && !keep(topName())) pop();
}

void Navigator::reset(const QString& name) {
  std::vector<quint64> old;
  for (const Entry& entry : entries_) old.push_back(entry.id);
  push(name);
  for (const quint64 id : old) close(id);
}

bool Navigator::canPop() const {
  // Of two rows with one closing, nothing can be popped.
  return std::count_if(entries_.begin(), entries_.end(),
                       [](const Entry& entry) { return !entry.closing; }) > 1;
}

int Navigator::topRow() const {
  for (int row = int(entries_.size()) - 1; row >= 0; --row) {
    if (!entries_[row].closing) return row;
  }
  return -1;
}

QString Navigator::topName() const {
  const int row = topRow();
  return row < 0 ? QString() : entries_[row].route.name;
}

quint64 Navigator::topId() const {
  const int row = topRow();
  return row < 0 ? 0 : entries_[row].id;
}

int Navigator::rowOf(quint64 id) const {
  const auto entry = std::find_if(entries_.begin(), entries_.end(),
                                  [id](const Entry& entry) { return entry.id == id; });
  return entry == entries_.end() ? -1 : int(entry - entries_.begin());
}

void Navigator::entered(quint64 id) {
  const int row = rowOf(id);
  if (row < 0 || entries_[row].entered) return;
  entries_[row].entered = true;
  announce();
}

void Navigator::left(quint64 id) {
  const int row = rowOf(id);
  if (row < 0) return;
  beginRemoveRows({}, row, row);
  entries_.erase(entries_.begin() + row);
  endRemoveRows();
  announce();
  left_.insert(id);
  // A turn later: the view destroys the page's items first, and they still read their controllers.
  soon(this, [this] { releaseLeft(); });
}

// So do the pages that were opened from it: when all leave together, those may take longer.
void Navigator::releaseLeft() {
  // Releases from the highest id down and stops at the first that a closing page above may still
  // read. If 3 and 5 close together and 3 leaves first, 5 is still a closing row, so 3 waits; once
  // 5 has left, 5 is released, then 3.
  const std::vector<quint64> topFirst(left_.rbegin(), left_.rend());
  for (const quint64 id : topFirst) {
    const auto readsIt = [id](const Entry& entry) { return entry.closing && entry.id > id; };
    if (std::ranges::any_of(entries_, readsIt)) return;
    if (left_.erase(id)) container_.release(id);
  }
}

void Navigator::announce() {
  if (!entries_.empty()) {
    emit dataChanged(index(0), index(int(entries_.size()) - 1),
                     {ClosingRole, CoveredRole, TopRole});
  }
  emit stackChanged();
}

int Navigator::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(entries_.size());
}

QVariant Navigator::data(const QModelIndex& index, int role) const {
  const int row = index.row();
  if (row < 0 || row >= int(entries_.size())) return {};
  const Entry& entry = entries_[row];
  switch (role) {
    case IdRole:
      return entry.id;
    case PageRole:
      return entry.route.page;
    case PropertiesRole:
      return entry.properties;
    case KindRole:
      return int(entry.route.kind);
    case TransitionRole:
      return int(entry.route.transition);
    case ClosingRole:
      return entry.closing;
    case CoveredRole:
      // Sheets and dialogs don't cover. With page A, page B and a dialog on top, A is covered once
      // B has entered, and B is not. When B starts closing, A counts as uncovered again, while B
      // is still leaving.
      return std::any_of(entries_.begin() + row + 1, entries_.end(), [](const Entry& above) {
        return above.route.kind == Kind::Page && above.entered && !above.closing;
      });
    case TopRole:
      return row == topRow();
    default:
      return {};
  }
}

QHash<int, QByteArray> Navigator::roleNames() const {
  return {{IdRole, "entryId"},
          {PageRole, "page"},
          {PropertiesRole, "properties"},
          {KindRole, "kind"},
          {TransitionRole, "transition"},
          {ClosingRole, "closing"},
          {CoveredRole, "covered"},
          {TopRole, "onTop"}};
}

#include "moc_navigator.cpp"
