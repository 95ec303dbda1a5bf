#include "camera/view_pose.h"

CameraPose aimStudyCamera(Vec3 eye, Vec3 target) { return {eye, normalize3(target - eye)}; }
