"""How people get into vehicles, sit in them and are dragged out, for the seats that there are.

A pose here tells where hands and feet are, "to_foot_l" and so on, as limbs must meet floors, steps and steering wheels;
`placed` finds the angles. All places are metres from the hips of who sits: X to the left, Y backwards, Z up.
"""
import math

from mathutils import Euler, Vector
from skeleton import BONES

ANKLE = 0.09  # metres from the sole to the ankle
LIMBS = {  # by hand or foot: the two bones that bend to place it, and the direction in which the second one bends
    "foot_l": ("thigh_l", "shin_l", -1),
    "foot_r": ("thigh_r", "shin_r", -1),
    "hand_l": ("arm_l", "forearm_l", 1),
    "hand_r": ("arm_r", "forearm_r", 1),
}


def turn(pose, bone):
    ahead, out, inward = pose.get(bone, (0, 0, 0))
    side = -1 if bone.endswith("_r") else 1
    return Euler([math.radians(a) for a in (-ahead, -out * side, -inward * side)], "XYZ").to_matrix()


def carrier(pose, bone):
    """How the parent of a bone is turned, and where the bone begins."""
    parent = BONES[bone][0]
    if not parent:
        return Euler().to_matrix(), Vector(pose["at"])
    turned, at = carrier(pose, parent)
    turned = turned @ turn(pose, parent)
    return turned, at + turned @ (Vector(BONES[bone][1]) - Vector(BONES[parent][1]))


def reach(pose, end, place):
    """Bends a limb so that its end reaches a place, or comes as near as possible."""
    upper, lower, way = LIMBS[end]
    side = -1 if end.endswith("_r") else 1
    turned, start = carrier(pose, upper)
    goal = turned.inverted() @ (Vector(place) - start)
    first = Vector(BONES[lower][1]) - Vector(BONES[upper][1])
    second = Vector(BONES[end][1]) - Vector(BONES[lower][1])
    a, b = math.hypot(first.y, first.z), math.hypot(second.y, second.z)
    far = min(goal.length, 0.995 * (a + b))
    # the two bones are not quite in line at rest
    straight = math.atan2(second.z, second.y) - math.atan2(first.z, first.y)
    bend = math.acos(max(-1, min(1, (far * far - a * a - b * b) / (2 * a * b)))) * -way - straight
    whole = first + Euler((bend, 0, 0)).to_matrix() @ second
    inward = pose.get(upper, (0, 0, 0))[2]
    goal = Euler((0, 0, math.radians(inward * side))).to_matrix() @ goal.normalized() * far
    down = -math.sqrt(max(0, far * far - goal.y * goal.y))
    ahead = math.atan2(down, goal.y) - math.atan2(whole.z, whole.y)
    out = math.atan2(goal.x / down, goal.z / down) if down else 0
    wrap = lambda angle: (math.degrees(angle) + 180) % 360 - 180
    pose[upper] = (wrap(-ahead), wrap(-out) * side, inward)
    pose[lower] = (math.degrees(-bend), 0, 0)


def placed(pose):
    """The pose with angles in place of the positions of hands and feet."""
    made = {name: angles for name, angles in pose.items() if not name.startswith("to_")}
    for end in LIMBS:
        if "to_" + end in pose:
            goal = aim = Vector(pose["to_" + end])
            for _ in range(3):  # the bones are not quite in line
                reach(made, end, aim)
                aim = aim + goal - carrier(made, end)[1]
    for foot in ("foot_l", "foot_r"):  # soles lie flat, toes a little up while one sits
        if "to_" + foot in pose:
            turned = carrier(made, foot)[0]
            side = -1 if foot.endswith("_r") else 1
            way = math.atan2(turned[0][1], turned[1][1])
            flat = turned.inverted() @ Euler((math.radians(-pose.get("toes", (0, 0, 0))[0]), 0, -way)).to_matrix()
            x, y, z = (math.degrees(angle) for angle in flat.to_euler("XYZ"))
            made[foot] = (-x, -y * side, -z * side)
    made.pop("toes", None)
    return made


