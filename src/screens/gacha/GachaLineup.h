#pragma once

#include "backend/requests/GachaRequests.h"

#include <array>
#include <vector>

namespace Orvane {

/// All that a gacha can give, the rarest first, with the published rates.
class GachaLineup {
 public:
  struct LineupInfo {
    enum class Type : int32_t { None = -1, Character, Item };

    Type type = Type::None;
    int32_t ID = -1;
    /// Percent.
    float probability = -1;
    /// How many one hit brings.
    int32_t num = -1;
    /// More likely than usual.
    bool increase = false;
    /// In a draw that is sure to bring something rare; -1 where nobody tells.
    float weight = -1;
  };

  /// The file that tells weights and marks must be loaded by then.
  explicit GachaLineup(const Network::Connector::GachaGet::Response& offer);
  static std::string GetSheetName(int32_t gachaID);

  const std::vector<LineupInfo>& GetLineupInfoList() const { return f_lineupInfoList; }
  int32_t GetID() const { return f_gachaID; }
  float GetProbability(Define::Category category) const { return f_probabilities[static_cast<size_t>(category)]; }
  /// How many one hit gives.
  int32_t GetDropNum(int32_t ID) const;
  /// The player has every character that it could bring.
  bool HaveAllLineupCharacter() const;

 private:
  void ReadSheet();

  int32_t f_gachaID;
  std::vector<LineupInfo> f_lineupInfoList;
  std::array<float, static_cast<size_t>(Define::Category::Num)> f_probabilities{};
};

}  // namespace Orvane
