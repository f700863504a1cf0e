/*
 * Forward declarations, so that headers can name these types without including them.
 */
#pragma once

namespace PathFinder {

struct NavigationPoint;
class NavInfo;
class PathAgent;
struct FindStraightPathParam;
class IMeshLoader;

}  // namespace PathFinder