def at_wheel(floor, ahead):
    """The driver's pose. Floor and pedals differ, the steering wheel is always in the same place."""
    return {
        "at": (0, 0, 0),
        "hips": (8, 0, 0),
        "spine": (-2, 0, 0),
        "chest": (-2, 0, 0),
        "head": (-2, 0, 0),
        "toes": (18 if ahead > 0.6 else 4, 0, 0),
        "to_foot_l": (0.13, -ahead + 0.06, floor + ANKLE),
        "to_foot_r": (-0.11, -ahead, floor + ANKLE),
        "to_hand_l": (0.20, -0.42, 0.34),
        "to_hand_r": (-0.20, -0.42, 0.34),
    }


PASSENGER = {"to_hand_l": (0.12, -0.24, 0.13), "to_hand_r": (-0.12, -0.24, 0.13)}


def into_car(height, floor, sits):
    """Getting into a car from behind the open door; for higher seats the person bends less. (time, pose)"""
    ground, stands = ANKLE - height, 0.905 - height
    stoop = min(1, max(0, (0.95 - height) / 0.5))
    return [
        (
            0,
            {
                "at": (1.17, 0.58, stands),
                "hips": (-4, 0, 36),
                "spine": (-6, 0, 4),
                "head": (-8, 0, 10),
                "to_foot_l": (1.24, 0.42, ground),
                "to_foot_r": (1.06, 0.64, ground),
                "to_hand_l": (1.36, 0.38, stands - 0.04),
                "to_hand_r": (0.72, 0.20, 0.30),
            },
        ),
        (
            0.28,
            {
                "at": (0.94, 0.30, stands - 0.03),
                "hips": (-10, 0, 30),
                "spine": (-8, 0, 0),
                "head": (-6, 0, 6),
                "to_foot_l": (1.08, 0.02, ground),
                "to_foot_r": (0.84, 0.46, ground + 0.03),
                "to_hand_l": (0.98, -0.20, 0.42),
                "to_hand_r": (0.64, -0.10, 0.36),
            },
        ),
        (
            0.5,
            {
                "at": (0.56, 0.10, stands * 0.62 + 0.05),
                "hips": (-14 - 14 * stoop, -8 - 10 * stoop, 12),
                "spine": (-8 - 14 * stoop, -4 - 8 * stoop, 0),
                "head": (-4, 4, 0),
                "to_foot_l": (0.92, -0.02, ground),
                "to_foot_r": (0.22, -0.36, floor + ANKLE + 0.12),
                "to_hand_l": (0.92, -0.24, 0.38),
                "to_hand_r": (0.10, -0.42, 0.36),
            },
        ),
        (
            0.72,
            {
                **sits,
                "at": (0.10, 0.03, 0.04),
                "hips": (0, -4 - 4 * stoop, 6),
                "spine": (-6 - 8 * stoop, -2 - 4 * stoop, 0),
                "to_foot_l": (0.66, -0.30, max(ground + 0.10, floor - 0.05)),
                "to_hand_l": (0.50, -0.38, 0.34),
            },
        ),
        (0.87, {**sits, "at": (0.01, 0, 0.01), "to_foot_l": (0.36, -0.46, floor + ANKLE + 0.16)}),
        (1, sits),
    ]


