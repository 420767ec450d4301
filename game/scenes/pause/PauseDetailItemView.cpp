#include "game/scenes/pause/PauseDetailItemView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/presentation/text/zuSystemLanguage.h"

namespace gearlock {

DESCRIBE(PauseDetailItemView) {
  FIELDS(_nameText, _descriptionText);
  REQUIRED(_nameText, _descriptionText);
}

void PauseDetailItemView::Invalidate() {
  if (!Model()) return;
  _nameText->SetText(Model()->GetName());
  _descriptionText->SetText(Model()->GetDescription());
  zuSystemLanguage::FitDescription(*_descriptionText);
  BaseView::Invalidate();
}

void PauseDetailItemView::SpawnAt(const SceneObject& source, float scale) {
  Activate();
  SetPosition(source.Position());
  _inTween.Kill();
  GetObject().SetLocalScale({});
  _inTween = Tween::Scale(this, scale, 0.3f).SetUnscaled();
}

void PauseDetailItemView::Reverse() {
  const Ref<Rectangle> card = Find<Rectangle>();
  card->SetPivot({1 - card->Pivot().x, card->Pivot().y});
}

DESCRIBE(PauseDetailItemRelicView) {}

DESCRIBE(PauseDetailItemProjectileView) {
  FIELDS(_projectileImage, _textSTR, _textDUR, _textSPD);
  REQUIRED(_projectileImage, _textSTR, _textDUR, _textSPD);
}

void PauseDetailItemProjectileView::Invalidate() {
  if (const auto projectile = BaseModel().As<PauseDetailProjectileModel>()) {
    _textSTR->SetNumber(projectile->GetDamage());
    _textDUR->SetNumber(projectile->GetDurrability());
    _textSPD->SetText(GeneralText(projectile->GetSpeed()));
    _projectileImage->ChangeSprite(projectile->GetIconID());
  }
  PauseDetailItemView::Invalidate();
}

}  // namespace gearlock
