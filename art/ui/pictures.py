"""Transparent pictures of models, for cards and lists:  pictures.py VIEWER MODELS_FOLDER OUT_FOLDER [PICTURE...]

VIEWER is build/dev/art/viewer/viewer, which `ninja -C build/dev viewer` builds. Needs imagemagick and pngquant.
"""
import json, math, os, subprocess, sys

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from bounds import bounds  # noqa: E402

SKY = dict(toSun=[0.35, 0.70, 0.62], sun="#FFE9C8", sunPower=2.2, above="#D4DCE8", abovePower=1.1, below="#E3C6A4")
SKY.update(belowPower=0.75, zenith="#8FC1EC", horizon="#E4F0F6", fog=0.0)
viewer, models, out, *wanted = sys.argv[1:]
os.makedirs(out, exist_ok=True)


def shoot(file, thing, at, to, angle, width, height, reach=6, *turn):
    if wanted and file not in wanted:
        return
    scene = {
        "models": models,
        "sky": SKY,
        "cutOut": True,
        "things": [thing],
        "camera": {"at": at, "to": to, "angle": angle, "reach": reach},
    }
    path = f"{out}/{file}.json"
    json.dump(scene, open(path, "w"))
    png = f"{out}/{file}.png"
    subprocess.run([viewer, path, png, str(width * 2), str(height * 2)], check=True, stdout=subprocess.DEVNULL)
    os.remove(path)
    subprocess.run(
        [
            "convert",
            png,
            *turn,
            "-trim",
            "+repage",
            "-resize",
            f"{width}x{height}",
            "-background",
            "none",
            "-gravity",
            "center",
            "-extent",
            f"{width}x{height}",
            "-strip",
            png,
        ],
        check=True,
    )
    subprocess.run(["pngquant", "--force", "--skip-if-larger", "--ext", ".png", png])


PAINT = {
    "sports": {"paint": "#F0863A"},
    "sedan": {"paint": "#DB4232"},
    "hatchback": {"paint": "#4FB0A6"},
    "offroad": {"paint": "#DB4232"},
    "pickup": {"paint": "#2E74C4"},
}
for (
    name
) in (
    "sedan taxi sports hatchback offroad pickup police van scooter truck bus fire_engine ambulance bulldozer excavator "
    "road_roller skid_steer shredder"
).split():
    low, high = bounds(f"{models}/{name}.glb")
    size = max(high[2] - low[2], (high[1] - low[1]) * 1.4, high[0] - low[0])
    mid = [0, (low[1] + high[1]) / 2, 0]
    thing = {"model": name, "at": [0, 0, 0], "turn": -52, "colors": PAINT.get(name, {})}
    shoot("vehicle_" + name, thing, [0, mid[1] + size * 0.62, size * 2.6], mid, 30, 360, 224, size)
for name in "baseball_bat knife pistol shotgun rifle rocket_launcher".split():
    low, high = bounds(f"{models}/{name}.glb")
    mid = [(a + b) / 2 for a, b in zip(low, high)]
    size = max(b - a for a, b in zip(low, high))
    deep = [high[i] - low[i] for i in range(3)]
    side = min(range(3), key=lambda i: deep[i])  # the camera looks along the model's thinnest side
    at = list(mid)
    at[side] += size * 2.4
    if side == 1:
        at[2] += 0.01
    shoot(
        "weapon_" + name,
        {"model": name, "at": [0, 0, 0]},
        at,
        mid,
        34,
        320,
        224,
        size * 2,
        "-background",
        "none",
        *(["-rotate", "0"] if name == "baseball_bat" else ["-rotate", "90", "-flop", "-rotate", "-14"]),
    )
for name in "hero woman student surfer officer thug runner mechanic tourist grandma builder shopkeeper grandpa rival".split():
    shoot(
        "face_" + name,
        {"model": name, "at": [0, 0, 0], "turn": 12, "clip": "idle", "time": 0.4},
        [0, 1.66, 1.75],
        [0, 1.55, 0],
        27,
        224,
        224,
        3,
    )
    shoot(
        "person_" + name,
        {"model": name, "at": [0, 0, 0], "turn": 14, "clip": "idle", "time": 0.4},
        [0, 1.3, 6.4],
        [0, 0.95, 0],
        20,
        320,
        640,
        3,
    )
SHAPE = ("-fill", "#FFF8E8", "-colorize", "100", "(", "+clone", "-fill", "#22242E", "-colorize", "100")
SHAPE += ("-channel", "A", "-morphology", "Dilate", "Disk:5", "+channel", ")", "+swap", "-composite")
for name, clip, time in (
    ("wave", "wave", 0.5),
    ("dance", "dance", 0.6),
    ("call", "phone", 0.8),
    ("hands_up", "hands_up", 0.5),
):
    shoot(
        "emote_" + name,
        {"model": "hero", "at": [0, 0, 0], "turn": 14, "clip": clip, "time": time},
        [0, 1.5, 4.6],
        [0, 1.2, 0],
        24,
        200,
        200,
        3,
        *SHAPE,  # anybody may be the one who makes them
    )


def stand(file, turn, up, width=224, height=224, facing=0, *more):
    """Renders a model from slightly above, as large as it fits."""
    low, high = bounds(f"{models}/{file}.glb")
    mid = [(a + b) / 2 for a, b in zip(low, high)]
    size = math.dist(low, high)
    a = math.radians(turn)
    at = [mid[0] + size * 2.4 * math.sin(a), mid[1] + size * up, mid[2] + size * 2.4 * math.cos(a)]
    shoot(file, {"model": file, "at": [0, 0, 0], "turn": facing}, at, mid, 30, width, height, size, *more)


# Goods, and pieces to build with. Walls show their outside, roofs the side to which they slope.
for name, turn in dict(
    apple=20, melon=14, fish=-14, bread=-28, lemonade=10, ice_cream=0, hammer=62, torch=64, rod=70, ammo=28, straw_hat=0, whistle=62
).items():
    lean = ("-background", "none", "-rotate", "-38") if name == "rod" else ()
    stand("item_" + name, turn, 0.9 if name in ("fish", "bread", "ammo", "straw_hat") else 0.45, 224, 224, 0, *lean)
for name in "cherry lemon bell star seven shell gem".split():
    stand("symbol_" + name, 0, 0.12 if name != "gem" else 0.8, 192, 192)
for name in "table chair bed cupboard lamp campfire".split():
    stand("home_" + name, 28, 0.85)
for name in "floor floor_open tiles foundation lawn stairs wall window door bay railing fence gate".split():
    is_floor = name in ("floor", "floor_open", "tiles", "foundation", "lawn", "stairs")
    stand("piece_" + name, 32 if is_floor else 24, 1.3 if is_floor else 0.5, 224, 224, 0 if is_floor else 180)
for name in "palm flower_bed deck_chair parasol bench".split():
    stand(name, 28, 0.7)
for name in ("roof", "roof_ridge", "roof_corner", "roof_peak"):
    stand("piece_" + name, 32, 1.1)
