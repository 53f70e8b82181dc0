#pragma once

#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

class CharacterEntity;

/// What a character says: when he joins, and after league matches that were won, drawn and lost. Each can be seen again.
class CharacterTalk final : public SubScreen {
 public:
  explicit CharacterTalk(std::shared_ptr<CharacterEntity> characterEntity) : f_characterEntity(std::move(characterEntity)) {}

  void SetCharacter(std::shared_ptr<CharacterEntity> characterEntity);
  void SetDrawPriority(int32_t drawPriority) { f_drawPriority = drawPriority; }
  /// Nothing is seen again at the moment.
  bool IsIdle() const { return CanMenuTouch() && GetNumChildMenus() == 0; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  struct Line {
    /// How the match ended that it is about. Without, it is the first sentence of all.
    std::optional<Define::GameResult> result;
    std::string text;
  };

  void ShowLines();

  std::shared_ptr<CharacterEntity> f_characterEntity;
  std::vector<Line> f_lines;
  engine::Ref<MenuSprite> f_sprite;
  int32_t f_drawPriority = 0;
};

}  // namespace Orvane
