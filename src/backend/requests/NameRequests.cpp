/*
 * Passes a name through the game's own word filter and then through the backend's check, and
 * stores it when both let it pass. Store, which the subclasses fill in, writes the name into the
 * save data, and Save then sends that with a PlayerDataUpdate. A search name ends after the first
 * filter. Refusals from either side become custom codes that CustomErrorInfos maps to texts by
 * kind of name and fault.
 */
#include "backend/requests/NameRequests.h"

#include "backend/sdk/Services.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/BannedWord.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"

namespace Orvane::Network::Connector {

ErrorInfo::Table NameRegister::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = RoadErrors({.apiType = ApiType::NGWordCheck, .dialogType = DialogType::YesNo});
    // Applies to the general rows just made. The refusals are appended afterwards and keep their
    // default.
    for (ErrorInfo& row : rows) row.internalRetry = false;
    // The position is the error code, so the order must follow Kind and, within a kind, Fault.
    constexpr std::array REFUSALS{
        "NETWORK_ERROR_NGWORD_PLAYER_NAME_INCLUDED_NG_WORDS", "NETWORK_ERROR_NGWORD_PLAYER_NAME_SPACE_ONLY", "NETWORK_ERROR_NGWORD_PLAYER_NAME_LENGTH_OVER",
        "NETWORK_ERROR_NGWORD_TEAM_NAME_INCLUDED_NG_WORDS", "NETWORK_ERROR_NGWORD_TEAM_NAME_SPACE_ONLY", "NETWORK_ERROR_NGWORD_TEAM_NAME_LENGTH_OVER",
        "NETWORK_ERROR_NGWORD_SEARCH_NAME_INCLUDED_NG_WORDS", "NETWORK_ERROR_NGWORD_SEARCH_NAME_SPACE_ONLY", "NETWORK_ERROR_NGWORD_SEARCH_NAME_LENGTH_OVER"};
    for (size_t i = 0; i < REFUSALS.size(); ++i)
      rows.push_back(
          {.apiType = ApiType::NGWordCheck, .code = ErrorCode::Custom(static_cast<int32_t>(i)), .textID = REFUSALS[i]});
    return rows;
  }();
  return ROWS;
}

// FAULT_NUM is 3, so a team name that is too long gives 3 * 1 + 2 = 5, the sixth text in REFUSALS.
void NameRegister::Refuse(Fault fault) { SetError(ErrorCode::Custom(FAULT_NUM * static_cast<int32_t>(f_kind) + fault)); }
// Serves both the backend's word check and the save after it. A banned word reads the same
// whichever side found it, and other failures pass through unchanged.
void NameRegister::RefuseOrFail(Failure& failure) {
  if (failure.info.code == KvSystem::TalliskErrorId::INCLUDED_NG_WORDS) Refuse(BannedWord);
  else SetError(std::move(failure));
}

void NameRegister::OnStartConnect() {
  using Error = Orvane::BannedWord::Error;
  if (Work().bannedWord == nullptr) Work().bannedWord = std::make_shared<Orvane::BannedWord>();
  Orvane::BannedWord& filter = *Work().bannedWord;
  // The filter is shared through the work area, so the length limit of the previous kind of name
  // has to be replaced before each check.
  filter.rules = {.maxLength = f_maxLength};
  if (filter.CheckWord(f_text)) return Refuse(filter.GetErrorType() == Error::OverLength ? TooLong : filter.GetErrorType() == Error::OnlySpace ? OnlySpaces : BannedWord);
  // Neither the backend nor Store is reached for a search, which is why FriendSearchNameCheck can
  // leave Store empty.
  if (f_kind == Kind::Search) return SetSuccess();
  Call(
      KvSystem::TalliskNgWords::Validate({{"name", f_text}}), [this](const engine::Json&) { Save(); },
      &NameRegister::RefuseOrFail);
}

void NameRegister::Save() {
  // Store comes first, so that the update finds the new name in the save data.
  Store();
  TryChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); }, &NameRegister::RefuseOrFail);
}

ProfileRegister::ProfileRegister(std::string name, int32_t stickerID)
    : NameRegister("ProfileRegister", Kind::Player, ProfileEntity::NAME_LENGTH_MAX, std::move(name)), f_stickerID(stickerID) {}

void ProfileRegister::Store() {
  const std::shared_ptr<ProfileEntity>& profile = Work().serverSaveData->profile;
  // The first name of all is no change, and there are no records yet.
  if (profile->nameInisialized) {
    // The comparisons need the old values and so have to come before the assignments below. A
    // changed sticker counts for two mission types.
    if (profile->name.value() != f_text) RecordManager::RecordOneTime(Define::MissionType::PlayerNameChanged);
    if (profile->selectedStickerID != f_stickerID)
      for (const auto type : {Define::MissionType::StickerChanged, Define::MissionType::TeamEmblemChanged})
        RecordManager::RecordOneTime(type);
  }
  profile->nameInisialized = true;
  profile->name = f_text;
  profile->selectedStickerID = f_stickerID;
}

TeamNameRegister::TeamNameRegister(std::string name, int32_t teamNo)
    : NameRegister("TeamNameRegister", Kind::Team, Define::TEAM_NAME_MAX, std::move(name)), f_teamNo(teamNo) {}

void TeamNameRegister::Store() {
  auto& teams = Work().serverSaveData->teamDictionary;
  // An unknown team number changes nothing, and the request still goes on to the update.
  if (const auto* team = teams.Find(f_teamNo)) (*team)->teamName = f_text;
}

FriendSearchNameCheck::FriendSearchNameCheck(std::string searchName)
    : NameRegister("FriendSearchNameCheck", Kind::Search, ProfileEntity::NAME_LENGTH_MAX, std::move(searchName)) {}

}  // namespace Orvane::Network::Connector
