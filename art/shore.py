"""What lies and grows along the water: on the beach, at the quay, in the lake.  blender -b -P shore.py -- FOLDER [NAME ...]"""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit

# ---- Beach --------------------------------------------------------------------------------------------------------


def towel():
    """A towel with a bag and a ball."""
    part = kit.Part("towel")
    for i in range(5):
        part.box((0.2, 1.9, 0.1), (-0.4 + i * 0.2, 0, -0.06), "white" if i % 2 else ("accent", "coral"), 0)
    part.box((0.42, 0.2, 0.3), (0.85, 0.5, 0), "mustard", 0.04, top=(0.85, 0.6))
    part.ring(0.13, 0.018, (0.85, 0.5, 0.32), "wood", (90, 0, 0), 8, 4)
    part.ball((0.36, 0.36, 0.36), (0.95, -0.45, 0.17), "white", 2)
    part.ring(0.165, 0.03, (0.95, -0.45, 0.17), ("accent", "coral"), (60, 20, 0), 12, 4)
    return part


def sandcastle():
    part = kit.Part("sandcastle")
    part.box((1.3, 1.3, 0.14), (0, 0, -0.02), "sand_2", 0.04, top=(0.86, 0.86))
    for x in (-0.38, 0.38):
        for y in (-0.38, 0.38):
            part.tube(0.17, 0.42, (x, y, 0.1), "sand_2", 8, top=0.82)
            part.tube(0.16, 0.2, (x, y, 0.5), "sand_wet", 8, top=0.05)
    part.box((0.74, 0.74, 0.24), (0, 0, 0.1), "sand_2", 0.03)
    part.tube(0.2, 0.5, (0, 0, 0.3), "sand_2", 8, top=0.8)
    part.rod((0, 0, 0.75), (0, 0, 1.15), 0.012, "wood", 4)
    part.box((0.22, 0.015, 0.14), (0.11, 0, 1.0), "red", 0)
    part.tube(0.12, 0.22, (0.95, -0.3, 0), "blue", 8, top=1.3)
    return part


def surfboards():
    """A rack with three boards that stand upright."""
    part = kit.Part("surfboards")
    for y in (-0.22, 0.22):
        part.box((2.3, 0.07, 0.09), (0, y, 0.85), "wood", 0.01)
    for x in (-1.1, 1.1):
        part.box((0.09, 0.52, 1.0), (x, 0, 0), "wood", 0.01)
    half = [(0.12, 0), (0.24, 0.35), (0.29, 1.0), (0.25, 1.6), (0.13, 2.1), (0, 2.32)]
    shape = half + [(-x, z) for x, z in half[-2::-1]]
    for i, (board, stripe) in enumerate((("yellow", "red"), ("white", "teal"), ("coral", "white"))):
        x = (i - 1) * 0.7
        part.outline(shape, 0.07, board, (x, 0, 0.02), bevel=0.02)
        part.box((0.07, 0.09, 1.9), (x, 0, 0.14), stripe, 0)
    return part


def lifeguard():
    """A high chair with a roof; its ladder is at the front."""
    part = kit.Part("lifeguard")
    for x in (-0.9, 0.9):
        for y in (-0.8, 0.8):
            part.rod((x * 1.15, y * 1.2, 0), (x * 0.85, y * 0.85, 4.2 if y > 0 else 4.0), 0.08, "white", 6)
    part.box((2.1, 1.9, 0.12), (0, 0, 1.75), "wood", 0.02)
    part.box((2.5, 2.3, 0.12), (0, 0, 4.05), ("accent", "red"), 0.03, turn=(5, 0, 0))
    for x in (-0.88, 0.88):
        part.box((0.06, 1.5, 0.5), (x, 0, 2.2), ("accent", "red"), 0.01)
    part.box((1.7, 0.06, 0.5), (0, 0.75, 2.2), "white", 0.01)
    if kit.far:
        return part
    part.box((0.8, 0.5, 0.08), (0, 0.3, 2.35), "white", 0.02)
    part.box((0.8, 0.08, 0.7), (0, 0.56, 2.4), "white", 0.02)
    for x in (-0.35, 0.35):
        part.rod((x, -1.5, 0), (x, -0.9, 1.9), 0.04, "white", 6)
    for i in range(5):
        part.box((0.7, 0.08, 0.05), (0, -1.42 + i * 0.12, 0.28 + i * 0.36), "white", 0)
    part.ring(0.3, 0.08, (0.95, -0.2, 2.45), "orange", (0, 90, 0), 12, 5)
    return part


def volleyball():
    """Two posts and a net, 8 m."""
    part = kit.Part("volleyball")
    part.small = 0.05
    for x in (-4, 4):
        part.tube(0.07, 2.5, (x, 0, 0), ("accent", "blue"), 8)
    for z, high in ((2.33, 0.1), (1.42, 0.05)):
        part.box((8, 0.03, high), (0, 0, z), "yellow" if high > 0.05 else "white", 0)
    for i in range(3 if kit.far else 24):
        x = -4 + (i + 1) * (2 if kit.far else 0.32)
        part.box((0.02, 0.02, 0.9), (x, 0, 1.45), "white", 0)
    for i in range(0 if kit.far else 3):
        part.box((8, 0.02, 0.02), (0, 0, 1.64 + i * 0.22), "white", 0)
    return part


# ---- Harbour ------------------------------------------------------------------------------------------------------


