#pragma once

#include <QAbstractListModel>
#include <QFuture>
#include <QUrl>
#include <QVariantMap>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "container.h"
#include "tasks.h"
#include "turns.h"

// What pages, dialogs and sheets get when they are opened.
struct RouteArguments {
  QVariant value;          // One of any type: the light of a settings page.
  QVariantMap parameters;  // Texts, as in "returnTo".
};

// One stack for everything that fills the window or stands on top of it. A view draws the model;
// without one, as in most tests, pages come and go at once.
class Navigator : public QAbstractListModel {
  Q_OBJECT
  Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")  // Both enumerations have a Sheet.
  Q_PROPERTY(bool canPop READ canPop NOTIFY stackChanged)
  Q_PROPERTY(QString topName READ topName NOTIFY stackChanged)

 public:
  enum class Kind { Page, Sheet, Dialog };
  Q_ENUM(Kind)
  enum class Transition { Slide, Fade, Sheet, None };
  Q_ENUM(Transition)
  enum Role {
    IdRole = Qt::UserRole + 1,
    PageRole,
    PropertiesRole,
    KindRole,
    TransitionRole,
    ClosingRole,
    CoveredRole,
    TopRole
  };

  struct Route {
    QString name;
    QUrl page;
    // Registers the page's controllers, before the page is built.
    std::function<void(Container&, const RouteArguments&)> binding = {};
    // What the page gets as its properties.
    std::function<QVariantMap(Container&, const RouteArguments&)> properties = {};
    Transition transition = Transition::Slide;
    Kind kind = Kind::Page;
  };
  struct Change {
    enum class What { Pushed, Popped } what;
    QString route;  // The one that came or went; empty when it has no name.
    QString below;  // The one under it.
  };

  explicit Navigator(Container& container, QObject* parent = nullptr);
  ~Navigator() override;

  void define(Route route);
  // Opens for every name that nobody defined.
  void defineFallback(Route route) { fallback_ = std::move(route); }

  // Opens a page; the future holds what it is popped with. The page that is on top already is not
  // opened twice.
  QFuture<QVariant> push(const QString& name, const RouteArguments& arguments = {});
  // Opens something that has no name.
  QFuture<QVariant> show(Route route, const RouteArguments& arguments = {});

  // For QML: Navigator.open("/scan").
  Q_INVOKABLE void open(const QString& name, const QVariant& argument = {},
                        const QVariantMap& parameters = {});
  // For a page that holds others, as tabs do: the page of this name with its properties, as "page"
  // and "properties". Its controllers live as long as the page that holds it.
  Q_INVOKABLE QVariantMap embed(const QString& name);
  // Closes what is on top, never the first page.
  Q_INVOKABLE void pop(const QVariant& result = {});
  // Closes one entry wherever it stands.
  Q_INVOKABLE void close(quint64 id, const QVariant& result = {});
  void popUntil(const std::function<bool(const QString& name)>& keep);
  // Puts a page in the place of all others: the first page after the consent.
  void reset(const QString& name);

  bool canPop() const;
  QString topName() const;
  quint64 topId() const;

  // The view's part: it takes over the end of a page, to let it slide out.
  void setHasView(bool hasView) { hasView_ = hasView; }
  Q_INVOKABLE void entered(quint64 id);  // The page has arrived and covers what is below.
  Q_INVOKABLE void left(quint64 id);     // Its items are destroyed.

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 signals:
  void stackChanged();
  void changed(const Change& change);

 private:
  struct Entry {
    quint64 id;
    Route route;
    QVariantMap properties;
    Deferred<QVariant> result;
    bool entered = false;
    bool closing = false;
  };

  Route routeOf(const QString& name) const;
  QVariantMap bind(const Route& route, const RouteArguments& arguments, quint64 owner);
  int rowOf(quint64 id) const;
  int topRow() const;
  void announce();
  void releaseLeft();

  Container& container_;
  std::map<QString, Route> routes_;
  Route fallback_;
  std::vector<Entry> entries_;
  std::set<quint64> left_;  // Gone, but their controllers are still here.
  quint64 lastId_ = 0;
  quint64 binding_ = 0;  // The page whose binding is running.
  bool hasView_ = false;
};
