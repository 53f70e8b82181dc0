/*
 * Brings the header up to date and sends the cost of the match flying to the button "Play", with
 * the look and the starting point chosen by the stage's cost type.
 */
#include "screens/stage/StageCost.h"

#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Stages.h"
#include "rules/GameInfo.h"
#include "screens/home/Header.h"
#include "ui/Footer.h"

namespace Orvane {

bool ShowStageCost(PointConsumptionEffect::CallbackMethodExit ended, std::optional<engine::Vector3> from) {
  // The amount tested is that of `gameInfo`, which the training ground sets for itself. Returning
  // here drops `ended` unused, so the caller has to go on by itself.
  if (Work().gameInfo->cost < 1 || Work().effect == nullptr) return false;
  Header& header = *Work().header;
  header.Update();
  using Define::CostType;
  using PointType = PointConsumptionEffect::PointType;
  const CostType costType = Work().gameInfo->stageInfo()->costType;
  // A cost type that is neither of the two named counts as stamina.
  const PointType type = costType == CostType::Point                   ? PointType::Money
                         : costType == CostType::TrainingGroundStamina ? PointType::TrainingGroundCost
                                                                       : PointType::Stamina;
  // Training ground tickets start at the stamina icon as well, unless the caller gives a place.
  if (!from) from = type == PointType::Money ? header.GetPositionOfMoneyIcon() : header.GetPositionOfStaminaIcon();
  const auto cost = MakeTask<PointConsumptionEffect>(type, *from, Work().footer->GetPositionOfPlayButtonIcon(),
                                                     Define::RENDER_LAYER_FRONT_SUBSCREEN, std::move(ended));
  // The purse is heard as it empties; these tickets are not in it.
  if (type == PointType::TrainingGroundCost) cost->SetStartSound(Define::SE::PointConsume);
  return Work().effect->Entry(cost) != nullptr;
}

}  // namespace Orvane
