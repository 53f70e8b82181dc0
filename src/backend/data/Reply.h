#pragma once

#include "backend/Optional.h"
#include "engine/Field.h"
#include "engine/Json.h"
#include "partner/UnixTime.h"

#include <string_view>

namespace KvSystem {

/// Answers of the backend are read by the field lists of the records that they fill, each value through its text: 3 and "3"
/// are the same number, 1 is no truth value. What may be absent is a `std::optional`; anything else is required. Throws
/// `std::invalid_argument`, which names the key.
void ReadReply(std::span<const engine::Field> fields, void* record, const engine::Json& reply);
template <class T>
T ReadReply(const engine::Json& reply) {
  T record;
  ReadReply(T::Fields(), &record, reply);
  return record;
}

/// One value that stands alone. Null when it is absent or of another kind.
std::optional<int64_t> ReplyNumber(const engine::Json& value);
/// The same for numbers that the game keeps in 32 bits.
inline int32_t ReplyInteger(const engine::Json& value, int32_t otherwise = 0) {
  return static_cast<int32_t>(ReplyNumber(value).value_or(otherwise));
}
/// Numbers and truth values have a text too, lists and objects are JSON.
std::string ReplyText(const engine::Json& value);

/// `KEY(Balance, Total, "total")` in the list of a record whose members have other names than the keys.
#define KEY(Class, member, key) FIELD_NAMED(Class, member, key)

}  // namespace KvSystem
