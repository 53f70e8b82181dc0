#pragma once

#include "screens/rivalcrest/RivalcrestBase.h"

namespace Orvane {

/// Everybody may play, or everybody with a ticket.
class RivalcrestQualify1st final : public RivalcrestBase {
 public:
  explicit RivalcrestQualify1st(const LeagueMatchInfo& league);

 private:
  void CheckEntranceGate(bool admitted) override;
};

/// Whoever has qualified plays; all others cheer for them.
class RivalcrestQualify2nd final : public RivalcrestBase {
 public:
  explicit RivalcrestQualify2nd(const LeagueMatchInfo& league);

 private:
  void CheckEntranceGate(bool admitted) override;
};

}  // namespace Orvane
