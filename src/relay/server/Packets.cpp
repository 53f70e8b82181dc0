#include "relay/server/Packets.h"

namespace Kelo::Packets {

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
  if (host) host->maximumPacketSize = SIZE_MAX_BYTES;
  return host;
}

bool Send(ENetPeer* peer, const engine::Bytes& bytes) {
  if (bytes.size() > SIZE_MAX_BYTES) return false;
  ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
  if (packet && enet_peer_send(peer, 0, packet) == 0) return true;
  if (packet) enet_packet_destroy(packet);
  return false;
}

}  // namespace Kelo::Packets
