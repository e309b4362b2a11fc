"""The city as the game draws it, as scenes for the viewer.

    views.py ASSETS_FOLDER OUT_FOLDER [NAME or EAST,NORTH,HEADING ...]     prints how many triangles are in view
"""
import itertools
import json
import math
import os
import random
import struct
import sys

CHUNK, NEAR, FAR = 64, 27, 250  # metres
FULL = 32  # metres; things that are further away are drawn in their distant version

DAY = dict(toSun=[0.55, 0.62, 0.50], sun="#FFE3B8", sunPower=2.3, above="#C6D0DF", abovePower=0.95)
DAY.update(below="#E3C6A4", belowPower=0.55, zenith="#3F93E0", horizon="#CDE7F3", fog=0.0026)
EVENING = dict(toSun=[0.80, 0.26, 0.42], sun="#FFB066", sunPower=2.6, above="#B9A7C9", abovePower=0.62)
EVENING.update(below="#D99A7C", belowPower=0.45, zenith="#4A62B0", horizon="#FFC79A", fog=0.0036)
FLY = {**DAY, "fog": 0.0002}

# name: eye (east, north, metres above the ground), what it looks at, angle, light, the player
VIEWS = {
    "above": ((-430, -560, 400), (10, -20, 0), 52, FLY, ""),
    "bay": ((-300, 130, 26), (20, 40, 14), 58, DAY, ""),
    "promenade": ((-167.5, 52, 2.4), (-176, 130, 4), 58, DAY, "foot"),
    "old_town": ((-31, 2, 2.4), (20, 30, 4), 58, DAY, "foot"),
    "market": ((-45, -75, 2.4), (-34, 0, 4), 58, DAY, "foot"),
    "towers": ((228, -20, 3.3), (226, 70, 10), 60, DAY, "car"),
    "square": ((6, 58, 2.4), (2, -20, 5), 58, DAY, "foot"),
    "alley": ((-28, -102.6, 2.4), (60, -100, 3), 58, DAY, "foot"),
    "pier_end": ((-270, 40, 2.6), (-100, 50, 12), 58, EVENING, ""),
    "west": ((20, 62, 3.3), (-180, 40, 3), 60, DAY, "car"),
    "top_lane": ((40, 303, 3), (14, 345, 8), 58, DAY, "foot"),
    "lighthouse": ((-268, 372, 3), (-322, 404, 9), 58, DAY, "car"),
    "river": ((60, -170, 3.5), (180, -190, 2), 58, DAY, ""),
    "below": ((60, -192, 0.6), (107, -188, 1.5), 58, DAY, ""),
    "bridge": ((-153, -138, 3.3), (-164, -240, 3), 60, DAY, "car"),
    "lake": ((296, 290, 2.6), (360, 320, 3), 58, DAY, "foot"),
    "villas": ((24, 238, 3), (-60, 256, 2), 58, DAY, "foot"),
    "hill": ((-30, 336, 22), (-120, 120, -8), 58, DAY, ""),
    "site": ((381, -178, 3.3), (381, -79, 3), 60, DAY, "car"),
    "docks": ((-212, -330, 2.6), (-250, -386, 9), 58, DAY, "foot"),
    "mills": ((277, -262, 3.3), (272, -400, 3), 60, DAY, "car"),
    "industry": ((60, -335, 3.3), (-60, -330, 3), 60, DAY, "car"),
    "park": ((300, 240, 2.6), (340, 330, 2), 58, DAY, "foot"),
    "ring": ((439, -120, 3.3), (439, 0, 3), 60, DAY, "car"),
    "coast_road": ((-128, -20, 3.3), (-130, 60, 3), 60, EVENING, "car"),
    "grand": ((60, 66, 3.3), (-60, 53, 3), 60, EVENING, "car"),
    "hump": ((107, -112, 3.3), (107, -200, 3), 60, DAY, "car"),
    "circle": ((62, 64, 3.3), (110, 78, 4), 60, DAY, "car"),
    "harbour": ((-197, -84, 2.6), (-218, -160, 4), 58, EVENING, "foot"),
}

PAINTS = ["#DB4232", "#F8BF33", "#F6F2E9", "#2E74C4", "#4FB0A6", "#5D6478", "#F0863A"]
CARS = ["sedan", "hatchback", "sports", "offroad", "pickup", "van"]  # models that come in any colour
TRAFFIC = ["sedan", "hatchback", "taxi", "sedan", "van", "offroad", "pickup", "sports", "bus", "truck_delivery"]
PEOPLE = ["woman", "clerk", "man", "student", "woman", "grandpa", "man", "tourist", "runner", "grandma", "mechanic"]


def dressed(dice):
    """Colours for one of the two plain people."""
    return {
        "top": dice.choice(["#EB7A5B", "#4FB0A6", "#EFB64B", "#F6F2E9", "#2E74C4", "#7C5A86", "#DB4232", "#4DB56A"]),
        "bottom": dice.choice(["#22345C", "#5D6478", "#2D303C", "#A9744C", "#8EC3DE"]),
        "skin": dice.choice(["#F3C6A0", "#D69A6C", "#8F5B3E"]),
        "hair": dice.choice(["#3A2A26", "#B5713A", "#E3C076", "#26282F"]),
    }


