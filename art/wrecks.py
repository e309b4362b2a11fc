"""Houses that come apart, part by part:  blender -b -P wrecks.py -- ASSETS_FOLDER [NAME...]

Each kind of part is one mesh, however often it is used, so that a house is drawn with a call per kind. Writes for each
house models/wreck_NAME.glb (a slab, below it groups, below these the parts), its _far.glb (the intact house, as the far
look of the slab) and Game/Demolition/NAME.template, which gives every part what it needs to fall.

A house stands on the origin and faces the street (Blender's -Y). Courses are 0.5 m high, walls 0.3 m thick.
"""
import json
import math
import os
import random
import struct
import sys
import tempfile

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit
from mathutils import Euler, Matrix, Vector

COURSE, THICK = 0.5, 0.3
LOWEST = 0.6  # metres: parts whose middle is lower than this stand on the ground and need no support
# The game lets part A hold part B if a ball around A, slightly smaller than A's collider, touches B's collider, and if
# both are close and B isn't lower. Colliders are therefore narrower than the visible parts, so that stones are
# held from below, not from the side, tiles only by rafters, boards and walls, boards of a gable only by the wall below
# them. Without that a roof would stay in the air over a single wall.
NARROW, NARROW_TILE, NARROW_BOARD = 0.82, 0.6, 0.4
WEIGHT = 40  # kilograms, the same for every part: machines would fling lighter ones away


# ---- Kinds of parts: each is built around its middle ---------------------------------------------------------------


def block(part, wide, high=COURSE, thick=THICK):
    """Bricks that hold together: two courses, with their joints on both sides."""
    part.box((wide, thick, high), (0, 0, -high / 2), "wall", 0.022)
    if kit.far:
        return
    for side in (1, -1):
        y = side * (thick / 2 + 0.003)

        def line(x0, x1, z0, z1):
            points = [(x0, y, z0), (x1, y, z0), (x1, y, z1), (x0, y, z1)]
            part.sheet(points if side < 0 else points[::-1], "mortar")

        edge = wide / 2 - 0.03
        line(-edge, edge, -0.008, 0.008)
        for row, first in ((-1, 0.0), (1, 0.3)):
            x = -wide / 2 + 0.6 - first
            while x < edge - 0.1:
                if x > -edge + 0.1:
                    line(x - 0.008, x + 0.008, *sorted((row * 0.008, row * (high / 2 - 0.03))))
                x += 0.6


def panel(part, wide, high, thick=0.26):
    """A concrete panel with a rim."""
    part.box((wide, thick, high), (0, 0, -high / 2), "wall", 0.03)
    part.box((wide - 0.24, 0.03, high - 0.2), (0, -thick / 2 - 0.005, -high / 2 + 0.1), "wall", 0)


def window(part, wide, high):
    part.box((wide, 0.16, high), (0, 0, -high / 2), "frame", 0.02)
    for side in (1, -1):
        part.box((wide - 0.2, 0.02, high - 0.2), (0, side * 0.08, -high / 2 + 0.1), "window", 0)
        part.box((0.06, 0.02, high - 0.2), (0, side * 0.1, -high / 2 + 0.1), "frame", 0)
        part.box((wide - 0.2, 0.02, 0.06), (0, side * 0.1, high * 0.14), "frame", 0)
    part.box((wide + 0.16, 0.34, 0.09), (0, -0.08, -high / 2 - 0.01), "frame", 0.015)


def shop_window(part, wide, high):
    part.box((wide, 0.18, high), (0, 0, -high / 2), "frame", 0.02)
    for side in (1, -1):
        part.box((wide - 0.24, 0.02, high - 0.24), (0, side * 0.09, -high / 2 + 0.12), ("display", "shop_glass"), 0)


def door(part, wide, high):
    part.box((wide, 0.16, high), (0, 0, -high / 2), "frame", 0.02)
    for side in (1, -1):
        part.box((wide - 0.2, 0.05, high - 0.1), (0, side * 0.08, -high / 2), "door", 0.01)
        part.box((wide * 0.5, 0.02, high * 0.26), (0, side * 0.11, high * 0.1), "window", 0)
        part.box((0.07, 0.08, 0.07), (wide * 0.3, side * 0.13, -0.1), "gold", 0)


def slab(part, wide, deep):
    part.box((wide, deep, 0.2), (0, 0, -0.1), ("floor", "trim"), 0.03)


def beam(part, long):
    """A beam along Y."""
    part.box((0.16, long, 0.2), (0, 0, -0.1), "wood", 0.02)


