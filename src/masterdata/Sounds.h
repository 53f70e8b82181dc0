/*
 * Declares which voices, music and jingles the game can play and where they are found. A sound is
 * named by a cue number together with a cue sheet: voice records give one sheet for all their
 * numbers, while a sound group gives a sheet for each piece. Announcers hold texts of their own
 * and reach their voices through a pointer that is set after loading. The cue lists themselves
 * come from six sheets of the same layout, which share one record type.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// The voices of a character: cue numbers of one cue sheet, -1 for none.
struct CharacterVoiceInfo : Table<CharacterVoiceInfo> {
  TABLE(215, CharacterVoiceInfo, Common2, "character_voice_info", GetCharacterVoiceInfo(ID),
        GetCharacterVoiceInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SHEET_NAME) std::string sheetName;
  // The fields start at 0, yet it is -1 that means no voice. A record that was never read thus
  // does not look like one without voices.
  COLUMN(TITLE_CALL_VOICE_ID) int32_t titileCallVoiceID = 0;
  COLUMN(TUTORIAL_START_VOICE_ID) int32_t tutorialStartVoiceID = 0;
  COLUMN(TUTORIAL_RETRY_VOICE_ID) std::array<int32_t, 2> tutorialRetryVoiceIDs{};
  COLUMN(TUTORIAL_FINISH_VOICE_ID) std::array<int32_t, 2> tutorialFinishVoiceIDs{};
  // A move has every voice whose entry names it.
  COLUMN(SPECIAL_MOVE_ID) std::array<int32_t, 15> specialMoveIDs{};
  // Runs parallel to specialMoveIDs: entry n is a voice for the move in entry n there. If a move
  // stands in entries 2 and 5, both voices 2 and 5 belong to it, so a search must not stop at the
  // first match.
  COLUMN(SPECIAL_MOVE_VOICE_ID) std::array<int32_t, 15> specialMoveVoiceIDs{};
  COLUMN(CHARACTER_GET_VOICE_ID) int32_t characterGetVoiceID = 0;
  COLUMN(HOME_VOICE_ID) std::array<int32_t, 3> homeVoiceIDs{};
  COLUMN(GAME_SHOT_VOICE_ID) std::array<int32_t, 3> gameShotVoiceIDs{};
  COLUMN(GAME_SPECIAL_MOVE_ACTIVATE_VOICE_ID) std::array<int32_t, 3> gameSpecialMoveActivateVoiceIDs{};
  COLUMN(STORY_JOY_VOICE_ID) int32_t storyJoyVoiceID = 0;
  COLUMN(STORY_ANGER_VOICE_ID) int32_t storyAngerVoiceID = 0;
  COLUMN(STORY_SORROW_VOICE_ID) int32_t storySorrowVoiceID = 0;
  COLUMN(STORY_FUN_VOICE_ID) int32_t storyFunVoiceID = 0;
  COLUMN(STORY_SURPRISE_VOICE_ID) int32_t storySurpriseVoiceID = 0;
  COLUMN(STORY_TROUBLE_VOICE_ID) int32_t storyTroubleVoiceID = 0;
  COLUMN(STORY_REGRETS_VOICE_ID) int32_t storyRegretsVoiceID = 0;
  COLUMN(STORY_CALL_VOICE_ID) std::array<int32_t, 3> storyCallVoiceIDs{};
  COLUMN(DETAIL_VOICE_ID) std::array<int32_t, 5> detailVoiceIDs{};
};

// One full set of announcer lines, all from the sheet in sheetName. AnnouncerInfo refers to it by
// voiceSetID, so several announcers can use the same set.
struct AnnouncerVoiceInfo : Table<AnnouncerVoiceInfo> {
  TABLE(216, AnnouncerVoiceInfo, Common2, "announcer_voice_info", GetAnnouncerVoiceInfo(ID),
        GetAnnouncerVoiceInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SHEET_NAME) std::string sheetName;
  COLUMN(FIRST_TURN_VOICE_ID) int32_t firstTurnVoiceID = 0;
  COLUMN(FIRST_HALF_SESSION_VOICE_ID) int32_t firstHalfSessionVoiceID = 0;
  COLUMN(LATE_HALF_START_VOICE_ID) int32_t lateHalfStartVoiceID = 0;
  COLUMN(GAME_OVER_VOICE_ID) int32_t gameOverVoiceID = 0;
  COLUMN(RESULT_GENERAL_PURPOSE_VOICE_ID) std::array<int32_t, 2> resultGeneralPurposeVoiceIDs{};
  COLUMN(RESULT_VICTORY_VOICE_ID) int32_t resultVictoryVoiceID = 0;
  COLUMN(RESULT_TYING_VOICE_ID) int32_t resultTyingVoiceID = 0;
  COLUMN(RESULT_DEFEATED_VOICE_ID) int32_t resultDefeatedVoiceID = 0;
  COLUMN(RESULT_END_VOICE_ID) int32_t resultEndVoiceID = 0;
  COLUMN(SUBSTITUTION_OF_PLAYER_VOICE_ID) int32_t substitutionOfPlayerVoiceID = 0;
  COLUMN(NORMAL_SHOOT_GOAL_VOICE_ID) int32_t normalShootGoalVoiceID = 0;
  // Goals by special moves have two voices where the normal shot above has one, so this one has to
  // be indexed. The same holds for the catch voices further down.
  COLUMN(SPECIAL_MOVE_SHOOT_GOAL_VOICE_ID) std::array<int32_t, 2> specialMoveShootGoalVoiceIDs{};
  COLUMN(TIE_GOAL_VOICE_ID) int32_t tieGoalVoiceID = 0;
  COLUMN(REVERSAL_GOAL_VOICE_ID) int32_t reversalGoalVoiceID = 0;
  COLUMN(FIRST_GOAL_VOICE_ID) int32_t firstGoalVoiceID = 0;
  COLUMN(SHOOT_CHAIN_GOAL_VOICE_ID) int32_t shootChainGoalVoiceID = 0;
  COLUMN(OWN_GOAL_VOICE_ID) int32_t ownGoalVoiceID = 0;
  COLUMN(SPECIAL_MOVE_SHOOT_CATCH_SUCCESS_VOICE_ID) std::array<int32_t, 2> specialMoveShootCatchSuccessVoiceIDs{};
  COLUMN(SPECIAL_MOVE_SHOOT_BLOCK_SUCCESS_VOICE_ID) int32_t specialMoveShootBlockSuccessVoiceID = 0;
  COLUMN(FOUL_VOICE_ID) int32_t foulVoiceID = 0;
  COLUMN(RIVALRY_DRIBBLE_WIN_VOICE_ID) int32_t rivalryDribbleWinVoiceID = 0;
  COLUMN(RIVALRY_BLOCK_WIN_VOICE_ID) int32_t rivalryBlockWinVoiceID = 0;
  COLUMN(RIVALRY_BLOCK_LOSE_VOICE_ID) int32_t rivalryBlockLoseVoiceID = 0;
  COLUMN(DRIBBLE_TAKE_OVER_BALL_VOICE_ID) int32_t dribbleTakeOverBallVoiceID = 0;
  COLUMN(KNOCKED_DOWN_POWER_VOICE_ID) int32_t knockedDownPowerVoiceID = 0;
  COLUMN(FAILED_NORMAL_SHOOT_VOICE_ID) int32_t failedNormalShootVoiceID = 0;
  // The macro argument is the name of the column in the sheet, so its spelling cannot be changed
  // here alone.
  COLUMN(RIVALY_OCCURED_VOICE_ID) int32_t rivalyOccuredVoiceID = 0;
  // The numbered fields from here on do not stand in numeric order: kick-off 3 comes before 1 and
  // 2. Cells are matched by column name, so the order does no harm to reading, but filling the
  // struct by position would mix them up.
  COLUMN(NOUSE_SPECIALMOVE_1_VOICE_ID) int32_t nouseSpecialMove1VoiceID = 0;
  COLUMN(AFTER_KICKOFF_3_VOICE_ID) int32_t afterKickOff3VoiceID = 0;
  COLUMN(NOUSE_SPECIALMOVE_2_VOICE_ID) int32_t nouseSpecialMove2VoiceID = 0;
  COLUMN(NOUSE_SPECIALMOVE_3_VOICE_ID) int32_t nouseSpecialMove3VoiceID = 0;
  COLUMN(NOUSE_SPECIALMOVE_4_VOICE_ID) int32_t nouseSpecialMove4VoiceID = 0;
  COLUMN(NOUSE_SPECIALMOVE_5_VOICE_ID) int32_t nouseSpecialMove5VoiceID = 0;
  COLUMN(AFTER_KICKOFF_1_VOICE_ID) int32_t afterKickOff1VoiceID = 0;
  COLUMN(AFTER_KICKOFF_2_VOICE_ID) int32_t afterKickOff2VoiceID = 0;
  COLUMN(ANNOUNCER_NAME_VOICE_ID) int32_t announcerNameVoiceID = 0;
  COLUMN(CONTINUOUS_GOAL_VOICE_ID) int32_t continuousGoalVoiceID = 0;
  COLUMN(GREAT_DIFFERENCE_VOICE_ID) int32_t greatDifferenceVoiceID = 0;
  COLUMN(OVERRIDE_VOICE_ID) int32_t overrideVoiceID = 0;
  COLUMN(NO_SHOOT_VOICE_ID) int32_t noShootVoiceID = 0;
  COLUMN(LOSE_BLOCKMOVE_VOICE_ID) int32_t loseBlockMoveVoiceID = 0;
};

struct AnnouncerInfo : Table<AnnouncerInfo> {
  TABLE(225, AnnouncerInfo, Common2, "announcer_info", GetAnnouncerInfo(ID), GetAnnouncerInfoList)
  enum class TextType : int32_t {
    // The values index the texts array, with GameStart at 0 and EnemyPlayerChange at 13. Num has
    // to stay last, so that its value, 14, is the number of texts. Putting a value in the middle
    // moves the index of each one after it.
    GameStart, Goal, OwnGoal, NowScore, FirstEnd, GameEnd, Win, Lose, Draw, Foul, ThreeFoul, MyPlayerChange1,
    MyPlayerChange2, EnemyPlayerChange, Num
  };

  // Has to run after both announcers and voice sets are loaded, and again if the voice sets are
  // replaced.
  static void SetReference(const RecordList<AnnouncerInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(ANNOUNCE_TEXT) engine::EnumArray<TextType, std::string> texts;
  COLUMN(TEXTURENAME) std::string textureName;
  COLUMN(VOICE_SET_ID) int32_t voiceSetID = 0;
  // Not owned, and null until SetReference has run.
  const AnnouncerVoiceInfo* voiceInfo = nullptr;
};

/// Which music and jingles a part of the game plays.
struct SoundGroupInfo : Table<SoundGroupInfo> {
  // Unlike the character voices, each piece of music here names its own sheet, so number and sheet
  // name must be used as a pair. GetSheetNames gathers the sheet names without the numbers; a new
  // pair has to be added there too.
  TABLE(208, SoundGroupInfo, Common2, "sound_set_info", GetSoundGroupInfo(ID), GetSoundGroupInfoList)
  std::array<std::string, 14> GetSheetNames() const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TREKKAL_BGM_ID) int32_t trekkalBGMID = 0;
  COLUMN(TREKKAL_BGM_SHEET_NAME) std::string trekkalBGMSheetName;
  COLUMN(BATTLE_BGM_ID) int32_t battleBGMID = 0;
  // The column name lacks the BGM part that the field and the ID column above have.
  COLUMN(BATTLE_SHEET_NAME) std::string battleBGMSheetName;
  COLUMN(BATTLE_WIN_JINGLE_ID) int32_t battleWinJingleID = 0;
  COLUMN(BATTLE_WIN_JINGLE_SHEET_NAME) std::string battleWinJingleSheetName;
  COLUMN(BATTLE_LOSE_JINGLE_ID) int32_t battleLoseJingleID = 0;
  COLUMN(BATTLE_LOSE_JINGLE_SHEET_NAME) std::string battleLoseJingleSheetName;
  COLUMN(MATCH_FIRST_HALF_BGM_ID) int32_t matchFirstHalfBGMID = 0;
  COLUMN(MATCH_FIRST_HALF_BGM_SHEET_NAME) std::string matchFirstHalfBGMSheetName;
  COLUMN(MATCH_SECOND_HALF_BGM_ID) int32_t matchSecondHalfBGMID = 0;
  COLUMN(MATCH_SECOND_HALF_BGM_SHEET_NAME) std::string matchSecondHalfBGMSheetName;
  COLUMN(WIN_BGM_ID) int32_t winBGMID = 0;
  COLUMN(WIN_BGM_SHEET_NAME) std::string winBGMSheetName;
  COLUMN(LOSE_BGM_ID) int32_t loseBGMID = 0;
  COLUMN(LOSE_BGM_SHEET_NAME) std::string loseBGMSheetName;
  COLUMN(VS_JINGLE_ID) int32_t vsJingleID = 0;
  COLUMN(VS_JINGLE_SHEET_NAME) std::string vsJingleSheetName;
  COLUMN(GOAL_JINGLE_ID) int32_t goalJingleID = 0;
  COLUMN(GOAL_JINGLE_SHEET_NAME) std::string goalJingleSheetName;
  // Column and field go by different names here: the FIGURE_GET_JINGLE columns fill the pair for
  // clearing a story map.
  COLUMN(FIGURE_GET_JINGLE_ID) int32_t storyMapClearJingleID = 0;
  COLUMN(FIGURE_GET_JINGLE_SHEET_NAME) std::string storyMapClearJingleSheetName;
  COLUMN(RANKING_TOP_BGM_ID) int32_t rankingTopBGMID = 0;
  COLUMN(RANKING_TOP_BGM_SHEET_NAME) std::string rankingTopBGMSheetName;
  COLUMN(RANKING_RIVAL_BGM_ID) int32_t rankingRivalBGMID = 0;
  COLUMN(RANKING_RIVAL_BGM_SHEET_NAME) std::string rankingRivalBGMSheetName;
  COLUMN(RANKING_RIVAL_BATTLE_BGM_ID) int32_t rankingRivalBattleBGMID = 0;
  COLUMN(RANKING_RIVAL_BATTLE_BGM_SHEET_NAME) std::string rankingRivalBattleBGMSheetName;
};

// One type serves six sheets with the same columns. A record does not keep the data type it was
// loaded for, so music, effects and voices can be told apart only by the list they are in.
struct SoundCueInfo {
  SHEET(209, BGMCueInfo, Common, "bgm_cue_info")
  SHEET(210, CommonSECueInfo, Common, "se_cue_info")
  SHEET(211, SpecialMoveSECueInfo, Common, "se_special_cue_info")
  SHEET(212, TacticsSECueInfo, Common, "se_tactics_cue_info")
  SHEET(213, JingleCueInfo, Common, "jingle_cue_info")
  SHEET(214, VoiceCueInfo, Common, "voice_cue_info")
  using SoundType = SoundCueType;

  static std::span<const Column> Columns();
  // The data type must be one of the six named above, since it picks the sheet while the columns
  // stay the same.
  static void Create(DataType dataType, RecordList<SoundCueInfo>& list);

  COLUMN(FILE_NAME) std::string fileName;
  // Counts together with sheetName, as in the records above that refer to a cue by number and
  // sheet.
  COLUMN(CUE_ID) int32_t cueID = 0;
  COLUMN(SHEET_NAME) std::string sheetName;
  COLUMN(NAME) std::string name;
};

}  // namespace Orvane
