#pragma once

#include "backend/sdk/Services.h"

#include <concepts>

namespace KvSystem {

/// The parameters of one call on their way into its text. What has no value is left out; a list without one is null.
class Parameters {
 public:
  template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
  Parameters& Add(std::string_view name, T value) {
    if constexpr (std::same_as<T, bool>) return Set(name, value);
    else return Set(name, static_cast<double>(value));
  }
  template <class T>
  Parameters& Add(std::string_view name, const std::optional<T>& value) {
    return value ? Add(name, *value) : *this;
  }
  Parameters& Add(std::string_view name, const std::string& value) { return Set(name, value); }
  Parameters& Add(std::string_view name, const std::map<std::string, std::string>& value) {
    engine::Json texts = engine::Json::Object();
    for (const auto& [key, text] : value) texts.Set(key, text);
    return Set(name, std::move(texts));
  }
  template <class T>
  Parameters& Add(std::string_view name, const OptionalList<T>& list) {
    if (!list) return Set(name, nullptr);
    engine::Json items = engine::Json::List();
    for (const T& item : *list) {
      Parameters one;
      one.Add("", item);
      // A record in a list is an object of its own.
      items.Append(std::is_class_v<T> && !std::same_as<T, std::string> ? std::move(one.f_members) : one.f_members[""]);
    }
    return Set(name, std::move(items));
  }

  // Records, whose members stand beside the other parameters.
  Parameters& Add(std::string_view, const TalliskPlayerCriteria& record);
  Parameters& Add(std::string_view, const TalliskSharedResourceSearchCriteria& record);
  Parameters& Add(std::string_view, const TalliskProductCriteria& record);
  Parameters& Add(std::string_view, const TalliskInventoryCriteria& record);
  Parameters& Add(std::string_view, const TalliskMessageCriteria& record);
  Parameters& Add(std::string_view, const TalliskGuildCriteria& record);
  Parameters& Add(std::string_view, const TalliskBbsThreadCriteria& record);
  Parameters& Add(std::string_view, const TalliskBbsCommentCriteria& record);
  Parameters& Add(std::string_view, const TalliskBbsThreadInfo& record);
  Parameters& Add(std::string_view, const TalliskBbsCommentInfo& record);
  Parameters& Add(std::string_view, const TalliskPlayerCounterCriteria& record);
  Parameters& Add(std::string_view, const TalliskPlayerCounterInfo& record);
  Parameters& Add(std::string_view, const TalliskRaidbossEffectData& record);
  Parameters& Add(std::string_view, const TalliskPushNotificationPayload& record);
  Parameters& Add(std::string_view, const TalliskFCMPushNotificationPayload& record);
  Parameters& Add(std::string_view, const TalliskLogData& record);
  Parameters& Add(std::string_view, const TalliskHadoopLogData& record);

  /// In the form that the backend has always been sent: a blank after each comma, numbers of 15 digits, ASCII only.
  std::string Write() const;

 private:
  Parameters& Set(std::string_view name, engine::Json value) {
    f_members.Set(name, std::move(value));
    return *this;
  }

  engine::Json f_members = engine::Json::Object();
};

}  // namespace KvSystem
