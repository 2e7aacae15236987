#pragma once
// Farm animals and townspeople for pages of the gallery.
#include "game/gallery/People.h"

namespace Gallery {

class Animal final : public Figure {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("kind", _kind);
    field("colour", _colour);
    field("wears", _wears);
    field("size", _size);
  }
  void OnStart() override;
  /// `what`: "walk", "stand", "turn", or an action of this animal, such as "joy".
  void Perform(const std::string& what) override;

 private:
  Task<> Come();

  std::string _kind, _colour;
  std::vector<std::string> _wears;
  float _size = 100;
  WeakRef<Halvo::AvatarView> _view;
};

/// Townsperson, made of texture sheets or of a skeleton.
class Neighbour final : public Figure {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("code", _code);
    field("skin", _skin);
    field("size", _size);
  }
  void OnStart() override;
  /// `what`: "turn", "talk", "smile", "walk", "stand" or "hello".
  void Perform(const std::string& what) override;

 private:
  Task<> Come();

  std::string _code, _skin;
  float _size = 100;
  WeakRef<Halvo::IAvatarView> _view;
};

}  // namespace Gallery
