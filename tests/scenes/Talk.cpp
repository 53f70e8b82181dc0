/*
 * Plays the talks that come before a match in an endless round, with a figure for each of the two
 * speakers. Collect builds the list once the master data is there, and each OnUpdate that finds
 * the last talk exited plays the next one and moves f_next on, back to the first after the last.
 */
#include "devtools/DebugMatchTalk.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Texts.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"

using namespace Orvane;

namespace {

constexpr int32_t TALK_LINE_NUM = 3;

/// First what is written for two captains, then all lines of the others.
class TalkTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || (f_talk && !f_talk->IsExited())) return;
    if (f_talks.empty()) Collect();
    Play(f_talks[f_next]);
    f_next = (f_next + 1) % f_talks.size();
  }

 private:
  struct Talk {
    std::vector<int32_t> IDs;
    std::array<int32_t, 2> speakers;
    int32_t line = -1;
  };

  void Begin() override {
    LoadMasterData(*this);
    Light* light = graphic()->AddLight(this);
    light->ClearRenderLayer();
    light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
    light->SetLightType(Light::LightType::Directional);
    light->SetRotation({78, -104, 0});
  }

  // Special talks keep line -1. The common entries are taken in pairs, once for each line: five of
  // them give (0,1), (2,3) and (4,0), where the remainder brings the last one together with the
  // first, so 3 lines make 9 talks.
  void Collect() {
    for (const SpecialMatchTalkInfo* info : Data::GetSpecialMatchTalkInfoList())
      f_talks.push_back({{info->ID}, {info->characterBid, info->characterAid}});
    std::vector<const CommonMatchTalkInfo*> common;
    for (const CommonMatchTalkInfo* info : Data::GetCommonMatchTalkInfoList()) common.push_back(info);
    for (int32_t line = 0; line < TALK_LINE_NUM; ++line) {
      for (size_t i = 0; i < common.size(); i += 2) {
        const CommonMatchTalkInfo &left = *common[i], &right = *common[(i + 1) % common.size()];
        f_talks.push_back({{right.ID, left.ID}, {left.characterId, right.characterId}, line});
      }
    }
  }

  // The figures of the last talk are removed first, as f_figures holds only one pair. A speaker
  // without character info still gets a figure, but no data is set on it.
  void Play(const Talk& talk) {
    for (const auto& figure : f_figures) RemoveTask(figure);
    std::array<DebugMatchTalk::Figures, 2> teams;
    for (size_t side = 0; side < teams.size(); ++side) {
      auto* figure = AddTask(MakeTask<CharacterFigure>());
      if (const CharacterInfo* speaker = Data::GetCharacterInfo(talk.speakers[side])) figure->SetData(speaker->figureInfo);
      teams[side].emplace_back(figure);
      f_figures[side] = figure;
    }
    f_talk = MakeTask<DebugMatchTalk>(teams[0], talk.speakers[0], teams[1], talk.speakers[1], talk.IDs);
    f_talk->SetTalkLabelIndex(talk.line, talk.line);
    AddTask(f_talk);
  }

  std::vector<Talk> f_talks;
  size_t f_next = 0;
  engine::Own<DebugMatchTalk> f_talk;
  std::array<engine::Ref<CharacterFigure>, 2> f_figures;
};

}  // namespace

void BuildTalk(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<TalkTrial>(); });
}
