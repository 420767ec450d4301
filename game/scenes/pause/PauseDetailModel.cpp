#include "game/scenes/pause/PauseDetailModel.h"

#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

std::string PauseDetailProjectileModel::GetName() const { return _data->GetName(); }
std::string PauseDetailProjectileModel::GetDescription() const { return _data->GetDescription(); }
std::string PauseDetailProjectileModel::GetIconID() const { return _data->TankSpriteName; }
int PauseDetailProjectileModel::GetDamage() const { return _data->Damage(); }
int PauseDetailProjectileModel::GetDurrability() const { return _data->MidAirDamage(); }
float PauseDetailProjectileModel::GetSpeed() const { return _data->AirSpeed(); }

std::string PauseDetailRelicModel::GetName() const { return _modifier->ModifierName(); }
std::string PauseDetailRelicModel::GetDescription() const { return _modifier->ModifierDescription(); }
std::string PauseDetailRelicModel::GetIconID() const { return _modifier->iconName; }

}  // namespace gearlock
