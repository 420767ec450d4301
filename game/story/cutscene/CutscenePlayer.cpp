#include "game/story/cutscene/CutscenePlayer.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/core/util/Singleton.h"
#include "game/story/cutscene/CutsceneData.h"

namespace gearlock {

DESCRIBE(CutscenePlayer) {
  FIELDS(fader);
  OPERATIONS(FadeIn);
}

void CutscenePlayer::OnWake() {
  if (ClaimInstance(instance, this)) SceneManager::KeepAcrossLoads(GetObject());
}

void CutscenePlayer::PreloadCutsceneData(const std::string& cutsceneName) {
  _preloaded->Set(cutsceneName, TryGetPreloadCutsceneData(cutsceneName));
}

Ref<CutsceneData> CutscenePlayer::TryGetPreloadCutsceneData(const std::string& cutsceneName) {
  const Ref<CutsceneData>* preloaded = _preloaded->Find(cutsceneName);
  return preloaded ? *preloaded : AssetStore::Load<CutsceneData>("Cutscenes/" + cutsceneName);
}

void CutscenePlayer::FadeIn(float duration) {
  if (fader->GetAlpha() > 0) Tween::Alpha(fader, 0, duration);
}

}  // namespace gearlock
