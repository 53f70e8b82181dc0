#pragma once
#include <enet/enet.h>

#include "relay/Messages.h"

/// How games and the relay talk: each packet is one bridge message, sent in order and without loss.
namespace Kelo::Packets {

constexpr size_t SIZE_MAX_BYTES = 256 * 1024;
/// How long a peer may be silent until it counts as gone: whoever looks at a message on his phone for a moment is still in the
/// match when he comes back.
constexpr uint32_t SILENCE_MS = 30'000;

struct HostCloser {
  void operator()(ENetHost* host) const;
};
using Host = std::unique_ptr<ENetHost, HostCloser>;

/// Without an address it can only call others. Null when the port is taken.
Host Open(const ENetAddress* address, size_t mostPeers);
/// Like `enet_host_service`, which waits ever longer between its tries and would find neither who comes back nor who is gone in
/// time. A game that has ended without a word is gone at once.
int Serve(ENetHost& host, ENetEvent& event, uint32_t milliseconds);
/// Whether ENet may look at what has just come: it would keep a place for each stranger, and memory for whatever he claims.
/// Whoever begins a line has to say the greeting, unless it is 0.
bool IsBearable(const ENetHost& host, uint32_t greeting);
bool Send(ENetPeer* peer, const engine::Bytes& bytes);
/// What others say to somebody. Little of it is kept for him while he takes nothing: they could fill the memory, or end his line. Games
/// repeat what matters.
void Tell(ENetPeer* peer, const engine::Bytes& bytes);
inline engine::Bytes Read(const ENetPacket& packet) { return {packet.data, packet.data + packet.dataLength}; }

/// The finished message around this body.
template <class Body>
engine::Bytes Pack(const Body& body) {
  flatbuffers::FlatBufferBuilder builder(256);
  return FinishMessage(builder, Body::TableType::Pack(builder, &body));
}

}  // namespace Kelo::Packets
