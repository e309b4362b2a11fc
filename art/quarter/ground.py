"""The ground of the demolition quarter, from quarter.json:  blender -b -P ground.py -- ASSETS_FOLDER"""
import json
import math
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
import kit

HERE = os.path.dirname(os.path.abspath(__file__))
PLAN = json.load(open(f"{HERE}/quarter.json"))
WIDE, WALK = 8.0, 3.0


def slabs(sheet, at, size, side=6, joint=0.06):
    """Draws joints between slabs, and gives some slabs another shade."""
    wide, deep = (round(s / side) for s in size)
    place = lambda i, j: (at[0] + (i / wide - 0.5) * size[0], at[1] + (j / deep - 0.5) * size[1])
    for i in range(1, wide):
        sheet(place(i, deep / 2), (joint, size[1]), 0.043, "yard_joint")
    for j in range(1, deep):
        sheet(place(wide / 2, j), (size[0], joint), 0.043, "yard_joint")
    for i in range(wide):
        for j in range(deep):
            if (i * 5 + j * 3) % 8 == 0:
                sheet(place(i + 0.5, j + 0.5), (size[0] / wide - joint, size[1] / deep - joint), 0.043, "yard_2")


def heap_of_sand(part, at, radius):
    """A heap of spilled sand with an uneven edge, darker in the middle, where machines have dug in it."""
    for share, up, paint in ((1, 0.055, "sand"), (0.6, 0.067, "sand_2")):
        edge = []
        for i in range(18):
            turn = math.tau * i / 18
            far = radius * share * (1 + 0.1 * math.sin(3 * turn + at[0]) + 0.07 * math.sin(5 * turn + at[1]))
            edge.append((-at[0] + far * math.cos(turn), -at[1] + far * math.sin(turn), up))
        part.sheet(edge, paint)


def ground():
    part = kit.Part("quarter_ground")

    def sheet(at, size, up, paint):
        (x, z), (wide, deep) = at, size
        a, b, c, d = -x - wide / 2, -x + wide / 2, -z - deep / 2, -z + deep / 2
        part.sheet([(a, c, up), (b, c, up), (b, d, up), (a, d, up)], paint)

    sheet((0, 0), (420, 420), 0, "grass")
    for i, area in enumerate(PLAN["areas"]):
        sheet(area["at"], area["size"], 0.035 if i else 0.02, area["ground"])
        if area["ground"] == "yard":
            slabs(sheet, area["at"], area["size"])
    for road in PLAN["roads"]:
        (x0, z0), (x1, z1) = road["from"], road["to"]
        long, flat = math.dist(road["from"], road["to"]), z0 == z1
        middle = ((x0 + x1) / 2, (z0 + z1) / 2)
        sheet(middle, (long + WIDE, WIDE) if flat else (WIDE, long - WIDE), 0.045, "asphalt")
        count = int((long - WIDE) / 6)
        for i in range(count):
            t = -(long - WIDE) / 2 + (long - WIDE) * (i + 0.5) / count
            if abs(middle[0] + t) < 6 and flat:
                continue
            at = (middle[0] + t, middle[1]) if flat else (middle[0], middle[1] + t)
            sheet(at, (2.4, 0.16) if flat else (0.16, 2.4), 0.06, "marking")
    for plot in PLAN["plots"]:
        sheet(plot["at"], (19, 17), 0.05, "paving")
    for patch in PLAN["sand"]:
        heap_of_sand(part, patch["at"], patch["radius"])
    return part


if __name__ == "__main__":
    kit.make(f"{sys.argv[sys.argv.index('--') + 1]}/models", ground, distant=False, ground=None)