def contents(path, known={}):
    """The model's number of triangles by node, and how far it reaches from its middle."""
    if path not in known:
        data, count, reach = open(path + ".glb", "rb").read(), {}, 0
        file = json.loads(data[20 : 20 + struct.unpack("<I", data[12:16])[0]])
        for node in file["nodes"]:
            for part in file["meshes"][node["mesh"]]["primitives"] if "mesh" in node else ():
                count[node["name"]] = count.get(node["name"], 0) + file["accessors"][part["indices"]]["count"] // 3
                box = file["accessors"][part["attributes"]["POSITION"]]
                scale, at = node.get("scale", [1] * 3), node.get("translation", [0] * 3)
                reach = max([reach] + [abs(box[e][k] * scale[k] + at[k]) for e in ("min", "max") for k in (0, 2)])
        known[path] = count, reach
    return known[path]


class City:
    """The city's files as the game reads them."""

    def __init__(self, assets):
        self.assets = os.path.abspath(assets)
        read = lambda name: json.load(open(f"{self.assets}/city/{name}.json"))
        data = read("things")
        self.things, self.alone = data["things"], {m["model"] for m in data["models"] if m.get("alone")}
        self.lanes, self.spots = read("roads")["lanes"], read("walks")["spots"]
        self.places = read("places")["places"]
        self.chunks = sorted(name[:-4] for name in os.listdir(f"{self.assets}/city/chunks"))

    def height(self, east, north):
        """The ground's height, taken from the nearest lane or place for people."""
        walks = [(math.dist((s["at"][0], s["at"][2]), (east, north)), s["at"][1]) for s in self.spots]
        roads = [(math.dist((p[0], p[2]), (east, north)), p[1]) for lane in self.lanes for p in lane["points"]]
        return min(min(walks), min(roads))[1]