def tiles(part, wide, long):
    """A piece of roof, sloping down along -Y: three rows of tiles, each a little over the next."""
    rows = 3
    step = long / rows
    for row in range(rows):
        y = long / 2 - step * (row + 0.5)
        part.box((wide - 0.02, step + 0.05, 0.07), (0, y, -0.05), "roof", 0.018, turn=(5, 0, 0))


def board(part, wide, left, right, peak=None):
    """A plank of a gable, with a slanting top. Its middle is halfway up its longer edge."""
    top = max(left, right, peak or 0)
    outline = [(-wide / 2 + 0.01, 0), (wide / 2 - 0.01, 0), (wide / 2 - 0.01, right)]
    outline += [(0, peak)] if peak else []
    outline.append((-wide / 2 + 0.01, left))
    part.outline([(x, z - top / 2) for x, z in outline if z > 0 or x], 0.2, "accent", bevel=0.02)
    for x in () if kit.far else (-wide / 6, wide / 6):
        high = left + (right - left) * (x / wide + 0.5) if not peak else peak - (peak - left) * abs(x) / (wide / 2)
        for side in (1, -1):
            y = side * 0.103
            points = [(x - 0.01, y, -top / 2 + 0.03), (x + 0.01, y, -top / 2 + 0.03)]
            points += [(x + 0.01, y, high - top / 2 - 0.05), (x - 0.01, y, high - top / 2 - 0.05)]
            part.sheet(points if side < 0 else points[::-1], "mortar")


def chimney(part):
    part.box((0.7, 0.7, 0.7), (0, 0, -0.35), ("brick", "brick"), 0.03)


def chimney_top(part):
    part.box((0.86, 0.86, 0.16), (0, 0, -0.2), "concrete", 0.03)
    part.tube(0.15, 0.3, (0, 0, -0.06), ("pot", "roof"), 10, bevel=0.02)


def balcony(part, wide):
    part.box((wide, 1.1, 0.14), (0, 0, -0.5), "frame", 0.03)
    part.box((wide, 0.08, 0.74), (0, -0.5, -0.3), "accent", 0.02)
    part.box((wide + 0.08, 0.14, 0.07), (0, -0.5, 0.44), "frame", 0.015)
    for side in (1, -1):
        part.box((0.07, 1.0, 0.74), (side * (wide / 2 - 0.04), 0, -0.3), "accent", 0.01)


def parapet(part, wide):
    part.box((wide, 0.24, 0.42), (0, 0, -0.25), "wall", 0.03)
    part.box((wide, 0.36, 0.1), (0, 0, 0.15), "frame", 0.025)


def awning(part, wide):
    stripes = 6
    for i in range(stripes):
        x = -wide / 2 + wide * (i + 0.5) / stripes
        paint = ("awning", "red") if i % 2 else "white"
        part.box((wide / stripes, 1.3, 0.06), (x, 0, 0.0), paint, 0, turn=(20, 0, 0))
        part.box((wide / stripes, 0.05, 0.22), (x, -0.62, -0.42), paint, 0)


def sign(part, wide):
    """The bakery's sign: a loaf on a board, large enough to be recognised from afar."""
    part.box((wide, 0.18, 0.9), (0, 0, -0.45), "accent", 0.04)
    part.ball((1.5, 0.3, 0.56), (0, -0.14, 0), ("loaf", "#D9924A"), 2)
    for x in (-0.4, 0, 0.4):
        part.box((0.09, 0.06, 0.4), (x, -0.3, -0.2), ("crust", "cream"), 0.02, turn=(0, 24, 0))


def tank(part):
    part.tube(0.8, 1.2, (0, 0, -0.75), "wood", 12, bevel=0.02)
    part.tube(0.9, 0.4, (0, 0, 0.45), "trim", 12, top=0.1)
    for z in (-0.5, 0.1):
        part.tube(0.83, 0.07, (0, 0, z), "metal", 12)


def bath(part):
    part.box((0.8, 1.6, 0.5), (0, 0, -0.25), "white", 0.12, 2)
    part.box((0.6, 1.36, 0.02), (0, 0, 0.245), ("water_still", "water"), 0)
    part.box((0.1, 0.08, 0.22), (0, 0.7, 0.25), "gold", 0.02)


def sofa(part):
    part.box((1.8, 0.8, 0.35), (0, 0, -0.35), ("cloth", "teal"), 0.08, 2)
    part.box((1.8, 0.26, 0.75), (0, 0.3, -0.35), ("cloth", "teal"), 0.08, 2)
    for side in (1, -1):
        part.box((0.24, 0.8, 0.55), (side * 0.8, 0, -0.35), ("cloth", "teal"), 0.08, 2)


