/*
 * Turns sheet rows into field, ball and gimmick records, scaling numbers and inheriting from base
 * rows, then links fields to their place, ball and shadows.
 */
#include "masterdata/Fields.h"

#include "masterdata/Data.h"

namespace Orvane {

void PlaceInfo::SetData(Rows& row) {
  row.Read(this);
  fileID = ID;
}

void BallInfo::SetData(Rows& row) {
  row.Read(this);
  // The sheet holds whole numbers: a RADIUS of 35 becomes 0.35. WEIGHT is not scaled.
  const auto hundredths = [&](SheetEx::ColumnInfo column) { return static_cast<float>(row.Integer(column)) / 100; };
  radius = hundredths("RADIUS");
  weight = static_cast<float>(row.Integer("WEIGHT"));
  dynamicFriction = hundredths("FRICTION");
  restitution = hundredths("RESTITUTION");
}

void FieldInfo::SetData(Rows& row) {
  row.Read(this);
  // Keeps the last seven digits: 20000123 gives 123.
  fileID = ID % 10000000;
}

void FieldInfo::SetReference(const RecordList<FieldInfo>& list) {
  for (FieldInfo* field : list) {
    field->placeInfo = Data::GetPlaceInfo(field->placeID);
    field->ballInfo = Data::GetBallInfo(field->ballID);
    std::ranges::transform(field->fieldShadowIDs, field->fieldShadowInfos.begin(), Data::GetFieldShadowInfo);
  }
}

void BallSpeedDownInfo::Create(RecordList<BallSpeedDownInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::BallSpeedDownInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<BallSpeedDownInfo>();
    row.Read(record);
    list.push_back(record);
  });
  // Stable, so rows of equal power keep their sheet order.
  std::ranges::stable_sort(list, std::greater(), &BallSpeedDownInfo::catchPower);
}

void GimmickInfo::Create(RecordList<GimmickInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::GimmickInfo), Columns(), [&](Rows& row) {
    auto* gimmick = MakeRecord<GimmickInfo>();
    const int32_t baseID = row.Integer("BASE_ID");
    // Searches only rows read so far, so a base must stand above its heirs. With -1 or an unknown
    // base, the row is read in full.
    if (const GimmickInfo* base = baseID == -1 ? nullptr : records::Find(list, baseID)) {
      *gimmick = *base;
      row.ReadFilled(gimmick);
    } else {
      row.Read(gimmick);
    }
    list.push_back(gimmick);
  });
}

}  // namespace Orvane
