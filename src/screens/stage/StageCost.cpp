#include "screens/stage/StageCost.h"

#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "screens/home/Header.h"
#include "ui/Footer.h"

namespace Orvane {

bool ShowStageCost(PointConsumptionEffect::CallbackMethodExit ended) {
  if (Work().gameInfo->cost < 1 || Work().effect == nullptr) return false;
  Header& header = *Work().header;
  header.Update();
  const bool points = Work().gameInfo->stageInfo()->costType == Define::CostType::Point;
  using PointType = PointConsumptionEffect::PointType;
  return Work().effect->Entry(MakeTask<PointConsumptionEffect>(
             points ? PointType::Money : PointType::Stamina, points ? header.GetPositionOfMoneyIcon() : header.GetPositionOfStaminaIcon(),
             Work().footer->GetPositionOfPlayButtonIcon(), Define::RENDER_LAYER_FRONT_SUBSCREEN, std::move(ended))) != nullptr;
}

}  // namespace Orvane
