#pragma once

#include "engine/OrderedMap.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

/// Turns dictionaries into the bytes of Dictionaries.fbs and back. V is a text, a float or an `int32_t`.
namespace T3K::Repository::DictionaryFactory {

template <class V>
using Dictionary = engine::OrderedMap<std::string, V>;

/// Throws for bytes that hold no such dictionary, or an entry without a key.
template <class V>
Dictionary<V> ToDictionary(std::span<const uint8_t> buffer);
template <class V>
std::vector<uint8_t> ToFlatbuffers(const Dictionary<V>& source);

}  // namespace T3K::Repository::DictionaryFactory
