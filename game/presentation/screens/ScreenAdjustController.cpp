#include "game/presentation/screens/ScreenAdjustController.h"

#include "engine/render/Material.h"
#include "game/core/AssetPath.h"
#include "game/data/save/SaveGameSettingVariable.h"

namespace gearlock {
namespace {

struct Paths {
  ASSET(Material, GetScalerMaterial, "/UI/Screen Adjust/Mat_Screen_Adjust");
};

}  // namespace

DESCRIBE(ScreenAdjustController) {}

void ScreenAdjustController::ApplyScale(float scale) { Paths::GetScalerMaterial()->SetFloat("_Scale", scale); }

void ScreenAdjustController::StartAdjust(Callback<void()> onComplete) {
  const Ref<SaveGameSettingVariable> settings = SaveGameSettingVariable::Get();
  if (settings->Data().CurrentAspectRatio <= 0) settings->SetNewAspectRatio(1);
  ApplyScale(settings->Data().CurrentAspectRatio);
  onComplete();
}

}  // namespace gearlock
