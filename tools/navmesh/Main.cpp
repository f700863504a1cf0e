// Makes the navigation mesh of a sample map.
#include <cstdio>
#include <exception>
#include <vector>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"

namespace {

Meshwalk::GroundRect ParseRect(std::string_view text) {
  const auto sides = Split(text, ',');
  if (sides.size() != 4) throw FormatError("A rectangle is X,Z,X,Z: its lower and its upper corner.");
  return {ParseDouble(sides[0]), ParseDouble(sides[1]), ParseDouble(sides[2]), ParseDouble(sides[3])};
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::puts(
        "navmesh MAP GROUND [OBSTACLE...]\n"
        "Writes MAP.bytes, which the game loads, and MAP.json, the same to read. Ground and obstacles\n"
        "are rectangles: navmesh content/shared_client_zone/zone_navmesh/yard -14,-14,14,14 -3,-3,3,3");
    return 2;
  }
  try {
    const Meshwalk::GroundRect ground = ParseRect(arguments[2]);
    std::vector<Meshwalk::GroundRect> obstacles;
    for (int i = 3; i < count; ++i) obstacles.push_back(ParseRect(arguments[i]));
    Meshwalk::IO::Json::NavMeshJsonSerializer::Serialize(arguments[1], *Meshwalk::MakeGroundMesh(ground, obstacles));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "navmesh: %s\n", error.what());
    return 1;
  }
}
