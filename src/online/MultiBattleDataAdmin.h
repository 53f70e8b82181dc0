#pragma once

#include "engine/Bytes.h"
#include "engine/EnumArray.h"
#include "engine/Json.h"
#include "framework/Task.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Kelo {
class IWaitObject;
}

namespace Orvane::Network {

/// Three ways for a record to reach the opponent.
enum class ConnectionMode : int32_t {
  TransmissionControl,  ///< in order and without loss: repeated until the opponent has it
  Datagram,             ///< sent once; what is lost reads as a record of type -1
  PingPong,             ///< only the newest counts
  Num
};

/// What a record was given as.
enum class DataFormat : int32_t { Buffer, String };

/// A number of ticks, drawn anew each time where there is a range.
struct TickInterval {
  TickInterval(int32_t ticks) : TickInterval(ticks, ticks) {}
  TickInterval(int32_t min, int32_t max) : min(std::max(min, 1)), max(std::max(max, this->min)), now(this->max) {}
  /// In each tick.
  bool IsOver();

  int32_t min, max, now, passed = 0;
};

/// The line between two games that play each other. It carries records of any kind, measures how long they take, and tells
/// for how long nothing has come.
class MultiBattleDataAdmin : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_RUN = 1;
  /// So many records may wait for the opponent, or for the reader.
  static constexpr int32_t SEND_DATA_STACK_MAX = 1000, RECEIVE_DATA_STACK_MAX = 1000;
  static constexpr int32_t SEND_ROUND_TRIP_TIME_DATA_MAX = 3;

  /// Takes a text to the opponent. What it answers is done once that has left; null when nobody need wait.
  using Line = std::function<std::shared_ptr<Kelo::IWaitObject>(const std::string&)>;

  /// `overrun` is called once too many records wait.
  MultiBattleDataAdmin(Line send, std::function<void()> overrun);

  void Run();
  /// Forgets whatever is on its way.
  void Stop();
  bool IsRunning() const { return GetPhase() == PHASE_RUN; }

  void Send(std::span<const uint8_t> bytes, int32_t type, ConnectionMode mode) { Queue(bytes, type, mode, DataFormat::Buffer); }
  void Send(std::string_view message, int32_t type, ConnectionMode mode);
  /// Does not wait for its time.
  void SendForce();
  /// Between two packets, and between two measurements.
  void SetSendIntervalTime(TickInterval interval) { f_sendInterval = interval; }
  int32_t GetSendIntervalTime() const { return f_sendInterval.now; }
  void SetSendIntervalTimeOfMeasureTime(int32_t ticks) { f_measureInterval = std::max(ticks, 1); }

  // Reading. The first record is the oldest.
  int32_t GetNumOfCanReceived(ConnectionMode mode) const;
  /// -1 beyond the last record, and for one that was lost.
  int32_t GetType(int32_t index, ConnectionMode mode) const;
  /// Takes the first record. Empty when there is none.
  engine::Bytes PopBytes(ConnectionMode mode);
  std::string PopString(ConnectionMode mode);
  /// Leave it where it is.
  engine::Bytes PeekBytes(int32_t index, ConnectionMode mode) const;
  std::string PeekString(int32_t index, ConnectionMode mode) const;
  DataFormat GetReceivedDataFormat(ConnectionMode mode) const;
  void Seek(int32_t count, ConnectionMode mode);
  /// It reads as one that was lost.
  void Remove(int32_t index, ConnectionMode mode);

  // Records are counted from 0; -1 is none.
  int32_t GetReceiveIndex(ConnectionMode mode) const { return f_streams[mode].receiveIndex; }
  int32_t GetSequenceNo(ConnectionMode mode) const { return f_streams[mode].seqNo; }
  int32_t GetAckNo(ConnectionMode mode) const { return f_streams[mode].ackNo; }
  int32_t GetOpponentAckNo(ConnectionMode mode) const { return f_streams[mode].opponentAckNo; }

  /// What the opponent's line has sent.
  void Receive(const std::string& message);
  /// Answers the opponent's measurements that have come in this tick.
  void SendBackRoundTripTime();

  /// How long a record and its answer take. 0 before the first measurement.
  struct RoundTripTime {
    void Add(int64_t microseconds);
    int64_t average() const { return count == 0 ? 0 : total / count; }

    int64_t min = std::numeric_limits<int64_t>::max(), max = 0, total = 0, count = 0;
  };
  const RoundTripTime& roundTripTime() const { return f_roundTripTime; }
  void ClearRoundTripTimeLog() { f_roundTripTime = {}; }
  int64_t GetAverageOfRoundTripTimeToMicroSecond() const { return f_roundTripTime.average(); }
  int64_t GetMaxOfRoundTripTimeToMicroSecond() const { return f_roundTripTime.max; }
  float GetAverageOfRoundTripTimeToSecond() const { return static_cast<float>(f_roundTripTime.average()) / 1e6f; }
  float GetMaxOfRoundTripTimeToSecond() const { return static_cast<float>(f_roundTripTime.max) / 1e6f; }
  /// Since anything has come; 0 before that.
  int64_t GetElapsedSecondsFromLastRecieved() const;

  /// What waits for the opponent, a line for each record.
  std::string Print() const;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  struct DataInfo {
    int32_t seqNo = -1;
    engine::Bytes data;
    int32_t type = -1;
    DataFormat format = DataFormat::Buffer;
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
    /// The last record for which that packet had room, and the one before it.
    int32_t carried = -1, carriedBefore = -1;
    std::vector<DataInfo> sentDatas;
  };

  static engine::Json ToJson(const DataInfo& info);
  static std::optional<DataInfo> ToDataInfo(const engine::Json& json);
  void Queue(std::span<const uint8_t> bytes, int32_t type, ConnectionMode mode, DataFormat format);
  const DataInfo* Find(int32_t index, ConnectionMode mode) const;
  DataInfo* Find(int32_t index, ConnectionMode mode) { return const_cast<DataInfo*>(std::as_const(*this).Find(index, mode)); }
  void InitPassingData();
  void Sending();
  bool Pack(ConnectionMode mode);
  void ReceivePacket(const engine::Json& packet);
  void ReceivePing(DataInfo info);

  const Line f_send;
  const std::function<void()> f_overrun;
  engine::EnumArray<ConnectionMode, Stream> f_streams;
  /// The last packet. Each repeats all that the opponent has not got: they would pile up if the next did not wait for it.
  std::shared_ptr<Kelo::IWaitObject> f_packet;
  bool f_dataSended = false;
  int64_t f_lastReceivedTime = std::numeric_limits<int64_t>::max();
  /// Times of the opponent's clock, to be sent back.
  std::vector<int64_t> f_sendBackTimes;
  RoundTripTime f_roundTripTime;
  TickInterval f_sendInterval = 1;
  int32_t f_measureInterval = 0;
};

}  // namespace Orvane::Network
