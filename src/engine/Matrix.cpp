#include "engine/Matrix.h"

#include <utility>

namespace engine {

// Brings this one to the unit matrix, row by row, and does the same to another, which so becomes the inverse.
Matrix4 Matrix4::Inverse() const {
  Matrix4 left = *this, right;
  const auto row = [](Matrix4& matrix, int i, int column) -> float& { return matrix.m[column * 4 + i]; };
  for (int i = 0; i < 4; ++i) {
    int best = i;
    for (int j = i + 1; j < 4; ++j)
      if (std::abs(row(left, j, i)) > std::abs(row(left, best, i))) best = j;
    const float whole = row(left, best, i);
    if (whole == 0) return {{}};
    for (int column = 0; column < 4; ++column) {
      std::swap(row(left, i, column), row(left, best, column));
      std::swap(row(right, i, column), row(right, best, column));
      row(left, i, column) /= whole, row(right, i, column) /= whole;
    }
    for (int j = 0; j < 4; ++j) {
      const float share = row(left, j, i);
      for (int column = 0; column < 4 && j != i; ++column)
        row(left, j, column) -= share * row(left, i, column), row(right, j, column) -= share * row(right, i, column);
    }
  }
  return right;
}

}  // namespace engine
