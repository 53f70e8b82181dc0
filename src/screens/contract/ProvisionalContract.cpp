/*
 * Shows a character on trial in two ways: a screen with the profile, the end of the trial and the
 * missions, and a short scene with figure and date. The screen takes its missions in OnAwake, asks
 * for its prefabs in OnLoad and lays everything out in OnMenuSpriteSet. The list then calls
 * OnScrolling, which fills each row by its index into the same f_missions. The scene has no input
 * of its own: opening brings the figure, and the end of opening starts the timer that closes it.
 * Both write the date through ShowEnd.
 */
#include "screens/contract/ProvisionalContract.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/ProvisionalContracts.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "screens/profile/CharacterOrigin.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_provisional_contract_detail",
                           ROW = "MenuPrefabs/Systems/child_scroll_provisional_contract",
                           DEMO = "MenuPrefabs/Subs/sub_provisional_contract_figureget", BUTTON_VOICE = "button_voice_actor";
/// Ticks in which the day can be read.
constexpr int32_t DEMO_TIME = 60;

/// What a character can learn.
constexpr std::pair<Define::MissionType, std::string_view> STATUS_IMAGES[] = {{Define::MissionType::MaxSpecialMoveLevel, "button_image_special"},
                                                                              {Define::MissionType::NumMasterCharacterSkills, "button_image_skill"},
                                                                              {Define::MissionType::NumCharacterLimitBreaks, "button_image_limitbreak"}};

// The end stays 0 when there is no contract record or the player does not have the character, and
// the date is then hidden. The text is still filled in with that 0, which does no harm because
// nobody sees it.
void ShowEnd(MenuSprite& sprite, int32_t characterID) {
  const ProvisionalContractInfo* contract = Data::GetProvisionalContractInfo(characterID);
  const auto character = Work().serverSaveData->GetCharacterEntity(characterID);
  const int64_t end = contract != nullptr && character != nullptr ? GetEndOfTrial(*contract, *character) : 0;
  sprite.SetShown(end > 0, "text_date");
  sprite.SetText(FormatText(Data::GetText("PROVISIONAL_CONTRACT_DEMO_DATE", true), Date::UnixTimeToString(end, "yyyy/MM/dd"),
                            Date::UnixTimeToString(end, "HH:mm")),
                 "text_date");
}

}  // namespace

// Both records are dereferenced without a test, so the ID must belong to a character that also has
// a contract record. The references are kept for the life of the screen.
ProvisionalContract::ProvisionalContract(int32_t characterID)
    : f_character(*Data::GetCharacterInfo(characterID)), f_info(*Data::GetProvisionalContractInfo(characterID)) {}

void ProvisionalContract::OnAwake() {
  SubScreen::OnAwake();
  SetName("ProvisionalContract");
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Data::GetText("PROVISIONAL_CONTRACT_SUB_HEADER", true));
  Work().missionChecker->CheckMission();
  // Fetched before the layout is built, because OnMenuSpriteSet takes the length of the list from
  // here and OnScrolling the mission of each row.
  f_missions = f_info.GetMissionInfoList();
}

// The prefab of the figure is asked for along with the two sheets, since ShowCharacter makes a
// FigureThumbnail as soon as the layout is set.
void ProvisionalContract::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW, FigureThumbnail::FigurePrefab}, this); }

void ProvisionalContract::OnMenuSpriteSet() {
  MenuSprite& sprite = *SetData(LAYOUT, 0, 1);
  ShowCharacter(sprite);
  sprite.SetText(Data::GetText("PROVISIONAL_CONTRACT_CONDITION_LIST_NAME", true), "index_skill");
  sprite.SetText(Data::GetText("PROVISIONAL_CONTRACT_CONDITION_LIST_EMPTY", true), "text_empty");
  // With no missions the list has no rows, and this text stands in their place.
  sprite.SetShown(f_missions.empty(), "text_empty");
  SetList(sprite, ROW, SCROLL_MAX, static_cast<int32_t>(f_missions.size()));
  Open();
}

void ProvisionalContract::ShowCharacter(MenuSprite& sprite) {
  sprite.SetText(f_character.fullName, "text_name");
  sprite.SetText(f_character.subtitle, "text_name_type");
  sprite.SetText(Data::GetListText(DataListType::SchoolYear, +f_character.schoolYear), "text_school_year");
  SetSign(sprite, Data::RarityImageNames, f_character.rarity, "rarity");
  SetSign(sprite, Data::AttributeImageNames, f_character.attribute, "attribute");
  SetSign(sprite, Data::FieldPositionImageNames, f_character.fieldPosition, "position");
  SetSign(sprite, Data::SexImageNames, f_character.sex, "icon_sex");
  ShowOrigin(sprite, f_character, this);
  ShowEnd(sprite, f_character.ID);
  // Has to come before the button is shown or hidden: IsEmpty below must answer for this
  // character.
  f_voices.SetCharacter(f_character, this);
  sprite.SetText(f_character.voiceActor, "text_voice_actor");
  // A name alone is not enough. Without a voice to play the button would do nothing, so it is
  // hidden as well.
  sprite.SetShown(!f_character.voiceActor.empty() && !f_voices.IsEmpty(), BUTTON_VOICE);
  // Pressing the button starts a voice, so the button itself makes no sound over it.
  sprite.SetButtonSound(+Define::SE::None, ButtonStatus::Decided, BUTTON_VOICE);

  // The figure is here to be looked at, so its button is off. It takes the render layer of the
  // sheet on which it hangs.
  auto* figure = AddTask(MakeTask<FigureThumbnail>(FigureThumbnail::Look{f_character.ID}, FigureThumbnail::Animation::Wait,
                                                   FigureThumbnail::TextureSize::Large));
  figure->SetRenderLayer(sprite.GetRenderLayer());
  figure->DisableButton();
  figure->HideParts(FigureThumbnail::Parts::Num);
  figure->Hook(sprite.GetGameObject("null_figure"), false);
}

