#pragma once
#include "partner/BundleDispatcher.h"
#include "relay/Statistics.h"

/// The library that carries the traffic between games, as the phone's library of that name exports it. Requests come as
/// tasks of the bundler, and what it answers goes the same way back; see `Bridge.fbs`.
///
/// A directory of relays may name this machine (enet://127.0.0.1:47000). The first game that asks there opens the relay
/// itself, so that a second game finds it.
namespace KELODispatcher {

using EntryFunction = BundleDispatcher::PluginMain;

void kelo_set_ptr(EntryFunction main, EntryFunction done, EntryFunction event);

/// Takes one request. Zeros may follow it.
int32_t kelo_main(const void* data, int32_t size);
/// Once a frame: the network.
int32_t kelo_event(const void*, int32_t);
/// Closes all connections. A relay that this game has opened goes on.
int32_t kelo_done(const void*, int32_t);
/// After a `fork`: the connections stay with the first process, and this one opens others when the game misses them.
void LeaveConnections();

/// For games that go in step with each other: sends all that has been said, and comes back once the relay has answered it.
/// From the first call on frames leave the network alone, so that both hear of everything at the same time in each run.
void Settle();

Kelo::Statistics GetStatistics(int64_t client);
void ResetStatistics(int64_t client);

/// Each message to the relay waits that long before it leaves. Answers 1 when the profile holds.
Kelo::EmulationProfile GetEmulationProfile(int64_t client);
int32_t SetEmulationProfile(int64_t client, Kelo::EmulationProfile profile);

}  // namespace KELODispatcher
