#pragma once

namespace TobuKit {

/// Moves, scales and turns points of the plane: the rows (A, B) and (C, D), and where the origin goes.
struct AffineTransform {
  float A = 1, B = 0, C = 0, D = 1, Tx = 0, Ty = 0;

  float Determinant() const { return A * D - B * C; }
  void Translate(float tx, float ty);
  void Scale(float sx, float sy);
  void Rotate(float angle);

  struct Decomposition;
  Decomposition Decompose() const;
};

struct AffineTransform::Decomposition {
  float Rotation, Sx, Sy, Tx, Ty;  // radians
  AffineTransform Reminder;        // what is left without the turn and the scale
};

}  // namespace TobuKit
