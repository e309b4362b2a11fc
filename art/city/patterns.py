"""What breaks up large plain surfaces: slabs and joints, edgings, worn patches, gutters and drains. All of it
lies flat on its surface and has few triangles."""
import math
import random

import numpy as np
from shapely.geometry import LineString, Point, Polygon, box
from shapely.ops import unary_union
from shapely.prepared import prep

WORN = {"grass": ("grass_2", 130), "sand": ("sand_2", 70), "dirt": ("dirt_2", 60)}
# Marks that are left out on slopes, where each cut costs many triangles.
ONLY_FLAT = {"gutter", "drain", "lid", "grass_2", "bay", "trace", "quay", "seam", "pit", "pit_rim"}


def parts(shape):
    if shape.geom_type == "Polygon":
        return [shape] if shape.area > 0.01 else []
    return [p for s in getattr(shape, "geoms", ()) for p in parts(s)]


def patterns(net, surfaces, buildings, things, paths):
    """(name, polygon) of each mark. `buildings` hide what lies below them."""
    layers = {}
    for name, shape, _ in surfaces.layers:
        layers[name] = layers[name].union(shape) if name in layers else shape
    built = unary_union([b.shape.buffer(-0.3) for b in buildings])
    marks = []
    paving = layers["paving"]
    inner = paving.buffer(-0.3, join_style=2).simplify(0.04)
    marks += [("edging", p) for p in cells(paving.difference(inner), 32)]
    marks += [("paving_2", p) for p in checkered(inner, 2.4)]
    yard = layers["concrete"].difference(built)
    marks += slabs(yard, 6, "yard_joint", "yard_2", 0.12)
    beside = layers["pavement"].difference(surfaces.walk)
    seam = surfaces.walk.buffer(0.3, join_style=2)  # the slabs of street and yard don't meet
    marks += slabs(beside.difference(built).difference(seam), 4, "joint", "pavement_2", 0.15)
    marks += [("seam", p) for p in cells(beside.difference(built).intersection(seam).buffer(-0.02), 64)]
    marks += tree_pits(layers["pavement"].difference(built), things)
    coping = beside.intersection(surfaces.ground.boundary.buffer(0.6))
    marks += [("quay", p) for p in cells(coping, 32)]
    for name, (look, metres) in WORN.items():
        marks += [(look, p) for p in worn(layers[name].difference(built), metres)]
    marks += [("gutter", p) for p in cells(surfaces.road.difference(surfaces.road.buffer(-0.28).simplify(0.02)), 64)]
    marks += [("bay", p) for p in cells(yard_lines(yard, surfaces, things, paths), 64)]
    marks += [("trace", p) for p in traces(yard.buffer(-0.5), things)]
    return marks + drains(net, surfaces)


def yard_lines(yard, surfaces, things, paths):
    """Painted lines in yards: around container places, along the water and beside the lanes for vehicles."""
    stacks = unary_union([t.shape.buffer(0.4, join_style=2) for t in things if t.model == "container"])
    tracks = [p for p in paths if p.get("surface") == "concrete"]
    sides = [LineString(p["points"]).buffer(p["wide"] / 2, join_style=2).boundary for p in tracks]
    dashes = [
        LineString([side.interpolate(d), side.interpolate(d + 2)]) for side in sides for d in np.arange(0, side.length, 4)
    ]
    edge = yard.buffer(-0.7).simplify(0.1).boundary.intersection(surfaces.ground.boundary.buffer(0.9))
    free = yard.buffer(-0.3).difference(stacks.buffer(0.2))
    lines = unary_union([stacks.boundary.buffer(0.08, join_style=2), edge.buffer(0.1, cap_style=2)])
    return unary_union(
        [lines.intersection(yard), unary_union(dashes).buffer(0.09, cap_style=2).intersection(free)]
    )


def traces(yard, things):
    """What vehicles leave where they turn and stand: tyre marks in pairs, and oil."""
    found = []
    yard = yard.difference(unary_union([t.shape.buffer(0.3) for t in things]))
    for polygon in parts(yard):
        x0, z0, x1, z1 = polygon.bounds
        # a generator per square, so that changes elsewhere don't affect this one
        inside, dice = prep(polygon), random.Random(f"{x0:.0f} {z0:.0f}")
        for _ in range(int((x1 - x0) * (z1 - z0) / 120)):
            x, z, turn = dice.uniform(x0, x1), dice.uniform(z0, z1), dice.uniform(0, 2 * math.pi)
            radius, arc = dice.uniform(7, 22), dice.uniform(4, 13)
            bends = turn + np.linspace(0, arc / radius, 7)
            pair = [
                LineString([(x + r * math.cos(a), z + r * math.sin(a)) for a in bends]).buffer(0.1, cap_style=2, join_style=2)
                for r in (radius, radius + 1.6)
            ]
            if all(inside.contains(track) for track in pair):
                found += pair
            wide = dice.uniform(0.25, 0.6)
            drop = Polygon([
                (x + wide * reach * math.cos(a), z + wide * reach * math.sin(a))
                for a in np.arange(10) * math.pi / 5
                for reach in [dice.uniform(0.9, 1.1)]
            ])
            if inside.contains(drop):
                found.append(drop)
    return found


