#include "scenes/Walker.h"

#include "backend/requests/NetworkManager.h"
#include "engine/Drawing.h"
#include "engine/Texture.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/home/Header.h"
#include "ui/Loading.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <array>
#include <sstream>

using namespace Orvane;

namespace {

/// Frames that a screen stays calm before it counts as standing, and after which it counts as blocked.
constexpr int32_t CALM = 25, BLOCKED = 900;
/// A picture that has moved by less stands where it stood, in pixels.
constexpr float NEAR = 3;

bool IsBusy() {
  const WorkArea& work = Work();
  return (work.wipe && work.wipe->IsPlaying()) || (work.homeWipe && work.homeWipe->IsPlaying()) ||
         (work.network && work.network->IsConnecting()) || (work.overMenuSprite && work.overMenuSprite->IsShown()) || work.tips ||
         (Screens().home && Screens().home->IsSceneChanging());
}

/// What changes by itself: home's news, who stands there or in a shop, and what he says, who is online, and marks of what nobody
/// has seen yet.
constexpr std::array<std::string_view, 7> RESTLESS{"child_scroll_banner", "child_page/dot", "stickpuppet_", "balloon_talk",
                                                   "lamp/lamp_o",         "/notice",        "/new"};
bool IsRestless(const std::string& name) {
  return std::ranges::any_of(RESTLESS, [&name](std::string_view part) { return name.find(part) != name.npos; });
}

constexpr std::string_view HOME_TAB = "sub_home_footer/transform/button_1";
/// From the nearest way out to the furthest.
constexpr std::array<std::string_view, 11> WAYS_OUT{"button_skip",           "button_close",         "button_no", "button_cancel",
                                                    "button_box_left_close", "button_box_left_back", "button_ok", "button_yes",
                                                    "button_box_center",     "button_back",          HOME_TAB};

/// Neither back nor away.
bool LeadsOn(const Sight::Button& button) {
  constexpr std::array<std::string_view, 4> ONWARDS{"button_skip", "button_ok", "button_yes", "button_box_center"};
  return std::ranges::any_of(ONWARDS, [&](std::string_view part) { return button.name.find(part) != button.name.npos; });
}

}  // namespace

void Walker::Start() {
  Launch();
  ReachTitle();
  Begin();
  TypeName("Nell");
  LeaveCard();
  if (!ReachHome()) throw std::runtime_error("home does not come");
  // Leagues and stadiums ask for it once.
  Work().localSaveData->config.playStyleConfirmed = true;
  Settle();
}

bool Walker::Settle() {
  Wait(10);
  for (int32_t frame = 0, calm = 0; frame < BLOCKED; ++frame) {
    Step();
    if (StoryPlayer* story = Screens().storyPlayer; !readsStories && story != nullptr && story->IsPlaying())
      story->Stop(), calm = 0;
    calm = IsBusy() ? 0 : calm + 1;
    // During a film there is nothing to press but what the header has.
    if (calm >= CALM && calm % CALM == 0 && std::ranges::any_of(Look().buttons, [](const auto& button) { return button.name.find("sub_common_header") == button.name.npos; })) return true;
  }
  return false;
}

bool Walker::IsHome() { return Screens().home && Screens().home->CanBackKeyReaction() && !Work().homeFooter->IsSubMenuOpened(); }
bool Walker::IsInMenus() { return Phase() == Main::PHASE_HOME && Screens().home != nullptr; }

void Walker::OnLaunched() {
  auto made = std::make_unique<PhoneLine>();
  line = made.get();
  KvSystem::TalliskLibrary::SetCurrent(std::move(made));
}

std::optional<Walker::Finger> Walker::Aim(const Sight& sight, std::istream& words) {
  std::string word, part;
  words >> word >> std::ws;
  if (word == "back") return Finger();
  if (word == "tap") {
    float x = 0, y = 0;
    if (!(words >> x >> y)) return std::nullopt;
    return Finger{engine::Vector2(x, static_cast<float>(engine::Drawing::Current().screen()->height()) - y)};
  }
  const Sight::Button* button = word == "press" && std::getline(words, part) ? sight.Find(part) : nullptr;
  if (button == nullptr) return std::nullopt;
  return Finger{button->point};
}

void Walker::Touch(const std::vector<Finger>& fingers) {
  constexpr int32_t BEFORE = 6, TIME = 3;
  for (int32_t frame = -BEFORE; frame <= fingers.back().frame + TIME; ++frame) {
    for (size_t i = 0; i < fingers.size(); ++i) {
      const int32_t since = frame - fingers[i].frame;
      if (since < 0 || since > TIME) continue;
      if (!fingers[i].point && since == 0) world->touches().PostBackKey();
      if (!fingers[i].point) continue;
      const auto phase = since == 0      ? engine::TouchPhase::Began
                         : since == TIME ? engine::TouchPhase::Ended
                                         : engine::TouchPhase::Stationary;
      world->touches().Post({static_cast<int32_t>(i), phase, *fingers[i].point});
    }
    Step();
  }
}

void Walker::GiveUp() {
  constexpr int32_t QUESTIONS_MAX = 5;
  for (int32_t i = 0; i < QUESTIONS_MAX && Settle(); ++i) {
    const Sight sight = Look();
    if (const Sight::Button* no = sight.Find("NetworkYesNoDialog"); no != nullptr) {
      Do("press NetworkYesNoDialog/MenuPrefabs/Dialogs/dialog_0_yesno/window/button_no");
    } else if (sight.Find("NetworkOKDialog") != nullptr) {
      // There he can only try again.
      line->lost.reset();
      Do("press NetworkOKDialog");
    } else {
      return;
    }
  }
}

