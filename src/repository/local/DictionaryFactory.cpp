/*
 * Converts between ordered dictionaries and FlatBuffers tables of key and value entries.
 * `DictionaryTable` picks the generated types for a value type, and both templates work through
 * it. They are defined here alone, so the instantiations at the end decide which value types
 * callers can link against.
 */
#include "repository/local/DictionaryFactory.h"

#include "repository/local/Dictionaries_generated.h"

#include <stdexcept>

namespace T3K::Repository::DictionaryFactory {

namespace {

// Has no general definition, so a value type without a specialization does not compile.
template <class V>
struct DictionaryTable;
template <>
struct DictionaryTable<std::string> {
  using Data = StringStringDictionaryData;
  using Entry = StringStringDictionaryDataEntry;
};
template <>
struct DictionaryTable<float> {
  using Data = StringSingleDictionaryData;
  using Entry = StringSingleDictionaryDataEntry;
};
template <>
struct DictionaryTable<int32_t> {
  using Data = StringInt32DictionaryData;
  using Entry = StringInt32DictionaryDataEntry;
};

}  // namespace

template <class V>
Dictionary<V> ToDictionary(std::span<const uint8_t> buffer) {
  using Data = typename DictionaryTable<V>::Data;
  // `GetRoot` checks nothing itself, so the offsets have to be verified before it. The null
  // argument means that no file identifier is asked for.
  if (!flatbuffers::Verifier(buffer.data(), buffer.size()).VerifyBuffer<Data>(nullptr))
    throw std::invalid_argument("expected a dictionary");
  Dictionary<V> dictionary;
  const auto* entries = flatbuffers::GetRoot<Data>(buffer.data())->Entries();
  // A buffer without the list gives an empty dictionary.
  for (uint32_t i = 0; entries != nullptr && i < entries->size(); i++) {
    const auto* entry = entries->Get(i);
    if (entry->Key() == nullptr) throw std::invalid_argument("an entry has no key");
    // When a key comes twice, the later value overwrites the earlier.
    V& value = dictionary[entry->Key()->string_view()];
    // `GetString` turns an absent text into an empty one.
    if constexpr (std::is_same_v<V, std::string>) value = flatbuffers::GetString(entry->Value());
    else value = entry->Value();
  }
  return dictionary;
}

template <class V>
std::vector<uint8_t> ToFlatbuffers(const Dictionary<V>& source) {
  using Entry = typename DictionaryTable<V>::Entry;
  flatbuffers::FlatBufferBuilder builder;
  std::vector<flatbuffers::Offset<Entry>> entries;
  // Takes offsets of finished strings, because FlatBuffers allows no string to be created while a
  // table is being built.
  const auto add = [&](auto key, auto value) {
    typename Entry::Builder entry(builder);
    entry.add_Value(value);
    entry.add_Key(key);
    entries.push_back(entry.Finish());
  };
  for (const auto& [key, value] : source) {
    const auto name = builder.CreateString(key);
    if constexpr (std::is_same_v<V, std::string>) add(name, builder.CreateString(value));
    else add(name, value);
  }
  const auto list = builder.CreateVector(entries);
  typename DictionaryTable<V>::Data::Builder data(builder);
  data.add_Entries(list);
  builder.Finish(data.Finish());
  // Copied out, as the builder owns its buffer and ends with this function.
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

template Dictionary<std::string> ToDictionary<std::string>(std::span<const uint8_t>);
template Dictionary<float> ToDictionary<float>(std::span<const uint8_t>);
template Dictionary<int32_t> ToDictionary<int32_t>(std::span<const uint8_t>);
template std::vector<uint8_t> ToFlatbuffers<std::string>(const Dictionary<std::string>&);
template std::vector<uint8_t> ToFlatbuffers<float>(const Dictionary<float>&);
template std::vector<uint8_t> ToFlatbuffers<int32_t>(const Dictionary<int32_t>&);

}  // namespace T3K::Repository::DictionaryFactory