def bollard():
    """A bollard with a rope around it."""
    part = kit.Part("bollard")
    part.tube(0.26, 0.08, (0, 0, 0), "dark", 10)
    part.lathe([(0.17, 0.05), (0.13, 0.35), (0.15, 0.45), (0.25, 0.52), (0.24, 0.6), (0.1, 0.66)], (0, 0, 0), "dark", 10)
    part.ring(0.17, 0.05, (0, 0, 0.23), "cream", (4, 0, 0), 10, 4)
    return part


def catch():
    """Cargo of fishing boats: boxes of fish, a pot, floats, a coil of rope."""
    part = kit.Part("catch")
    dice = random.Random(3)
    for x, y, z, paint, turn in ((-0.6, 0, 0, "blue", 4), (-0.6, 0, 0.3, "teal", -7), (0.3, 0.3, 0, "blue", 12)):
        part.box((0.85, 0.55, 0.3), (x, y, z), paint, 0.03, turn=(0, 0, turn))
    for i in range(10):
        x, y = (-0.6, 0) if i < 5 else (0.3, 0.3)
        spot = (x - 0.28 + i % 5 * 0.14, y + dice.uniform(-0.05, 0.05), 0.6 if i < 5 else 0.3)
        part.ball((0.13, 0.42, 0.1), spot, ("metal", "sky_blue")[i % 2], 1, turn=(0, 0, dice.uniform(-20, 20)))
    part.ring(0.3, 0.07, (0.2, -0.6, 0.06), "cream", (0, 0, 0), 10, 4)
    for x, y, paint in ((-0.5, -0.62, "orange"), (-0.82, -0.5, "white"), (-0.7, -0.78, "orange")):
        part.ball((0.3, 0.3, 0.3), (x, y, 0.14), paint, 1)
    part.box((0.7, 0.5, 0.05), (1.15, -0.2, 0), "wood", 0)
    for i in range(4):
        part.ring(0.25, 0.022, (0.88 + i * 0.18, -0.2, 0.08), "wood_2", (0, 90, 0), 8, 3)
    for a in (30, 90, 150):
        a = math.radians(a)
        y, z = -0.2 + 0.25 * math.cos(a), 0.08 + 0.25 * math.sin(a)
        part.rod((0.85, y, z), (1.45, y, z), 0.018, "wood_2", 4)
    return part


# ---- Lake ---------------------------------------------------------------------------------------------------------


def reeds():
    part = kit.Part("reeds")
    dice = random.Random(5)
    part.wind = lambda point: min(0.15, 0.05 * max(0, point.z) ** 1.5)
    for i in range(6 if kit.far else 22):
        a, away = i * 2.4, 0.17 * math.sqrt(i) * (1.9 if kit.far else 1)
        x, y, high = away * math.cos(a) * 1.5, away * math.sin(a), dice.uniform(0.9, 1.7)
        lean, wide = (dice.uniform(-0.25, 0.25), dice.uniform(-0.2, 0.2)), 0.16 if kit.far else 0.06
        c, s = math.cos(a * 3) * wide, math.sin(a * 3) * wide
        foot = [(x + c, y + s, -0.2), (x - s, y + c, -0.2), (x - c, y - s, -0.2)]
        tip = [(x + lean[0] + p * 0.1, y + lean[1] + q * 0.1, high) for p, q in ((c, s), (-s, c), (-c, -s))]
        part.loft([foot, tip], "leaf" if i % 3 else "leaf_light", caps=False)
        if i % 4 == 1 and not kit.far:
            part.rod((x, y, 0), (x + 0.05, y, high + 0.2), 0.014, "leaf", 3)
            part.tube(0.045, 0.26, (x + 0.05, y, high + 0.1), "trunk", 6)
    part.wind = None
    return part


def lilies():
    """Leaves that float around the origin, some in flower."""
    part = kit.Part("lilies")
    dice = random.Random(8)
    for i in range(9):
        a, away = i * 2.4, 0.62 * math.sqrt(i)
        x, y, r = away * math.cos(a), away * math.sin(a), dice.uniform(0.24, 0.42)
        turns = [a + math.radians(25 + 310 * k / 7) for k in range(8)]
        leaf = [(x, y, 0.02), *((x + r * math.cos(t), y + r * math.sin(t), 0.02) for t in turns)]
        part.sheet(leaf, "leaf" if i % 3 else "leaf_light")
        if i % 4 == 2 and not kit.far:
            part.lathe([(0.05, 0.02), (0.15, 0.16), (0.05, 0.1)], (x, y, 0), ("petal", "white"), 7)
            part.ball((0.08, 0.08, 0.08), (x, y, 0.14), "yellow", 1)
    return part


def stones():
    part = kit.Part("stones")
    for size, x, y in ((1.1, 0, 0), (0.7, 0.85, 0.25), (0.5, -0.75, 0.3), (0.34, 0.45, -0.6)):
        part.ball((size, size * 0.8, size * 0.62), (x, y, size * 0.12), ("rock", "#8D8478"), 2 if size > 0.6 else 1, 0.07)
    return part


NEAR_ONLY = [towel, sandcastle, bollard, catch]  # models without a distant version
THINGS = [towel, sandcastle, surfboards, lifeguard, volleyball, bollard, catch, reeds, lilies, stones]

if __name__ == "__main__":
    folder, *wanted = sys.argv[sys.argv.index("--") + 1 :]
    for make in THINGS:
        if not wanted or make.__name__ in wanted:
            kit.make(folder, make, distant=make not in NEAR_ONLY, smooth=35, reach=1.2, strength=0.75, ground=0)
