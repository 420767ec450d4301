#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace engine {
class Animator;
class Light;
class ParticleSystem;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class ScrapColorQueue;
class GameEvent;
struct QueuedScrap;

/// The recycler: swallows scrap into the colour queue, and shows the queue with a light and sparks.
class ScrapAbsorber : public NetworkBehaviour {
  ENGINE_CLASS(ScrapAbsorber, NetworkBehaviour)

 public:
  /// Of equally near ones the one that was enabled first.
  static Ref<ScrapAbsorber> GetNearestActiveAbsorber(const Vector3& epicentrum);
  static Ref<ScrapAbsorber> GetRandomActiveAborber();

  /// Scrap for which the nearest recycler has no recipe now.
  static bool IsUseless(const GrabInteractible& thing);
  /// Whether a recipe can still use it, after what has been swallowed and what flies in. What isn't scrap fits.
  bool FitsARecipe(const Ref<GrabableComponent>& item) const;
  bool FitsARecipe(int scrapType) const;
  /// It holds one, and no recipe takes another with it.
  bool HasEnoughOf(int scrapType) const;
  /// Also what fits none, while the crew gets a shot for it and no trash.
  bool Welcomes(const Ref<GrabableComponent>& item) const;

  /// Whoever brings it there now can't have noticed yet that a friend's piece, which flies in, has taken its use.
  static bool ComesTooLate(const Ref<GrabableComponent>& item, const Vector3& place);

  bool IsAwaitingThrow() const { return !ComingIn().IsEmpty(); }
  /// Into any recycler.
  static bool IsComingIn(const GrabInteractible& thing);

  /// The types in the heroes' hands and in flight to a recycler. Guests don't know of all flights.
  static List<int> TypesOnTheirWay();

  /// In a session only the host's call counts.
  void AbsorbScrap(Ref<GrabableComponent> absorbed);
  void AbsorbScrapAction(Ref<GrabableComponent> absorbed);
  void OnBlueprintFail();
  void UpdateScrapView();

  void Rpc_RequestAbsorbScrap(Ref<GrabableComponent> absorbed);
  void Rpc_BroadcastAbsorbScrap();
  void Rpc_BroadcastAbsorbColor(Color currentColor, bool voltOn);

 private:
  using Pieces = List<Ref<ProjectileScrapController>>;

  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void ShowQueue(const Color& color, bool isFilled);
  List<QueuedScrap> ScrapAfter(const Pieces& pieces) const;
  Pieces InFlightHere() const;
  Pieces ComingIn() const;
  bool IsEarly(const ProjectileScrapController& piece) const;
  void TakeEarlyOnes();
  void LookForThrows();
  void CallForScrap();

  static inline GameLocal<List<Ref<ScrapAbsorber>>> _activeScrapAbsorber;

  Ref<GameEvent> _scrapAbsorbedEvent;
  Ref<ParticleSystem> absorbEffect;
  Ref<Animator> animator;
  Ref<ScrapColorQueue> projectileScrapSetOnQueue;
  Ref<Light> voltLight;
  Ref<ParticleSystem> voltParticles;
  List<Ref<SceneObject>> _call;    // shown while somebody holds scrap that fits a recipe
  Ref<SpriteRenderer> _throwSign;  // while somebody could throw such a piece in, or aims it there
  float maxLightIntensity = 4;
  float lightBlinkDuration = 0.5f;  // seconds

  Replicated<Ref<GrabableComponent>> _networkAbsorbed;
  Replicated<Pieces> _networkComingIn;
  Pieces _comingIn;
  std::array<double, ProjectileScrapController::kTypeCount> _fittedAt{};  // when such a piece in hand last did
  Pieces _early;                                                          // put in, but not yet swallowed
  float lightCounter = 0;                                                 // seconds left of the flash
};

}  // namespace gearlock
