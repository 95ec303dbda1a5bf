// Vectors and poses: metres, y up, angles in radians; yaw 0 looks along +z, yaw pi/2 along +x.
#pragma once

#include <cmath>

struct Vec3 {
    double x = 0, y = 0, z = 0;

    friend constexpr bool operator==(const Vec3&, const Vec3&) = default;
};

constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vec3 operator*(Vec3 a, double s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vec3 operator*(double s, Vec3 a) { return a * s; }
constexpr Vec3& operator+=(Vec3& a, Vec3 b) { return a = a + b; }
constexpr Vec3& operator-=(Vec3& a, Vec3 b) { return a = a - b; }
constexpr Vec3& operator*=(Vec3& a, double s) { return a = a * s; }

constexpr double dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline constexpr Vec3 WorldUp{0, 1, 0};

inline double vectorLength(Vec3 v) { return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z); }
inline double horizontalLength(Vec3 v) { return std::sqrt(v.x * v.x + v.z * v.z); }

// Divides by max(length, 1e-6): the zero vector stays zero.
inline Vec3 normalize3(Vec3 v) {
    const double length = vectorLength(v);
    return v * (1.0 / (length > 1e-6 ? length : 1e-6));
}

Vec3 directionFromYaw(double yaw);
constexpr Vec3 rightOf(Vec3 ahead) { return {ahead.z, 0, -ahead.x}; }  // of a level direction

// Step j of `count` steps around the vertical axis: (sin a, 0, cos a) with a = 2 pi j / count.
Vec3 ringDirection(int j, int count);
