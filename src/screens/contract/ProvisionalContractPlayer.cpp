/*
 * Runs one announcement as a task: first a story, then a scene with the character if the type has
 * one, then the callback. OnAwake picks the script, and ShowCharacter follows either at once or
 * when the story ends. OnUpdate waits until ShowCharacter has run and its scene has exited.
 */
#include "screens/contract/ProvisionalContractPlayer.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "screens/contract/ProvisionalContract.h"
#include "screens/diorama/Diorama.h"
#include "script/story/StoryPlayer.h"
#include "ui/Screens.h"

namespace Orvane {

/// Each tip is told once, and the last of ten again and again.
int32_t ProvisionalContractPlayer::ChooseScript() const {
  using ScriptType = ProvisionalContractInfo::ScriptType;
  switch (f_type) {
    case Type::None: return -1;
    case Type::ProvisionalContract: return f_info.scriptIDs[ScriptType::ProvisionalContract];
    case Type::Get: return f_info.scriptIDs[ScriptType::Contract];
    case Type::Forfeit: return f_info.scriptIDs[ScriptType::Forfeit];
    case Type::Tips: break;
  }
  constexpr int32_t LAST = ProvisionalContractInfo::GetNumScriptCommon() - 1;
  // Stops at the first tip that is not in the dictionary: with tips 0 to 2 told it returns tip 3.
  // LAST itself is not looked up, which keeps the index in range.
  int32_t tip = 0;
  while (tip < LAST && Work().serverSaveData->notificationScriptDictionary.Contains(f_info.GetScriptCommonID(tip))) ++tip;
  return f_info.GetScriptCommonID(tip);
}

void ProvisionalContractPlayer::OnAwake() {
  Task::OnAwake();
  SetName("ProvisionalContractPlayer");
  f_scriptID = ChooseScript();
  // An ID of 0 or below means that there is no story to play.
  if (f_scriptID < 1) return ShowCharacter();
  Screens().storyPlayer = AddTask(MakeTask<StoryPlayer>(std::deque{f_scriptID}, StoryPlayer::CallbackMethodPlayEnded::Once(this, [this] {
    // The shared pointer is emptied before the player exits, so nobody finds a player that is
    // leaving.
    if (StoryPlayer* player = std::exchange(Screens().storyPlayer, nullptr)) player->Exit();
    ShowCharacter();
  })));
}

void ProvisionalContractPlayer::ShowCharacter() {
  const CharacterInfo* character = Data::GetCharacterInfo(f_info.characterID);
  if (f_type == Type::Forfeit && Screens().diorama) Screens().diorama->ChangeFigure();
  if (f_type == Type::ProvisionalContract) f_effect = MakeTask<ProvisionalContractDemo>(f_info.characterID);
  if (f_type == Type::Get && character != nullptr)
    f_effect = MakeTask<CharacterGetDemo>(f_info.characterID, static_cast<Define::Rarity>(character->rarity), false);
  if (f_effect != nullptr) AddTask(f_effect);
  // Set even when no scene was made, or OnUpdate would wait forever.
  f_told = true;
}

void ProvisionalContractPlayer::OnUpdate() {
  Task::OnUpdate();
  if (!f_told || (f_effect != nullptr && !f_effect->IsExited())) return;
  // The callback is taken out of the field before it runs, so it cannot be called twice.
  std::exchange(f_callbackExited, {})(f_scriptID);
  Exit();
}

}  // namespace Orvane