// What has to be done

void ProvisionalContract::OnScrolling(MenuSprite* row, int32_t index) {
  // An index outside the missions leaves the row as it is, and the access below stays within the
  // vector.
  if (index < 0 || index >= std::ssize(f_missions)) return;
  MissionInfo& mission = *f_missions[static_cast<size_t>(index)];
  const auto* progress = Work().serverSaveData->eventMissionDictionaey.Find(mission.ID);
  // A mission for which the save data has no progress yet counts as not achieved.
  const bool achieved = progress != nullptr && (*progress)->achieved;
  const MissionChecker::MissionData state = Work().missionChecker->CheckMissionRate(mission);
  row->SetText(engine::ToText(index + 1), "text_contract_number");
  row->SetText(mission.GetReplacedText(), "text_contract_detail");
  // The rate is a percentage and the slider runs from 0 to 1: a rate of 45 gives 0.45. An achieved
  // mission fills the slider whatever the checker counts now, so the bar cannot contradict the
  // sign beside it.
  row->SetSliderValue(achieved ? 1 : static_cast<float>(state.clearRate) / 100, "slider");
  // A negative count is shown as 0; the maximum is written as it comes.
  const std::string counted = FormatText(Data::GetText("PROVISIONAL_CONTRACT_CONDITION_ACHIEVEMENT_TEXT", true),
                                         std::max(state.count, 0), state.countMax);
  row->SetText(achieved ? std::string() : counted, "text_gauge_value");
  row->SetShown(achieved, "base_achieved");
  row->SetShown(!achieved, "base_not_achieved");
  ShowPicture(*row, mission);
}

// Chooses up to two pictures by the type of the mission: an icon for levels and items, a status
// image for the types in STATUS_IMAGES. Each is explicitly shown or hidden, so a row that was
// filled for another mission does not keep the old picture.
void ProvisionalContract::ShowPicture(MenuSprite& row, const MissionInfo& mission) {
  const bool pictured =
      mission.type == Define::MissionType::CharacterLevel || mission.type == Define::MissionType::NumAcquiredItems;
  row.SetShown(pictured, "icon");
  // A level mission is about the character of this screen, so the icon is made from that ID.
  // Otherwise the first parameter of the mission names the item.
  if (pictured) SetItemIcon(row, mission.type == Define::MissionType::CharacterLevel ? f_character.ID : mission.typeParams[0]);
  const auto* status = std::ranges::find(STATUS_IMAGES, mission.type, &std::pair<Define::MissionType, std::string_view>::first);
  row.SetShown(status != std::end(STATUS_IMAGES), "status");
  if (status != std::end(STATUS_IMAGES)) row.SetImage(status->second, "status");
}

void ProvisionalContract::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == BUTTON_VOICE) f_voices.PlayNext();
}

void ProvisionalContract::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button == Footer::Button::Back && CanMenuTouch()) Leave(0);
}

// The first day

ProvisionalContractDemo::ProvisionalContractDemo(int32_t characterID)
    : CharacterDemo(characterID, static_cast<Define::Rarity>(Data::GetCharacterInfo(characterID)->rarity), DEMO) {}

void ProvisionalContractDemo::OnAwake() {
  CharacterDemo::OnAwake();
  SetName("ProvisionalContractDemo");
  DisableBase();
}

void ProvisionalContractDemo::OnMenuSpriteSet() {
  // Kept in the field because OnOpen hangs the figure in it later.
  f_sprite = SetData(DEMO);
  Introduce(*f_sprite);
  ShowEnd(*f_sprite, f_characterInfo->ID);
  Open();
}

void ProvisionalContractDemo::OnOpen(int32_t groupNo) {
  CharacterDemo::OnOpen(groupNo);
  // Only the first group brings the figure and the sound. Without this test another group that
  // opens would add a second figure.
  if (groupNo != 0) return;
  ShowFigure(*f_sprite, "null_figure");
  SOUND::SE().PLAY(Define::SE::FiguregetDoneA);
}

void ProvisionalContractDemo::OnOpened(int32_t groupNo) {
  CharacterDemo::OnOpened(groupNo);
  // The timer starts when the opening is over, so the movement takes nothing from the DEMO_TIME
  // ticks.
  if (groupNo == 0) EntryTimerEvent([this] { Close(true); }, DEMO_TIME);
}

}  // namespace Orvane
