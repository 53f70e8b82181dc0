/*
 * Numbers outgoing records per stream, packs those the opponent has not confirmed into JSON
 * packets, and files what arrives in rings from which the game reads. Queue puts a record into
 * sendStack and Sending builds a packet through Pack; on the other side Receive passes it to
 * ReceivePacket, whose new ackNo travels back in a later packet and frees the sender's slots.
 * PingPong records bypass the packets. The rings are made in OnAwake and emptied by Stop, while
 * Run only starts the regular sending.
 */
#include "online/MultiBattleDataAdmin.h"

#include "engine/Encoding.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "engine/Wrap.h"
#include "framework/Convert.h"
#include "framework/Random.h"
#include "relay/Requests.h"

#include <algorithm>
#include <utility>

namespace Orvane::Network {

using engine::Json;
using Members = std::vector<engine::JsonMember>;

namespace {

/// Ticks between two measurements.
constexpr int32_t SEND_INTERVAL_TIME_MEASURE = 30;
/// Ticks after which what has no answer may have got lost.
constexpr int32_t ANSWER_TIME_MAX = 90;
/// Places in a packet at first, by stream.
constexpr std::array<size_t, 2> SEND_DATA_MAX{5, 3};
/// The names of the streams' lists in a packet.
constexpr std::array<const char*, 2> DATA_NAMES{"cDatas", "dDatas"};
// Their values also index SEND_DATA_MAX and DATA_NAMES, so these two modes must stay the first of
// the enum.
constexpr std::array PACKED{ConnectionMode::TransmissionControl, ConnectionMode::Datagram};
constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();

/// In units of 100 nanoseconds. The device's date may jump, and the opponent would seem to be silent.
int64_t Now() { return engine::World::Current().clock().source().UptimeMicroseconds() * 10; }
int64_t NowInSeconds() { return Now() / 10'000'000; }

// A missing number becomes -1, which stands for none. The upper bound stays one below the largest
// int32_t, so adding 1 to a record number cannot overflow.
int32_t ToNumber(const Json& json) {
  return static_cast<int32_t>(std::clamp<int64_t>(json.AsInteger(-1), -1, std::numeric_limits<int32_t>::max() - 1));
}

/// Says in an entry's "opt" that it was given as text.
constexpr int64_t OPTION_DATA_STRING = 2;

}  // namespace

bool TickInterval::IsOver() {
  // With now at 3, two calls give false and the third gives true.
  if (++passed < now) return false;
  passed = 0;
  if (min != max) now = Random::NextInt(max, min);
  return true;
}

MultiBattleDataAdmin::MultiBattleDataAdmin(Line send, std::function<void()> overrun)
    : f_send(std::move(send)), f_overrun(std::move(overrun)) {}

void MultiBattleDataAdmin::OnAwake() {
  SetName("MultiBattleDataAdministration");
  SetPauseMask(64);
  // Must happen before the first running tick: f_measureInterval starts at 0, and OnUpdate divides
  // by it.
  InitPassingData();
}

void MultiBattleDataAdmin::Run() { SetPhase(PHASE_RUN); }

// Both intervals fall back to their defaults too, so a caller with its own has to set them again.
void MultiBattleDataAdmin::Stop() {
  InitPassingData();
  SetPhase(PHASE_IDLE);
}

void MultiBattleDataAdmin::InitPassingData() {
  for (const ConnectionMode mode : PACKED) {
    Stream stream;
    stream.sendStack.resize(SEND_DATA_STACK_MAX);
    stream.receiveStack.resize(RECEIVE_DATA_STACK_MAX);
    stream.sentDatas.resize(SEND_DATA_MAX[+mode]);
    f_streams[mode] = std::move(stream);
  }
  f_streams[ConnectionMode::PingPong] = {};
  // One slot is enough for the newest record, and Find takes its index modulo this size.
  f_streams[ConnectionMode::PingPong].receiveStack.resize(1);
  f_packet = nullptr;
  f_dataSended = false;
  f_lastReceivedTime = NEVER;
  f_sendBackTimes.clear();
  f_roundTripTime = {};
  f_sendInterval = 1;
  f_measureInterval = SEND_INTERVAL_TIME_MEASURE;
}

// Sending

void MultiBattleDataAdmin::Send(std::string_view message, int32_t type, ConnectionMode mode) {
  if (!message.empty()) Queue(engine::AsBytes(message), type, mode, DataFormat::String);
}

void MultiBattleDataAdmin::Queue(std::span<const uint8_t> bytes, int32_t type, ConnectionMode mode, DataFormat format) {
  Stream& stream = f_streams[mode];
  // The first record gets number 0. Queue does not ask for the phase, so records given before Run
  // wait in the ring.
  DataInfo info{++stream.seqNo, {bytes.begin(), bytes.end()}, type, format};
  if (mode == ConnectionMode::PingPong) return void(f_send(ToJson(info).Write()));
  // Record 1000 lands in the slot of record 0; Sending watches the distance to opponentAckNo for
  // that reason.
  stream.sendStack[info.seqNo % SEND_DATA_STACK_MAX] = std::move(info);
  f_dataSended = true;
}

void MultiBattleDataAdmin::OnUpdate() {
  if (!IsRunning()) return;
  if (GetPhaseTime() % f_measureInterval == 0) f_send(Json(Members{{"index", 0}, {"time", Now()}}).Write());
  // Forgetting a packet that has left ends the wait for its confirmation, so Sending may repeat
  // records that were lost on the way.
  if (GetPhaseTime() % ANSWER_TIME_MAX == 0 && f_packet && f_packet->IsDone()) f_packet = nullptr;
  if (f_sendInterval.IsOver()) Sending();
}

void MultiBattleDataAdmin::SendForce() {
  if (!IsRunning()) return;
  // Makes Pack build a packet even when there is nothing new. A packet still under way is waited
  // for all the same, and the flag then stays set.
  f_dataSended = true;
  Sending();
}

void MultiBattleDataAdmin::Sending() {
  const Stream& reliable = f_streams[ConnectionMode::TransmissionControl];
  // From the relay it goes on over the opponent's line, which may be slower: two are under way there at most, and the second only
  // with something new. What has come from there is confirmed at once.
  const bool unanswered =
      reliable.ackNo == reliable.sentAckNo && (f_dataSended ? reliable.carriedBefore : reliable.carried) > reliable.opponentAckNo;
  // Say the opponent has confirmed 4, the last packet carried up to 7 and the one before up to 4.
  // Without new data 7 > 4 waits; with new data 4 > 4 does not, so a second packet may go. After
  // it carriedBefore is 7, and both cases wait. Without an f_packet there is no waiting.
  const bool waits = f_packet && (!f_packet->IsDone() || unanswered);
  bool changed = false;
  for (const ConnectionMode mode : PACKED) {
    // Pack runs for the second stream even if the first has changed. The check below is made while
    // waiting too, since records can pile up then: seqNo 999 with nothing confirmed gives 1000 and
    // calls f_overrun.
    changed |= !waits && Pack(mode);
    // The opponent has been silent for too long: what comes now would write over what it has not got.
    if (f_streams[mode].seqNo - f_streams[mode].opponentAckNo >= SEND_DATA_STACK_MAX) return f_overrun();
  }
  if (waits) return;
  // Cleared only after Pack has read it, and not while waiting, so new data is not forgotten.
  f_dataSended = false;
  if (!changed) return;
  // The position in these lists is the mode's number; ReceivePacket reads the TransmissionControl
  // confirmation at index 0.
  Json packet = Json::Object(), seqNos = Json::List(), ackNos = Json::List();
  for (const Stream& stream : f_streams) {
    seqNos.Append(stream.sentSeqNo);
    ackNos.Append(stream.sentAckNo);
  }
  packet.Set("seqNos", std::move(seqNos));
  packet.Set("ackNos", std::move(ackNos));
  for (const ConnectionMode mode : PACKED) {
    Json datas = Json::List();
    for (const DataInfo& info : f_streams[mode].sentDatas) datas.Append(ToJson(info));
    packet.Set(DATA_NAMES[+mode], std::move(datas));
  }
  f_packet = f_send(packet.Write());
}

/// Fills the stream's part of the packet. False when the opponent knows all of it.
bool MultiBattleDataAdmin::Pack(ConnectionMode mode) {
  Stream& stream = f_streams[mode];
  const int32_t first = stream.opponentAckNo + 1;
  // A changed ackNo is reason enough for a packet, even without records: the opponent goes on
  // repeating until it hears of it.
  if (stream.seqNo < first && stream.sentAckNo == stream.ackNo && !f_dataSended) return false;
  stream.sentAckNo = stream.ackNo;
  stream.sentSeqNo = stream.seqNo;
  auto& datas = stream.sentDatas;
  // The list grows with the backlog and keeps its size until InitPassingData; the clamp turns the
  // -1 of an empty backlog into 0.
  datas.resize(std::max(datas.size(), static_cast<size_t>(std::clamp(stream.seqNo - first, 0, SEND_DATA_STACK_MAX))));
  stream.carriedBefore =
      std::exchange(stream.carried, std::min(stream.seqNo, stream.opponentAckNo + static_cast<int32_t>(datas.size())));
  // With the opponent at 4 and seqNo at 6, five places hold records 5 and 6 and three blanks. A
  // blank has number -1, which ToDataInfo refuses.
  for (size_t i = 0; i < datas.size(); ++i) {
    const int32_t seqNo = first + static_cast<int32_t>(i);
    if (seqNo > stream.seqNo) datas[i] = {};
    else datas[i] = stream.sendStack[seqNo % SEND_DATA_STACK_MAX];
    // A Datagram record counts as done once it is packed, so the next packet starts behind it. The
    // loop is not disturbed, as first was taken before.
    if (seqNo <= stream.seqNo && mode == ConnectionMode::Datagram) stream.opponentAckNo = seqNo;
  }
  return true;
}

Json MultiBattleDataAdmin::ToJson(const DataInfo& info) {
  return Members{{"seqNo", info.seqNo}, {"data", Convert::ByteToHex(info.data)}, {"type", info.type}, {"opt", info.format == DataFormat::String ? OPTION_DATA_STRING : 0}};
}

std::optional<MultiBattleDataAdmin::DataInfo> MultiBattleDataAdmin::ToDataInfo(const Json& json) {
  DataInfo info{ToNumber(json["seqNo"]), {}, ToNumber(json["type"])};
  if (info.seqNo < 0) return std::nullopt;
  const std::string hex = json["data"].AsText("");
  auto data = engine::FromHex(hex);
  // One unreadable record is left out by itself; the others in its packet still count.
  if (!data || hex.size() % 2 != 0) return std::nullopt;
  info.data = *std::move(data);
  if ((json["opt"].AsInteger(0) & OPTION_DATA_STRING) != 0) info.format = DataFormat::String;
  return info;
}

// Receiving

void MultiBattleDataAdmin::Receive(const std::string& message) {
  if (message.empty()) return;
  // Taken before parsing, so any text that is not empty counts as a sign of life.
  f_lastReceivedTime = NowInSeconds();
  const auto record = Json::Parse(message);
  if (!record) return;
  if (const Json* times = record->Find("times")) {
    for (const Json& time : times->Items()) {
      // Other entries are the padding that SendBackRoundTripTime adds.
      if (time["index"].AsInteger() != 1) continue;
      // Both times are in units of 100 nanoseconds: a difference of 250,000 makes 25,000
      // microseconds. The limit below is one hour.
      const int64_t microseconds = engine::Wrap::Sub(Now(), time["time"].AsInteger()) / 10;
      // The opponent sends back our own clock; anything else would spoil the average for good.
      if (microseconds < 0 || microseconds > 3'600'000'000) continue;
      f_roundTripTime.Add(microseconds);
    }
  } else if (const Json* time = record->Find("time")) {
    // Further measurements are dropped until SendBackRoundTripTime empties the list.
    if ((*record)["index"].AsInteger(-1) == 0 && std::ssize(f_sendBackTimes) < SEND_ROUND_TRIP_TIME_DATA_MAX)
      f_sendBackTimes.push_back(time->AsInteger());
  } else if (record->Find("cDatas") != nullptr) {
    ReceivePacket(*record);
  } else if (auto info = ToDataInfo(*record)) {
    ReceivePing(std::move(*info));
  }
}

void MultiBattleDataAdmin::RoundTripTime::Add(int64_t microseconds) {
  min = std::min(min, microseconds);
  max = std::max(max, microseconds);
  total += microseconds;
  ++count;
}

void MultiBattleDataAdmin::ReceivePing(DataInfo info) {
  Stream& stream = f_streams[ConnectionMode::PingPong];
  // Late and repeated records end here; a newer one replaces the last even if nobody has read it.
  if (info.seqNo <= stream.ackNo) return;
  stream.ackNo = info.seqNo;
  stream.receiveStack[0] = std::move(info);
}

void MultiBattleDataAdmin::ReceivePacket(const Json& packet) {
  // Only what was sent can be acknowledged, and once it is, it stays so.
  Stream& reliable = f_streams[ConnectionMode::TransmissionControl];
  const int32_t ackNo = ToNumber(packet["ackNos"][size_t{0}]);
  // Such a packet is dropped whole, records included. A missing number reads as -1 and changes
  // nothing through the max below.
  if (ackNo > reliable.seqNo) return;
  reliable.opponentAckNo = std::max(reliable.opponentAckNo, ackNo);

  for (const ConnectionMode mode : PACKED) {
    Stream& stream = f_streams[mode];
    std::vector<DataInfo> infos;
    for (const Json& data : packet[DATA_NAMES[+mode]].Items())
      if (auto info = ToDataInfo(data)) infos.push_back(std::move(*info));
    // The gap check below relies on rising numbers, whatever the order in the packet.
    std::ranges::stable_sort(infos, {}, &DataInfo::seqNo);
    for (DataInfo& info : infos) {
      // What the reader has not taken yet keeps its place; the sender repeats the others.
      if (info.seqNo <= stream.ackNo || info.seqNo - stream.receiveIndex >= RECEIVE_DATA_STACK_MAX) continue;
      // With ackNo at 4, records 5 and 7 arriving leave it at 5; 7 is taken once 6 has come.
      if (mode == ConnectionMode::TransmissionControl && info.seqNo != stream.ackNo + 1) break;
      // A Datagram stream may jump from 4 to 7. Slots 5 and 6 are then blank, because Seek has
      // cleared them, and read as type -1.
      stream.ackNo = info.seqNo;
      stream.receiveStack[info.seqNo % RECEIVE_DATA_STACK_MAX] = std::move(info);
    }
  }
}

void MultiBattleDataAdmin::SendBackRoundTripTime() {
  if (f_sendBackTimes.empty()) return;
  Json times = Json::List();
  // The list has a fixed length; unused places get index -1, which Receive skips.
  for (size_t i = 0; i < size_t{SEND_ROUND_TRIP_TIME_DATA_MAX}; ++i) {
    const bool used = i < f_sendBackTimes.size();
    times.Append(Members{{"index", used ? 1 : -1}, {"time", used ? f_sendBackTimes[i] : 0}});
  }
  f_sendBackTimes.clear();
  f_send(Json(Members{{"times", std::move(times)}}).Write());
}

int64_t MultiBattleDataAdmin::GetElapsedSecondsFromLastRecieved() const {
  return f_lastReceivedTime == NEVER ? 0 : std::max<int64_t>(NowInSeconds() - f_lastReceivedTime, 0);
}

// Reading

int32_t MultiBattleDataAdmin::GetNumOfCanReceived(ConnectionMode mode) const {
  const Stream& stream = f_streams[mode];
  // With ackNo at 6 and receiveIndex at 4, records 4, 5 and 6 make 3. Lost Datagram records are
  // counted as well.
  const int32_t count = stream.ackNo - stream.receiveIndex + 1;
  return mode == ConnectionMode::PingPong ? std::min(count, 1) : count;
}

const MultiBattleDataAdmin::DataInfo* MultiBattleDataAdmin::Find(int32_t index, ConnectionMode mode) const {
  if (index < 0 || index >= GetNumOfCanReceived(mode)) return nullptr;
  const Stream& stream = f_streams[mode];
  // The index counts from the next unread record: receiveIndex 998 and index 5 give slot 3. The
  // pointer holds only until InitPassingData replaces the ring.
  return &stream.receiveStack[static_cast<size_t>(stream.receiveIndex + index) % stream.receiveStack.size()];
}

int32_t MultiBattleDataAdmin::GetType(int32_t index, ConnectionMode mode) const {
  const DataInfo* info = Find(index, mode);
  return info != nullptr ? info->type : -1;
}

engine::Bytes MultiBattleDataAdmin::PeekBytes(int32_t index, ConnectionMode mode) const {
  const DataInfo* info = Find(index, mode);
  return info != nullptr ? info->data : engine::Bytes();
}

std::string MultiBattleDataAdmin::PeekString(int32_t index, ConnectionMode mode) const {
  const engine::Bytes bytes = PeekBytes(index, mode);
  return {bytes.begin(), bytes.end()};
}

std::string MultiBattleDataAdmin::PopString(ConnectionMode mode) {
  const engine::Bytes bytes = PopBytes(mode);
  return {bytes.begin(), bytes.end()};
}

// Ask before popping, since it looks at the first unread record. Buffer is also the answer when
// there is none.
DataFormat MultiBattleDataAdmin::GetReceivedDataFormat(ConnectionMode mode) const {
  const DataInfo* info = Find(0, mode);
  return info != nullptr ? info->format : DataFormat::Buffer;
}

// The place stays in the count, so the indices of later records do not shift.
void MultiBattleDataAdmin::Remove(int32_t index, ConnectionMode mode) {
  if (DataInfo* info = Find(index, mode)) *info = {};
}

// Goes by slot and not by age: record 1000, in slot 0, is printed before record 999.
std::string MultiBattleDataAdmin::Print() const {
  std::string text;
  for (const ConnectionMode mode : PACKED)
    for (const DataInfo& info : f_streams[mode].sendStack)
      if (info.seqNo != -1) text += "<" + engine::ToText(info.seqNo, "D4") + "> " + Convert::ByteToHex(info.data) + "\n";
  return text;
}

// A lost record is taken too and gives empty bytes, just like an empty stream; GetNumOfCanReceived
// tells the two apart.
engine::Bytes MultiBattleDataAdmin::PopBytes(ConnectionMode mode) {
  DataInfo* info = Find(0, mode);
  if (info == nullptr) return {};
  engine::Bytes data = std::move(info->data);
  Seek(1, mode);
  return data;
}

// Stops early when the records run out. Each slot passed is blanked, so that a later gap in the
// numbers does not show an old record there.
void MultiBattleDataAdmin::Seek(int32_t count, ConnectionMode mode) {
  Stream& stream = f_streams[mode];
  for (; count > 0; --count) {
    DataInfo* info = Find(0, mode);
    if (info == nullptr) return;
    *info = {};
    // PingPong numbers may have jumped, so reading goes straight behind the newest: with ackNo 7
    // it becomes 8 and the count 0.
    stream.receiveIndex = mode == ConnectionMode::PingPong ? stream.ackNo + 1 : stream.receiveIndex + 1;
  }
}

}  // namespace Orvane::Network