def bed(part):
    part.box((1.3, 2.0, 0.3), (0, 0, -0.3), "wood", 0.03)
    part.box((1.24, 1.9, 0.22), (0, 0, -0.02), "white", 0.07, 2)
    part.box((1.28, 1.2, 0.14), (0, -0.36, 0.1), ("blanket", "coral"), 0.05)
    part.box((1.34, 0.1, 0.8), (0, 1.0, -0.3), "wood", 0.03)


def fridge(part):
    part.box((0.7, 0.7, 1.6), (0, 0, -0.8), "white", 0.07, 2)
    part.box((0.66, 0.02, 0.03), (0, -0.35, 0.25), "dark", 0)
    part.box((0.05, 0.06, 0.4), (0.24, -0.37, -0.3), "metal", 0.01)


def shelf(part):
    part.box((1.4, 0.36, 1.6), (0, 0, -0.8), "wood", 0.02)
    colors = ("red", "yellow", "teal", "white", "blue", "green")
    for row in range(3):
        for i in range(6):
            part.box((0.17, 0.08, 0.34), (-0.5 + i * 0.2, -0.19, -0.66 + row * 0.5), colors[(i * 5 + row) % 6], 0)


def table(part):
    part.box((1.4, 0.9, 0.09), (0, 0, 0.3), "wood", 0.03)
    for x in (-0.58, 0.58):
        for y in (-0.34, 0.34):
            part.box((0.1, 0.1, 0.7), (x, y, -0.4), "wood", 0)


# ---- Putting them together -----------------------------------------------------------------------------------------


