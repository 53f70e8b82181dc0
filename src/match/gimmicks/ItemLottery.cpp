/*
 * Measures how wide each registered item is and puts items into cells drawn from the lottery.
 * LoadItem must come first, then Setup once IsLoading is false, because a draw relies on the
 * measured radii in f_lottery.
 */
#include "match/gimmicks/ItemLottery.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"

#include <algorithm>

namespace Orvane {

void ItemLottery::LoadItem(int32_t gimmickID) {
  // The zero entry registers the kind: Setup walks these keys and raises each radius to the widest
  // shape it finds.
  f_lottery.radii[gimmickID] = 0;
  resourceLoader()->LoadRsPrefab(GimmickObject::GetModelFileName(gimmickID), this);
}

bool ItemLottery::IsLoading() const { return resourceLoader()->IsLoading(this); }

/// Items are as wide as the widest outline in their model.
void ItemLottery::Setup() {
  for (auto& [ID, radius] : f_lottery.radii) {
    Model* model = graphic()->AddModel(this);
    model->SetData(GimmickObject::GetModelFileName(ID));
    for (const ZqCollisionShape* shape : model->GetGameObject()->GetComponentsInChildren<ZqCollisionShape>()) {
      radius = std::max(radius, shape->ToShape().radius);
    }
    graphic()->RemoveModel(model);
  }
}

void ItemLottery::UpdateLottery() { f_lottery.Update(Match()); }

int32_t ItemLottery::Enter(int32_t gimmickID) {
  const int32_t cell = f_lottery.Draw(Match(), gimmickID);
  if (cell != -1) Playing().gimmick->Entry(gimmickID, cell);
  return cell;
}

void ItemLottery::ResetItemGimmickPosition(GimmickObject& itemGimmick) {
  // Refreshed before the draw, which Enter leaves to its caller. Without room the item stays where
  // it is.
  UpdateLottery();
  const int32_t cell = f_lottery.Draw(Match(), itemGimmick.GetID());
  if (cell == -1) return;
  itemGimmick.SetPosition(Grid::ToPosition(cell));
  itemGimmick.state().gridNo = cell;
}

}  // namespace Orvane
