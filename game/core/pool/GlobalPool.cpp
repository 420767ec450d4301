/*
 * Hands out copies of template objects by name and takes them back for reuse. A fetch looks for a
 * free copy, makes more when there is none, then strikes the copy from its stock, activates it and
 * moves it under the active parent. A return reverses this. The object's name is the key
 * throughout, so a copy that was renamed while in use no longer finds its own stock.
 */
#include "game/core/pool/GlobalPool.h"

#include "game/core/util/Singleton.h"

namespace gearlock {

DESCRIBE(GlobalPool) {
  FIELDS(_poolParent, _activeParent);
  OPERATIONS(ReturnToPool);
}

DESCRIBE(GlobalPoolObject) { OPERATIONS(ReturnToPool); }

void GlobalPool::OnStart() {
  Logger::Log("Initialize Pool Start");
  Instance = this;
  KeepAcrossLoadsIfRoot(GetObject());
  Logger::Log("Initialize Pool End");
}

Ref<SceneObject> GlobalPool::Fetch(const std::string& objectName, const std::string& folderPath, int poolCount) {
  // The asset is loaded only when the name has no stock or the stock has lost its source. A known
  // name that has run dry grows from the stored source.
  if (GetObject(objectName) || CreateNewPool(objectName, poolCount)) return HandOut(objectName);
  // Paths ignore letter case, so the template's own name may be spelt otherwise.
  return Fetch(AssetStore::Load<SceneObject>(folderPath + "/" + objectName), poolCount);
}

Ref<SceneObject> GlobalPool::Fetch(Ref<SceneObject> templateObject, int poolCount) {
  if (!templateObject) return {};
  const std::string name = templateObject->Name();
  if (!GetObject(name) && !CreateNewPool(name, poolCount)) CreateNewPool(templateObject, poolCount);
  return HandOut(name);
}

Ref<SceneObject> GlobalPool::HandOut(const std::string& name) {
  const Ref<SceneObject> copy = GetObject(name);
  if (!copy) return {};
  _pool[name].copies.Remove(copy);
  copy->SetActive(true);
  // This parent goes with its scene, so a fetch after a scene change may have to make a new one.
  if (!_activeParent) _activeParent = NewObject("Active Pool");
  copy->SetParent(_activeParent);
  return copy;
}

void GlobalPool::ReturnToPool(Ref<SceneObject> returnedObject) {
  if (!returnedObject || !_pool.Contains(returnedObject->Name())) return;
  returnedObject->SetActive(false);
  returnedObject->SetParent(PoolParent());
  List<Ref<SceneObject>>& copies = _pool[returnedObject->Name()].copies;
  // Returning the same object twice leaves a single entry.
  if (!copies.Contains(returnedObject)) copies.Add(returnedObject);
}

Ref<SceneObject> GlobalPool::GetObject(const std::string& itemID) const {
  // Being listed is not enough: a copy that was destroyed or moved away from the pool parent is
  // passed over.
  if (const Stock* stock = _pool.Find(itemID))
    for (const Ref<SceneObject>& copy : stock->copies)
      if (copy && copy->Parent() == PoolParent()) return copy;
  return {};
}

bool GlobalPool::CreateNewPool(const std::string& newPoolName, int poolCount) {
  const Stock* stock = _pool.Find(newPoolName);
  return stock && CreateNewPool(stock->source, poolCount);
}

bool GlobalPool::CreateNewPool(Ref<SceneObject> newPooledObject, int poolCount) {
  if (!newPooledObject) return false;
  const std::string name = newPooledObject->Name();
  List<Ref<SceneObject>> copies;
  // With a poolCount of 0 the stock is registered empty and the result is still true, so the fetch
  // that asked gets nothing.
  for (int i = 0; i < poolCount; ++i) {
    const Ref<SceneObject> copy = copies.Add(Copy(newPooledObject, {.parent = PoolParent()}));
    if (!copy->FindBelow<GlobalPoolObject>(true)) copy->Add<GlobalPoolObject>();
    // ReturnToPool finds the stock by this name, so the copy must bear exactly the template's.
    copy->SetName(name);
    copy->SetActive(false);
  }
  Stock& stock = _pool.GetOrAdd(name);
  // The first source stays as long as it exists; another template of the same name only adds its
  // copies.
  if (!stock.source) stock.source = newPooledObject;
  stock.copies.AddRange(copies);
  return true;
}

Ref<SceneObject> GlobalPool::PoolParent() const { return _poolParent ? _poolParent : &GetObject(); }

void GlobalPoolObject::ReturnToPool() {
  if (GlobalPool::Instance) GlobalPool::Instance->ReturnToPool(_actingParent ? _actingParent : &GetObject());
}

}  // namespace gearlock
