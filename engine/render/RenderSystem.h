#pragma once
#include <memory>

#include "engine/math/Rect.h"
#include "engine/render/Picture.h"
#include "engine/scene/System.h"

namespace engine {

class Camera;
class CameraBrain;
class Component;
class Light;
class MeshFronts;
class Painter;
class ParticleSystem;
class Projector;
class Renderer;
class TargetGroup;
class TrailRenderer;
class VirtualCamera;
class Window;
struct Lighting;
struct View;

/// What lies on top of the world or of one camera's picture: a canvas.
class IScreenLayer {
 public:
  virtual ~IScreenLayer() = default;
  /// Null: over everything.
  virtual Camera* LayerCamera() const = 0;
  virtual int LayerOrder() const = 0;
  /// The painter's units are the window's pixels, from the lower left.
  virtual void PaintLayer(Painter& painter) = 0;
};

/// Moves cameras and particles, and draws the picture where there is a window.
class RenderSystem : public System {
  ENGINE_SYSTEM(RenderSystem)

 public:
  RenderSystem();
  ~RenderSystem() override;
  static RenderSystem& Current();

  /// From now on the game is drawn there. The window must outlive the game or be taken away with null.
  void SetWindow(Window* window);
  Window* GetWindow() const { return _window; }
  /// Off: frames are not drawn until a picture is asked for, which makes scripted play fast.
  void DrawEachFrame(bool isOn) { _drawsEachFrame = isOn; }
  /// The game as it looks now. Empty without a window.
  Picture TakePicture();

  // The game asks Application for these.
  Vector2Int ScreenSize() const;
  float DotsPerInch() const;
  bool IsFullScreen() const;
  void SetResolution(int width, int height, bool isFullScreen);

  void Add(IScreenLayer& layer) { _layers.push_back(&layer); }
  void Remove(IScreenLayer& layer) { std::erase(_layers, &layer); }

  // Components join while they are switched on.
  void Add(Camera& c) { _cameras.push_back(&c); }
  void Add(CameraBrain& c) { _brains.push_back(&c); }
  void Add(Light& c) { _lights.push_back(&c); }
  void Add(Projector& c) { _projectors.push_back(&c); }
  void Add(Renderer& c);
  void Add(TargetGroup& c) { _groups.push_back(&c); }
  void Add(VirtualCamera& c) { _virtualCameras.push_back(&c); }
  void Remove(Camera& c) { std::erase(_cameras, &c); }
  void Remove(CameraBrain& c) { std::erase(_brains, &c); }
  void Remove(Light& c) { std::erase(_lights, &c); }
  void Remove(Projector& c) { std::erase(_projectors, &c); }
  void Remove(Renderer& c);
  void Remove(TargetGroup& c) { std::erase(_groups, &c); }
  void Remove(VirtualCamera& c) { std::erase(_virtualCameras, &c); }

  const std::vector<Camera*>& Cameras() const { return _cameras; }
  const std::vector<VirtualCamera*>& VirtualCameras() const { return _virtualCameras; }
  uint64_t NextSwitch() { return ++_switches; }
  /// Of the last drawn frame.
  int DrawCount() const { return _drawCount; }
  int TriangleCount() const { return _triangleCount; }
  size_t TextureBytes() const;
  /// Of the camera that is being painted: a colour over all that it sees. Clear outside of that.
  const Color& Mood() const { return _mood; }

  void Animate() override;
  void Layout() override;
  void Draw() override;

 private:
  void Paint();
  void PaintWorld(const Camera& camera, const Rect& shown);
  Lighting LightingFor(const View& view) const;
  struct Body;
  struct Caster;
  struct ShadowMap;
  void PaintShadows(const Camera& camera, const View& view, const Vector3& sunlight, const std::vector<Caster>& casters,
                    const std::vector<Body>& bodies);
  struct Receiver;
  void PaintBodies(const View& view, const std::vector<Body>& bodies);
  void PaintBlobs(const Camera& camera, const std::vector<Receiver>& receivers);
  void PaintLayers(const Camera* camera, int firstOrder = std::numeric_limits<int>::min(),
                   int endOrder = std::numeric_limits<int>::max());

  Window* _window = nullptr;
  std::unique_ptr<Painter> _painter;
  std::unique_ptr<ShadowMap> _shadowMap;  // as the painter holds it
  std::unique_ptr<MeshFronts> _fronts;
  bool _drawsEachFrame = true;
  int _drawCount = 0, _triangleCount = 0;
  std::string _paintedScene;
  Color _mood = Color::Clear();
  Vector2Int _sizeWithoutWindow{1920, 1080};
  bool _isFullScreenWithoutWindow = false;

  std::vector<Camera*> _cameras;
  std::vector<CameraBrain*> _brains;
  std::vector<Light*> _lights;
  std::vector<Projector*> _projectors;
  std::vector<Renderer*> _renderers;
  std::vector<ParticleSystem*> _particles;  // the renderers that move by themselves
  std::vector<TrailRenderer*> _trails;
  std::vector<TargetGroup*> _groups;
  std::vector<VirtualCamera*> _virtualCameras;
  std::vector<IScreenLayer*> _layers;
  uint64_t _switches = 0;
};

}  // namespace engine
