/*
 * Keeps each link in two structures at once: a list in order of entry and a chain for its place,
 * named by the highest bits of its hash. Append and Detach update both; the links themselves
 * belong to the caller.
 */
#include "engine/OrderedMap.h"

namespace engine {

void EntryChain::SwapChain(EntryChain& other) noexcept {
  std::swap(f_first, other.f_first);
  std::swap(f_last, other.f_last);
  f_places.swap(other.f_places);
  std::swap(f_size, other.f_size);
  std::swap(f_shift, other.f_shift);
}

void EntryChain::Append(Link* link) {
  // Full once there are as many entries as places: the ninth entry turns eight places into
  // sixteen.
  if (f_places == nullptr || f_size >> (64 - f_shift) != 0) Grow();
  link->before = f_last;
  (f_last == nullptr ? f_first : f_last->after) = link;
  f_last = link;
  link->next = std::exchange(f_places[link->hash >> f_shift], link);
  ++f_size;
}

void EntryChain::Detach(Link* link) {
  (link->before == nullptr ? f_first : link->before->after) = link->after;
  (link->after == nullptr ? f_last : link->after->before) = link->before;
  Link** place = &f_places[link->hash >> f_shift];
  while (*place != link) place = &(*place)->next;
  *place = link->next;
  --f_size;
}

EntryChain::Link* EntryChain::DetachAll() {
  // The `after` pointers stay intact, so the caller can walk the returned list and free it.
  f_places.reset();
  f_size = 0;
  f_shift = 64;
  f_last = nullptr;
  return std::exchange(f_first, nullptr);
}

/// Twice the places, eight to begin with.
void EntryChain::Grow() {
  f_shift = f_places == nullptr ? 61 : f_shift - 1;
  f_places = std::make_unique<Link*[]>(static_cast<size_t>(1) << (64 - f_shift));
  // Links keep their address and stored hash; only the chains are rebuilt.
  for (Link* link = f_first; link != nullptr; link = link->after)
    link->next = std::exchange(f_places[link->hash >> f_shift], link);
}

}  // namespace engine
