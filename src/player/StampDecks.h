#pragma once

#include <array>
#include <cstdint>

namespace Orvane {

struct StampInfo;

/// The stamps that the player has at hand during a match, and those for after it. They are kept on the device.
namespace StampDecks {

enum class Scene : int32_t { Game, Result, Num };
constexpr int32_t SIZE = 8;
/// Null on a free place.
using Deck = std::array<const StampInfo*, SIZE>;
using Decks = std::array<Deck, static_cast<size_t>(Scene::Num)>;

bool IsOwned(const StampInfo& info);
/// The first stamps that the player owns, until there was a choice.
Decks Load();
void Save(const Decks& decks);

}  // namespace StampDecks

}  // namespace Orvane