class Wreck:
    """A house as a list of parts: which kind, where, how turned, in which tone."""

    def __init__(self, name, wide, deep, slices, seed):
        self.name, self.wide, self.deep, self.slices = name, wide, deep, slices
        self.kinds, self.parts = {}, []
        self.dice = random.Random(seed)
        self.far = []  # solids and panes of the intact house, for the distant version

    def put(self, build, at, turn=(0, 0, 0), size=None, tone=False, **shape):
        """Adds a part. `size` is that of its collider if the visible part is larger; `tone` varies its colour."""
        if build is panel:
            size = (shape["wide"] * NARROW, 0.26, shape["high"])
        key = (build.__name__, *sorted(shape.items()))
        kind = self.kinds.setdefault(key, {"build": build, "shape": shape, "size": size})
        tone = self.dice.choice((0, 0, 1, 2)) if tone is True else tone or 0
        self.parts.append({"kind": kind, "at": Vector(at), "turn": turn, "tone": tone})

    def spot(self, side, along, up, inward=THICK / 2):
        """A point on a wall. Side 0 is the front, then counter-clockwise as seen from above."""
        half = (self.wide if side % 2 else self.deep) / 2
        turn = Matrix.Rotation(math.pi / 2 * side, 3, "Z")
        return turn @ Vector((along, inward - half, up))

    def group(self, part):
        """The upright slice that a part belongs to. When nearly all of a slice is hit, the rest of it falls, too."""
        across, along = self.slices
        x, y, _ = part["at"]
        i = min(across - 1, max(0, int((x / self.wide + 0.5) * across)))
        j = min(along - 1, max(0, int((y / self.deep + 0.5) * along)))
        return f"slice_{j * across + i}"

    def length(self, side):
        return self.deep if side % 2 else self.wide

    def wall(self, side, floor, courses, openings=(), build=block):
        """A wall with openings: (kind, along, course, width, courses, more) each."""
        for kind, along, first, wide, high, *shape in openings:
            place = self.spot(side, along, floor + (first + high / 2) * COURSE)
            solid = (wide, 0.2, high * COURSE)
            self.put(kind, place, (0, 0, 90 * side), solid, wide=wide, high=high * COURSE)
            if kind in (window, door, shop_window):
                self.far.append((kind.__name__, side, along, floor + first * COURSE, wide, high * COURSE))
        for course in range(courses):
            # At the corners, the courses of both walls overlap in turn.
            half = self.length(side) / 2 - (THICK if (course + side) % 2 else 0)
            edges = [-half]
            for _, along, first, wide, high, *_ in sorted(openings, key=lambda o: o[1]):
                if first <= course < first + high:
                    edges += [along - wide / 2, along + wide / 2]
            edges.append(half)
            for a, b in zip(edges[::2], edges[1::2]):
                cuts = [a]
                at = -math.floor((self.length(side) / 2 + 1.2) / 1.2) * 1.2 + 0.6 * (course % 2)
                while at < b - 0.44:
                    if at > a + 0.44:
                        cuts.append(at)
                    at += 1.2
                cuts.append(b)
                for x0, x1 in zip(cuts, cuts[1:]):
                    place = self.spot(side, (x0 + x1) / 2, floor + (course + 0.5) * COURSE)
                    wide = round(x1 - x0, 2)
                    self.put(build, place, (0, 0, 90 * side), (wide * NARROW, THICK, COURSE), True, wide=wide)

    def floor(self, up, across, along, build=slab):
        """A floor of slabs. Its upper side is 0.2 above `up`."""
        wide, deep = self.wide / across, self.deep / along
        for i in range(across):
            for j in range(along):
                place = (-self.wide / 2 + wide * (i + 0.5), -self.deep / 2 + deep * (j + 0.5), up + 0.1)
                self.put(build, place, wide=round(wide, 2), deep=round(deep, 2))

    def gable(self, floor, rise, over=0.45):
        """A pitched roof with its ridge along X, boarded at both ends."""
        half = self.deep / 2
        slope, steep = math.hypot(half, rise), math.degrees(math.atan2(rise, half))
        count = round(self.deep / 1.2)
        count += 1 - count % 2  # an odd number, so that one board has the peak
        wide = self.deep / count
        for side in (1, 3):
            for i in range(count):
                y0 = -half + i * wide
                high = [max(0.0, rise * (1 - abs(y) / half)) for y in (y0, y0 + wide)]
                middle = i == count // 2
                shape = dict(wide=round(wide, 3), left=round(high[0], 3), right=round(high[1], 3))
                if middle:
                    shape["peak"] = round(rise, 3)
                top = max(*high, rise if middle else 0)
                place = self.spot(side, y0 + wide / 2, floor + top / 2, 0.12)
                self.put(board, place, (0, 0, 90 * side), (wide * NARROW_BOARD, 0.2, top), **shape)
        rafters = round(self.wide / 2.4) + 1  # the outer rafters are too far from the boards to be held by them
        for side in (1, -1):
            for i in range(rafters):
                x = (self.wide - 2.2) * (i / (rafters - 1) - 0.5)
                place = (x, side * half / 2, floor + rise / 2 - 0.04)
                self.put(beam, place, (-side * steep, 0, 0), long=round(slope - 0.2, 2))
            rows, columns = round((slope + over) / 1.1), round((self.wide + 2 * over) / 1.2)
            long, wide = (slope + over) / rows, (self.wide + 2 * over) / columns
            for row in range(rows):
                down = long * (row + 0.5)
                for i in range(columns):
                    x = -self.wide / 2 - over + wide * (i + 0.5)
                    y, z = down * half / slope, floor + rise - down * rise / slope
                    up = Vector((0, rise, half)) / slope * 0.17
                    place = (x, side * (y + up.y), z + up.z)
                    turn = (steep, 0, 0) if side < 0 else (steep, 0, 180)
                    self.put(
                        tiles,
                        place,
                        turn,
                        (wide * NARROW_TILE, long * NARROW_TILE, 0.12),
                        True,
                        wide=round(wide, 2),
                        long=round(long, 2),
                    )
        self.far.append(("gable", floor, rise, over))


def cottage():
    h = Wreck("cottage", 7.2, 6.0, (3, 2), 1)
    glass = lambda x, wide=1.2: (window, x, 2, wide, 3)
    h.wall(0, 0.1, 6, [glass(-2.4), (door, 0, 0, 1.2, 5), glass(2.4)])
    h.wall(1, 0.1, 6, [glass(0)])
    h.wall(2, 0.1, 6, [glass(-1.8), glass(1.8)])
    h.wall(3, 0.1, 6, [glass(0)])
    h.gable(3.1, 2.4)
    for i in range(3):
        h.put(chimney, (1.9, 1.1, 4.9 + i * 0.7))
    h.put(chimney_top, (1.9, 1.1, 6.85))
    h.put(bed, (-1.9, 1.1, 0.45))
    h.put(sofa, (1.9, -0.6, 0.5), (0, 0, 90))
    h.put(bath, (1.6, 1.7, 0.4), (0, 0, 90))
    return h


