/*
 * Finds the first material since Clear that has the same look, a look being a hash of shader,
 * keywords, values and queue. LookOf remembers hashes by version, so an unchanged material is not
 * hashed again while it keeps its slot. FirstLike stores bare pointers, so the materials must live
 * until the next Clear.
 */
#include "engine/MaterialLooks.h"

#include <bit>

namespace engine {

namespace {

uint64_t Mix(uint64_t hash, uint64_t value) {
  hash = (hash ^ value) * 0x9E3779B97F4A7C15;
  return hash ^ hash >> 29;
}

uint64_t Mix(uint64_t hash, const Vector4& v) {
  for (const float part : {v.x, v.y, v.z, v.w}) hash = Mix(hash, std::bit_cast<uint32_t>(part));
  return hash;
}

}  // namespace

uint64_t MaterialLooks::LookOf(const Material& material) {
  Known& known = f_known[material.version() % f_known.size()];
  if (known.version == material.version()) return known.look;
  known.version = material.version();
  known.look = Mix(reinterpret_cast<uintptr_t>(material.shader().get()), material.keywordBits());
  // In whatever order they were set.
  for (const Material::Value& v : material.values())
    known.look +=
        Mix(Mix(Mix(static_cast<uint64_t>(v.id.value), v.value), v.placement), reinterpret_cast<uintptr_t>(v.texture.get()));
  return known.look;
}

const Material& MaterialLooks::FirstLike(const Material& material) {
  const uint64_t look = Mix(LookOf(material), static_cast<uint64_t>(material.renderQueue));
  constexpr size_t STEPS = 8;
  for (size_t i = 0; i < STEPS; ++i) {
    First& first = f_first[(look + i) % f_first.size()];
    // A slot from an earlier round counts as free, which is why Clear only has to raise the
    // number.
    if (first.round != f_round) first = {look, &material, f_round};
    if (first.look == look) return *first.material;
  }
  // All eight slots hold other looks: the material stands for itself and is merely not joined with
  // its like.
  return material;
}

}  // namespace engine