class View:
    """A scene that grows: `city`, then whatever is put into it. Places are [east, north], turns compass headings."""

    def __init__(self, city, eye, to, angle=58, sky=DAY, seed=3):
        self.city, self.dice, self.sky, self.angle = city, random.Random(seed), sky, angle
        (self.x, self.z, up), (tx, tz, tup) = eye, to
        self.aerial = up > 100
        self.low = (
            0
            if self.aerial
            else min(city.spots, key=lambda s: math.dist((s["at"][0], s["at"][2]), eye[:2]))["at"][1] - 0.15
        )
        self.look = math.atan2(tx - self.x, tz - self.z)
        self.wide = math.atan(math.tan(math.radians(angle / 2)) * 16 / 9)
        self.eye, self.to, self.up = [-self.x, self.low + up, self.z], [-tx, self.low + tup, tz], up
        self.things, self.sprites = [], []
        self.total = {"ground": 0, "near": 0, "far": 0, "skyline": 0, "cast": 0}
        self.passers = itertools.cycle(PEOPLE)
        self._city()

    def away(self, at):
        return math.dist((self.x, self.z), at)

    def sees(self, at, radius):
        d = self.away(at)
        side = (math.atan2(at[0] - self.x, at[1] - self.z) - self.look + math.pi) % math.tau - math.pi
        return d < radius or self.aerial or abs(side) < self.wide + math.asin(min(1, radius / d))

    def _city(self):
        folder, near, middle = f"{self.city.assets}/city", set(), set()
        self.things += [{"model": f"{folder}/{part}"} for part in ("open_sea", "horizon")]
        self.things.append({"model": f"{folder}/surf", "ripples": 0.8})
        for key in self.city.chunks:
            i, j = map(int, key.split("_"))
            away = math.hypot(*(max(k * CHUNK - p, 0, p - (k + 1) * CHUNK) for k, p in ((i, self.x), (j, self.z))))
            if not self.sees(((i + 0.5) * CHUNK, (j + 0.5) * CHUNK), CHUNK * 0.71):
                continue
            shown = ["ground"] * (away < FAR or self.aerial) + ["marks"] * (away < 130 or self.aerial)
            if away < NEAR and not self.aerial:
                near.add(key)
            elif away < FAR or self.aerial:
                middle.add(key)
                shown += ["far", "towers"]
            else:
                shown += ["skyline", "towers"]
            path = f"{folder}/chunks/{key}"
            for node in shown:
                self.total[{"marks": "ground", "towers": "far"}.get(node, node)] += contents(path)[0].get(node, 0)
            self.things.append({"model": path, "only": shown})
        for t in self.city.things:
            at, chunk = (t["at"][0], t["at"][2]), "%d_%d" % (t["at"][0] // CHUNK, t["at"][2] // CHUNK)
            if chunk not in near and not (chunk in middle and t["model"] in self.city.alone):
                continue
            path = f"{self.city.assets}/models/{t['model']}"
            size = t.get("stretch", t.get("size", 1))
            size = size if isinstance(size, list) else [size] * 3
            radius = contents(path)[1] * max(size[0], size[2])
            if not self.sees(at, max(12, radius)):
                continue
            kind = "near"
            if self.away(at) - radius > FULL or self.aerial:
                path, kind = path + "_far", "far"
                if not os.path.exists(path + ".glb"):
                    continue
            self.total[kind] += sum(contents(path)[0].values())
            place = {"at": [-at[0], t["at"][1], at[1]], "turn": -t["turn"], "stretch": size}
            self.things.append({"model": path, "colors": t.get("colors", {}), **place})

    def put(self, model, at, turn=0, up=None, **more):
        """`up` is the height above sea level; without it the thing stands on the ground."""
        up = self.city.height(*at) if up is None else up
        if model in TRAFFIC + PEOPLE + ["police"] and self.away(at) > FULL:
            model += "_far"
            more.pop("riders", None)
        self.total["cast"] += sum(contents(f"{self.city.assets}/models/{model}")[0].values())
        for rider in more.get("riders", {}).values():
            self.total["cast"] += sum(contents(f"{self.city.assets}/models/{rider['model']}")[0].values())
        self.things.append({"model": model, "at": [-at[0], up, at[1]], "turn": -turn, **more})

    def car(self, at, turn, model="sedan", paint=None, **more):
        driver = {"model": self.dice.choice(["man", "woman"]), "clip": "drive", "colors": dressed(self.dice)}
        colors = {"paint": paint or self.dice.choice(PAINTS)} if model in CARS else {}
        self.put(model, at, turn, colors=colors, riders={"seat_fl": driver}, **more)

    def walker(self, at, turn, model=None, clip="walk", **more):
        model = model or next(self.passers)
        more = {"time": self.dice.random(), "colors": dressed(self.dice) if model in ("man", "woman") else {}, **more}
        self.put(model, at, turn, clip=clip, **more)

    def ahead(self, metres, right=0.0):
        """A place in front of the eye."""
        s, c = math.sin(self.look), math.cos(self.look)
        return self.x + s * metres + c * right, self.z + c * metres - s * right

    def crowd(self, cars=0.22, people=0.16):
        """Traffic on the lanes and people on their ways."""
        for lane in self.city.lanes:
            p = lane["points"]
            if "junction" in lane or len(p) < 3:
                continue
            for k in range(1, len(p) - 1, 3):
                at = (p[k][0], p[k][2])
                if 14 < self.away(at) < 190 and self.dice.random() < cars and self.sees(at, 2):
                    turn = math.degrees(math.atan2(p[k + 1][0] - p[k][0], p[k + 1][2] - p[k][2]))
                    self.car(at, turn, self.dice.choice(TRAFFIC if self.away(at) > 25 else TRAFFIC[:8]), up=p[k][1])
        for spot in self.city.spots:
            at = (spot["at"][0], spot["at"][2])
            if 7 < self.away(at) < 75 and self.dice.random() < people and self.sees(at, 1) and spot["next"]:
                to = self.city.spots[self.dice.choice(spot["next"])]["at"]
                self.walker(at, math.degrees(math.atan2(to[0] - at[0], to[2] - at[1])), up=spot["at"][1])

    def player(self, kind):
        heading = math.degrees(self.look)
        if kind == "foot":
            self.put("hero", self.ahead(4.3, -0.9), heading, self.low + 0.15, clip="run", time=0.1)
        if kind == "car":
            self.car(self.ahead(7.6), heading, paint="#DB4232", up=self.low)

    def clouds(self):
        for i in range(16):
            a = math.tau * i / 16
            at = (self.x + 620 * math.sin(a), self.z + 620 * math.cos(a))
            self.things.append(
                {
                    "model": "cloud",
                    "at": [-at[0], 105 + i * 47 % 90, at[1]],
                    "turn": -math.degrees(a),
                    "size": 2 + i * 5 % 7 / 5,
                }
            )

    def save(self, path, reach=None):
        reach = reach or (200 if self.aerial else 30 if self.up > 10 else 16)
        camera = {
            "at": self.eye,
            "to": self.to,
            "angle": self.angle,
            "reach": reach,
            "near": 20 if self.aerial else 0.2,
        }
        scene = {"models": f"{self.city.assets}/models", "pictures": f"{self.city.assets}/sprites", "sky": self.sky}
        json.dump({**scene, "camera": camera, "things": self.things, "sprites": self.sprites}, open(path, "w"))


def main(assets, out, *names):
    os.makedirs(out, exist_ok=True)
    city = City(assets)
    for name in names or VIEWS:
        if name in VIEWS:
            eye, to, angle, sky, player = VIEWS[name]
        else:  # the player sits at the wheel
            x, z, turn = map(float, name.split(","))
            to = (x + 99 * math.sin(math.radians(turn)), z + 99 * math.cos(math.radians(turn)), 3)
            eye, angle, sky, player = (x, z, 3.3), 60, DAY, "car"
        view = View(city, eye, to, angle, sky)
        if not view.aerial:
            view.crowd()
            view.clouds()
        view.player(player)
        view.save(f"{out}/{name}.json")
        print(f"{name}: {sum(view.total.values())} triangles in view, {view.total}")


if __name__ == "__main__":
    main(*sys.argv[1:])
