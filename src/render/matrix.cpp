/*
 * Builds, multiplies and applies the matrices in doubles and narrows them to floats only in toGpu.
 * Points are rows, so an offset stands in the last row.
 */
#include "render/matrix.h"

#include <cmath>

Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product{};
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            for (int k = 0; k < 4; ++k) product[row][column] += a[row][k] * b[k][column];
        }
    }
    return product;
}

Matrix axesMatrix(Vec3 x, Vec3 y, Vec3 z, Vec3 origin) {
    return {{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}, {origin.x, origin.y, origin.z, 1}}};
}

Matrix translationMatrix(Vec3 offset) { return axesMatrix({1, 0, 0}, {0, 1, 0}, {0, 0, 1}, offset); }

// In radians, turning x towards y: a quarter turn takes (1, 0, 0) to (0, 1, 0).
Matrix rotationAboutZ(double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    return axesMatrix({c, s, 0}, {-s, c, 0}, {0, 0, 1}, {});
}

// The axes stand in columns, which undoes axesMatrix for axes of unit length at right angles. `up`
// must not be parallel to the direction, or their cross product has no length to normalize.
Matrix lookTo(Vec3 eye, Vec3 direction, Vec3 up) {
    const Vec3 z = normalize3(direction), x = normalize3(cross(up, z)), y = cross(z, x);
    return {{{x.x, y.x, z.x, 0},
             {x.y, y.y, z.y, 0},
             {x.z, y.z, z.z, 0},
             {-dot(x, eye), -dot(y, eye), -dot(z, eye), 1}}};
}

Matrix orthographic(double width, double height, double nearPlane, double farPlane) {
    const double depth = 1 / (farPlane - nearPlane);
    return {{{2 / width, 0, 0, 0}, {0, 2 / height, 0, 0}, {0, 0, depth, 0}, {0, 0, -nearPlane * depth, 1}}};
}

// Takes the full vertical angle in radians. The last column puts z into w, and depth reaches 0 to
// 1 only after the division by it.
Matrix perspective(double verticalView, double aspect, double nearPlane, double farPlane) {
    const double height = std::cos(verticalView / 2) / std::sin(verticalView / 2);
    const double depth = farPlane / (farPlane - nearPlane);
    return {{{height / aspect, 0, 0, 0}, {0, height, 0, 0}, {0, 0, depth, 1}, {0, 0, -depth * nearPlane, 0}}};
}

// Doesn't divide by w; after a perspective matrix the caller has to.
std::array<double, 4> transform(Vec3 p, const Matrix& m) {
    std::array<double, 4> result;
    for (int k = 0; k < 4; ++k) result[k] = p.x * m[0][k] + p.y * m[1][k] + p.z * m[2][k] + m[3][k];
    return result;
}

GpuMatrix toGpu(const Matrix& matrix) {
    GpuMatrix result;
    for (int i = 0; i < 16; ++i) result[i] = static_cast<float>(matrix[i / 4][i % 4]);
    return result;
}