bool Walker::Do(const std::string& step) {
  constexpr std::string_view LOST = "lost ", NEXT = " + ";
  if (step.starts_with(LOST)) {
    line->lost.emplace();
    const bool done = Do(step.substr(LOST.size()));
    if (done) GiveUp();
    line->lost.reset();
    return done;
  }
  const Sight sight = Look();
  std::vector<Finger> fingers;
  for (size_t from = 0, end = 0; end != step.npos; from = end + NEXT.size()) {
    end = step.find(NEXT, from);
    std::istringstream words(step.substr(from, end - from));
    int32_t wait = 0;
    if (from > 0) words >> wait;
    std::optional<Finger> finger = Aim(sight, words);
    if (!finger) return false;
    finger->frame = fingers.empty() ? 0 : fingers.back().frame + wait;
    fingers.push_back(*finger);
  }
  Touch(fingers);
  return true;
}

bool Walker::Follow(const std::string& step) {
  constexpr int32_t TRIES = 20, PAUSE = 10;
  for (int32_t i = 0; i < TRIES; ++i, Wait(PAUSE))
    if (!Work().overMenuSprite->IsShown() && Do(step)) return Settle();
  // Which of several alike it is may have changed.
  const size_t number = step.find('#');
  return number != step.npos && Do(step.substr(0, number)) && Settle();
}

const Sight::Button* Walker::FindWayOut(const Sight& sight, const std::set<std::string>& tried) {
  // Rows of lists have buttons of such names, too, and lead nowhere.
  for (const std::string_view way : WAYS_OUT)
    for (const Sight::Button& button : sight.buttons)
      if (button.name.find(way) != button.name.npos && !button.name.starts_with("viewport/") && !tried.contains(button.name))
        return &button;
  return nullptr;
}

void Walker::TouchAnywhere() {
  const auto& screen = *engine::Drawing::Current().screen();
  Tap(screen.width() / 2, screen.height() / 2);
}

int32_t Walker::GoHomeByKey() {
  for (int32_t presses = 0; presses <= PRESSES_HOME_MAX; ++presses) {
    if (IsHome()) return presses;
    const std::string before = Look().ListButtons();
    Do("back");
    Settle();
    if (IsHome() || Look().ListButtons() != before) continue;
    // A page that only leads on has nothing that the key stands for.
    const Sight sight = Look();
    const Sight::Button* way = FindWayOut(sight);
    if (way == nullptr) TouchAnywhere();
    else if (!Do("press " + std::string(HOME_TAB)) && LeadsOn(*way)) Do("press " + way->name);
    Settle();
  }
  return -1;
}

int32_t Walker::GoHomeByBar() {
  // Whoever has come back to a screen takes another way.
  std::map<std::string, std::set<std::string>> tried;
  for (int32_t presses = 0; presses <= PRESSES_HOME_MAX; ++presses) {
    if (IsHome()) return presses;
    const Sight sight = Look();
    std::set<std::string>& triedHere = tried[sight.ListButtons()];
    const Sight::Button* button = FindWayOut(sight, triedHere);
    if (button != nullptr) Do("press " + *triedHere.insert(button->name).first);
    else TouchAnywhere(), triedHere.clear();
    Settle();
  }
  return -1;
}

void Walker::Grow() {
  for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
    Reward::Add(RewardRoute::Debug, info->ID, 1);
  for (const ItemInfo* item : Data::GetItemInfoList())
    if (!Reward::IsHeldByBackend(item->ID)) Reward::Add(RewardRoute::Debug, item->ID, 20);
  const int64_t now = Work().GetUnixTime();
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    StageProgress::Enter(*area);
    Work().serverSaveData->areaDictionary[area->ID]->releaseDate = now;
  }
  for (const auto& [ID, levels] : Work().serverSaveData->stageDictionary)
    for (const auto& [level, stage] : levels)
      if (stage->info() == nullptr || stage->info()->type != Define::StageType::Secret)
        stage->releaseDate = stage->unlockDate = stage->firstClearDate = now;
  Choices().stageFirstCleared = false;
  Flags().stadiumUnlocked = true;
  Work().header->Update();
  Screens().home->OpenScene(Home::Scene::Diorama, -1, true);
  Settle();
}

std::map<std::string, Sight::Thing> Walker::LookTwice() {
  auto first = Look().things;
  Wait(40);
  const auto second = Look().things;
  std::erase_if(first, [&second](const auto& each) {
    if (IsRestless(each.first)) return true;
    const auto found = second.find(each.first);
    return found == second.end() || found->second.shows != each.second.shows ||
           (found->second.place - each.second.place).Length() > NEAR;
  });
  return first;
}

std::string Walker::Compare(const std::map<std::string, Sight::Thing>& first, const std::map<std::string, Sight::Thing>& second) {
  // With another name the screen tells of somebody else.
  for (const auto& [name, thing] : first) {
    const auto found = name.ends_with("_name") ? second.find(name) : second.end();
    if (found != second.end() && found->second.shows != thing.shows) return {};
  }
  // The first of each kind names it: numbers, names and lists change with what the player does.
  std::string changes;
  for (const auto& [name, thing] : first) {
    if (name.find('#') != name.npos) continue;
    const auto found = second.find(name);
    if (found == second.end()) changes += "gone: " + name + " " + thing.shows + "\n";
    else if (found->second.shows == thing.shows && (found->second.place - thing.place).Length() > NEAR)
      changes += "moved: " + name + " " + thing.shows + "\n";
    else if (found->second.shows != thing.shows && found->second.shows == Sight::ENDED)
      changes += "ended: " + name + " " + thing.shows + "\n";
  }
  for (const auto& [name, thing] : second)
    if (name.find('#') == name.npos && !first.contains(name)) changes += "new: " + name + " " + thing.shows + "\n";
  return changes;
}
