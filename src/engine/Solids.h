#pragma once

#include "engine/Field.h"
#include "engine/Mesh.h"

namespace engine {

/// Whoever reads a solid's shape has to see that it has names.
std::span<const EnumName> NamesOf(Mesh::Primitive);

/// One primitive of a mesh.
struct Solid {
  Mesh::Primitive shape = Mesh::Primitive::Cube;
  Vector3 at, turn;
  Vector3 size{1, 1, 1};
  Color color;
  /// The area of the texture that it shows: x, y, width and height, from 0 to 1.
  Vector4 uv{0, 0, 1, 1};

  static std::span<const Field> Fields();
};

/// What a mesh is made of. Whatever is round in it gets as many corners as one can see: a few from afar, many in a close-up.
class Solids {
 public:
  explicit Solids(std::vector<Solid> list) : f_list(std::move(list)) {}
  /// Others look the same from near and far.
  bool HasRound() const;
  /// With the primitives' own corners. Workers may, when the main thread has made the primitives.
  void Build(Mesh& mesh) const;
  /// For a picture in which one of the mesh's units is so many pixels long. Only its outside: nothing shows through it.
  Mesh& Seen(float pixelsPerUnit);

 private:
  struct Form {
    int size;
    std::vector<int> corners;
    std::shared_ptr<Mesh> mesh;
  };
  std::vector<int> ChooseCorners(int size) const;

  const std::vector<Solid> f_list;
  std::vector<Form> f_forms;
};

}  // namespace engine
