// 4 x 4 matrices for the shaders: row vector times matrix, left-handed, computed in doubles.
#pragma once

#include <array>

#include "foundation/vector.h"

using Matrix = std::array<std::array<double, 4>, 4>;
using GpuMatrix = std::array<float, 16>;

inline constexpr Matrix IdentityMatrix{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

Matrix operator*(const Matrix& a, const Matrix& b);  // a first
Matrix translationMatrix(Vec3 offset);
Matrix rotationAboutZ(double angle);
Matrix axesMatrix(Vec3 x, Vec3 y, Vec3 z, Vec3 origin);  // from a mesh's own frame
Matrix lookTo(Vec3 eye, Vec3 direction, Vec3 up);
Matrix orthographic(double width, double height, double nearPlane, double farPlane);
Matrix perspective(double verticalView, double aspect, double nearPlane, double farPlane);

std::array<double, 4> transform(Vec3 point, const Matrix& matrix);  // with w
GpuMatrix toGpu(const Matrix& matrix);