def into_cab(height, floor, sits):
    """Climbing into a high cabin over a step, with both hands on the door frame."""
    ground, stands = ANKLE - height, 0.905 - height
    step = 0.50 - height + ANKLE
    return [
        (
            0,
            {
                "at": (1.17, 0.58, stands),
                "hips": (0, 0, 36),
                "head": (10, 0, 10),
                "to_foot_l": (1.24, 0.42, ground),
                "to_foot_r": (1.06, 0.64, ground),
                "to_hand_l": (1.36, 0.38, stands - 0.04),
                "to_hand_r": (0.74, 0.26, -0.12),
            },
        ),
        (
            0.25,
            {
                "at": (1.00, 0.18, stands),
                "hips": (-8, 0, 60),
                "head": (12, 0, 0),
                "to_foot_l": (0.66, -0.16, step),
                "to_foot_r": (1.06, 0.36, ground),
                "to_hand_l": (0.66, -0.55, 0.10),
                "to_hand_r": (0.62, 0.42, 0.05),
            },
        ),
        (
            0.5,
            {
                "at": (0.72, 0.02, -0.13),
                "hips": (-12, 0, 48),
                "spine": (-8, 0, 0),
                "head": (6, 0, 0),
                "to_foot_l": (0.66, -0.16, step),
                "to_foot_r": (0.30, 0.0, floor + ANKLE + 0.08),
                "to_hand_l": (0.64, -0.58, 0.20),
                "to_hand_r": (0.44, 0.34, 0.20),
            },
        ),
        (
            0.76,
            {
                **sits,
                "at": (0.20, 0, 0.12),
                "hips": (-10, 0, 14),
                "spine": (-10, 0, 0),
                "to_foot_l": (0.48, -0.24, floor + ANKLE + 0.12),
                "to_foot_r": (0.02, -0.34, floor + ANKLE),
                "to_hand_l": (0.50, -0.50, 0.30),
                "to_hand_r": (-0.10, -0.44, 0.36),
            },
        ),
        (1, sits),
    ]


BENCH = {  # sitting on a bench 0.60 above the ground
    "at": (0, 0.06, 0),
    "hips": (6, 0, 0),
    "to_foot_l": (0.13, -0.44, ANKLE - 0.60),
    "to_foot_r": (-0.11, -0.36, ANKLE - 0.60),
    "head": (-5, 0, 0),
    "hand_l": (-18, 0, 0),
    "hand_r": (-18, 0, 0),
    "to_hand_l": (0.12, -0.20, 0.12),
    "to_hand_r": (-0.11, -0.20, 0.12),
}
RIDER = {  # sitting on a scooter, whose seat is 0.86 above the ground
    "at": (0, 0, 0),
    "hips": (-6, 0, 0),
    "head": (6, 0, 0),
    "to_foot_l": (0.11, -0.36, -0.43),
    "to_foot_r": (-0.11, -0.36, -0.43),
    "to_hand_l": (0.27, -0.49, 0.17),
    "to_hand_r": (-0.27, -0.49, 0.17),
}
MOUNT = [  # getting on a scooter: one foot goes through between the seat and the bars
    (
        0,
        {
            "at": (0.78, 0, 0.045),
            "hips": (0, 0, 10),
            "head": (-4, 0, 10),
            "to_foot_l": (0.88, -0.06, ANKLE - 0.86),
            "to_foot_r": (0.68, 0.08, ANKLE - 0.86),
            "to_hand_l": (0.90, -0.26, 0.02),
            "to_hand_r": (0.40, -0.36, 0.10),
        },
    ),
    (
        0.38,
        {
            "at": (0.40, 0.04, 0.05),
            "hips": (-10, 0, 6),
            "head": (-6, 0, 0),
            "to_foot_l": (0.40, -0.06, ANKLE - 0.86),
            "to_foot_r": (0.12, -0.34, -0.22),
            "to_hand_l": (0.30, -0.48, 0.17),
            "to_hand_r": (-0.20, -0.46, 0.17),
        },
    ),
    (0.68, {**RIDER, "at": (0.04, 0.01, 0.03), "to_foot_l": (0.26, -0.14, ANKLE - 0.86)}),
    (1, RIDER),
]
SEATS = {  # height above the ground: end of the clips' names, the floor from there, how far ahead the feet are, way in
    0.30: ("_low", -0.04, 0.74, into_car),
    0.51: ("", -0.20, 0.72, into_car),
    0.85: ("_tall", -0.43, 0.54, into_car),
    1.40: ("_cab", -0.42, 0.54, into_cab),
}
