#include "backend/data/Operations.h"

#include <algorithm>

namespace KvSystem::Domain {

IFuture<Empty> ResavePlayerData(const std::vector<std::string>& names) {
  using TalliskApiSteps::Reply;
  // Told to nobody: these answers may ask for another save, too, and whoever hears it comes here.
  return TalliskApiSteps::Enqueue([names] {
    const auto saved = Futures::Next(TalliskApiSteps::Send(TalliskPlayerData::LoadPlayerData(names)), [names](const IFuture<Reply>& loaded) {
      const engine::Json& tables = (*loaded->Result())["player"];
      if (!tables.IsObject()) throw std::invalid_argument("player: expected an object");
      return TalliskApiSteps::Send(TalliskPlayerData::SavePlayerData(names, tables.Write(), true, std::vector<int64_t>()));
    });
    return Futures::AsEmptyFuture<Reply>(Futures::Timeout(saved, TalliskApiSteps::Timeout())->Start());
  });
}

std::vector<int64_t> RefusedIds(const TalliskException& error, std::string_view key) {
  std::vector<int64_t> ids;
  for (const engine::Json& id : error.Detail[key].Items())
    if (const auto number = ReplyNumber(id)) ids.push_back(*number);
  return ids;
}

std::string ProbabilityFor(std::span<const Response::GroupProbability> groups, std::string_view groupKey, bool hasSuffix) {
  const auto found = std::ranges::find(groups, groupKey, &Response::GroupProbability::Key);
  if (found == groups.end()) throw std::out_of_range("no probability for " + std::string(groupKey));
  return hasSuffix ? found->Value : found->Value.substr(0, found->Value.find_last_not_of("% ") + 1);
}

PaymentLimit PaymentLimitOf(const TalliskException& error) {
  const auto limit = ReplyNumber(error.Detail["payment_limit_yen"]),
             age = ReplyNumber(error.Detail["age_range_less_than_or_equal_to"]);
  return limit && age ? PaymentLimit{static_cast<int32_t>(*limit), static_cast<int32_t>(*age)} : PaymentLimit();
}

TalliskCall TalliskNotification::Call(const PushNotificationCriteria& criteria, const TalliskPushNotificationPayload& payload) {
  using Type = PushNotificationCriteria::NotificationType;
  switch (criteria.Type) {
    case Type::Specific: return TalliskPushNotification::SendPushNotification(criteria.RecipientIds, payload);
    case Type::AllFriends: return TalliskPushNotification::SendPushNotificationToFriends(payload);
    case Type::AllUsers: return TalliskPushNotification::SendPushNotificationToAllUsers(payload);
  }
  throw std::invalid_argument("Unexpected NotificationType: " + std::to_string(static_cast<int32_t>(criteria.Type)));
}

}  // namespace KvSystem::Domain
