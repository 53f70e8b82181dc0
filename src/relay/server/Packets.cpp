#include "relay/server/Packets.h"

#include <enet/protocol.h>
#include <linux/errqueue.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

namespace Kelo::Packets {

namespace {

/// Between two tries to get something through, where answers do not take longer: a slow line would carry nothing else.
constexpr uint32_t LONGEST_PAUSE_MS = 1000;
/// For one line, either way. Each piece takes memory besides what it carries.
constexpr size_t MOST_WAITING = 4 * SIZE_MAX_BYTES, COST_OF_PIECE = 200;
/// From here on others add nothing to it: not much for whoever sleeps. A match has some 10,000 bytes under way.
constexpr size_t MOST_NEWS = SIZE_MAX_BYTES, MOST_NEWS_ASLEEP = MOST_NEWS / 8;

void TryOften(ENetPeer& peer) {
  if (enet_list_empty(&peer.sentReliableCommands)) return;
  const uint32_t longest = std::max(LONGEST_PAUSE_MS, 2 * peer.roundTripTime);
  for (auto each = enet_list_begin(&peer.sentReliableCommands); each != enet_list_end(&peer.sentReliableCommands); each = enet_list_next(each)) {
    auto& command = *reinterpret_cast<ENetOutgoingCommand*>(each);
    command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
  }
  const auto& first = *reinterpret_cast<const ENetOutgoingCommand*>(enet_list_front(&peer.sentReliableCommands));
  peer.nextTimeout = first.sentTime + first.roundTripTimeout;
}

/// This machine refuses what comes for a game that has ended, however it did. From others anybody could say so: there silence
/// tells. Null when there is none.
ENetPeer* FindEnded(ENetHost& host) {
  sockaddr_in address{};
  alignas(cmsghdr) char notes[512];
  for (;;) {
    msghdr message{};
    message.msg_name = &address;
    message.msg_namelen = sizeof address;
    message.msg_control = notes;
    message.msg_controllen = sizeof notes;
    if (recvmsg(host.socket, &message, MSG_ERRQUEUE | MSG_DONTWAIT) < 0) return nullptr;
    const cmsghdr* note = CMSG_FIRSTHDR(&message);
    if (note == nullptr || note->cmsg_level != IPPROTO_IP || note->cmsg_type != IP_RECVERR) continue;
    if (reinterpret_cast<const sock_extended_err*>(CMSG_DATA(note))->ee_errno != ECONNREFUSED) continue;
    if (ntohl(address.sin_addr.s_addr) >> 24 != IN_LOOPBACKNET) continue;
    for (ENetPeer* peer = host.peers; peer < host.peers + host.peerCount; ++peer) {
      const ENetAddress& there = peer->address;
      // Who calls a relay that is about to start waits for it.
      if (peer->state == ENET_PEER_STATE_CONNECTED && there.host == address.sin_addr.s_addr && there.port == ntohs(address.sin_port))
        return peer;
    }
  }
}

size_t CountWaiting(ENetPeer& peer) {
  size_t bytes = peer.totalWaitingData + COST_OF_PIECE * enet_list_size(&peer.channels->incomingReliableCommands);
  for (auto each = enet_list_begin(&peer.outgoingCommands); each != enet_list_end(&peer.outgoingCommands); each = enet_list_next(each)) {
    bytes += COST_OF_PIECE + reinterpret_cast<const ENetOutgoingCommand*>(each)->fragmentLength;
  }
  return bytes;
}

/// Whoever takes nothing any more, or leaves out what all else waits for, goes before he fills the memory.
void EndIfFull(ENetPeer& peer) {
  if (peer.state == ENET_PEER_STATE_CONNECTED && CountWaiting(peer) > MOST_WAITING) enet_peer_disconnect(&peer, 0);
}

}  // namespace

void HostCloser::operator()(ENetHost* host) const {
  for (ENetPeer* peer = host->peers; peer < host->peers + host->peerCount; ++peer) {
    if (peer->state != ENET_PEER_STATE_DISCONNECTED) enet_peer_disconnect_now(peer, 0);
  }
  enet_host_destroy(host);
}

Host Open(const ENetAddress* address, size_t mostPeers) {
  static const int ready = enet_initialize();
  if (ready != 0) return nullptr;
  Host host(enet_host_create(address, mostPeers, 1, 0, 0));
  if (!host) return nullptr;
  // Over a number that only the two ends of a line know, or anybody could end it in the other one's name.
  host->checksum = enet_crc32;
  host->maximumPacketSize = SIZE_MAX_BYTES;
  host->maximumWaitingData = MOST_WAITING;
  // A game only calls others.
  if (address == nullptr) host->duplicatePeers = 0;
  const int told = 1;
  setsockopt(host->socket, IPPROTO_IP, IP_RECVERR, &told, sizeof told);
  return host;
}

int Serve(ENetHost& host, ENetEvent& event, uint32_t milliseconds) {
  for (ENetPeer* peer = host.peers; peer < host.peers + host.peerCount; ++peer) {
    if (peer->state != ENET_PEER_STATE_CONNECTED) continue;
    TryOften(*peer);
    EndIfFull(*peer);
  }
  ENetPeer* ended = FindEnded(host);
  if (ended == nullptr) return enet_host_service(&host, &event, milliseconds);
  event = {.type = ENET_EVENT_TYPE_DISCONNECT, .peer = ended};
  enet_peer_reset(ended);
  return 1;
}

bool IsBearable(const ENetHost& host, uint32_t greeting) {
  // ENet takes memory for as many parts of a message as the first one tells of, however short the message is.
  constexpr uint32_t MOST_PARTS = 2 * SIZE_MAX_BYTES / ENET_PROTOCOL_MINIMUM_MTU;
  const uint8_t* packet = host.receivedData;
  const size_t size = host.receivedDataLength;
  if (size < sizeof(ENetProtocolHeader)) return true;
  const bool hasTime = (packet[0] << 8 & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME) != 0;
  const size_t checksum = host.checksum != nullptr ? sizeof(uint32_t) : 0;
  for (size_t at = checksum + (hasTime ? sizeof(ENetProtocolHeader) : offsetof(ENetProtocolHeader, sentTime)); at < size;) {
    const uint8_t kind = packet[at] & ENET_PROTOCOL_COMMAND_MASK;
    const size_t length = kind < ENET_PROTOCOL_COMMAND_COUNT ? enet_protocol_command_size(kind) : 0;
    // Nobody reads on.
    if (length == 0 || length > size - at) return true;
    ENetProtocol command;
    std::memcpy(&command, packet + at, length);
    at += length;
    switch (kind) {
      case ENET_PROTOCOL_COMMAND_CONNECT:
        if (greeting != 0 && ntohl(command.connect.data) != greeting) return false;
        break;
      case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
        if (ntohl(command.sendFragment.fragmentCount) > MOST_PARTS) return false;
        at += ntohs(command.sendFragment.dataLength);
        break;
      case ENET_PROTOCOL_COMMAND_SEND_RELIABLE: at += ntohs(command.sendReliable.dataLength); break;
      // No game sends these.
      case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
      case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
      case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED: return false;
    }
  }
  return true;
}

bool Send(ENetPeer* peer, const engine::Bytes& bytes) {
  if (bytes.size() > SIZE_MAX_BYTES) return false;
  ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
  EndIfFull(*peer);
  if (packet && enet_peer_send(peer, 0, packet) == 0) return true;
  if (packet) enet_packet_destroy(packet);
  return false;
}

void Tell(ENetPeer* peer, const engine::Bytes& bytes) {
  if (peer->state != ENET_PEER_STATE_CONNECTED) return;
  // Whoever is awake answers ENet twice a second.
  const bool sleeps = peer->host->serviceTime - peer->lastReceiveTime > 2 * LONGEST_PAUSE_MS;
  if (CountWaiting(*peer) <= (sleeps ? MOST_NEWS_ASLEEP : MOST_NEWS)) Send(peer, bytes);
}

}  // namespace Kelo::Packets
