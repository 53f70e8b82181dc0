/*
 * Loads the figures of both teams and writes talk IDs and speaker names into the places for power
 * and team name, finding each speaker through the row of the talk.
 */
#include "devtools/DebugMatchTalk.h"

#include "engine/Numbers.h"
#include "figures/CharacterFigure.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Texts.h"

namespace Orvane {

namespace {

std::string SpeakerName(int32_t characterID) {
  CharacterInfo* speaker = Data::GetCharacterInfo(characterID);
  // An unknown character leaves the name empty between the tags.
  return "<size=20>" + (speaker != nullptr ? speaker->formalName() : std::string()) + "</size>";
}

std::string CommonSpeakerName(int32_t talkID) {
  const CommonMatchTalkInfo* talk = Data::GetCommonMatchTalkInfo(talkID);
  return SpeakerName(talk != nullptr ? talk->characterId : -1);
}

}  // namespace

void DebugMatchTalk::CreateFigure() {
  MatchTalkFigure& figure = LoadFigures({f_leftTeamFigureList, f_rightTeamFigureList}, false);
  // The list must not be empty. With one ID, front and back are the same; with {12, 34} the right
  // captain says 12 and the left one 34.
  const int32_t right = f_talkIDs.front(), left = f_talkIDs.back();
  figure.SetTeamPowerText(engine::ToText(left), engine::ToText(right));
  if (f_talkIDs.size() > 1) return figure.SetTeamName(CommonSpeakerName(left), CommonSpeakerName(right));
  const SpecialMatchTalkInfo* talk = Data::GetSpecialMatchTalkInfo(left);
  if (talk != nullptr) figure.SetTeamName(SpeakerName(talk->characterBid), SpeakerName(talk->characterAid));
}

}  // namespace Orvane
