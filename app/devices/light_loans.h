#pragma once

#include <QPointer>
#include <map>

#include "light_state_snapshot.h"

class BorrowedLights;

// Where lights are borrowed for a while: for a preview, a drag that may be cancelled, the editor of
// a room, music. Nobody else remembers what a light showed before. What somebody changes at a light
// itself meanwhile stays.
//
// A light that is given back shows again what it did: once, and also when it was gone and returns
// later, unless somebody has changed it there in the meantime. One that is dark by then stays so,
// and gets it when somebody lights it. Loans nest as pages do: the picker gives a light back to the
// editor that has opened it. One that is still on its way back when it is borrowed anew owes what
// it owed.
class LightLoans : public QObject {
  Q_OBJECT

 public:
  // What a person does to a light by hand while it is lent, here and not at the light itself.
  enum class ByHand {
    IsTried,  // Belongs to the try. For pages that nobody can reach past.
    Counts,   // The light is theirs again, and nobody gives it back.
  };

  LightLoans(DeviceManager& devices, DeviceStatusService& status, LightServices& services);

  // What becomes of a light's scene while the light is lent: it returns so. False when it is not.
  bool changeReturn(const QString& deviceId, const LookChange& change);
  // What it showed before somebody has borrowed it. None when it is not lent.
  std::optional<LightLook> lookBelow(const QString& deviceId) const;
  // The colours by which somebody knows it apart. It would tell them as its own.
  QList<PickedColor> markOn(const QString& deviceId) const;
  // For one that has been left with the last frame of the music, or with a colour to know it apart.
  // What it tells does not say all of what lies below.
  void uncoverAgain(BleDevice& light, const LookChange& below);
  // Waits until none of these lights is on its way back. Never throws.
  QCoro::Task<void> restored(QStringList deviceIds) const;

 signals:
  // From now on they show something else than their scene. What is only tried does not count.
  void scenesLeft(const QStringList& deviceIds);
  void marksChanged();

 private:
  friend class BorrowedLights;
  struct Loan {
    const BorrowedLights* borrower;
    ByHand byHand;
    LightLook before;
    std::optional<int64_t> sleepsAt;  // By a program of the light, which passes it by when dark.
    std::optional<int> scene = {};    // A stored one, which a person has shown on it meanwhile.
  };
  // A light that can't be given back now: it is away, or dark, or has just not taken it.
  struct Delay {
    explicit Delay(Clock& clock) : nextTry(clock) {}
    QObject listener;
    Timer nextTry;
    std::shared_ptr<void> underWay;  // While the next try is near.
    bool wasDark = false;            // Whoever lights it since wants it lit.
  };
  struct Account {
    std::vector<Loan> loans;        // The last one has the light.
    std::optional<LightLook> owed;  // What it is to show again, while it is on its way back.
    QFuture<void> restoration;      // The last try to show it.
    std::shared_ptr<Delay> delay;   // What the next one waits for.
    QList<PickedColor> mark;        // Until it shows again what it did.
    int turn = 0;                   // Grows when what is on its way to the light is outdated.

    void forgetDebt();
    void change(const LookChange& change);  // Whatever it is to show again.
    bool isLentOrOwed() const { return !loans.empty() || owed; }
    bool isTried() const;
    bool isLentTo(const BorrowedLights& borrower) const;
    std::optional<LightLook> endLoan(const BorrowedLights& borrower);
    // The person has chosen another content.
    void endLoansByHand();
  };

  bool lend(BleDevice& light, const BorrowedLights& borrower, ByHand byHand);
  void mark(const QString& deviceId, const QList<PickedColor>& colors);
  void owe(const QString& deviceId, const LightLook& before, const QFuture<void>& after);
  SendGuard untilNextTurn(const Account& account) const;
  QCoro::Task<void> restore(QString deviceId, QFuture<void> after);
  // False when it can't be shown now.
  QCoro::Task<bool> showAgain(std::shared_ptr<BleDevice> light, SendGuard isWanted);
  bool isThere(BleDevice& light);
  bool isKeptDark(BleDevice& light);
  bool isGone(const QString& deviceId);
  int64_t now() const { return services_.clock.now().toSecsSinceEpoch(); }
  void restoreLater(Account& account, BleDevice& light);
  void onRelease(QStringList deviceIds);
  void onRefusal(const QString& deviceId);
  void onHandChange(const HandChange& byHand);
  void onChangeAtLight(Account& account, const HandChange& change);
  QCoro::Task<void> keepDark(std::shared_ptr<BleDevice> light);
  void uncover(const QString& deviceId);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  LightServices& services_;
  std::map<QString, Account> accounts_;  // By device id. None is ever removed.
};

// The lights that somebody has borrowed. Those that are left when it goes are given back.
class BorrowedLights {
 public:
  explicit BorrowedLights(LightLoans& loans,
                          LightLoans::ByHand byHand = LightLoans::ByHand::IsTried)
      : loans_(loans), byHand_(byHand) {}
  // Pages are deleted a moment after they were left, at the end perhaps after all lights.
  ~BorrowedLights() {
    if (lender_) giveBack();
  }
  BorrowedLights(const BorrowedLights&) = delete;
  BorrowedLights& operator=(const BorrowedLights&) = delete;

  // False when the light could not get back what it shows. Asked again, it answers the same.
  bool borrow(BleDevice& light) { return loans_.lend(light, *this, byHand_); }
  // Nobody has borrowed it from here, or taken it back by hand. What somebody else has tried on it
  // is over.
  bool has(const BleDevice& light) const;
  QStringList ids() const;
  // It glows in these colours from now on, to be known apart.
  void mark(const BleDevice& light, const QList<PickedColor>& colors) {
    loans_.mark(light.deviceId(), colors);
  }
  // What one of them showed when it was borrowed.
  const LightLook& before(const QString& deviceId) const;

  // They show again what they did, once `after` is over. Answers those that are gone: they get it
  // when they return.
  QFuture<QStringList> giveBack(const QStringList& deviceIds, const QFuture<void>& after = {});
  QFuture<QStringList> giveBack() { return giveBack(ids()); }
  // They go on showing what they show now, as a person wants it. Their scene hears that it has lost
  // them.
  void keep(const QStringList& deviceIds);
  void keep() { keep(ids()); }
  // For one that is about to be switched off, perhaps while it follows music: whoever lights it
  // again is not to find the last frame.
  void uncover(const BleDevice& light) { loans_.uncover(light.deviceId()); }
  // Nothing has happened to them.
  void forget(const QStringList& deviceIds);

 private:
  LightLoans& loans_;
  const QPointer<LightLoans> lender_{&loans_};
  const LightLoans::ByHand byHand_;
};
