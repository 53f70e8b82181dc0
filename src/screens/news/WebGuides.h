#pragma once

#include "ui/WebViewMenu.h"

namespace Orvane {

/// A page of the game's site, with links to others. Pages go by their place in the table of templates.
class WebGuide : public WebViewMenu {
 public:
  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;

 protected:
  /// `otherwise` is shown when there is no such page.
  WebGuide(std::string_view name, std::string_view titleID, int32_t contentID, int32_t otherwise = -1);

 private:
  const std::string_view f_name, f_titleID;
};

class Help final : public WebGuide {
 public:
  enum class ContentID : int32_t { Top };
  explicit Help(ContentID contentID = ContentID::Top);
};

class Comic final : public WebGuide {
 public:
  enum class ContentID : int32_t { Top = 37 };
  explicit Comic(ContentID contentID = ContentID::Top);
};

/// How to play: a page for each screen.
class PlayGuide final : public WebGuide {
 public:
  enum class ContentID : int32_t {
    None = -1, Top = 4, Ranking_IketeruCaptain = 5, Ranking_Oden = 5, TeamStory, Mission, Mail, Profile, Record, Belonging, Config, LoginBonus,
    ChanceGame, Diorama, Shop, Gacha, Friend, StoryMap, TeamTop, TeamFormationEdit, TeamCharacterTraining, TeamFigureDetail, TeamStrengthen,
    TeamSkill, TeamSpecialMove, TeamLimitBreak, TeamRankUp, TeamKizuna, TeamEquipment, TeamPowerUpBoard, Stadium, TrainingGround,
    CharacterBook, TimeAttack, StrongEnemy, KizunaVoice = 40, FriendInvitation
  };
  explicit PlayGuide(ContentID contentID = ContentID::Top);
};

}  // namespace Orvane
