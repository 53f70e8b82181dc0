/*
 * Counts a shown number towards its target in equal steps. Add fixes the target and the step and
 * starts the sound and the effects; each Update then moves one step and writes the text. Without a
 * menu sprite the counting goes on unseen.
 */
#include "ui/UpDownValue.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "ui/MenuSprite.h"

namespace Orvane {

UpDownValue::UpDownValue(int32_t initValue, MenuSprite* menuSprite, std::string_view textAreaName, std::string_view partsName,
                         Define::SE upSound, Define::SE downSound, bool signShown, std::string_view preposition)
    : displayValue(initValue), currentValue(initValue), upSound(upSound), downSound(downSound), menuSprite(menuSprite),
      textAreaName(textAreaName), partsName(partsName), preposition(preposition), signShown(signShown) {
  // Read once at rest, so an Add during a running pop still returns to the true size.
  if (menuSprite != nullptr) scale = menuSprite->GetScale({textAreaName, partsName});
}

void UpDownValue::Add(int32_t n, int32_t value) {
  if (n == 0) return;
  // A count that is still running jumps to its old target first.
  displayValue = std::exchange(currentValue, value);
  adding = true;
  // 100 gives steps of 3 and arrives in the 34th update; 20 would give 0, so it takes steps of 1.
  // The sign of `n` must match the direction to `value`, or Update moves nothing.
  const int32_t step = n / TIME_ADD;
  addValue = step != 0 ? step : n < 0 ? -1 : 1;
  // Numbers that change together are heard once.
  if (const Define::SE sound = n < 0 ? downSound : upSound; !SOUND::SE().IS_PLAYING(sound)) SOUND::SE().PLAY(sound);
  if (!menuSprite) return;
  const PartAddress text(textAreaName, partsName);
  const MoveTiming timing{TIME_ADD, Interpolation::Mode::Sub};
  menuSprite->SetScale({scale.x * SCALE, scale.y * SCALE, scale.z}, text);
  menuSprite->MoveScale(scale, timing, text);
  menuSprite->SetColor(n < 0 ? Color(255, 0, 0) : Color(255, 255, 0), text);
  menuSprite->MoveColor(Color::white(), timing, text);
}

void UpDownValue::Update(bool forced) {
  if (!adding && !forced) return;
  // In 64 bits, a step past the int32_t range cannot overflow before it is held at the target.
  const int64_t next = int64_t{displayValue} + addValue;
  if (displayValue == currentValue) adding = false;
  else if (addValue < 0 && currentValue < displayValue)
    displayValue = static_cast<int32_t>(std::max<int64_t>(next, currentValue));
  else if (addValue > 0 && currentValue > displayValue)
    displayValue = static_cast<int32_t>(std::min<int64_t>(next, currentValue));
  const char* sign = !signShown || displayValue == 0 ? "" : displayValue > 0 ? "+" : "-";
  const std::string text = engine::FormatText("{0}{1}{2:N0}", preposition, sign, Mathf::Abs(int64_t{displayValue}));
  if (menuSprite) menuSprite->SetText(text, {textAreaName, partsName});
}

}  // namespace Orvane
