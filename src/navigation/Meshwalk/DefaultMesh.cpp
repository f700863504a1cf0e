/*
 * Holds a complete one-tile mesh as JSON text, with its links and bounding volumes already worked
 * out. The parts refer to each other by index, so a change to a polygon or vertex has to be
 * carried through links, counts, detail meshes and tree alike.
 */
#include "navigation/Meshwalk/DefaultMesh.h"

namespace Meshwalk {

// Each floor is a square cut along its diagonal into two polygons, 0 and 1 below, 2 and 3 above.
// No link joins the floors, so no path leads from one to the other. "Neis" holds the neighbour's
// index plus 1, with 0 for a border, while a link's "Id" is 4 plus the index. Tree bounds count
// quarter units from the tile's minimum: -12 becomes (-12 + 12.5) * 4 = 2, and 12 becomes 98. An
// "Index" below 0 gives the number of nodes in that subtree, itself included.
const std::string_view DefaultMesh = R"({
  "origin": {"X": -12.5, "Y": -1, "Z": -12.5}, "tileWidth": 25, "tileHeight": 25, "maxTiles": 1, "maxPolys": 4,
  "tiles": [{
    "Salt": 1,
    "LinksFreeList": -1,
    "Header": {
      "PolyCount": 4, "VertCount": 8, "MaxLinkCount": 4, "DetailMeshCount": 4, "DetailTriCount": 4, "BvNodeCount": 7, "OffMeshBase": 4,
      "WalkableHeight": 0.5, "WalkableRadius": 0.3, "WalkableClimb": 5,
      "Bounds": {"Min": {"X": -12.5, "Y": -1, "Z": -12.5}, "Max": {"X": 12.5, "Y": 1, "Z": 12.5}}, "BvQuantFactor": 4
    },
    "Polys": [
      {"FirstLink": 0, "Verts": [0, 1, 2], "Neis": [0, 0, 2], "Flags": 1, "VertCount": 3, "Area": {"Id": 255}},
      {"FirstLink": 1, "Verts": [0, 2, 3], "Neis": [1, 0, 0], "Flags": 1, "VertCount": 3, "Area": {"Id": 255}},
      {"FirstLink": 2, "Verts": [4, 5, 6], "Neis": [0, 0, 4], "Flags": 1, "VertCount": 3, "Area": {"Id": 255}},
      {"FirstLink": 3, "Verts": [4, 6, 7], "Neis": [3, 0, 0], "Flags": 1, "VertCount": 3, "Area": {"Id": 255}}
    ],
    "Verts": [
      {"X": -12, "Y": -1, "Z": -12}, {"X": 12, "Y": -1, "Z": -12}, {"X": 12, "Y": -1, "Z": 12}, {"X": -12, "Y": -1, "Z": 12},
      {"X": -12, "Y": 1, "Z": -12}, {"X": 12, "Y": 1, "Z": -12}, {"X": 12, "Y": 1, "Z": 12}, {"X": -12, "Y": 1, "Z": 12}
    ],
    "Links": [
      {"Reference": {"Id": 5}, "Next": -1, "Edge": 2, "Side": 255}, {"Reference": {"Id": 4}, "Next": -1, "Edge": 0, "Side": 255},
      {"Reference": {"Id": 7}, "Next": -1, "Edge": 2, "Side": 255}, {"Reference": {"Id": 6}, "Next": -1, "Edge": 0, "Side": 255}
    ],
    "DetailMeshes": [
      {"TriangleIndex": 0, "TriangleCount": 1}, {"TriangleIndex": 1, "TriangleCount": 1},
      {"TriangleIndex": 2, "TriangleCount": 1}, {"TriangleIndex": 3, "TriangleCount": 1}
    ],
    "DetailVerts": [],
    "DetailTris": [
      {"VertexHash1": 1, "VertexHash2": 2}, {"VertexHash1": 1, "VertexHash2": 2},
      {"VertexHash1": 1, "VertexHash2": 2}, {"VertexHash1": 1, "VertexHash2": 2}
    ],
    "OffMeshConnections": [],
    "BVTree": {"nodes": [
      {"Bounds": {"Min": {"X": 2, "Y": 0, "Z": 2}, "Max": {"X": 98, "Y": 8, "Z": 98}}, "Index": -7},
      {"Bounds": {"Min": {"X": 2, "Y": 0, "Z": 2}, "Max": {"X": 98, "Y": 0, "Z": 98}}, "Index": -3},
      {"Bounds": {"Min": {"X": 2, "Y": 0, "Z": 2}, "Max": {"X": 98, "Y": 0, "Z": 98}}, "Index": 0},
      {"Bounds": {"Min": {"X": 2, "Y": 0, "Z": 2}, "Max": {"X": 98, "Y": 0, "Z": 98}}, "Index": 1},
      {"Bounds": {"Min": {"X": 2, "Y": 8, "Z": 2}, "Max": {"X": 98, "Y": 8, "Z": 98}}, "Index": -3},
      {"Bounds": {"Min": {"X": 2, "Y": 8, "Z": 2}, "Max": {"X": 98, "Y": 8, "Z": 98}}, "Index": 2},
      {"Bounds": {"Min": {"X": 2, "Y": 8, "Z": 2}, "Max": {"X": 98, "Y": 8, "Z": 98}}, "Index": 3}
    ]}
  }]
})";

}  // namespace Meshwalk