def cells(shape, side):
    """Cuts a shape into squares. A single shape across the whole city would be slow to intersect with each chunk."""
    x0, z0, x1, z1 = (int(v // side) for v in shape.bounds)
    rows = [shape.intersection(box(x0 * side, z * side, (x1 + 1) * side, (z + 1) * side)) for z in range(z0, z1 + 1)]
    return [
        p
        for z, row in zip(range(z0, z1 + 1), rows)
        if not row.is_empty
        for x in range(x0, x1 + 1)
        for p in parts(row.intersection(box(x * side, z * side, (x + 1) * side, (z + 1) * side)))
    ]


def grid(shape, side):
    for polygon in parts(shape):
        x0, z0, x1, z1 = (int(v // side) for v in polygon.bounds)
        inside = prep(polygon)
        for i in range(x0, x1 + 1):
            for j in range(z0, z1 + 1):
                yield i, j, box(i * side, j * side, (i + 1) * side, (j + 1) * side), polygon, inside


def checkered(shape, side):
    """Every other slab of a shape."""
    found = []
    for i, j, slab, polygon, inside in grid(shape, side):
        if (i + j) % 2 or not inside.intersects(slab):
            continue
        found += [slab] if inside.contains(slab) else parts(slab.intersection(polygon))
    return found


def slabs(shape, side, joint, other, share):
    """Joints all over, and a share of whole slabs in another shade."""
    dice, marks = random.Random(5), []
    for polygon in parts(shape):
        if polygon.area < 20:
            continue
        x0, z0, x1, z1 = polygon.bounds
        lines = [((x, z0), (x, z1)) for x in np.arange(math.ceil(x0 / side) * side, x1, side)]
        lines += [((x0, z), (x1, z)) for z in np.arange(math.ceil(z0 / side) * side, z1, side)]
        for line in lines:
            cut = LineString(line).intersection(polygon)
            for piece in getattr(cut, "geoms", [cut]):
                if piece.geom_type == "LineString" and piece.length > 0.5:
                    marks.append((joint, piece.buffer(0.03, cap_style=2)))
    for _, _, slab, _, inside in grid(shape, side):
        if dice.random() < share and inside.contains(slab):
            marks.append((other, slab.buffer(-0.03, join_style=2)))
    return marks


def worn(shape, metres):
    """Soft patches, about one per `metres` square metres."""
    dice, found = random.Random(7), []
    for polygon in parts(shape):
        x0, z0, x1, z1 = polygon.bounds
        inside, taken = prep(polygon), []
        for _ in range(int((x1 - x0) * (z1 - z0) / metres)):
            middle, turn, long = (dice.uniform(x0, x1), dice.uniform(z0, z1)), dice.uniform(0, 3.14), dice.uniform(1, 3.6)
            corners = [
                (long * dice.uniform(0.85, 1.1) * math.cos(a), long * 0.55 * dice.uniform(0.85, 1.1) * math.sin(a))
                for a in np.arange(8) * math.pi / 4
            ]
            if not inside.contains(Point(middle)) or any(math.dist(middle, t) < 7.4 for t in taken):
                continue
            c, s = math.cos(turn), math.sin(turn)
            patch = Polygon([(middle[0] + x * c - z * s, middle[1] + x * s + z * c) for x, z in corners])
            if inside.contains(patch):
                taken.append(middle)
                found.append(patch)
    return found


def disc(at, radius, corners=8):
    turns = np.arange(corners) * math.tau / corners
    return Polygon(np.array(at) + radius * np.stack([np.cos(turns), np.sin(turns)], axis=1))


def tree_pits(paved, things):
    """Earth where a tree grows out of slabs, with a rim."""
    marks, inside = [], prep(paved)
    for thing in things:
        if thing.model in ("tree", "palm") and inside.contains(Point(thing.at)):
            earth, slab = disc(thing.at, 0.62), disc(thing.at, 0.75)
            free = paved.intersection(slab.envelope) if not inside.contains(slab) else slab  # the kerb may cut it
            marks += [("pit", p) for p in parts(free.intersection(earth))]
            marks += [("pit_rim", p) for p in parts(free.intersection(slab).difference(earth))]
    return marks


def drains(net, surfaces):
    """Grates at the kerb, below the gutter's edge, and round lids in the lanes."""
    marks, road = [], prep(surfaces.road)
    for street in net.roads:
        if street.kind == "round":
            continue
        for n, d in enumerate(np.arange(9, street.line.length - 9, 13)):
            p, q = (np.array(street.line.interpolate(d + k).coords[0]) for k in (0, 0.1))
            way = (q - p) / np.linalg.norm(q - p)
            right = np.array([way[1], -way[0]]) * (1 if n % 2 else -1)
            if n % 4 == 3:
                at = p + right * street.road * 0.2
                found = [("lid", disc(at, 0.34)), ("drain", disc(at, 0.38).difference(disc(at, 0.34)))]
            else:
                at = p + right * (street.road / 2 - 0.5)
                slots = [at + way * k for k in (-0.24, -0.12, 0, 0.12, 0.24)]
                slots = [LineString([slot - right * 0.17, slot + right * 0.17]) for slot in slots]
                found = [("drain", slot.buffer(0.035, cap_style=2)) for slot in slots]
            if all(road.contains(mark) for _, mark in found):
                marks += found
    return marks
