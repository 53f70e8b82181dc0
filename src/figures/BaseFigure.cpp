/*
 * Shows, hides and tints the pedestal, shifting the figure's hook within the root model to match.
 */
#include "figures/BaseFigure.h"

namespace Orvane {

void BaseFigure::ShowPedestal() {
  // Set before the null check, so the choice is remembered even while either model is missing.
  f_shownPedestal = true;
  if (f_pedestalModel == nullptr || f_rootModel == nullptr) return;
  f_pedestalModel->Show();
  f_rootModel->SetPosition(f_figureHookPosition, FIGURE_HOOK_PREFAB_NAME);
}

void BaseFigure::HidePedestal(bool correctPosition) {
  f_shownPedestal = false;
  if (f_pedestalModel == nullptr || f_rootModel == nullptr) return;
  f_pedestalModel->Hide();
  f_rootModel->SetPosition(correctPosition ? Vector3() : f_figureHookPosition, FIGURE_HOOK_PREFAB_NAME);
}

// Without a pedestal model the colour is dropped, not kept for later.
void BaseFigure::SetPedestalColor(const Color& color) {
  if (f_pedestalModel != nullptr) f_pedestalModel->SetColor(color);
}

}  // namespace Orvane
