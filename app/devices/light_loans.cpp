#include "light_loans.h"

#include <algorithm>

using namespace std::chrono_literals;

static bool isOf(const LightLook& look, int sceneId) {
  return look.scene && look.scene->scene().id == sceneId;
}

// When a program of the light puts it out the next time.
static std::optional<int64_t> nextSleep(const BleDevice& light, const QDateTime& now) {
  std::optional<int64_t> next;
  const ProgramSlots programs = light.programSlots();
  for (const ProgramScheduleData& program : programs) {
    if (program.wakeOrSleep != WakeOrSleep::Sleep || !program.isStillToCome(now)) continue;
    next = std::min(program.timestamp, next.value_or(INT64_MAX));
  }
  return next;
}

LightLoans::LightLoans(DeviceManager& devices, DeviceStatusService& status, LightServices& services)
    : devices_(devices), status_(status), services_(services) {
  connect(&services, &LightServices::deviceControlHook, this, &LightLoans::onHandChange);
  connect(&services, &LightServices::sceneRuntimeReleaseHook, this, &LightLoans::onRelease);
  connect(&services, &LightServices::changeRefused, this, &LightLoans::onRefusal);
  devices.lookBelow = [this](const QString& deviceId) { return lookBelow(deviceId); };
}

bool LightLoans::Account::isTried() const {
  return std::ranges::find(loans, ByHand::IsTried, &Loan::byHand) != loans.end();
}

bool LightLoans::Account::isLentTo(const BorrowedLights& borrower) const {
  return std::ranges::find(loans, &borrower, &Loan::borrower) != loans.end();
}

// Answers what the light is to show again now. Whoever has borrowed it since gives it back to that.
std::optional<LightLook> LightLoans::Account::endLoan(const BorrowedLights& borrower) {
  const auto loan = std::ranges::find(loans, &borrower, &Loan::borrower);
  if (loan == loans.end()) return std::nullopt;
  const LightLook before = loan->before;
  const auto next = loans.erase(loan);
  if (next == loans.end()) return before;
  next->before = before;
  return std::nullopt;
}

void LightLoans::Account::endLoansByHand() {
  while (!loans.empty() && loans.back().byHand == ByHand::Counts) loans.pop_back();
}

void LightLoans::Account::forgetDebt() {
  ++turn;
  owed.reset();
  delay.reset();
}

void LightLoans::Account::change(const LookChange& change) {
  if (owed) change(*owed);
  for (Loan& loan : loans) change(loan.before);
}

bool LightLoans::lend(BleDevice& light, const BorrowedLights& borrower, ByHand byHand) {
  Account& account = accounts_[light.deviceId()];
  if (account.isLentTo(borrower)) return true;
  if (!isThere(light)) return false;
  if (!account.isLentOrOwed()) account.mark.clear();
  std::optional<LightLook> before = std::exchange(account.owed, std::nullopt);
  if (!before) {
    const auto shown = LightStateSnapshot::take(light, status_);
    if (!shown) return false;
    before = shown->look;
    // Music ends the sunrise, and by its end that would have been over.
    const bool wakes = light.isFading() && before->mode == LightMode::Wakeup;
    if (wakes && byHand == ByHand::Counts) before->brightness = 1;
  }
  ++account.turn;
  account.delay.reset();
  account.loans.push_back({&borrower, byHand, *before, nextSleep(light, services_.clock.now())});
  return true;
}

// ---- On the way back

void LightLoans::owe(const QString& deviceId, const LightLook& before, const QFuture<void>& after) {
  Account& account = accounts_[deviceId];
  account.owed = before;
  ++account.turn;
  account.restoration = toFuture(restore(deviceId, after));
}

SendGuard LightLoans::untilNextTurn(const Account& account) const {
  return [self = QPointer(this), &account, turn = account.turn] {
    return self && account.turn == turn;
  };
}