def bakery():
    h = Wreck("bakery", 9.6, 6.6, (3, 2), 2)
    pane = lambda x: (shop_window, x, 1, 2.4, 4)
    glass = lambda x: (window, x, 3, 1.2, 3)
    h.wall(0, 0.1, 7, [pane(-3.0), (door, 0, 0, 1.2, 5), pane(3.0)])
    h.wall(1, 0.1, 7, [glass(-1.5), glass(1.5)])
    h.wall(2, 0.1, 7, [glass(-3.0), (door, 0, 0, 1.2, 5), glass(3.0)])
    h.wall(3, 0.1, 7, [glass(-1.5), glass(1.5)])
    h.floor(3.6, 4, 3)
    for side in range(4):
        long = h.length(side) - (0.24 if side % 2 else 0) * 2
        for i in range(4 if side % 2 == 0 else 3):
            wide = long / (4 if side % 2 == 0 else 3)
            at = h.spot(side, -long / 2 + wide * (i + 0.5), 4.06, 0.12)
            h.put(parapet, at, (0, 0, 90 * side), wide=round(wide, 2))
    for x in (-3.0, 0, 3.0):
        h.put(awning, h.spot(0, x, 2.95, -0.62), size=(2.7, 1.3, 0.5), wide=2.7)
    h.put(sign, h.spot(0, 0, 4.75, 0.12), wide=3.6)
    for x in (-2.6, 2.6):
        h.put(shelf, (x, 2.8, 0.95))
    h.put(table, (-2.6, -0.9, 0.56))
    h.put(table, (2.6, -0.9, 0.56))
    h.put(fridge, (-1.2, 2.5, 0.95))
    h.far.append(("flat", 3.6))
    return h


def row_house():
    h = Wreck("row_house", 6.0, 7.2, (2, 4), 3)
    glass = lambda x: (window, x, 2, 1.2, 3)
    front = [[glass(-1.5), (door, 1.5, 0, 1.2, 5)], [glass(-1.5), glass(1.5)]]
    for level in range(2):
        up = 0.1 + level * 3.2
        h.wall(0, up, 6, front[level])
        h.wall(1, up, 6, [glass(-1.8), glass(1.8)])
        h.wall(2, up, 6, [glass(-1.5), glass(1.5)])
        h.wall(3, up, 6, [glass(-1.8), glass(1.8)])
    h.floor(3.1, 3, 4)
    h.gable(6.3, 2.5)
    for i in range(3):
        h.put(chimney, (-1.6, 1.5, 8.0 + i * 0.7))
    h.put(chimney_top, (-1.6, 1.5, 9.95))
    h.put(bath, (-1.6, 1.6, 3.6))
    h.put(bed, (1.4, 1.4, 3.65))
    h.put(shelf, (0, -1.6, 4.15))
    h.put(sofa, (-0.9, -1.4, 0.5))
    h.put(table, (0.6, 1.4, 0.56))
    h.put(fridge, (-1.9, 2.2, 0.95))
    return h


def apartments():
    """Made of panels; bricks would be too many parts. Per floor: a band below the windows, one with them, one above."""
    h = Wreck("apartments", 9.6, 7.2, (4, 2), 4)
    floors = 4
    for level in range(floors):
        up = 0.1 + level * 3.2
        for side in range(4):
            long = h.length(side) - (0.52 if side % 2 else 0)
            count = 4 if side % 2 == 0 else 3
            wide = round(long / count, 2)
            turn = (0, 0, 90 * side)
            tone = True if level else 3
            for i in range(count):
                x = -long / 2 + long / count * (i + 0.5)
                entrance = level == 0 and side == 0 and i == 1
                for high, low in ((0.9, 0), (0.7, 2.3)):
                    if not (entrance and low == 0):
                        h.put(panel, h.spot(side, x, up + low + high / 2, 0.13), turn, tone=tone, wide=wide, high=high)
                if entrance:
                    h.put(door, h.spot(side, x, up + 1.15, 0.13), turn, (1.4, 0.2, 2.3), wide=1.4, high=2.3)
                    h.far.append(("door", side, x, up, 1.4, 2.3))
                    for s in (1, -1):
                        pier = round((wide - 1.4) / 2, 2)
                        at = h.spot(side, x + s * (0.7 + pier / 2), up + 1.15, 0.13)
                        h.put(panel, at, turn, tone=tone, wide=pier, high=2.3)
                    continue
                h.put(window, h.spot(side, x, up + 1.6, 0.13), turn, (1.4, 0.2, 1.4), wide=1.4, high=1.4)
                h.far.append(("window", side, x, up + 0.9, 1.4, 1.4))
            # Piers stand between the windows, over the joints of the panels.
            pier = round(wide - 1.4, 2)
            for i in range(count + 1):
                end = (i == count) - (i == 0)
                wide_here = round(pier / 2, 2) if end else pier
                x = -long / 2 + long / count * i - end * pier / 4
                if level == 0 and side == 0 and i in (1, 2):
                    x, wide_here = x + (-1 if i == 1 else 1) * pier / 4, round(pier / 2, 2)
                h.put(panel, h.spot(side, x, up + 1.6, 0.13), turn, tone=tone, wide=wide_here, high=1.4)
        if level:
            for x in (-3.6, 3.6):
                h.put(balcony, h.spot(0, x, up + 0.45, -0.55), size=(2.2, 1.1, 1), wide=2.2)
                h.far.append(("balcony", 0, x, up, 2.2, 1))
        h.floor(up + 3, 4, 3)
    top = 0.1 + 3.2 * floors
    for side in range(4):
        long, count = h.length(side) - (0.48 if side % 2 else 0), 4 if side % 2 == 0 else 3
        for i in range(count):
            at = h.spot(side, -long / 2 + long / count * (i + 0.5), top + 0.26, 0.12)
            h.put(parapet, at, (0, 0, 90 * side), wide=round(long / count, 2))
    h.put(tank, (2.0, 1.2, top + 0.75))
    for i, (x, y, what) in enumerate(((-2.4, 1.6, bath), (2.4, 1.2, bed), (-2.2, -1.2, sofa), (2.4, -1.5, table))):
        for level in (1, 2, 3):
            if (i + level) % 2:
                rise = {bath: 0.25, bed: 0.33, sofa: 0.35, table: 0.42}[what]
                h.put(what, (x, y, 0.11 + level * 3.2 + rise))
    h.far.append(("flat", top - 0.2))
    return h


