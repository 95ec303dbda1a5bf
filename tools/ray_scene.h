// Rays against the hall's triangles, through Embree 3 or 4.
#pragma once

#if __has_include(<embree4/rtcore.h>)
#include <embree4/rtcore.h>
#else
#include <embree3/rtcore.h>
#endif

#include <limits>
#include <span>

#include "foundation/vector.h"

// Hands a fixed set of triangles to Embree once, then answers two questions about straight rays:
// whether anything lies between two points, and which triangle a ray meets first. The constructor
// copies the corners into Embree's buffers and builds the scene; after that both queries only read
// it. They share makeRay, which narrows the double coordinates to floats, so results have float
// precision.
class RayScene {
  public:
    struct Hit {
        unsigned triangle = RTC_INVALID_GEOMETRY_ID;
        // Counted in lengths of the direction passed to nearest, so it is a true distance only for
        // a unit direction.
        double distance = std::numeric_limits<double>::infinity();
        bool behind = false;  // the triangle was hit from its back
        Vec3 normal;          // towards the ray's origin

        explicit operator bool() const { return triangle != RTC_INVALID_GEOMETRY_ID; }
    };

    // Three corners a triangle.
    explicit RayScene(std::span<const Vec3> corners)
        : device_(rtcNewDevice(nullptr)), scene_(rtcNewScene(device_)) {
        const RTCGeometry geometry = rtcNewGeometry(device_, RTC_GEOMETRY_TYPE_TRIANGLE);
        auto* vertices = static_cast<float*>(rtcSetNewGeometryBuffer(
            geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, 3 * sizeof(float), corners.size()));
        auto* indices = static_cast<unsigned*>(rtcSetNewGeometryBuffer(
            geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3, 3 * sizeof(unsigned), corners.size() / 3));
        for (unsigned i = 0; i < corners.size(); ++i) {
            // Corners are not shared, so the indices simply count up and triangle k owns corners
            // 3k to 3k + 2. That makes Embree's primID the triangle's place in the input.
            indices[i] = i;
            for (const double value : {corners[i].x, corners[i].y, corners[i].z})
                *vertices++ = static_cast<float>(value);
        }
        rtcCommitGeometry(geometry);
        rtcAttachGeometry(scene_, geometry);
        // The scene keeps its own reference once the geometry is attached, so this one can go.
        rtcReleaseGeometry(geometry);
        rtcCommitScene(scene_);
    }
    ~RayScene() {
        rtcReleaseScene(scene_);
        rtcReleaseDevice(device_);
    }
    RayScene(const RayScene&) = delete;
    RayScene& operator=(const RayScene&) = delete;

    bool blocked(Vec3 from, Vec3 to) const {
        // The direction spans the whole way, so length 1 ends the ray exactly at the target and
        // nothing beyond it counts.
        RTCRay ray = makeRay(from, to - from, 1);
#if RTC_VERSION_MAJOR >= 4
        rtcOccluded1(scene_, &ray);
#else
        RTCIntersectContext context;
        rtcInitIntersectContext(&context);
        rtcOccluded1(scene_, &context, &ray);
#endif
        // Embree reports an occluded ray by setting tfar to minus infinity; otherwise it stays 1.
        return ray.tfar < 0;
    }

    Hit nearest(Vec3 from, Vec3 direction) const {
        RTCRayHit query{};
        query.ray = makeRay(from, direction, std::numeric_limits<float>::infinity());
        query.hit.geomID = RTC_INVALID_GEOMETRY_ID;
#if RTC_VERSION_MAJOR >= 4
        rtcIntersect1(scene_, &query);
#else
        RTCIntersectContext context;
        rtcInitIntersectContext(&context);
        rtcIntersect1(scene_, &context, &query);
#endif
        if (query.hit.geomID == RTC_INVALID_GEOMETRY_ID) return {};
        const Vec3 normal = normalize3({query.hit.Ng_x, query.hit.Ng_y, query.hit.Ng_z});
        // A normal pointing along the ray means the back was hit: normal (0, 0, 1) with direction
        // (0, 0, 1) gives 1, and the normal returned is (0, 0, -1).
        const bool behind = dot(normal, direction) > 0;
        return {query.hit.primID, query.ray.tfar, behind, behind ? -normal : normal};
    }

  private:
    static RTCRay makeRay(Vec3 from, Vec3 direction, float length) {
        RTCRay ray{};
        ray.org_x = static_cast<float>(from.x);
        ray.org_y = static_cast<float>(from.y);
        ray.org_z = static_cast<float>(from.z);
        ray.dir_x = static_cast<float>(direction.x);
        ray.dir_y = static_cast<float>(direction.y);
        ray.dir_z = static_cast<float>(direction.z);
        ray.tfar = length;
        // All bits set, so that no geometry is skipped where Embree filters by mask.
        ray.mask = ~0u;
        return ray;
    }

    // Must stay declared before scene_, whose initialiser uses it.
    RTCDevice device_;
    RTCScene scene_;
};