QCoro::Task<void> LightLoans::restore(QString deviceId, QFuture<void> after) {
  const auto underWay = devices_.beginRestoration();  // The program does not end before.
  Account& account = accounts_[deviceId];
  const SendGuard isWanted = untilNextTurn(account);
  if (after.isValid()) co_await failureOf(after);
  std::shared_ptr<BleDevice> light;
  bool isBack = false;
  std::optional<LightLook> told;
  while (isWanted() && told != account.owed) {  // They may dim it on its way, or switch it off.
    told = account.owed;
    light = devices_.findById(deviceId);
    if (!light) co_return account.forgetDebt();
    isBack = co_await showAgain(light, isWanted);
  }
  if (!isWanted()) co_return;
  if (!isBack) co_return restoreLater(account, *light);
  account.owed.reset();
  if (!account.mark.isEmpty()) mark(deviceId, {});
  if (light->look().isInScene()) emit services_.returnedInScene(deviceId);
}

QCoro::Task<bool> LightLoans::showAgain(std::shared_ptr<BleDevice> light, SendGuard isWanted) {
  if (!isThere(*light) || isKeptDark(*light)) co_return false;
  const Account& account = accounts_[light->deviceId()];
  const LightStateSnapshot before{light->deviceId(), *account.owed};
  const SendGuard isStillOwed = [isWanted, &account, look = account.owed] {
    return isWanted() && account.owed == look;
  };
  co_return co_await restoreLightSnapshot(before, devices_, status_, isStillOwed);
}

// Before it has told whether it shines, it might be woken.
bool LightLoans::isThere(BleDevice& light) {
  return status_.isDeviceReady(light) && light.hasToldLook();
}

// It would have to shine for a moment to be told anything.
bool LightLoans::isKeptDark(BleDevice& light) {
  const auto& owed = accounts_[light.deviceId()].owed;
  return owed && !owed->power && !light.power() && light.look() != *owed && isThere(light);
}

bool LightLoans::isGone(const QString& deviceId) {
  const auto light = devices_.findById(deviceId);
  return accounts_[deviceId].owed && !(light && isKeptDark(*light));
}

void LightLoans::restoreLater(Account& account, BleDevice& light) {
  const auto delay = account.delay = std::make_shared<Delay>(services_.clock);
  // It may not take it that it is switched off.
  const auto isDark = [this](BleDevice& light) {
    return isKeptDark(light) && !light.taken().power;
  };
  const auto restoreIfPossible = [this, &account, isDark, known = light.weak_from_this()] {
    const auto light = known.lock();
    if (!light || !isThere(*light)) return;
    account.delay->wasDark |= isDark(*light);
    if (isKeptDark(*light)) return account.delay->underWay.reset();
    QFuture<void> heard;
    if (account.delay->wasDark) {
      account.owed->power = true;
      heard = toFuture(light->hearOut());  // One that lights itself to wake somebody says so last.
    }
    const auto delay = std::exchange(account.delay, nullptr);  // Until this returns.
    account.restoration = toFuture(restore(light->deviceId(), heard));
  };
  // Queued: the rest of its look follows.
  for (const auto news : {&BleDevice::hasToldLookChanged, &BleDevice::powerChanged}) {
    connect(&light, news, &delay->listener, restoreIfPossible, Qt::QueuedConnection);
  }
  delay->wasDark = isDark(light);
  if (!isThere(light) || delay->wasDark) return;
  delay->underWay = devices_.beginRestoration();
  delay->nextTry.start(2s, restoreIfPossible);
}

bool LightLoans::changeReturn(const QString& deviceId, const LookChange& change) {
  Account& account = accounts_[deviceId];
  if (!account.isLentOrOwed()) return false;
  account.change(change);
  return true;
}

QCoro::Task<void> LightLoans::restored(QStringList deviceIds) const {
  std::vector<QFuture<void>> underWay;
  for (const QString& id : deviceIds) {
    const auto account = accounts_.find(id);
    if (account != accounts_.end() && account->second.restoration.isValid()) {
      underWay.push_back(account->second.restoration);
    }
  }
  for (const QFuture<void>& restoration : underWay) co_await failureOf(restoration);
}

// ---- A person's hand

// The news of a try may come when that is over. Then what the light is to show again counts.
void LightLoans::onRelease(QStringList deviceIds) {
  deviceIds.removeIf([this](const QString& id) {
    const Account& account = accounts_[id];
    return account.isTried() || (account.owed && account.owed->isInScene());
  });
  if (!deviceIds.isEmpty()) emit scenesLeft(deviceIds);
}

