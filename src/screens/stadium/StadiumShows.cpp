// What has happened since the player was last at the stadiums: trophies, a higher class, and stadiums that fans have opened.
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "rules/Choices.h"
#include "screens/stadium/StadiumBattle.h"
#include "screens/stadium/StadiumDialogs.h"
#include "screens/stadium/TrophyEffect.h"
#include "ui/MenuSprite.h"
#include "ui/Pager.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;

namespace {

// The trophies set out 3 ticks apart, so the last of the 15 waits 3 * 14 = 42 ticks. The spread
// applies around the start, the smaller landing distance around the goal.
constexpr int32_t TROPHY_EFFECT_NUM = 15, TROPHY_INTERVAL = 3, TROPHY_SPREAD = 120, TROPHY_LANDING = 20;
/// Ticks before a stadium opens.
constexpr int32_t TIME_UNLOCK = 15;
constexpr const char* ANIMATION_UNLOCK = "animation_unlocked";

// The entry is dereferenced at once, so the player must have one under this ID before the header
// is set.
const TrophyEntity& Trophy() { return *Work().serverSaveData->trophyDictionary[TrophyEntity::STADIUM_COMMON_ID]; }

}  // namespace

// Besides filling the strip, this settles f_classUp. It has to run before ShowNext, which resets
// oldTrophyNumber to -1; after that the check at the end could not succeed.
void StadiumBattle::SetHeader() {
  MenuSprite& header = *GetMenuSprites(GROUP_SELECT)[SPRITE_HEADER];
  header.SetText(FormatText("{0:N0}", WorkArea::GetTotalFanNum()), {"text_value", "fan"});
  const TrophyEntity& trophy = Trophy();
  // A threatening fall takes precedence over a possible rise. With neither, the key stays empty
  // and the balloon is hidden.
  const std::string_view guide = trophy.CheckNextClassDown() ? "STADIUM_CLASS_DOWN"
                                 : trophy.CheckNextClassUp() ? "STADIUM_CLASS_UP"
                                                             : "";
  header.SetShown(!guide.empty(), "guide_balloon");
  header.SetText(Data::GetText(guide, true), {"text_message", "guide_balloon"});
  SetPicture(header, IconOf(Define::ITEM_ID_STADIUM_TROPHY), {"texture_item", "trophy"});
  header.SetText(engine::ToText(trophy.num.value()), {"text_value", "trophy"});
  if (const ClassInfo* info = Data::GetClassInfoByNumTrophy(trophy.num)) {
    header.SetText(info->text, {"text_class", "trophy"});
    header.SetImage(info->textureName, {"icon_class", "trophy"});
  }
  const int32_t most = Work().serverSaveData->teamRecord->maxTrophies;
  // A rise is celebrated only when the present number is also the record, and both the class and
  // the record lie above what was remembered. With a record of 900 in class 3, reaching 1000 in
  // class 4 counts. Falling and climbing back to 900 does not, since the record has not grown.
  f_classUp = Choices().oldTrophyNumber >= 0 && trophy.num == most && Choices().oldTrophyRank < trophy.GetClassNumber() &&
              Choices().oldTrophyHighScore < most;
}

// Takes one step of the sequence per call: trophies, then the class, then stadiums, then the
// welcome. Number and flag are cleared as they are read, so the next call passes on to the
// following step instead of repeating this one.
void StadiumBattle::ShowNext() {
  const int32_t before = std::exchange(Choices().oldTrophyNumber, -1);
  // Only a gain lets trophies fly. After a loss or an unchanged number the sequence goes straight
  // on.
  if (before >= 0 && before < Trophy().num) return ShowTrophies();
  const ClassInfo* reached = std::exchange(f_classUp, false) ? Data::GetClassInfoByNumTrophy(Trophy().num) : nullptr;
  if (reached != nullptr) {
    const std::string text = FormatText(Data::GetText("RANKING_BATTLE_TROPHY_ACHIEVEMENT", true), reached->text);
    CreateChildMenu(AddTask(MakeTask<TrophyDIalog>(text, reached->textureName)), CHILD_MENU_TROPHY);
    return;
  }
  f_listing.unlockStageIDs.empty() ? Welcome() : SetPhase(PHASE_UNLOCK_EFFECT);
}

// Trophies fly from the stadium to the strip above

