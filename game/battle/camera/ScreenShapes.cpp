// What fits the picture to a device's screen. Only content names these classes, so they have no header.
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/core/Core.h"
#include "game/core/util/Singleton.h"
#include "game/presentation/screens/ScreenAdjustController.h"

namespace gearlock {

/// Hands cameras to the letterbox beside it, for as long as the game runs.
class LetterBoxManagement : public Component {
  ENGINE_CLASS(LetterBoxManagement, Component)

 public:
  static inline GameLocal<Ref<LetterBoxManagement>> Instance;

  void RegisterRuntimeCamera(Ref<Camera> camera) {
    const Ref<Letterbox> forceCameraRatio = Find<Letterbox>();
    if (!forceCameraRatio || !camera || runtimePermanentCamera.Contains(camera)) return;
    runtimePermanentCamera.Add(camera);
    forceCameraRatio->Register(camera, {0.5f, 0.5f});
    forceCameraRatio->Recalculate();
  }

 private:
  void OnWake() override {
    if (Instance) return Destroy(this);
    Instance = this;
    KeepAcrossLoadsIfRoot(GetObject());
  }
  void OnDisabled() override { runtimePermanentCamera.Clear(); }

  List<Ref<Camera>> runtimePermanentCamera;
};
DESCRIBE(LetterBoxManagement) { OPERATIONS(RegisterRuntimeCamera); }

class LetterBoxCameraComponent : public Component {
  ENGINE_CLASS(LetterBoxCameraComponent, Component)

  void OnEnabled() override {
    if (LetterBoxManagement::Instance) LetterBoxManagement::Instance->RegisterRuntimeCamera(Find<Camera>());
  }
};
DESCRIBE(LetterBoxCameraComponent) {}

/// Marks the camera of the screens, and shows the picture at the adjusted scale.
class AspectUtility : public Component {
  ENGINE_CLASS(AspectUtility, Component)

 public:
  /// The first enabled one.
  static Ref<AspectUtility> instance() { return _activeInstances->IsEmpty() ? nullptr : _activeInstances->First(); }

 private:
  void OnEnabled() override { _activeInstances->Add(this); }
  void OnStart() override { ScreenAdjustController::ApplyScale(ScreenAdjustController::Scale()); }
  void OnDisabled() override { _activeInstances->Remove(Ref<AspectUtility>(this)); }

  static inline GameLocal<List<Ref<AspectUtility>>> _activeInstances;
};
DESCRIBE(AspectUtility) {}

/// Gives the canvas beside it a camera, unless it has one.
class CanvasCameraAssigner : public Component {
  ENGINE_CLASS(CanvasCameraAssigner, Component)

  static constexpr const char* UI_CAM = "UI Camera";

  void OnEnabled() override {
    if (Find<Canvas>()->GetCamera()) return;
    if (_cameraTag == UI_CAM) {
      StartRoutine(TakeUICamera());
    } else if (const List<Ref<SceneObject>> tagged = SceneManager::FindAllByTag(_cameraTag); !tagged.IsEmpty()) {
      Find<Canvas>()->SetCamera(tagged.First()->Find<Camera>());
    }
  }

  Routine TakeUICamera() {
    while (!AspectUtility::instance()) co_await NextFrame();
    Find<Canvas>()->SetCamera(AspectUtility::instance()->Find<Camera>());
  }

  std::string _cameraTag = UI_CAM;
};
DESCRIBE(CanvasCameraAssigner) {
  FIELDS(_cameraTag);
  REQUIRES(Canvas);
}

/// Shows the variant of a layout that fits its canvas: upright or lying, for phones or for tablets.
class OrientationSwitcher : public Component {
  ENGINE_CLASS(OrientationSwitcher, Component)

  static constexpr float TABLETRATIOCUTOFF = 1.5f;

  void OnWake() override {
    if (!landscape) landscape = GetObject().FindChild("Landscape");
    if (!portrait) portrait = GetObject().FindChild("Portrait");
    if (!landscapeTablet) landscapeTablet = GetObject().FindChild("LandscapeTablet");
    if (!portraitTablet) portraitTablet = GetObject().FindChild("PortraitTablet");
    if (landscape && portrait) return SetOrientation();
    LogError("Landscape or Portrait view missing in OrientationSwitcher");
    SetActive(false);
  }

  void OnRectangleChanged() override {
    if (landscape && portrait) SetOrientation();
  }

  void SetOrientation() {
    const Vector2 size = Find<Rectangle>()->Size();
    const bool isPortrait = size.y > size.x;
    Find<CanvasScaler>()->SetReferenceSize(isPortrait ? portraitRR : landscapeRR);
    Find<CanvasScaler>()->SetMatch(isPortrait ? 0.8f : 0.2f);
    const bool isTablet =
        landscapeTablet && portraitTablet && std::max(size.x, size.y) < TABLETRATIOCUTOFF * std::min(size.x, size.y);
    if (landscapeTablet) landscapeTablet->SetActive(isTablet && !isPortrait);
    if (portraitTablet) portraitTablet->SetActive(isTablet && isPortrait);
    landscape->SetActive(!isTablet && !isPortrait);
    portrait->SetActive(!isTablet && isPortrait);
  }

  Ref<SceneObject> landscape, portrait, landscapeTablet, portraitTablet;  // else the children of these names
  Vector2 landscapeRR{1920, 1080}, portraitRR{1080, 1980};                // reference sizes
};
DESCRIBE(OrientationSwitcher) {
  FIELDS(landscape, portrait, landscapeTablet, portraitTablet, landscapeRR, portraitRR);
  REQUIRES(Canvas);
}

}  // namespace gearlock
