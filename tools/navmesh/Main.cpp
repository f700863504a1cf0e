// Makes the navigation mesh of a map.
#include <cctype>
#include <cstdio>
#include <exception>
#include <fstream>
#include <sstream>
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

// Tells where the drawing's letters and digits lie.
std::shared_ptr<const Meshwalk::TiledNavMesh> Draw(const char* file) {
  constexpr double kCell = 3;
  std::stringstream text;
  text << std::ifstream(file).rdbuf();
  const std::string drawing = std::move(text).str();
  const auto mesh = Meshwalk::MakeDrawnMesh(drawing, kCell);
  const double north = mesh->origin.Z + mesh->tileHeight - 1, west = mesh->origin.X + 1;
  double x = west + kCell / 2, z = north - kCell / 2;
  for (const char mark : drawing) {
    if (std::isalnum(static_cast<unsigned char>(mark))) std::printf("%c (%g,0,%g)\n", mark, x, z);
    x = mark == '\n' ? west + kCell / 2 : x + kCell;
    if (mark == '\n') z -= kCell;
  }
  return mesh;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::puts(
        "navmesh MAP GROUND [OBSTACLE...]\n"
        "Writes MAP.bytes, which the game loads, and MAP.json, the same to read. Ground and obstacles\n"
        "are rectangles: navmesh content/shared_client_zone/zone_navmesh/yard -14,-14,14,14 -3,-3,3,3\n\n"
        "navmesh MAP.bytes DRAWING\n"
        "The ground is a text in which each character is 3 by 3 metres: \"#\" is closed. Tells where letters lie.");
    return 2;
  }
  using Meshwalk::IO::Json::NavMeshJsonSerializer::Serialize;
  try {
    if (std::string_view(arguments[2]).ends_with(".txt")) {
      Serialize(arguments[1], *Draw(arguments[2]));
      return 0;
    }
    const Meshwalk::GroundRect ground = ParseRect(arguments[2]);
    std::vector<Meshwalk::GroundRect> obstacles;
    for (int i = 3; i < count; ++i) obstacles.push_back(ParseRect(arguments[i]));
    Serialize(arguments[1], *Meshwalk::MakeGroundMesh(ground, obstacles));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "navmesh: %s\n", error.what());
    return 1;
  }
}
