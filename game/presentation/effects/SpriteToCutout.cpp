/*
 * Builds a four-cornered mesh for each sprite found below the object and switches the sprite
 * itself off. GenerateMesh first removes the mesh objects of an earlier run, then hands each
 * renderer that has a sprite to Replace. MovePivot stands apart and only changes how the sprites
 * are sorted, inactive ones included.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/render/OwnMesh.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/Core.h"

namespace gearlock {

/// For preparing figures: turns the sprites below it into flat meshes, which take light.
class SpriteToCutout : public Component {
  ENGINE_CLASS(SpriteToCutout, Component)

  void MovePivot() {
    for (const Ref<SpriteRenderer>& sprite : GetObject().FindAllBelow<SpriteRenderer>(true))
      sprite->sortsByPivot = true;
  }

  void GenerateMesh() {
    // Everything below with a mesh renderer goes, whatever its name, so a mesh placed by hand is
    // lost too. Destroying one object can take others in the list with it, hence the null check.
    for (const Ref<MeshRenderer>& earlier : GetObject().FindAllBelow<MeshRenderer>())
      if (earlier && &earlier->GetObject() != &GetObject()) DestroyNow(&earlier->GetObject());
    for (const Ref<SpriteRenderer>& sprite : GetObject().FindAllBelow<SpriteRenderer>())
      if (sprite->GetSprite()) Replace(*sprite);
  }

  /// Every sprite is a drawing of its own, so each quad covers all of its texture.
  void Replace(SpriteRenderer& sprite) {
    const Rect rect = sprite.GetSprite()->WorldRect();
    const Vector2 low = rect.Min(), high = rect.Max();
    MeshData quad;
    quad.vertices = {{low.x, high.y, 0}, {high.x, high.y, 0}, {low.x, low.y, 0}, {high.x, low.y, 0}};
    quad.coordinates = {{0, 1}, {1, 1}, {0, 0}, {1, 0}};
    // Corners 0 to 3 are upper left, upper right, lower left and lower right; both triangles run
    // the same way round, so they face the same side.
    quad.parts = {{0, 1, 3, 0, 3, 2}};
    quad.RecalculateNormals();

    const Ref<SceneObject> cutout = NewObject("Cutout");
    cutout->SetParent(&sprite.GetObject(), false);
    const Ref<MeshRenderer> body = cutout->Add<MeshRenderer>();
    body->SetMesh(OwnMesh().Set(*cutout, std::move(quad)));
    body->SetSharedMaterial(mat);
    body->OwnValues().SetTexture("_MainTex", sprite.GetSprite());
    // Otherwise the sprite would be drawn along with its mesh.
    sprite.SetEnabled(false);
  }

  Ref<Material> mat;
};

DESCRIBE(SpriteToCutout) {
  FIELDS(mat);
  OPERATIONS(MovePivot, GenerateMesh);
}

}  // namespace gearlock
