#pragma once

#include "framework/DefineTypes.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <string>

namespace Orvane {

enum class RewardRoute : int32_t;

// The present box and the news. Dates are Unix seconds, 0 is never.

/// The numbers that a mail's text is made of.
using MailTextParams = std::array<int32_t, 10>;

/// A reward that waits in the present box.
class MailEntity final : public TrackedEntity<MailEntity> {
 public:
  static constexpr int32_t TEXT_PARAM_NUM = std::tuple_size_v<MailTextParams>;

  /// -1 for a mail that is not saved yet.
  explicit MailEntity(int64_t ID) : ID(this, {.start = ID}) {}
  MailEntity(int32_t itemID, int32_t numItems, RewardRoute route, Define::MailType mailType, const MailTextParams& textParams);
  TRACKED_FIELDS(ID, itemID, numItems, inventoryID, inventoryMessage, route, mailType, textParams, receivedDate,
                 expirationDate, removedDate, createDate)

  bool CanReceive() const;
  // Made from the master data when they are first asked for. A text that cannot be made is empty, and tried again.
  const std::string& GetTitleText();
  static std::string GetTitleText(int32_t itemID, int32_t numItems);
  const std::string& GetDetailText();
  static std::string GetDetailText(Define::MailType mailType, const MailTextParams& textParams,
                                   std::string_view inventoryMessage);

  TrackedLong ID;
  TrackedInt itemID{this};
  TrackedInt numItems{this, {.min = 0}};
  /// The entry of the server's inventory that the mail stands for, and its message; -1 for none.
  TrackedLong inventoryID{this, {.start = -1}};
  TrackedString inventoryMessage{this};
  /// A `RewardRoute` and a `Define::MailType`.
  TrackedInt route{this}, mailType{this};
  TrackedIntArray<TEXT_PARAM_NUM> textParams{this};
  TrackedLong receivedDate{this};
  /// 0: it stays.
  TrackedLong expirationDate{this};
  /// Taken away unreceived.
  TrackedLong removedDate{this};
  TrackedLong createDate{this};
  /// The date above is set when the mail is first saved.
  bool expirationDateEnabled = true;

 private:
  std::string f_title, f_detail;
};

/// The text of a reward that the server will hand out by its key.
class MailTextEntity final : public TrackedEntity<MailTextEntity> {
 public:
  explicit MailTextEntity(int64_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, achievementKey, route, mailType, textParams, inventoryID, createDate)

  TrackedLong ID;
  TrackedString achievementKey{this};
  TrackedInt route{this}, mailType{this};
  TrackedIntArray<MailEntity::TEXT_PARAM_NUM> textParams{this};
  /// -1 until the server's inventory shows the reward.
  TrackedLong inventoryID{this, {.start = -1}};
  TrackedLong createDate{this};
};

class PresentCodeEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

/// News that the player has read.
class InformationEntity final : public MarkEntity {
 public:
  using MarkEntity::MarkEntity;
};

}  // namespace Orvane