void StadiumBattle::ShowTrophies() {
  SetPhase(PHASE_TROPHY);
  const MenuSprites sprites = GetMenuSprites(GROUP_SELECT);
  const engine::Vector3 from = sprites[SPRITE_BACKGROUND]->GetGameObject("bg")->position();
  const engine::Vector3 to = sprites[SPRITE_HEADER]->GetGameObject({"null_effect", "trophy"})->position();
  const int32_t classNumber = Trophy().GetClassNumber();
  // Starts at the full number and is corrected below for each effect that is not accepted.
  f_trophyCount = TROPHY_EFFECT_NUM;
  for (int32_t i = 0; i < TROPHY_EFFECT_NUM; ++i) {
    const auto near = [](const engine::Vector3& place, int32_t distance) {
      // Shifts x and y separately, each by at most the given distance, so the places fill a square
      // around the centre.
      const int32_t x = Random::NextInt(2 * distance, 0) - distance, y = Random::NextInt(2 * distance, 0) - distance;
      return place + engine::Vector3{static_cast<float>(x), static_cast<float>(y), 0};
    };
    const engine::Vector3 start = near(from, TROPHY_SPREAD), end = near(to, TROPHY_LANDING);
    // Trophies that start right of the centre bow to one side, the others to the other. Only every
    // third one sounds: i = 0, 3, 6, 9 and 12.
    const TrophyEffect::Flight flight{.from = start, .to = end, .direction = start.x > from.x,
                                      .waitTime = TROPHY_INTERVAL * i, .renderLayer = Define::RENDER_LAYER_DIALOG, .seON = i % 3 == 0};
    const auto effect =
        MakeTask<TrophyEffect>(classNumber, flight, TrophyEffect::CallbackMethodExit::Weak(this, [this] { OnTrophyArrived(); }));
    // An effect that was not accepted will never report its arrival. Were it still counted, the
    // number could not reach zero and the sequence would stop here.
    if (Work().effect->Entry(effect) == nullptr) --f_trophyCount;
  }
  // With no effect accepted at all, no arrival will come to move the sequence on.
  if (f_trophyCount == 0) ShowNext();
}

// Runs once for each effect, after its burst has faded; the last one moves the sequence on.
void StadiumBattle::OnTrophyArrived() {
  if (--f_trophyCount == 0) ShowNext();
}

// Stadiums open, one after the other

void StadiumBattle::UnlockEffect() {
  const auto& stadiums = f_listing.infoList;
  // The first tick only looks up the stadium and turns to its page. The index is kept for the
  // later ticks of the phase.
  if (GetPhaseTime() == 0) {
    // The waiting ID must be in infoList, and f_items must be in the same order, because the index
    // found here picks both the info and the sprite.
    const auto opened =
        std::ranges::find(stadiums, f_listing.unlockStageIDs.front(), [](const auto& info) { return info.multiStageInfo->ID; });
    f_unlockTargetIndex = static_cast<int32_t>(opened - stadiums.begin());
    return f_pager->SetCurrentPage(f_unlockTargetIndex);
  }
  const StadiumProgress::Info& info = stadiums[static_cast<size_t>(f_unlockTargetIndex)];
  MenuSprite& item = *f_items[static_cast<size_t>(f_unlockTargetIndex)];
  if (GetPhaseTime() < TIME_UNLOCK) return;
  // Exactly one tick starts sound and animation and records the opening, so nothing happens twice
  // while the animation runs.
  if (GetPhaseTime() == TIME_UNLOCK) {
    SOUND::SE().PLAY(Define::SE::AreaOpenFigure);
    StadiumProgress::Unlock(info);
    return item.PlayAnimation(ANIMATION_UNLOCK);
  }
  if (item.IsAnimatingByName(ANIMATION_UNLOCK)) return;
  // The lock is redrawn only after the animation has ended.
  SetLock(item, info);
  f_listing.unlockStageIDs.erase(f_listing.unlockStageIDs.begin());
  // The phase is entered again from within itself. Its time has to begin at 0 once more, because
  // the next ID is looked up only on that tick.
  if (!f_listing.unlockStageIDs.empty()) return SetPhase(PHASE_UNLOCK_EFFECT, true);
  UpdateRecommendMark();
  Welcome();
  if (Work().network == nullptr) return;
  // Saved once, after the last stadium, and not for each one.
  SavePlayerData({});
}

}  // namespace Orvane
