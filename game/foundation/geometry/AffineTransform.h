#pragma once

namespace TobuKit {

/// 2D affine transform with the matrix rows (A, B) and (C, D) and the translation (Tx, Ty).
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
  float Rotation, Sx, Sy, Tx, Ty;  // Rotation in radians
  AffineTransform Reminder;        // what remains without rotation and scale
};

}  // namespace TobuKit
