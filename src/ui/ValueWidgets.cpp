/*
 * Shows values through scene objects: a number as a row of digit images, and shares as filled
 * images turned around a centre. For numbers, Init measures the layout once, and whatever changes
 * the number later ends in UpdateNumber, which picks images and places digits, commas and marks.
 * HandleLate feeds it from a tween or a drum roll. For charts, a change of the elements or their
 * volumes ends in UpdateChart, which works out all shares anew.
 */
#include "ui/ValueWidgets.h"

#include "engine/Enum.h"
#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "graphics/Sprite.h"
#include "ui/BaseMenuSprite.h"
#include "ui/DisplayWidgets.h"

namespace Orvane {

using engine::SceneObject;

std::span<const engine::EnumName> NamesOf(AlignmentType) {
  static constexpr engine::EnumName NAMES[] = {{"None", -1}, {"Left", 0}, {"Center", 1}, {"Right", 2}};
  return NAMES;
}
std::span<const engine::EnumName> NamesOf(UINumber::Mark::Location) {
  // Static, because the returned span only points at the table. The numbers follow the order of
  // the enumerators.
  static constexpr engine::EnumName NAMES[] = {{"Fixed", 0}, {"LeftDigit", 1}, {"RightDigit", 2}};
  return NAMES;
}
std::span<const engine::Field> UINumber::Mark::Fields() {
  static const engine::Field FIELDS[] = {FIELD(Mark, gameObject), FIELD(Mark, offsetPosition), FIELD(Mark, location)};
  return FIELDS;
}

DEFINE_CLASS(UINumber, Component, "UINumber", FIELD(UINumber, alignmentType), FIELD(UINumber, zeroPadding),
             FIELD(UINumber, numberImageName), FIELD(UINumber, numberObjects), FIELD(UINumber, showCommas),
             FIELD(UINumber, commaObjects), FIELD(UINumber, marks))
DEFINE_CLASS(UIPieChart, Component, "UIPieChart", FIELD(UIPieChart, baseChartElementImage))

// Numbers

namespace {
/// More do not fit into 64 bits.
constexpr int32_t DIGITS_MAX = 18;

void PlaceAt(SceneObject& object, float x) { object.SetLocalPosition({x, object.localPosition().y, object.localPosition().z}); }
}  // namespace

template <class Owner>
void UINumber::InitFor(Owner* owner) {
  // Set before Init, which ends in UpdateNumber and needs it there.
  f_setImage = nullptr;
  if (owner != nullptr)
    f_setImage =
        decltype(f_setImage)::Weak(owner, [owner](uint32_t image, int32_t id) { owner->SetImageToGameObject(image, id); });
  Init();
}

void UINumber::Init() {
  // The index of a digit is its decimal place, so empty entries must go before anything is
  // measured.
  std::erase_if(numberObjects, [](const auto& object) { return !object; });
  f_drumRollTime = f_drumRollDelayTime = 0;
  f_numberOffsets.clear();
  f_commaOffsets.clear();
  if (!numberObjects.empty()) {
    // Positions are read as they stand now, before UpdateNumber moves them. Ones at x 40, tens at
    // 20 and hundreds at 0 give the offsets 0, 20 and 40.
    f_leftPoint = numberObjects.back()->localPosition().x;
    f_rightPoint = numberObjects.front()->localPosition().x;
    for (const auto& digit : numberObjects) f_numberOffsets.push_back(f_rightPoint - digit->localPosition().x);
    // A missing comma keeps its entry, so the offsets stay in step with commaObjects.
    for (const auto& comma : commaObjects) f_commaOffsets.push_back(comma ? f_rightPoint - comma->localPosition().x : 0);
    f_volumeMax = 1;
    // Three digits give 1000, less one 999.
    for (int32_t i = 0; i < std::min<int32_t>(static_cast<int32_t>(numberObjects.size()), DIGITS_MAX); i++) f_volumeMax *= 10;
    f_volumeMax--;
  }
  const bool marked = numberImageName.find('@') != std::string::npos;
  for (size_t digit = 0; digit < f_numberImageNameHashCodes.size(); digit++) {
    const std::string text = engine::ToText(digit);
    // Hashed once here, so drawing a digit builds no text.
    f_numberImageNameHashCodes[digit] =
        HashCode::Make(marked ? engine::Replace(numberImageName, "@", text) : numberImageName + text);
  }
  UpdateNumber();
}

bool UINumber::IsError() const {
  return numberImageName.empty() || std::ranges::any_of(numberObjects, [](SceneObject* digit) {
    const auto* images = digit != nullptr ? digit->GetComponent<SpriteInfo>() : nullptr;
    return images != nullptr && !images->spriteCollection;
  });
}

void UINumber::SetVolume(int64_t volume, bool updated) {
  // Init must come first: until it has counted digits, the upper limit is 0.
  f_volume = std::clamp<int64_t>(volume, 0, f_volumeMax);
  if (updated) UpdateNumber();
}
void UINumber::SetAlignmentType(AlignmentType type, bool updated) {
  alignmentType = type;
  if (updated) UpdateNumber();
}
void UINumber::SetZeroPadding(bool padding, bool updated) {
  zeroPadding = padding;
  if (updated) UpdateNumber();
}

void UINumber::MoveVolume(int64_t volume, const MoveTiming& timing) {
  // The tween only runs from 0 to 1; HandleLate works out the number from that in double. If no
  // move starts, the number is set at once.
  if (!f_volumeTween.Move({}, {1, 0, 0}, timing)) return SetVolume(volume);
  f_startMoveVolume = f_volume;
  f_endMoveVolume = volume;
}

void UINumber::PlayDrumRoll(int32_t digits, int32_t delayTime) {
  f_playingDrumRoll = true;
  // Counted once now; a later change of the number does not alter the width of the roll.
  f_drumRollDigits = digits == -1 ? Mathf::GetDigitNumber(f_volume) : digits;
  f_drumRollDelayTime = delayTime;
  f_drumRollTime = 0;
}
void UINumber::StopDrumRoll() {
  f_playingDrumRoll = false;
  f_drumRollTime = f_drumRollDelayTime = 0;
}

void UINumber::HandleLate() {
  if (f_paused) return;
  if (!f_playingDrumRoll) {
    // Reached only without a drum roll, so a move waits while one plays.
    if (!f_volumeTween.Update()) return;
    const double start = static_cast<double>(f_startMoveVolume), end = static_cast<double>(f_endMoveVolume);
    return SetVolume(engine::Wrap::To<int64_t>(start + (end - start) * static_cast<double>(f_volumeTween.GetProgress().x)));
  }
  // With a delay of 2, two frames pass and the third shows digits.
  if (f_drumRollTime++ < f_drumRollDelayTime) return;
  int64_t shown = 0, place = 1;
  // With a random number from 0 up, a place gets 1 to 8 and never 0, so the roll keeps its full
  // width. 4, 1 and 7 give 714.
  for (int32_t i = 0; i < std::min(f_drumRollDigits, DIGITS_MAX); i++, place *= 10)
    shown += (Random::NextInt(std::numeric_limits<int32_t>::max(), 0) % 8 + 1) * place;
  // SetVolume draws by way of f_volume, so the real number is put back afterwards.
  const int64_t volume = f_volume;
  SetVolume(shown);
  f_volume = volume;
}

void UINumber::UpdateNumber() {
  if (f_numberOffsets.empty()) return;
  // The index of the highest digit shown: 42 gives 1, or 2 with zero padding on three digits.
  const size_t last = zeroPadding ? f_numberOffsets.size() - 1 : static_cast<size_t>(Mathf::GetDigitNumber(f_volume)) - 1;
  // Where the ones stand. With digits at 0, 20 and 40, the number 42 has its ones at 40 for Right,
  // 20 for Left and 30 for Center, whose tens at 10 leave the middle at 20.
  float anchor = 0;
  switch (alignmentType) {
    case AlignmentType::Right: anchor = f_rightPoint; break;
    case AlignmentType::Center: anchor = f_leftPoint + (f_rightPoint - f_leftPoint) * 0.5f + f_numberOffsets[last] * 0.5f; break;
    case AlignmentType::Left: anchor = f_leftPoint + f_numberOffsets[last]; break;
    default: break;
  }
  int64_t rest = f_volume;
  // The division belongs to the loop header, so a missing object still uses up its place.
  for (size_t i = 0; i < f_numberOffsets.size(); i++, rest /= 10) {
    SceneObject* digit = numberObjects[i];
    if (digit == nullptr) continue;
    digit->SetActive(i <= last);
    if (i > last) continue;
    f_setImage(f_numberImageNameHashCodes[static_cast<size_t>(rest % 10)], digit->instanceID());
    PlaceAt(*digit, anchor - f_numberOffsets[i]);
  }
  for (size_t i = 0; i < f_commaOffsets.size(); i++) {
    SceneObject* comma = commaObjects[i];
    if (comma == nullptr) continue;
    // Six digits have last 5 and one comma, seven have last 6 and two.
    comma->SetActive(showCommas && i < last / 3);
    if (comma->activeSelf()) PlaceAt(*comma, anchor - f_commaOffsets[i]);
  }
  // Comes after the digits, because marks follow their new positions.
  for (const Mark& mark : marks) {
    if (!mark.gameObject || mark.location == Mark::Location::Fixed) continue;
    const SceneObject* digit = numberObjects[mark.location == Mark::Location::LeftDigit ? last : 0];
    if (digit != nullptr) mark.gameObject->SetLocalPosition(digit->localPosition() + mark.offsetPosition);
  }
}

// Pie charts

int32_t UIPieChart::AddElement(float volume, const Color& color) {
  if (!baseChartElementImage) return -1;
  SceneObject* element = scene().Clone(*baseChartElementImage->sceneObject(), sceneObject());
  element->SetName("chart_element");
  element->SetLocalPosition({});
  element->SetLocalScale(engine::Vector3::One());
  auto* image = element->GetComponent<UIImage>();
  image->SetColor(color.ToEngineColor());
  // The copied image is switched off by UpdateChart, and its copy would be too.
  image->SetEnabled(true);
  f_chartElementInfos.push_back({image, volume});
  UpdateChart();
  return GetNumOfElements() - 1;
}

const UIPieChart::ChartElementInfo* UIPieChart::Find(int32_t index) const {
  // Points into the vector, so it must not be kept across an add or a remove. -1, as from
  // RemoveLastElement on an empty chart, finds nothing.
  return index >= 0 && index < GetNumOfElements() ? &f_chartElementInfos[static_cast<size_t>(index)] : nullptr;
}

void UIPieChart::RemoveElement(int32_t index) {
  const ChartElementInfo* element = Find(index);
  if (element == nullptr) return;
  if (element->uiImage) scene().DestroyNow(element->uiImage->sceneObject());
  // Later elements move down: after removing 0, the former 2 is 1, and indexes kept elsewhere must
  // follow.
  f_chartElementInfos.erase(f_chartElementInfos.begin() + index);
  UpdateChart();
}
void UIPieChart::ClearElements() {
  while (!f_chartElementInfos.empty()) RemoveLastElement();
}

void UIPieChart::SetElementColor(int32_t index, const Color& color) {
  const ChartElementInfo* element = Find(index);
  if (element != nullptr && element->uiImage) element->uiImage->SetColor(color.ToEngineColor());
}
Color UIPieChart::GetElementColor(int32_t index) const {
  const ChartElementInfo* element = Find(index);
  return element != nullptr && element->uiImage ? Color(element->uiImage->color()) : Color::white();
}
void UIPieChart::SetElementVolume(int32_t index, float volume) {
  if (Find(index) == nullptr) return;
  f_chartElementInfos[static_cast<size_t>(index)].volume = std::max(volume, 0.0f);
  UpdateChart();
}
float UIPieChart::GetElementVolume(int32_t index) const {
  const ChartElementInfo* element = Find(index);
  return element != nullptr ? element->volume : 0;
}

void UIPieChart::UpdateChart() {
  if (baseChartElementImage) baseChartElementImage->SetEnabled(false);
  float total = 0;
  for (const ChartElementInfo& element : f_chartElementInfos) total += element.volume;
  float drawn = 0;
  for (const ChartElementInfo& element : f_chartElementInfos) {
    // Volumes 1, 1 and 2 give shares of 0.25, 0.25 and 0.5, turned by 0, -90 and -180 degrees. A
    // total of 0 leaves all shares empty instead of dividing by it.
    const float share = total != 0 ? element.volume / total : 0;
    if (element.uiImage) {
      element.uiImage->SetFillAmount(share);
      element.uiImage->sceneObject()->SetLocalEulerAngles({0, 0, -360 * drawn});
    }
    // Counted even without an image, so the others keep their places.
    drawn += share;
  }
}

}  // namespace Orvane
