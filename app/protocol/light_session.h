#pragma once

#include <QObject>
#include <memory>
#include <optional>

#include "ble_adapter.h"
#include "ble_device.h"
#include "ble_packet.h"
#include "link_enums.h"
#include "tasks.h"

// Give it a name before a co_await: GCC 12 destroys twice what is made inside a waiting expression.
struct SendOptions {
  bool withoutResponse = false;
  SendGuard guard = {};
  // How the light looks once it has taken the packet. Without it, nobody counts on the scene that
  // it showed before.
  LookChange shows = {};
};

// Talks with one light over Bluetooth: connects, proves that both belong together, sends packets
// and hands the answers on. Everything that it learns goes into the light's BleDevice.
//
// Steps of a connection, each awaited: connect, setupProtocolChannel, pairRequest, authenticate,
// then schedulePostAuthInit.
class LightSession : public QObject {
  Q_OBJECT

 public:
  LightSession(BleDevice& device, LightServices& services);
  ~LightSession() override;

  // Throws TimeoutError, BluetoothException, or StaleConnectionAttempt when something newer has
  // taken over. Cleans up after a failure, unless the caller does so itself.
  QCoro::Task<void> connect(bool cleanupOnFailure = true);
  QCoro::Task<void> setupProtocolChannel();
  QCoro::Task<void> pairRequest();
  QCoro::Task<void> authenticate();
  QCoro::Task<void> disconnect(bool shouldReconnect = false);

  // False when the guard dropped it. Throws when the light did not take it.
  QCoro::Task<bool> send(BlePacket packet, SendOptions options = {});
  // The same, and once more when it got lost and is still meant: for what somebody relies on who
  // has left the room by then.
  QCoro::Task<bool> sendSurely(BlePacket packet, SendGuard isMeant, SendOptions options = {});

  // The radio loses a question now and then, though the link holds: then it is asked again, a few
  // times. Never throws.
  QCoro::Task<void> ask(BlePacket question, int epoch);

  // Asks a light that has just let us in for all that it is and shows. One run at a time.
  void schedulePostAuthInit();

  // The answer to the question for the current mode has come; none for a mode without a name.
  void completeModeQuery(std::optional<LightMode> mode);
  // Whether the light has been asked, and has not answered before.
  bool isAsked(CommandType question) const { return asked_.contains(question); }
  // Waits for it, but no longer than that. Not at all when nothing is asked.
  QCoro::Task<void> answerTo(CommandType question, Clock::Milliseconds patience);

 signals:
  void packetReceived(const BlePacket& packet);
  // Notifications that are no packets: the state of a music group.
  void rhythmGroupNotified(const QByteArray& bytes);

 private:
  // Connection.
  QCoro::Task<void> establishLink(int attempt);
  QCoro::Task<AdapterConnectionStateUpdate> settledUpdate(int attempt);
  void onConnectionUpdate(const AdapterConnectionStateUpdate& update);
  void onConnectionError(const std::exception_ptr& error);
  QCoro::Task<void> cleanUpAfterFailedConnection();
  void onOffline();
  QCoro::Task<AdapterService> requireVendorService();
  const AdapterService* cachedVendorService() const;

  // Answers.
  QCoro::Task<void> subscribeToAnswers();
  void onNotification(const QByteArray& bytes);
  void handleAuthPacket(const BlePacket& packet);
  QCoro::Task<void> answerChallenge(QByteArray seed);
  uint32_t authProof(uint32_t seed) const;

  // Sending. Every command that a light has taken comes past remember().
  void remember(const BlePacket& packet, const LookChange& shows);
  QCoro::Task<void> write(QByteArray bytes, bool withoutResponse, SendGuard guard, bool* written);

  // First questions.
  QCoro::Task<void> initPackets();
  QCoro::Task<void> askAll(QList<BlePacket> questions, int epoch);
  QCoro::Task<std::optional<LightMode>> queryCurrentMode(int epoch);
  QCoro::Task<void> runCapabilityProbe(int epoch);
  // For the support: what is asked when.
  void announce(const char* stage, const char* event, const BlePacket& question);
  bool isCurrent(int epoch) const;

  BleDevice& device_;
  LightServices& services_;
  std::shared_ptr<BleAdapter> adapter_;
  int connectionAttempt_ = 0;
  Subscription connection_;
  Subscription notifications_;
  QList<AdapterService> discoveredServices_;
  std::optional<QFuture<QList<AdapterService>>> pendingDiscovery_;
  QFuture<void> lastAnswer_;  // To the newest write that gets one.
  const uint32_t appSeed_;
  std::optional<Deferred<BleAuthOutcome>> pendingAuthentication_;
  std::optional<Deferred<std::optional<LightMode>>> pendingModeQuery_;
  std::map<CommandType, Deferred<void>> asked_;  // What the light has not answered yet.
  int initRun_ = 0;                              // Of the running initialisation; 0 when none runs.
  int lastInitRun_ = 0;
};
