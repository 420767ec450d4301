// Whatever a designer puts into a scene, with none of its references set, may complain but must not crash, hang or
// leak.
#include "engine/object/Class.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

void TryComponent(Game& game, const Class& kind) {
  Ref<SceneObject> object = NewObject(kind.name);
  object->AddComponent(kind);
  for (int i = 0; i < 3; ++i) game.Step(1 / 30.0f);
  if (!object) return;  // some remove themselves
  Ref<SceneObject> copy = Copy(object);
  game.Step(1 / 30.0f);
  for (const Ref<SceneObject>& each : {object, copy})
    if (each) each->SetActive(false);
  if (copy) copy->SetActive(true);
  game.Step(1 / 30.0f);
  Destroy(object);
  game.Step(1 / 30.0f);
}

void TryAsset(Game& game, const Class& kind) {
  Ref<Asset> asset = game.Assets().CreateKind(kind).As<Asset>();
  Ref<Asset> copy = game.Assets().CopyAsset(*asset).As<Asset>();
  EXPECT_EQ(&copy->GetClass(), &kind);
  AssetStore::Destroy(asset);
  game.Step(1 / 30.0f);
}

/// The parameter is a share of the classes, so that the cores split the work.
class EveryClass : public testing::TestWithParam<int> {};
constexpr int kShares = 8;

}  // namespace

TEST_P(EveryClass, CanBeCreatedSteppedCopiedAndDestroyed) {
  const std::vector<const Class*>& classes = Class::All();
  for (size_t i = size_t(GetParam()); i < classes.size(); i += kShares) {
    const Class& kind = *classes[i];
    if (kind.IsAbstract()) continue;
    SCOPED_TRACE(kind.name);
    EXPECT_EQ(Class::Find(kind.name), &kind) << "two classes have this name";
    Game game(WithContent());
    game.Log().SetPrinted(false);
    game.Do([&] {
      if (kind.IsA(Component::StaticClass())) TryComponent(game, kind);
      if (kind.IsA(DataAsset::StaticClass())) TryAsset(game, kind);
    });
  }
}
INSTANTIATE_TEST_SUITE_P(, EveryClass, testing::Range(0, kShares));
