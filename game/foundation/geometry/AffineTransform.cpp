/*
 * Changes a transform in place by elementary steps and splits a transform into such steps again.
 */
#include "game/foundation/geometry/AffineTransform.h"

#include <cmath>

namespace TobuKit {

void AffineTransform::Translate(float tx, float ty) {
  // The offset passes through the matrix, so it counts in the transform's own coordinates: after
  // Scale(2, 3), Translate(1, 1) adds (2, 3).
  Tx += A * tx + B * ty;
  Ty += C * tx + D * ty;
}

void AffineTransform::Scale(float sx, float sy) {
  // Multiplies whole rows but leaves Tx and Ty alone, as Rotate does.
  A *= sx;
  B *= sx;
  C *= sy;
  D *= sy;
}

void AffineTransform::Rotate(float angle) {
  const float c = float(std::cos(double(angle))), s = float(std::sin(double(angle)));
  *this = {A * c + C * s, B * c + D * s, C * c - A * s, D * c - B * s, Tx, Ty};
}

AffineTransform::Decomposition AffineTransform::Decompose() const {
  float sx = std::sqrt(A * A + B * B), sy = std::sqrt(C * C + D * D);
  // A negative determinant means mirroring. The sign goes to the row with the smaller diagonal
  // element, so (-1, 0, 0, 1) gives sx = -1 without rotation.
  if (Determinant() < 0) (A < D ? sx : sy) *= -1;
  AffineTransform rest{A / sx, B / sx, C / sy, D / sy, Tx, Ty};
  const float rotation = std::atan2(rest.B, rest.A);
  rest.Rotate(-rotation);
  return {rotation, sx, sy, Tx, Ty, rest};
}

}  // namespace TobuKit
