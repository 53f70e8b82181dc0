/*
 * Holds the constant table that tells, for each record type, the name it is sent under, the
 * members it carries, what it waits for and which session it belongs to. Code that has a type asks
 * LogEvent::Of for its row, and the type's own number is the row's index, so the order of the rows
 * is part of the lookup and is checked while compiling. HadoopLog::AddMatch splits the members
 * text at its blanks and fills in one word after another, so for match records a word there is
 * also an instruction.
 */
#include "analytics/LogEvents.h"

#include <algorithm>

namespace Orvane {

namespace {

using enum HadoopLogType;
using Api = Network::ApiType;
using Session = LogEntity::SessionType;

// Fills two columns of a row at once, requests and tables, so the session comes next in a row that
// uses it. The one request given takes requests[0], and the other two places are
// value-initialised. As requests[0] is then not None, IsImmediate answers false and the record
// waits for GameStart. The end of the StageStadiumStart row, for example, expands to
// {Api::GameStart}, "", Session::Stadium, true. StageFriendBattleStart goes without the macro: it
// names neither a request nor a table, and so it is told at once.
#define MATCH_START {Api::GameStart}, ""
// A match ends either by being played out or by being given up, so its record waits for whichever
// of the two requests comes. IsImmediate looks at requests[0] alone, which is why a list of
// requests must be filled from the front. The empty text keeps the tables column in its place;
// without it the session would land there and the row would not compile. Both macros stand for two
// initialisers with a comma between them, so they fit inside the braces of a row but not where one
// value is wanted.
#define MATCH_END {Api::GameEnd, Api::GameRetire}, ""

// TEAM and END stand for the members of a team with its characters and boards, and of a match that is over.
constexpr LogEvent EVENTS[] = {
    {AssetDL, "asset_dl", "progress version"},
    {TutorialClear, "tutorial", "script_id"},
    {MailSent, "grant_item", "item_id grant_item_num route_type transaction_id", {}, "Mail"},
    {MailLost, "extinct_item", "item_id extinct_item_num transaction_id", {Api::MailGet}},
    {ItemGet, "get_item", "item_id get_item_num after_item_num route_type", {},
     "BoostItem Character Coach Diorama Equipment Formation Home HomeBackGround Item Manager Ranking Sticker Tactics Stamp TrainingGround Trophy"},
    {ItemConsume, "use_item", "item_id use_item_num after_item_num route_type", {Api::GachaDraw}, "BoostItem Equipment Home Item Ranking TrainingGround Trophy"},
    {GameMoneyGet, "get_glint_coin", "route_type get_item_num after_item_num", {Api::MailReceive, Api::MissionClear, Api::ShopItemPurchase}, "Home"},
    {GameMoneyConsume, "use_glint_coin", "user_item_nums hold_item_nums target_id num target_type transaction_id", {Api::ShopItemPurchase, Api::GachaDraw},
     "Home"},
    {GachaDraw, "gacha", "gacha_type gacha_id exec_num use_item_nums get_item_ids get_item_rarity get_bonus_item_ids gacha_session_id", {Api::GachaDraw}, "",
     Session::Gacha, true},
    {MissionClear, "mission", "mission_type mission_id", {}, "BeginnersGuide CharacterBookMission DailyMission EventCardMission EventMission NormalMission"},

    {StageDayOfWeekStart, "start_weekly_quest", "", MATCH_START},
    {StageDayOfWeekEnd, "end_weekly_quest", "", MATCH_END},
    {StageTrekkalStart, "start_trekkal",
     "series_id area_id stage_id trekkal_battle_type difficulty trekkal_seq_id use_item_nums before_user_item game_skip TEAM auto_restart_count", MATCH_START,
     Session::Trekkal, true},
    {StageTrekkalEnd, "end_trekkal", "series_id area_id stage_id trekkal_battle_type difficulty trekkal_seq_id mission_star END is_com_weaken", MATCH_END,
     Session::Trekkal},
    {StagePickUpStart, "start_event",
     "event_id series_id area_id stage_id pickup_battle_type difficulty pickup_seq_id use_item_nums before_user_item game_skip TEAM auto_restart_count",
     MATCH_START, Session::PuckUp, true},
    {StagePickUpEnd, "end_event", "series_id area_id stage_id pickup_battle_type difficulty pickup_seq_id mission_star END is_com_weaken", MATCH_END,
     Session::PuckUp},
    {StageStadiumMatched, "matched_stadium", "matching_time is_bot stadium_seq_id opposite_user_id TEAM", {}, "", Session::Stadium},
    {StageStadiumStart, "start_stadium_battle", "stage_id use_item_nums before_user_item stadium_seq_id TEAM auto_restart_count", MATCH_START,
     Session::Stadium, true},
    {StageStadiumEnd, "finish_stadium_battle", "stage_id stadium_seq_id END use_stamps", MATCH_END, Session::Stadium},
    {StageRankingMatched, "matched_rank", "matching_time is_bot ranking_seq_id opposite_user_id TEAM", {}, "", Session::Ranking},
    {StageRankingStart, "start_rank_battle",
     "ranking_id stage_id use_item_nums before_user_item ranking_seq_id TEAM before_user_rank before_user_ranking_point bonus_boost_item bonus_character "
     "bonus_time auto_restart_count", MATCH_START, Session::Ranking, true},
    {StageRankingEnd, "end_rank_battle",
     "ranking_id stage_id ranking_seq_id END use_stamps gain_point gain_special_point gain_item_point after_user_rank after_user_ranking_point", MATCH_END,
     Session::Ranking},
    {StageRankingBossStart, "start_rank_boss_battle",
     "ranking_id stage_id use_item_nums before_user_item ranking_boss_seq_id power_mode TEAM before_user_rank before_user_ranking_point bonus_boost_item "
     "bonus_character bonus_time auto_restart_count", MATCH_START, Session::RankingBoss, true},
    {StageRankingBossEnd, "end_rank_boss_battle",
     "ranking_id stage_id ranking_boss_seq_id END gain_point gain_special_point gain_item_point after_user_rank after_user_ranking_point", MATCH_END,
     Session::RankingBoss},
    {StageRankingMiniStart, "start_rank_mini_battle",
     "ranking_id stage_id use_item_nums before_user_item ranking_seq_id TEAM before_user_rank before_user_ranking_point play_count bonus_boost_item "
     "bonus_character bonus_time auto_restart_count", MATCH_START, Session::RankingMini, true},
    {StageRankingMiniEnd, "end_rank_mini_battle", "ranking_id stage_id ranking_seq_id play_count END", MATCH_END, Session::RankingMini},
    {StageScoreAttackBossStart, "start_score_attack_boss_battle",
     "score_attack_id ranking_id stage_id use_item_nums before_user_item ranking_boss_seq_id power_mode TEAM before_user_rank before_user_ranking_point "
     "bonus_boost_item bonus_character bonus_time auto_restart_count", MATCH_START, Session::ScoreAttackBoss, true},
    {StageScoreAttackBossEnd, "end_score_attack_boss_battle",
     "score_attack_id ranking_id stage_id ranking_boss_seq_id END gain_point gain_special_point gain_item_point after_user_rank after_user_ranking_point "
     "total_point", MATCH_END, Session::ScoreAttackBoss},
    {ScoreAttackDifficultySelect, "select_score_attack_difficulty", "score_attack_id ranking_id", {Api::RankingParticipation}},
    {StageTrainingGroundStart, "start_training_ground",
     "area_id stage_id training_ground_battle_type difficulty training_ground_seq_id use_item_nums before_user_item TEAM", MATCH_START,
     Session::TrainingGround, true},
    {StageTrainingGroundEnd, "end_training_ground", "area_id stage_id training_ground_battle_type difficulty training_ground_seq_id END is_com_weaken", MATCH_END,
     Session::TrainingGround},
    {StageStrongEnemyStart, "start_strong_enemy",
     "area_id stage_id strong_enemy_battle_type difficulty strong_enemy_seq_id use_item_nums before_user_item game_skip TEAM", MATCH_START,
     Session::StrongEnemy, true},
    {StageStrongEnemyEnd, "end_strong_enemy", "area_id stage_id strong_enemy_battle_type difficulty strong_enemy_seq_id END", MATCH_END, Session::StrongEnemy},
    {StageFriendBattleRequestSent, "friend_battle_request",
     "friend_battle_seq_id user_id opposite_user_id stage_id field_id battle_type battle_win_condition rule_ids", {}, "", Session::FriendBattle, true},
    {StageFriendBattleRequestStatus, "friend_battle_accept", "friend_battle_seq_id user_id opposite_user_id status duration"},
    {StageFriendBattleMatched, "matched_friend_battle", "friend_battle_seq_id user_id opposite_user_id is_host TEAM"},
    {StageFriendBattleStart, "start_friend_battle",
     "stage_id friend_battle_seq_id user_id opposite_user_id before_user_item use_item_nums is_host TEAM"},
    {StageFriendBattleEnd, "end_friend_battle", "stage_id friend_battle_seq_id user_id opposite_user_id is_host END use_stamps"},

    {CharacterLevelUp, "level_up_charactor", "charactor_id use_item_nums level_up_type change_paramators_before change_paramators_after", {}, "Character"},
    {CharacterLevelCapRelease, "level_enhance_charactor", "charactor_id use_item_nums change_paramators_before change_paramators_after", {}, "Character"},
    {CharacterRarityUp, "rank_up_charactor", "charactor_id use_item_nums change_paramators_before change_paramators_after", {}, "Character"},
    {CharacterLimitBreak, "exceed_charactor", "charactor_id use_item_nums change_paramators_before change_paramators_after", {}, "Character"},
    {CharacterParameterLevelUp, "enhance_charactor_parameter", "charactor_id use_item_nums change_paramators_before change_paramators_after", {}, "Character"},
    {SpecialMoveGet, "get_special_move", "after_special_move_id charactor_id use_item_nums before_special_move_id special_move_ids", {}, "Character"},
    {SpecialMoveLimitBreak, "enhance_special_move", "charactor_id use_item_nums specialMoveID change_paramators_before change_paramators_after", {}, "Character"},
    {CharacterSkillRelease, "enhance_skill", "charactor_id skill_id use_item_nums index change_paramators_before change_paramators_after", {}, "Character"},

    {TeamMemberChange, "change_charactor", "team_number before_charactor_ids after_charactor_ids", {}, "Team"},
    {CoachChange, "change_head_coach", "team_number before_charactor_id after_charactor_id", {}, "Team"},
    {ManagerChange, "change_manager", "team_number before_charactor_id after_charactor_id", {}, "Team"},
    {CaptainChange, "change_captain", "team_number before_charactor_id after_charactor_id", {}, "Team"},
    {FormationChange, "change_formation", "team_number before_formation after_formation", {}, "Team"},
    {TacticsChange, "change_tactics", "team_number before_tactics_id after_tactics_id", {}, "Team"},
    {EquipmentChange, "change_equipment",
     "team_no member_1_before_equipment_id member_1_after_equipment_id member_2_before_equipment_id member_2_after_equipment_id "
     "member_3_before_equipment_id member_3_after_equipment_id member_4_before_equipment_id member_4_after_equipment_id "
     "member_5_before_equipment_id member_5_after_equipment_id member_6_before_equipment_id member_6_after_equipment_id member_id", {}, "Team"},
    {EquipmentDeckChange, "change_equipment_deck", "", {}, "Team"},

    {ChanceGamePlay, "chance_game", "chance_game_id use_item_id use_item_num get_item_ids get_item_nums", {}, "ChanceGame"},
    {ScreenShot, "take_screenshot", "diorama_id back_ground_id character_ids"},
    {InformationAccess, "access_information", "information_id", {Api::InformationDetailURLGet}},
    {FriendList, "friend_list", "num", {Api::FriendGet}},
    {FriendRequestSent, "request_friend", "target_user_id", {Api::FriendRequestSend}},
    {FriendRequestAssept, "approve_friend", "target_user_id", {Api::FriendRequestAccept}},
    {FriendRequestRefuse, "refuse_friend", "target_user_id", {Api::FriendRequestRefuse}},
    {FriendRequestDelete, "request_cancel_friend", "target_user_id", {Api::FriendRequestDelete}},
    {FriendDelete, "remove_friend", "friend_user_id", {Api::FriendDelete}},
    // An action is 1 where something begins, and 2 where it comes in or ends.
    {FriendStaminaPresent, "send_and_receive_stamina", "action_type target_user_id", {}, "FriendPresent"},
    {BlackListRegister, "black_list", "action_type target_user_id", {Api::BlackListRegister}},
    {BlackListRemove, "black_list", "action_type target_user_id", {Api::BlackListRemove}},
    {FanPresentExpressed, "fan_present", "cargo_num remained_time used_item_num get_item_num", {Api::ShopItemPurchase}},
    {Q7iDStatusUpdated, "link_vantel_id", "status"},
    {Reserved, "", ""},
    {ShopItemPurchase, "purchase_shop_item", "shop_id shop_item_id purchased_num money before_money after_money before_posessions after_posessions",
     {Api::ShopItemPurchase}},
    {BugInvestigate, "bug_investigate", "type button_name class_name date"},
    {ItemRecycle, "recycle_item",
     "exchange_item_nums_before exchange_item_nums_after exchange_item_nums exchanged_item_nums_before exchanged_item_nums_after exchanged_item_nums",
     {Api::ItemRecycle}},
    {ProvisionalContract, "provisional_contract", "character_id", {}, "Character"},
    {Contract, "contract", "character_id", {}, "Character"},
    {ProvisionalContractMissionClear, "mission_clear_provisional_contract", "character_id mission_index", {}, "Character"},
};

#undef MATCH_START
#undef MATCH_END

// Both halves are needed for Of to index by type. is_sorted fails as soon as comp(next, previous)
// holds, so with less_equal a repeated type fails too, since 5 <= 5, where the usual less would
// let it pass. A type left out makes the table shorter than Num. Num strictly rising values
// between 0 and Num - 1 can only be 0, 1, 2 and so on, so row and type agree. A new type therefore
// needs its row at the same place as its enumerator, even an empty one like Reserved. That an end
// directly follows its start, as MatchRecord::EndTypeOf expects, is not checked here.
static_assert(std::size(EVENTS) == static_cast<size_t>(Num) &&
                  std::ranges::is_sorted(EVENTS, std::ranges::less_equal(), &LogEvent::type),
              "each type once, in order");

}  // namespace

// Plain indexing, with no search and no test of the range, so the type must be a real one below
// Num; Num itself is one past the last row. MailSent, the third type, has the number 2 and gets
// EVENTS[2], which is "grant_item" and waits for a save of "Mail". AssetDL gets row 0, with
// neither requests nor tables, and is immediate. The reference points into a constant table that
// lasts as long as the program, so a caller may keep it, and the views of text inside it as well.
const LogEvent& LogEvent::Of(HadoopLogType type) { return EVENTS[static_cast<size_t>(type)]; }

}  // namespace Orvane
