#pragma once

#include "screens/growth/GrowthValues.h"
#include "screens/growth/StrengtheningMode.h"

namespace Orvane {

/// A character's skills are released one after the other, each from a rank on and for an item.
class SkillMode final : public StrengtheningMode {
 public:
  explicit SkillMode(CharacterStrengthening& screen);

  void OnLoad() override;
  void Refresh() override;
  void Reset() override {}
  void OnScrolling(MenuSprite& row, int32_t index) override;
  void OnRowButton(int32_t index, std::string_view buttonName) override;

 private:
  void Choose(size_t index);
  void Release(size_t index);

  CharacterSkills f_skills;
};

}  // namespace Orvane
