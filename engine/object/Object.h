#pragma once
#include <string>

#include "engine/object/Tracked.h"

namespace engine {

class Class;
class ContentFaults;
class Description;

/// Base of everything that has a class description: scene objects, components, assets and shared records.
class Object : public Tracked {
 public:
  virtual const Class& GetClass() const = 0;
  /// The name that players of the log know it by.
  virtual std::string DisplayName() const;
  /// Names what is wrong with the fields that content has set. Only the check of the content calls it; nothing wakes.
  virtual void CheckContent(ContentFaults& faults) const {}

  static const Class& StaticClass();
  static void DescribeAll(Object&, Description&) {}
};

/// A plain record or screen model that several things share. Kept by Shared<T>, freed with the last of them.
/// Records can own callbacks: a callback whose record is gone is skipped.
class Record : public Object {
 public:
  static const Class& StaticClass();
  const Class& GetClass() const override { return StaticClass(); }

 protected:
  void OnReleased() override { delete this; }
};

}  // namespace engine
