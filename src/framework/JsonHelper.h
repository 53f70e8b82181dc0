#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/FieldJson.h"

namespace Orvane {

/// Records as JSON texts by their field lists, for saves, caches and messages.
struct JsonHelper {
  template <class T>
  static std::string ToJson(T& obj, bool prettyPrint = false) {
    return engine::ToJson(obj, prettyPrint);
  }

  /// Fields without a member keep their first values. Throws `std::invalid_argument` for a malformed text.
  template <class T>
  static T ToObject(std::string_view json) {
    auto object = engine::FromJson<T>(json);
    if (!object) throw std::invalid_argument("malformed JSON");
    return *std::move(object);
  }

  template <class T>
  static std::vector<T> ToList(std::string_view json) {
    return ToObject<std::vector<T>>(json);
  }
};

}  // namespace Orvane
