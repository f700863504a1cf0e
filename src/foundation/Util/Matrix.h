// Small matrices, row by row.
#pragma once

#include "foundation/Util/Vec2.h"

namespace Util {

// Both matrices are plain values whose fields are named by row, then column. A Vec2 on the right
// of a Matrix2 counts as a column, so in a * b * v the matrix b acts on v first. The constructor
// from two Vec2 takes rows; passing columns gives the transposed matrix, which for a rotation
// turns the other way.
struct Matrix2 {
  double a00, a01, a10, a11;

  constexpr Matrix2(double a00, double a01, double a10, double a11) noexcept : a00(a00), a01(a01), a10(a10), a11(a11) {}
  constexpr Matrix2(Vec2 row0, Vec2 row1) noexcept : Matrix2(row0.X, row0.Y, row1.X, row1.Y) {}
  static const Matrix2 Identity;
  // Anticlockwise, in radians.
  static Matrix2 Rotation(double angle) noexcept;

  // 1 for a rotation, negative for a matrix that mirrors, 0 if the rows are parallel.
  constexpr double Determinant() const noexcept { return a00 * a11 - a01 * a10; }
  friend constexpr Vec2 operator*(const Matrix2& m, Vec2 v) noexcept { return {m.a00 * v.X + m.a01 * v.Y, m.a10 * v.X + m.a11 * v.Y}; }
  friend constexpr Matrix2 operator*(const Matrix2& m, const Matrix2& o) noexcept {
    return {m.a00 * o.a00 + m.a01 * o.a10, m.a00 * o.a01 + m.a01 * o.a11, m.a10 * o.a00 + m.a11 * o.a10, m.a10 * o.a01 + m.a11 * o.a11};
  }
};

// Defined out here because the type is still incomplete inside its own body.
inline constexpr Matrix2 Matrix2::Identity{1, 0, 0, 1};

struct Matrix3 {
  double a00, a01, a02, a10, a11, a12, a20, a21, a22;

  double operator()(int row, int column) const;
  // Expanded along the first row; 0 if the rows are linearly dependent.
  constexpr double Determinant() const noexcept {
    return a00 * (a11 * a22 - a12 * a21) - a01 * (a10 * a22 - a12 * a20) + a02 * (a10 * a21 - a11 * a20);
  }
  friend Matrix3 operator+(const Matrix3& a, const Matrix3& b) noexcept;
  friend Matrix3 operator-(const Matrix3& a, const Matrix3& b) noexcept;
  friend Matrix3 operator*(const Matrix3& a, const Matrix3& b) noexcept;
};

}  // namespace Util