COLORS = {  # walls in three tones, and what else a house has of its own
    "cottage": dict(wall="#F6E4C3", wall_2="#EFD6AE", wall_3="#FAEDD6", accent="#4FB0A6", door="#2E74C4"),
    "bakery": dict(wall="#8EC3DE", wall_2="#80B7D4", wall_3="#9DCDE5", accent="#EFB64B", door="#B5533C"),
    "row_house": dict(wall="#D9694C", wall_2="#CB5C41", wall_3="#E27B5F", accent="#F6E4C3", door="#22345C"),
    "apartments": dict(
        wall="#F0E6D4", wall_2="#E6D9C3", wall_3="#F6F0E3", wall_4="#EB7A5B", accent="#EFB64B", door="#2E74C4"
    ),
}
ROOFS = dict(roof="#B5533C", roof_2="#A84A36", roof_3="#C25F46", mortar="#C9B797")


# ---- Files ---------------------------------------------------------------------------------------------------------


def paints(name):
    for slot, color in {**COLORS[name], **ROOFS}.items():
        kit.material(slot, color)
    if name == "row_house":
        kit.bpy.data.materials.remove(kit.bpy.data.materials["mortar"])
        kit.material("mortar", "#B24F36")
    if name == "bakery":
        kit.bpy.data.materials.remove(kit.bpy.data.materials["mortar"])
        kit.material("mortar", "#6DA5C2")


def build_kinds(house, path):
    """Writes all kinds of parts to one file, far enough apart not to shade each other."""
    kit.far = False
    kit.clear()
    paints(house.name)
    made = []
    for i, (key, kind) in enumerate(house.kinds.items()):
        part = kit.Part(f"kind_{i}")
        kind["build"](part, **kind["shape"])
        corners = [v.co for v in part.built.verts]
        low, high = ([f(c[a] for c in corners) for a in range(3)] for f in (min, max))
        kind["number"] = i
        if not kind["size"]:
            kind["size"] = [h - l for l, h in zip(low, high)]
            kind["center"] = [(h + l) / 2 for l, h in zip(low, high)]
        part.at = Vector((20 * i, 0, 0))
        made.append(part)
    slab = kit.Part("slab")
    slab.box((house.wide + 0.5, house.deep + 0.5, 0.16), (0, 0, -0.06), "concrete", 0.04)
    slab.at = Vector((-20, 0, 0))
    # Materials of the other tones must be in the file, though no part uses them yet.
    for i, tone in enumerate(("wall_2", "wall_3", "wall_4", "roof_2", "roof_3")):
        slab.box((0.01, 0.01, 0.01), (i * 0.1, 0, -0.03), tone, 0)
    kit.save(path, [*made, slab], reach=0.5, ground=None)


