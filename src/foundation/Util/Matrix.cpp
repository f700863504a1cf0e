/*
 * Sums, differences and products of 3x3 matrices share one helper, which calls a lambda for the
 * nine positions, row by row. The lambdas read their operands through the element access with its
 * index check, and since they pass 0 to 2 only, that check can't throw out of the noexcept
 * operators.
 */
#include "foundation/Util/Matrix.h"

#include <cmath>

#include "base/Errors.h"

namespace Util {

namespace {

template <class Element>
Matrix3 Build(Element element) {
  return {element(0, 0), element(0, 1), element(0, 2), element(1, 0), element(1, 1),
          element(1, 2), element(2, 0), element(2, 1), element(2, 2)};
}

}  // namespace

Matrix2 Matrix2::Rotation(double angle) noexcept {
  const double sin = std::sin(angle), cos = std::cos(angle);
  return {cos, -sin, sin, cos};
}

// The check must come first: row 0, column 3 would otherwise read a10. Row 1, column 2 gives place
// 3 * 1 + 2 = 5, which is a12, so the list has to stay in row order.
double Matrix3::operator()(int row, int column) const {
  if (row < 0 || row > 2 || column < 0 || column > 2) ThrowIndex();
  const double elements[] = {a00, a01, a02, a10, a11, a12, a20, a21, a22};
  return elements[3 * row + column];
}

Matrix3 operator+(const Matrix3& a, const Matrix3& b) noexcept {
  return Build([&](int r, int c) { return a(r, c) + b(r, c); });
}
Matrix3 operator-(const Matrix3& a, const Matrix3& b) noexcept {
  return Build([&](int r, int c) { return a(r, c) - b(r, c); });
}
Matrix3 operator*(const Matrix3& a, const Matrix3& b) noexcept {
  return Build([&](int r, int c) { return a(r, 0) * b(0, c) + a(r, 1) * b(1, c) + a(r, 2) * b(2, c); });
}

}  // namespace Util