// What a person changes meanwhile is what the light gets back. Another content is theirs at once;
// brightness and power go with the old one.
void LightLoans::onHandChange(const HandChange& byHand) {
  Account& account = accounts_[byHand.deviceId];
  if (!account.isLentOrOwed()) return;
  if (byHand.toldAfter) return onChangeAtLight(account, byHand);
  LightLook blank{.power = true};
  byHand.change(blank);
  const bool isContent = blank.mode.has_value();
  const int scene = blank.scene ? blank.scene->scene().id : SceneModel::previewId;
  if (scene != SceneModel::previewId && !account.loans.empty()) account.loans.back().scene = scene;
  if (isContent) {
    account.forgetDebt();
    account.endLoansByHand();
  } else if (account.owed) {
    byHand.change(*account.owed);
  } else if (account.loans.back().byHand == ByHand::Counts) {
    ++account.turn;
    LightLook& before = account.loans.back().before;
    const bool wasOn = before.power;
    byHand.change(before);
    const auto light = devices_.findById(byHand.deviceId);
    const bool isMusicDimmed = onlyDims(byHand.change) && light && light->power();
    if (isMusicDimmed) before.power = wasOn;
    if (!blank.power) uncover(byHand.deviceId);
  }
}

// The person has ended a loan with something that the light did not take. The last frame of the
// music would stay.
void LightLoans::onRefusal(const QString& deviceId) {
  const auto found = accounts_.find(deviceId);
  const auto light = devices_.findById(deviceId);
  if (found == accounts_.end() || !found->second.loans.empty() || found->second.owed) return;
  if (light && light->power() && light->isCovered()) owe(deviceId, light->look(), {});
}

std::optional<LightLook> LightLoans::lookBelow(const QString& deviceId) const {
  const auto found = accounts_.find(deviceId);
  if (found == accounts_.end()) return std::nullopt;
  const Account& account = found->second;
  return account.owed || account.loans.empty() ? account.owed : account.loans.front().before;
}

QList<PickedColor> LightLoans::markOn(const QString& deviceId) const {
  const auto found = accounts_.find(deviceId);
  const bool isMarked = found != accounts_.end() && found->second.isLentOrOwed();
  return isMarked ? found->second.mark : QList<PickedColor>();
}

void LightLoans::mark(const QString& deviceId, const QList<PickedColor>& colors) {
  accounts_[deviceId].mark = colors;
  emit marksChanged();
}

void LightLoans::uncoverAgain(BleDevice& light, const LookChange& below) {
  auto before = LightStateSnapshot::take(light, status_);
  if (before) below(before->look);
  light.cover();
  const QString& id = light.deviceId();
  if (before && !accounts_[id].isLentOrOwed()) owe(id, before->look, {});
}

// Nobody has tried that: whoever has the light gives it back so. It is told once more, since what
// was on its way to it may have lit it again, or covered it.
void LightLoans::onChangeAtLight(Account& account, const HandChange& change) {
  const auto light = devices_.findById(change.deviceId);
  if (!light) return;
  LightLook told = *change.toldAfter;  // The screens may show a wish instead.
  change.change(told);
  const bool isContent = !told.showsLike(*change.toldAfter);
  const bool isPutOut = !told.power && change.toldAfter->power;
  const LightLook& before = account.owed ? *account.owed : account.loans.front().before;
  // Also when it has not shown it meanwhile.
  const bool leavesScene = before.isInScene() && (isContent || isPutOut);
  if (isContent) {
    account.forgetDebt();
    std::erase_if(account.loans, [](const Loan& loan) { return loan.byHand == ByHand::Counts; });
  }
  account.change(change.change);
  if (leavesScene && isPutOut) {
    emit services_.wentDark(change.deviceId);
  } else if (leavesScene) {
    emit scenesLeft({change.deviceId});
  }
  if (isPutOut) {
    spawn(keepDark(light), "[LightLoans]");
  } else if (isContent && account.loans.empty() && light->look().isCovered && !isFade(told.mode)) {
    owe(change.deviceId, light->look(), {});
  }
}