def read(path):
    data = open(path, "rb").read()
    length = struct.unpack("<I", data[12:16])[0]
    return json.loads(data[20 : 20 + length]), data[28 + length :]


def write(path, file, binary):
    text = json.dumps(file, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    with open(path, "wb") as out:
        out.write(struct.pack("<4sIIII", b"glTF", 2, 28 + len(text) + len(binary), len(text), 0x4E4F534A) + text)
        out.write(struct.pack("<II", len(binary), 0x004E4942) + binary)


def rotation(part):
    return Euler([math.radians(a) for a in part["turn"]]).to_quaternion()


def compose(house, kinds, path):
    """Combines the parts. Parts that look alike share a mesh; those of another tone share at least its points."""
    file, binary = read(kinds)
    meshes = {n["name"]: n["mesh"] for n in file["nodes"] if "mesh" in n}
    materials = {m["name"]: i for i, m in enumerate(file["materials"])}
    toned = {}

    def mesh_of(part):
        first = meshes[f"kind_{part['kind']['number']}"]
        if not part["tone"]:
            return first
        if (first, part["tone"]) not in toned:
            copy = json.loads(json.dumps(file["meshes"][first]))
            for piece in copy["primitives"]:
                name = file["materials"][piece["material"]]["name"]
                piece["material"] = materials.get(f"{name}_{part['tone'] + 1}", piece["material"])
            file["meshes"].append(copy)
            toned[first, part["tone"]] = len(file["meshes"]) - 1
        return toned[first, part["tone"]]

    root = {"name": f"wreck_{house.name}", "mesh": meshes["slab"], "children": []}
    nodes, groups = [root], {}
    for part in sorted(house.parts, key=house.group):
        part["group"] = house.group(part)
        if part["group"] not in groups:
            groups[part["group"]] = len(nodes)
            root["children"].append(len(nodes))
            nodes.append({"name": part["group"], "children": []})
        group = nodes[groups[part["group"]]]
        part["name"] = f"{part['kind']['build'].__name__}_{len(group['children'])}"
        group["children"].append(len(nodes))
        x, y, z = part["at"]
        node = {"name": part["name"], "mesh": mesh_of(part), "translation": [round(v, 4) for v in (x, z, -y)]}
        w, x, y, z = rotation(part)
        if abs(w) < 0.999999:
            node["rotation"] = [round(v, 6) for v in (x, z, -y, w)]
        nodes.append(node)
    file["nodes"], file["scenes"], file["scene"] = nodes, [{"nodes": [0]}], 0
    write(path, file, binary)
    return groups


def build_far(house, folder):
    """Writes the distant version of the intact house: a few solids and panes."""
    kit.far = True
    kit.clear()
    paints(house.name)
    whole = kit.Part(f"wreck_{house.name}")
    whole.small = 0
    flat = next((f[1] for f in house.far if f[0] == "flat"), None)
    gable = next((f[1:] for f in house.far if f[0] == "gable"), None)
    top = flat + 0.7 if flat else gable[0]
    whole.box((house.wide, house.deep, top), (0, 0, 0), "wall", 0)
    if "wall_4" in COLORS[house.name]:
        whole.box((house.wide + 0.04, house.deep + 0.04, 3.1), (0, 0, 0), "wall_4", 0)
    if flat:
        whole.box((house.wide + 0.12, house.deep + 0.12, 0.1), (0, 0, top), "frame", 0)
    if gable:
        floor, rise, over = gable
        w, d = house.wide / 2, house.deep / 2
        whole.loft([[(x, -d, floor), (x, 0, floor + rise), (x, d, floor)] for x in (-w + 0.02, w - 0.02)], "accent")
        drop = rise * over / math.hypot(d, rise)
        out = d * over / math.hypot(d, rise)
        for s in (1, -1):
            points = [(-w - over, s * (d + out), floor - drop + 0.2), (w + over, s * (d + out), floor - drop + 0.2)]
            points += [(w + over, 0, floor + rise + 0.2), (-w - over, 0, floor + rise + 0.2)]
            whole.loft([points[::-s], [(x, y, z - 0.14) for x, y, z in points[::-s]]], "roof")
    for what, *rest in house.far:
        if what in ("flat", "gable"):
            continue
        side, along, up, wide, high = rest
        if what == "balcony":
            whole.box((wide, 1.1, high), house.spot(0, along, up - 0.05, -0.55), "accent", 0)
            continue
        for paint, rim, out in (("frame", 0, 0.04), ({"door": "door"}.get(what, "window"), 0.12, 0.06)):
            if what == "shop_window" and rim:
                paint = "display"
            corners = ((-1, 0), (1, 0), (1, 1), (-1, 1))
            points = [
                house.spot(side, along + x * (wide / 2 - rim), up + (rim if not z else high - rim), -out)
                for x, z in corners
            ]
            whole.sheet(points, (paint, "shop_glass") if paint == "display" else paint)
    for part in house.parts:
        name = part["kind"]["build"].__name__
        if name in ("chimney", "tank", "sign", "awning"):
            wide, deep, high = part["kind"]["size"]
            paint = dict(chimney=("brick", "brick"), tank="wood", sign="accent", awning=("awning", "red"))[name]
            whole.box((wide, deep, high), part["at"] - Vector((0, 0, high / 2)), paint, 0)
    kit.save(f"{folder}/wreck_{house.name}_far.glb", [whole], reach=1.5)
    kit.far = False


def template(house, groups, path):
    """Writes the template, in the game's axes. Each part is a body that doesn't move until it is freed."""
    number = (
        lambda v: f"{v:.3f}".rstrip("0").rstrip(".").replace("-0", "0")
        if abs(v) < 5e-4
        else f"{v:.3f}".rstrip("0").rstrip(".")
    )
    title = house.name.replace("_", " ").capitalize()
    names = ", ".join(f'"{g}"' for g in groups)
    lines = [
        "// Made by art/wrecks.py",
        f'{{ "name": "{title}", "template": "Game/Demolition/House",',
        '  "components": [',
        f'      {{ "Platform.ModelView": {{ "model": "models/wreck_{house.name}" }} }},',
        f'      {{ "Game.DemolitionBuilding": {{ "demolitionChunks": [{names}], "foundationsPosY": {LOWEST}, "massOfPart": {WEIGHT}, "numberActivedRigidBodies2": 70,',
        f'            "totalBuildingDurability": {DURABILITY[house.name]}, "totalRubbleSize": {RUBBLE[house.name]} }} }},',
        f'      {{ "Platform.Collider": {{ "size": [{house.wide + HEAP:g}, 3, {house.deep + HEAP:g}] }} }}],',
        '  "children": [',
    ]
    for group in groups:
        lines.append(
            f'      {{ "name": "{group}", "components": [{{ "Game.DemolitionBuildingChunk": {{}} }}], "children": ['
        )
        mine = [p for p in house.parts if p["group"] == group]
        for part in mine:
            wide, deep, high = part["kind"]["size"]
            x, y, z = part["kind"].get("center", (0, 0, 0))
            shape = f'"size": [{number(wide)}, {number(high)}, {number(deep)}]'
            if max(abs(x), abs(y), abs(z)) > 0.02:
                shape = f'"center": [{number(-x)}, {number(z)}, {number(-y)}], ' + shape
            end = "] }," if part is mine[-1] else ","
            lines.append(
                f'          {{ "name": "{part["name"]}", "components": [{{ "Platform.Collider": {{ {shape} }} }}, {{ "Platform.Body": {{ "isKinematic": true, "mass": {WEIGHT} }} }}, {{ "Game.DemolitionBuildingPart": {{}} }}] }}{end}'
            )
    lines[-1] = lines[-1].rstrip(",") + "] }"
    os.makedirs(os.path.dirname(path), exist_ok=True)
    open(path, "w").write("\n".join(lines) + "\n")


HEAP = 14  # metres added to a house's size for the zone where trucks load rubble, since they can't drive over it
RUBBLE = {"cottage": 16, "bakery": 20, "row_house": 28, "apartments": 33}
# durability, 1 to 2.5 per slice of the house
DURABILITY = {"cottage": 6, "bakery": 9, "row_house": 16, "apartments": 20}

if __name__ == "__main__":
    assets, *wanted = sys.argv[sys.argv.index("--") + 1 :]
    for make in (cottage, bakery, row_house, apartments):
        if wanted and make.__name__ not in wanted:
            continue
        house = make()
        with tempfile.TemporaryDirectory() as folder:
            build_kinds(house, f"{folder}/kinds.glb")
            groups = compose(house, f"{folder}/kinds.glb", f"{assets}/models/wreck_{house.name}.glb")
        build_far(house, f"{assets}/models")
        template(
            house, groups, f"{assets}/Game/Demolition/{house.name.replace('_', ' ').title().replace(' ', '')}.template"
        )
        count = {g: sum(p["group"] == g for p in house.parts) for g in groups}
        print(f"MODEL {house.name}: {len(house.parts)} parts of {len(house.kinds)} kinds; {count}")
