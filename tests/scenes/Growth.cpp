/*
 * Opens one screen about characters or the player over and over, with a prepared player behind it.
 * GrowthMain is a template over the screen: Begin() sets up cameras, wipe and master data, and
 * OnUpdate() waits for data and player, hands out experience and items before the first screen,
 * and makes a new screen whenever the last has exited. The Build functions differ only in the
 * screen they name.
 */
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/character/CharacterKizuna.h"
#include "screens/character/CharacterRankup.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/homecharacter/HomeCharacterSetting.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/profile/Profile.h"
#include "screens/stamps/StampEdit.h"
#include "ui/Wipe.h"

using namespace Orvane;

namespace {

constexpr int32_t LIMIT_BREAKER = 360500271, EXERCISE_BOOK = 360800011, THICK_EXERCISE_BOOK = 360800021;

/// A new player's first character, what he begins with, and enough for skills, ranks and limit breaks. The second has reached
/// his highest level.
template <class Screen>
class GrowthMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    // Needs at least two characters: the first may go to the screen's constructor below, the
    // second gets its highest experience.
    const auto first = Work().serverSaveData->characterDictionary.begin();
    // An empty f_menu marks the first round, so the gifts come once and not with every screen.
    if (!f_menu) {
      Work().missionChecker = std::make_shared<MissionChecker>();
      CharacterEntity& second = *(*std::next(first)).second;
      second.SetExp(second.maxExp());
      for (const int32_t itemID : {LIMIT_BREAKER, EXERCISE_BOOK, THICK_EXERCISE_BOOK})
        Reward::Add(Reward::Route::Debug, itemID, 20);
      for (const ItemInfo* item : Data::GetItemInfoList())
        if (item->itemEffectType == Define::ItemEffectType::RarityUp) Reward::Add(Reward::Route::Debug, item->ID, 9);
    }
    // Decided while compiling: the branch not taken is dropped, so a screen needs just one of the
    // two constructors. The second kind gets an empty sort list and the first character's ID.
    if constexpr (std::is_default_constructible_v<Screen>) f_menu = MakeTask<Screen>();
    else f_menu = MakeTask<Screen>(CharacterSortInfoList(), (*first).second->ID());
    AddTask(f_menu);
  }

 private:
  void Begin() override {
    LoadMasterData(*this);
    // For special moves, and for figures that are seen from all sides.
    AddWorldCamera();
    Work().cameras[Define::CAMERA_UI] = graphic()->GetCamera(Define::RENDER_LAYER_UI);
    Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
    Camera* figures = graphic()->Add3DCamera();
    // Lays figures over the picture already drawn: this camera clears depth only and draws no
    // layer but its own. It starts hidden and is reached through Work().cameras.
    figures->SetClearFlag(Camera::ClearFlags::Depth);
    figures->SetDepth(Define::CAMERA_DEPTH_FIGURE_VIEW);
    figures->ClearRenderLayer();
    figures->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
    figures->SetFieldOfView(25);
    figures->Hide();
    Work().cameras[Define::CAMERA_FIGURE_VIEW] = figures;
  }

  TrialPlayer f_player;
  engine::Own<Screen> f_menu;
};

template <class Screen>
void Build(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<GrowthMain<Screen>>(); });
}

}  // namespace

void BuildGrowth(engine::Scene& scene) { Build<CharacterStrengthening>(scene); }
void BuildRankup(engine::Scene& scene) { Build<CharacterRankup>(scene); }
void BuildBonds(engine::Scene& scene) { Build<CharacterKizuna>(scene); }
void BuildProfile(engine::Scene& scene) { Build<CharacterProfile>(scene); }
void BuildCard(engine::Scene& scene) { Build<Profile>(scene); }
void BuildStamps(engine::Scene& scene) { Build<StampEdit>(scene); }
void BuildGreetings(engine::Scene& scene) { Build<HomeCharacterSetting>(scene); }
