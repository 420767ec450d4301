#pragma once
#include "engine/object/Macros.h"

// A plain record that fields and calls carry by value; names its members once:
//   struct Seat { int player = 0; std::string hero; ENGINE_STRUCT(Seat, player, hero) };
#define ENGINE_STRUCT(Name, ...)            \
  template <class Visitor>                  \
  void VisitFields(Visitor& visitor) {      \
    ENGINE_EACH(ENGINE_VISIT_, __VA_ARGS__) \
  }                                         \
  static constexpr const char* kStructName = #Name;
#define ENGINE_STRUCT_OF(Name, Base, ...)   \
  template <class Visitor>                  \
  void VisitFields(Visitor& visitor) {      \
    Base::VisitFields(visitor);             \
    ENGINE_EACH(ENGINE_VISIT_, __VA_ARGS__) \
  }                                         \
  static constexpr const char* kStructName = #Name;
#define ENGINE_VISIT_(member) visitor(#member, member);
