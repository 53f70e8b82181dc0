#pragma once

#include "engine/Bytes.h"
#include "engine/EnumArray.h"
#include "engine/Json.h"
#include "framework/Task.h"

#include <functional>
#include <limits>
#include <span>
#include <string>
#include <vector>

namespace Orvane::Network {

/// Three ways for a record to reach the opponent.
enum class ConnectionMode : int32_t {
  TransmissionControl,  ///< in order and without loss: repeated until the opponent has it
  Datagram,             ///< sent once; what is lost reads as a record of type -1
  PingPong,             ///< only the newest counts
  Num
};

/// The line between two games that play each other. It carries records of any kind, measures how long they take, and tells
/// for how long nothing has come.
class MultiBattleDataAdmin : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_RUN = 1;
  /// So many records may wait for the opponent, or for the reader.
  static constexpr int32_t SEND_DATA_STACK_MAX = 1000, RECEIVE_DATA_STACK_MAX = 1000;
  static constexpr int32_t SEND_ROUND_TRIP_TIME_DATA_MAX = 3;

  /// `send` takes a text to the opponent; `overrun` is called once too many records wait.
  MultiBattleDataAdmin(std::function<void(const std::string&)> send, std::function<void()> overrun);

  void Run();
  /// Forgets whatever is on its way.
  void Stop();
  bool IsRunning() const { return GetPhase() == PHASE_RUN; }

  void Send(std::span<const uint8_t> bytes, int32_t type, ConnectionMode mode);

  // Reading. The first record is the oldest.
  int32_t GetNumOfCanReceived(ConnectionMode mode) const;
  /// -1 beyond the last record, and for one that was lost.
  int32_t GetType(int32_t index, ConnectionMode mode) const;
  /// Takes the first record. Empty when there is none.
  engine::Bytes PopBytes(ConnectionMode mode);
  void Seek(int32_t count, ConnectionMode mode);

  /// What the opponent's line has sent.
  void Receive(const std::string& message);
  /// Answers the opponent's measurements that have come in this tick.
  void SendBackRoundTripTime();

  /// 0 before the first measurement.
  int64_t GetAverageOfRoundTripTimeToMicroSecond() const { return f_numRoundTrips == 0 ? 0 : f_totalRoundTripMicroseconds / f_numRoundTrips; }
  /// Since anything has come; 0 before that.
  int64_t GetElapsedSecondsFromLastRecieved() const;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  struct DataInfo {
    int32_t seqNo = -1;
    engine::Bytes data;
    int32_t type = -1;
  };
  /// One way of sending, in both directions. Records are counted from 0; -1 is none.
  struct Stream {
    std::vector<DataInfo> sendStack, receiveStack;
    /// The last record queued, and the last that the opponent has, or that needs no more sending.
    int32_t seqNo = -1, opponentAckNo = -1;
    /// The last record of the opponent that can be read, and the next that will be.
    int32_t ackNo = -1, receiveIndex = 0;
    // As the last packet told it.
    int32_t sentSeqNo = -1, sentAckNo = -1;
    std::vector<DataInfo> sentDatas;
  };

  static engine::Json ToJson(const DataInfo& info);
  static std::optional<DataInfo> ToDataInfo(const engine::Json& json);
  DataInfo* Find(int32_t index, ConnectionMode mode);
  void InitPassingData();
  void Sending();
  bool Pack(ConnectionMode mode);
  void ReceivePacket(const engine::Json& packet);
  void ReceivePing(DataInfo info);

  const std::function<void(const std::string&)> f_send;
  const std::function<void()> f_overrun;
  engine::EnumArray<ConnectionMode, Stream> f_streams;
  bool f_dataSended = false;
  int64_t f_lastReceivedTime = std::numeric_limits<int64_t>::max();
  /// Of the opponent's clock, to be sent back.
  std::vector<int64_t> f_sendBackTimes;
  int64_t f_totalRoundTripMicroseconds = 0, f_numRoundTrips = 0;
};

}  // namespace Orvane::Network
