#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "scenes/Menus.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/MapDialogs.h"
#include "screens/map/MapTelop.h"
#include "screens/map/SeriesSelect.h"

using namespace Orvane;

namespace {

/// The shelf of stories and the places of a story, over and over. A place shows its title; who goes back reads a notice.
class MapTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (!f_begun || Data::IsLoading() || (f_open != nullptr && !f_open->IsExited())) return;
    Next();
  }

 protected:
  void Begin() override {
    Data::CreateInstance();
    Data::SetOwner(this);
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    Work().SetUnixTime(1'700'000'000);
    f_begun = true;
  }

 private:
  void Next() {
    const int32_t answer = f_open != nullptr ? f_open->GetExitCode() : SeriesSelect::EXIT_CODE_BACK;
    if (f_open == nullptr) Work().serverSaveData->EndLoad();
    if (dynamic_cast<const SeriesSelect*>(f_open.get()) != nullptr) {
      if (answer == SeriesSelect::EXIT_CODE_BACK) return Open(MakeTask<AreaLockDialog>(Define::Series::Series1));
      const engine::Own<AreaSelect> places = MakeTask<AreaSelect>(false);
      Open(places);
      return places->SetSeriesID(Work().localSaveData->area.selectedSeriesID);
    }
    if (dynamic_cast<const AreaSelect*>(f_open.get()) != nullptr && answer > AreaSelect::EXIT_CODE_SERIES)
      return Open(MakeTask<MapTelop>(MapTelop::Type::AreaClear, answer, [] {}));
    Open(MakeTask<SeriesSelect>(false));
  }
  void Open(const engine::Own<Menu>& menu) {
    AddTask(menu);
    f_open = menu;
  }

  bool f_begun = false;
  engine::Own<Menu> f_open;
};

}  // namespace

void BuildMap(engine::Scene& scene) {
  StartTrial(scene, [] { return engine::Own<Task>(MakeTask<MapTrial>()); });
}