// Whoever lights it again, perhaps when the program has ended, is not to find the last frame. But
// it has to shine for a moment to be told what it is to show instead: no longer than that takes,
// and not when somebody may sleep by now.
QCoro::Task<void> LightLoans::keepDark(std::shared_ptr<BleDevice> light) {
  const auto underWay = light->wish([](LightLook& look) { look.power = false; });
  const Account& account = accounts_[light->deviceId()];
  if (light->isCovered() && !account.loans.empty() && !light->mayTellOldNews()) {
    const LightStateSnapshot before{light->deviceId(), account.loans.back().before};
    const SendGuard isStillCovered = [light, isWanted = untilNextTurn(account)] {
      return light->taken().isCovered && isWanted();
    };
    co_await restoreLightSnapshot(before, devices_, status_, isStillCovered);
  }
  co_await light->setPower(false, {.skipControlHook = true});
}

// Later it would have to shine once more to be told what it is to show when it is on again.
void LightLoans::uncover(const QString& deviceId) {
  const auto light = devices_.findById(deviceId);
  const Account& account = accounts_[deviceId];
  if (!light || !light->power() || !light->isCovered() || account.loans.empty()) return;
  const LightStateSnapshot before{deviceId, account.loans.back().before};
  const SendGuard isStillOn = [light, isWanted = untilNextTurn(account)] {
    return light->power() && isWanted();
  };
  spawn(restoreLightSnapshot(before, devices_, status_, isStillOn), "[LightLoans]");
}

// ---- For those who borrow

bool BorrowedLights::has(const BleDevice& light) const {
  const auto account = loans_.accounts_.find(light.deviceId());
  return account != loans_.accounts_.end() && !account->second.owed &&
         !account->second.loans.empty() && account->second.loans.back().borrower == this;
}

QStringList BorrowedLights::ids() const {
  QStringList ids;
  for (const auto& [id, account] : loans_.accounts_) {
    if (account.isLentTo(*this)) ids << id;
  }
  return ids;
}

const LightLook& BorrowedLights::before(const QString& deviceId) const {
  const auto& loans = loans_.accounts_.at(deviceId).loans;
  return std::ranges::find(loans, this, &LightLoans::Loan::borrower)->before;
}

QFuture<QStringList> BorrowedLights::giveBack(const QStringList& deviceIds,
                                              const QFuture<void>& after) {
  QStringList leaving;  // The scene that was shown meanwhile has lost them.
  for (const QString& id : deviceIds) {
    LightLoans::Account& account = loans_.accounts_[id];
    if (account.loans.empty()) continue;
    const LightLoans::Loan last = account.loans.back();
    auto before = account.endLoan(*this);
    if (!before) continue;
    const bool hasSlept = last.sleepsAt && *last.sleepsAt <= loans_.now();
    const bool hasShownAnother = last.scene && !isOf(*before, *last.scene);
    if (hasShownAnother || (hasSlept && before->isInScene())) leaving << id;
    if (hasSlept) before->power = false;
    loans_.owe(id, *before, after);
  }
  if (!leaving.isEmpty()) emit loans_.scenesLeft(leaving);
  const auto gone = [](QPointer<LightLoans> loans, QStringList ids) -> QCoro::Task<QStringList> {
    if (loans) co_await loans->restored(ids);
    if (loans) ids.removeIf([&](const QString& id) { return !loans->isGone(id); });
    co_return ids;
  };
  return toFuture(gone(&loans_, deviceIds));
}

void BorrowedLights::keep(const QStringList& deviceIds) {
  forget(deviceIds);
  for (const QString& id : deviceIds) loans_.accounts_[id].endLoansByHand();
  if (!deviceIds.isEmpty()) emit loans_.services_.sceneRuntimeReleaseHook(deviceIds);
}

void BorrowedLights::forget(const QStringList& deviceIds) {
  for (const QString& id : deviceIds) {
    std::erase_if(loans_.accounts_[id].loans,
                  [this](const LightLoans::Loan& loan) { return loan.borrower == this; });
  }
}

#include "moc_light_loans.cpp"
