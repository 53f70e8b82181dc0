#pragma once

#include "player/KizunaPartners.h"
#include "ui/Dialog.h"

namespace Orvane {

class FigureThumbnail;

/// One partner of a character: where to get him, and what each of his ranks does for the character.
class KizunaDetail final : public Dialog {
 public:
  KizunaDetail(KizunaPartner partner, bool canGetInGacha);

  // Where a character can be got, besides draws.
  static bool CanGetInTrekkal(const CharacterInfo& character);
  /// Shops count with the goods that are loaded.
  static bool CanGetInOther(const CharacterInfo& character);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnClosed(int32_t groupNo) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;

 private:
  void ShowPartner();
  void ShowRoutes();

  const KizunaPartner f_partner;
  const bool f_canGetInGacha;
  /// Those that do something.
  std::vector<int32_t> f_ranks;
  bool f_loadingShops = false;
  engine::Ref<FigureThumbnail> f_figure;
};

}  // namespace Orvane
