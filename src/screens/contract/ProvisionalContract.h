#pragma once

#include "screens/character/CharacterGetDemo.h"
#include "screens/character/DetailVoices.h"

#include <vector>

namespace Orvane {

struct MissionInfo;
struct ProvisionalContractInfo;

/// A character who plays on trial, until when, and what has to be done so that the player keeps it.
class ProvisionalContract final : public SubScreen {
 public:
  explicit ProvisionalContract(int32_t characterID);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  static constexpr int32_t SCROLL_MAX = 6;

  void ShowCharacter(MenuSprite& sprite);
  /// Whom or what a mission is about.
  void ShowPicture(MenuSprite& row, const MissionInfo& mission);

  const CharacterInfo& f_character;
  const ProvisionalContractInfo& f_info;
  std::vector<MissionInfo*> f_missions;
  DetailVoices f_voices;
};

/// Somebody plays on trial from now on, until a day. It closes by itself.
class ProvisionalContractDemo final : public CharacterDemo {
 public:
  explicit ProvisionalContractDemo(int32_t characterID);

  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;

 private:
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
