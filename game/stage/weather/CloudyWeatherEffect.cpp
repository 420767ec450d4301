/*
 * Fills a box of sky above a stage with clouds and keeps their number constant. The effect
 * measures the box once, copies the clouds and launches each at a random place in it. A cloud then
 * ages and drifts by itself until its time is up or it leaves the box, and calls back to be
 * launched again as the same object. Its looks follow from its age alone.
 */
#include "game/stage/weather/CloudyWeatherEffect.h"

#include "engine/object/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"

namespace gearlock {

DESCRIBE(CloudIndividu) { REQUIRES(MeshRenderer); }

void CloudIndividu::InitCloud(bool randomInitialLifeTime, Vector3 speed, float size, float lifeTime, Vector3 minPos,
                              Vector3 maxPos) {
  _speedVector = speed;
  _maxLifeTime = lifeTime;
  _minPos = minPos;
  _maxPos = maxPos;
  _lifeTimeCounter = randomInitialLifeTime ? Random::Current().Range(0.0f, lifeTime) : 0;
  GetObject().SetLocalScale({size, size, size});
  UpdateMaterial();
}

void CloudIndividu::OnUpdate() {
  _lifeTimeCounter += Time::Delta();
  const Vector3 at = Position();
  const bool isInside = at.x >= _minPos.x && at.x <= _maxPos.x && at.z >= _minPos.z && at.z <= _maxPos.z;
  // Returns before the move below, which would otherwise put a relaunched cloud back near its old
  // place. A copy of the callback is called, so it outlives a change of _onDead.
  if (_lifeTimeCounter > _maxLifeTime || !isInside) return Callback(_onDead)();
  UpdateMaterial();
  SetPosition(at + _speedVector * Time::Delta());
}

void CloudIndividu::UpdateMaterial() {
  // A life of no length counts as over, which avoids a division by zero.
  const float life = _maxLifeTime > 0 ? _lifeTimeCounter / _maxLifeTime : 1;
  // Rises from 0 at birth to 1 at half the life and falls back to 0. At a quarter of the life it
  // is 0.5, and the cutoff is 0.5 too.
  const float solidity = Clamp01(1 - std::abs(2 * life - 1));
  if (const Ref<Material> material = Find<MeshRenderer>()->OwnMaterial())
    material->SetFloat("_Cutoff", 0.99f - 0.98f * solidity);
}

DESCRIBE(CloudyWeatherEffect) {
  FIELDS(cloudPrefabTemplate, cloudDensity, minSpeed, maxSpeed, minSize, maxSize, minLifetime, maxLifetime,
         windDirection);
  REQUIRED(cloudPrefabTemplate);
}

void CloudyWeatherEffect::ActivateWeatherEffect(Ref<GameStage> stage) {
  MeasureSky(*stage);
  const int count = RoundToInt(cloudDensity * (_maxPos.x - _minPos.x) * (_maxPos.z - _minPos.z));
  for (int i = 0; i < count; ++i) {
    const Ref<CloudIndividu> cloud =
        Copy(cloudPrefabTemplate, {.parent = &stage->GetObject(), .rotation = Quaternion::Euler(90, 0, 0)});
    // Random ages in the first life keep the clouds from fading in and out together.
    Launch(*cloud, true);
    cloud->SetOnDead({this, [this, cloud] { Launch(*cloud, false); }});
  }
}

Vector3 CloudyWeatherEffect::Wind() const { return Quaternion::Euler(0, windDirection, 0) * Vector3::Forward(); }

void CloudyWeatherEffect::MeasureSky(const GameStage& stage) {
  constexpr float kClearance = 10;
  Vector3 low = stage.Position(), high = low;
  if (const Ref<MeshRenderer> ground = stage.Find<MeshRenderer>()) {
    low = ground->GetBounds().Min();
    high = ground->GetBounds().Max();
  } else if (stage.data) {
    high += Vector3(stage.data->size.x, 0, stage.data->size.y) * ItemGridPositionManager::CellSize();
  }

  const Ref<Light> sun = stage.GetDirectionalLight();
  // A light that does not point down would give a zero or wrong-signed divisor below, so straight
  // down takes its place.
  const Vector3 ray = sun && sun->GetObject().Forward().y < 0 ? sun->GetObject().Forward() : Vector3::Down();
  // Goes back up along the ray until it is 10 above the highest ground. Over flat ground, a ray of
  // (0.6, -0.8, 0) gives a factor of -12.5 and a shift of (-7.5, 10, 0).
  const Vector3 shift = ray * ((high.y - low.y + kClearance) / ray.y);
  const Vector3 margin(maxSize, 0.01f, maxSize);
  // The way an average cloud drifts in its life: 10 to 20 seconds at speeds of 1 to 3 make 15 * 2
  // = 30. The box grows by this on the upwind side only.
  const Vector3 upwind = Wind() * -((minLifetime + maxLifetime) / 2 * (minSpeed + maxSpeed) / 2);
  _minPos = low + shift - margin + Vector3(std::min(upwind.x, 0.0f), 0, std::min(upwind.z, 0.0f));
  _maxPos = high + shift + margin + Vector3(std::max(upwind.x, 0.0f), 0, std::max(upwind.z, 0.0f));
}

void CloudyWeatherEffect::Launch(CloudIndividu& cloud, bool isFirstLife) const {
  Random& random = Random::Current();
  // Relaunched clouds differ slightly in height. This cannot end their life, as a cloud checks
  // only x and z against the box.
  const float height = _minPos.y + (isFirstLife ? 0 : random.Range(-0.0001f, 0.0001f));
  cloud.SetPosition({random.Range(_minPos.x, _maxPos.x), height, random.Range(_minPos.z, _maxPos.z)});
  const float speed = random.Range(minSpeed, maxSpeed), size = random.Range(minSize, maxSize);
  cloud.InitCloud(isFirstLife, Wind() * speed, size, random.Range(minLifetime, maxLifetime), _minPos, _maxPos);
}

}  // namespace gearlock
