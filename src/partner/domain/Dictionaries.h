#pragma once

#include "engine/FieldJson.h"
#include "engine/Numbers.h"
#include "engine/OrderedMap.h"

#include <memory>
#include <stdexcept>

namespace T3K::Domain {

/// A JSON object whose members are all of one kind. It is a view: others may hold and change the same object.
template <class TKey, class TValue>
class TypedDictionary {
 public:
  TypedDictionary() : TypedDictionary(std::make_shared<engine::Json>(engine::Json::Object())) {}
  explicit TypedDictionary(std::shared_ptr<engine::Json> inner) : f_inner(std::move(inner)) {}

  /// Throws when the key is there already.
  void Add(const TKey& key, const TValue& value) {
    if (ContainsKey(key)) throw std::invalid_argument("the dictionary already contains " + TextOf(key));
    Set(key, value);
  }
  void Set(const TKey& key, const TValue& value) {
    f_inner->Set(TextOf(key), engine::WriteField(*engine::KindOf<TValue>(), &value));
  }
  bool ContainsKey(const TKey& key) const { return f_inner->Find(TextOf(key)) != nullptr; }
  void Remove(const TKey& key) {
    std::vector<engine::JsonMember> members = f_inner->Members();
    std::erase_if(members, [name = TextOf(key)](const engine::JsonMember& member) { return member.name == name; });
    *f_inner = std::move(members);
  }

  /// Nothing for a missing key; throws for a value of another kind.
  std::optional<TValue> TryGetValue(const TKey& key) const {
    const engine::Json* value = f_inner->Find(TextOf(key));
    return value == nullptr ? std::nullopt : std::optional(Read(*value));
  }
  /// The default value for a missing key.
  TValue operator[](const TKey& key) const { return TryGetValue(key).value_or(TValue()); }
  size_t Count() const { return f_inner->Size(); }

  std::vector<TKey> GetKeys() const {
    std::vector<TKey> keys;
    for (const engine::JsonMember& member : f_inner->Members()) {
      if constexpr (std::integral<TKey>) {
        const auto key = engine::ParseNumber<TKey>(member.name);
        if (!key) throw std::invalid_argument(member.name + " is no number");
        keys.push_back(*key);
      } else {
        keys.emplace_back(member.name);
      }
    }
    return keys;
  }
  std::vector<TValue> GetValues() const {
    std::vector<TValue> values;
    for (const engine::JsonMember& member : f_inner->Members()) values.push_back(Read(member.value));
    return values;
  }

 private:
  struct Reader : engine::FieldReader {
    void Expected(const engine::Json&, std::string what) override { throw std::invalid_argument("expected " + what); }
  };

  static std::string TextOf(const TKey& key) {
    if constexpr (std::integral<TKey>) return std::to_string(key);
    else return std::string(key);
  }
  static TValue Read(const engine::Json& json) {
    TValue value{};
    Reader().Read(*engine::KindOf<TValue>(), &value, json);
    return value;
  }

  std::shared_ptr<engine::Json> f_inner;
};

template <class T1, class T2>
struct SerializableDictionaryEntry {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(SerializableDictionaryEntry, Key), FIELD(SerializableDictionaryEntry, Value)};
    return FIELDS;
  }

  T1 Key{};
  T2 Value{};
};

/// A dictionary as a field of a saved record: field lists know lists, but no maps.
template <class T1, class T2>
struct SerializableDictionary {
  using Map = engine::OrderedMap<T1, T2>;

  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(SerializableDictionary, entries)};
    return FIELDS;
  }

  SerializableDictionary() = default;
  SerializableDictionary(const Map& map) { SetEntries(map); }

  /// A copy. Throws when a key comes twice.
  Map Entries() const {
    Map map;
    for (const auto& entry : entries)
      if (!map.Add(entry.Key, entry.Value)) throw std::invalid_argument("a key comes twice");
    return map;
  }
  void SetEntries(const Map& map) {
    entries.clear();
    for (const auto& [key, value] : map) entries.push_back({key, value});
  }

  std::vector<SerializableDictionaryEntry<T1, T2>> entries;
};
using SerializableStringStringDictionary = SerializableDictionary<std::string, std::string>;

}  // namespace T3K::Domain
