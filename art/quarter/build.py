#!/usr/bin/env python3
"""Writes the demolition quarter from quarter.json:  build.py ASSETS_FOLDER

That is Game/Demolition/Quarter.template: what stands there, what works there, the missions; and the map in the corner.
ground.py makes the ground.
"""
import json
import math
import os
import random
import re
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(f"{HERE}/../missions")
from map import draw_map
from scene import call, fields, lines, thing
from sites import SEEN, box, machine, model, place, pointer, road, ruin, shredder, site, warehouse, zone

PLAN = json.load(open(f"{HERE}/quarter.json", encoding="utf-8"))
COLORS = ["#F6E4C3", "#EB7A5B", "#8EC3DE", "#EFB64B", "#F6F2E9", "#4FB0A6"]
SOLID = {  # width, height and depth of colliders
    "cone": [0.4, 0.7, 0.4], "hoarding": [3, 2, 0.2], "fence_wire": [3, 2, 0.1], "street_lamp": [0.3, 5, 0.3], "tree": [0.5, 3, 0.5],
    "container": [2.5, 2.6, 6.1], "silos": [18, 14, 5.4], "pipes": [3, 2, 4], "pallet_bricks": [1.2, 1, 1],
    "tower_crane": [3, 20, 3], "warehouse": [18, 6, 14], "crusher": [6.4, 4, 5.4], "billboard": [0.6, 6, 0.6],
    "house_apartments": [13.4, 21, 12], "house_corner": [12.6, 16, 11.6], "house_cottage": [9.6, 8.6, 8.8],
    "house_row": [7.4, 12.4, 10.8], "house_villa": [11.6, 6.6, 9.4], "shop_burger": [9.4, 6.8, 10],
    "shop_clothes": [9.4, 7.2, 10], "shop_garage": [12.4, 7.2, 10], "depot": [27.6, 8, 14], "factory": [24.4, 14, 18]}
LOOSE = {"hoarding": 60, "fence_wire": 50, "street_lamp": 150, "pallet_bricks": 400, "cone": 5, "tree": 300}  # kg: machines knock them over
ROOFS = {"Cottage": 7, "Bakery": 5.2, "RowHouse": 10.2, "Apartments": 14.5}  # metres
MISSION_TYPES = {"demolish": "demolition", "rubble": "transport_rubble", "build": "transport_construction_materials",
                 "roll": "roadroller"}
CALLERS = ["builder", "grandma", "runner", "shopkeeper", "grandma", "mechanic", "grandpa", "builder", "officer", "runner",
           "rival", "grandma", "shopkeeper"]


def prop(name, at, turn=0, colors=None):
    solid = SOLID.get(name)
    parts = [thing("panel", template="Game/City/Billboard", components=[
        {"Platform.Collider": {"size": [6, 3, 0.3]}}])] if name == "billboard" else []
    components = [model(name, colors)] + ([box(solid)] if solid else [])
    if name == "pile": components.append({"Platform.Collider": {"form": "Mesh"}})
    if name in LOOSE:
        components += [{"Platform.Body": {"isKinematic": True}}, {"Game.DemolitionRigidbodyController": {"mass": LOOSE[name]}}]
    return place(name, at, turn, components=components, children=parts)


def neighbours():
    """The houses that stand around the quarter: name, place, turn."""
    for side, models in PLAN["around"].items():
        for i, name in enumerate(models):
            t = (i + 0.5) / len(models) - 0.5
            x, z, turn = {"north": (t * 150, 47, 180), "south": (44 + t * 56, -46, 0), "west": (-75, t * 84 + 2, 90),
                          "east": (78, t * 84 + 2, 270)}[side]
            yield name, (x, z), turn


def props():
    dice = random.Random(3)
    made = [prop(one["model"], one["at"], one.get("turn", 0), one.get("colors")) for one in PLAN["things"]]
    for row in PLAN["rows"]:
        start, end = row["from"], row["to"]
        count = max(1, round(math.dist(start, end) / row.get("every", 3.02)))
        for i in range(count + 1):
            at = [a + (b - a) * i / count for a, b in zip(start, end)]
            made.append(prop(row["model"], at, row.get("turn", dice.uniform(0, 360))))
    made += [prop(*one, {"wall": dice.choice(COLORS)}) for one in neighbours()]
    return thing("Things", children=made)


# Places where the player works

def plot(p):
    """The old house, and the building site of the new one that takes its place."""
    old = ruin(p["name"], p)
    old["components"][-1]["Game.DemolitionBuilding"]["demolitionHighlights"] = "mark"
    old["children"].append({**pointer("mark", ROOFS[p["house"]] + 0.4, 40), "scale": [1.3, 1.3, 1.3]})
    return [old, *site("/Quarter", f"{p['name']} site", p, [p["name"]], is_open=False)]


def lesson(what):
    """Calls `what` on the tutorial about getting into the first machine."""
    return call("/Quarter/Lessons", "Game.DemolitionConstructionManager", what, "GetInSkidSteer")


def machines():
    for m in PLAN["machines"]:
        if m["name"] == "Skid Steer":
            # If the player gets in before the first mission asks for it, the tutorial counts as done.
            yield machine(m, [lesson("HideTutorial"), lesson("TutorialStepCompleted"), call("/Quarter/Skid Steer/first", None, "SetActive", False)],
                          [pointer("first", 3, 12)])
        else:
            yield machine(m, children=[pointer("first", 5, 12)] if m["name"] == "Bulldozer Caterpillar" else [])


def sand():
    """Deep sand that slows machines down. No way to work leads through it."""
    return thing("Sand", children=[place(f"patch {i}", patch["at"], layer="Loading zone", components=[
        zone([1.6 * patch["radius"], 3, 1.6 * patch["radius"]]), {"Game.TriggerDrag": {}}]) for i, patch in enumerate(PLAN["sand"])])


# Missions

def part(own, index, begins, at, goal):
    done = call(own, "Game.Mission", "MissionPartCompleted", index)
    return thing(f"Part {index}", active=False, components=[
        {"Game.MissionPart": {"partIndex": index, "OnActivateMissionPartEvent": begins}},
        {"Game.ProgressGoal": {**goal, "OnReachedEvent": [done]}}],
        children=[place("Way", at, components=[{"Game.MissionPath": {"priority": 1}}])])


def mission(number, m):
    name, text = f"Mission {number}", f"quarter_{number}"
    own = f"/Quarter/Missions/{name}"
    kind, where = m["type"], m.get("plot")
    at = next(p["at"] for p in PLAN["plots"] if p["name"] == where) if where else PLAN["rough_road"]["at"]
    aim = {"demolish": where, "rubble": where, "build": f"{where} site", "roll": "North road"}[kind]
    # These missions first lead the player to a machine: the first one ever, and the roller.
    needed = "Skid Steer" if number == 0 else "Road Roller" if kind == "roll" else None
    last = 1 if needed else 0
    say = lambda part: call(own, "Game.MissionStage", "Say", f"{text}_part_{part}")
    begins = [say(last)]
    if kind == "demolish": begins.append(call(f"/Quarter/{where}", "Game.DemolitionBuilding", "EnableDemolition"))
    # Opened only by its mission: material that went to another building site wouldn't count for this one.
    if kind == "build": begins.append(call(f"/Quarter/{where} site/open", None, "SetActive", True))
    if kind == "roll":
        begins += [call("/Quarter/North road", "Game.CompactorVehicleController", "ActivateCompactor"),
                   call("/Quarter/North road", None, "SetActive", True)]
    getting_in = [part(own, 0, [say(0), lesson("TutorialStepCompleted")], m["at"], {"machines": [f"/Quarter/{needed}"]})
                  for m in PLAN["machines"] if m["name"] == needed]
    caller = f"UI/Pictures/face_{CALLERS[number]}"
    return thing(name, active=False, components=[
        {"Game.Mission": {"saveOnActivate": True, "saveNameObject": "/Quarter/Missions/Saves/yard", "missionParts": [f"Part {i}" for i in range(last + 1)],
                          "missionDetails": fields(
                              id=number, missionType=MISSION_TYPES[kind], tittleTextKey=f"{text}_title",
                              descriptionTextKey=f"{text}_text", completedTextKey=f"{text}_won", iconSprite=caller,
                              iconResultWindowSprite=caller, missionProgressInterface=f"/Quarter/{aim}")}},
        {"Game.MissionStage": {"speaker": caller}}], children=[
            thing("Target", components=[{"Game.MissionTarget": {
                "completedDelay": SEEN.get(MISSION_TYPES[kind], 2),
                "OnMissionCompleted": [call(own, "Game.MissionStage", "Pay", m["prize"]), call(own, "Game.MissionStage", "End")]}}]),
            *getting_in,
            part(own, last, begins, at, {"progressOf": f"/Quarter/{aim}", "missionType": MISSION_TYPES[kind]})])


def missions():
    start = PLAN["start"]
    made = [mission(i, m) for i, m in enumerate(PLAN["missions"])]
    return thing("Missions", components=[{"Game.MissionController": {
        "missions": [m["name"] for m in made], "missionsPointSavesParent": "Saves"}}],
        children=[*made, thing("Saves", children=[place("yard", start["at"], start["turn"], 0.03)])])


def border():
    """A hedge around the quarter, and an invisible wall on it that is too high to climb over."""
    (x, z), (wide, deep), thick = (PLAN["border"][key] for key in ("at", "size", "wide"))
    dice = random.Random(5)
    scale = 2.2  # times the size of a garden hedge
    for long, out, turn in ((wide, deep, 0), (deep, wide, 90)):
        count = round(long / (3 * scale))
        for side in (1, -1):
            for i in range(count):
                along, aside = (i + 0.5) / count * long - long / 2, side * (out + thick) / 2
                at = [x + along, z + aside] if turn == 0 else [x + aside, z + along]
                shape = [long / count / 3 + 0.03, scale * dice.uniform(0.85, 1.1), scale]
                yield {**place("Hedge", at, turn, components=[model("hedge")]), "scale": [round(s, 2) for s in shape]}
    along, across = [wide + 2 * thick, 8, thick], [thick, 8, deep]
    for way, size, out in (([0, 1], along, deep), ([0, -1], along, deep), ([1, 0], across, wide), ([-1, 0], across, wide)):
        out = (out + thick) / 2
        yield place("Border", [x + way[0] * out, z + way[1] * out], layer="Border", components=[box(size)])


def quarter():
    w = PLAN["warehouse"]
    names = [m["name"] for m in PLAN["machines"]]
    return thing("Quarter", children=[
        thing("Ground", components=[model("quarter_ground")]),
        thing("Floor", [0, -0.5, 0], components=[{"Platform.Collider": {"size": [420, 1, 420], "surface": "earth"}}]),
        *border(), props(), shredder(PLAN["crusher"]), prop("warehouse", w["at"], w["turn"]), warehouse(w["load"]),
        *road("/Quarter", "North road", PLAN["rough_road"]),
        *[part for p in PLAN["plots"] for part in plot(p)],
        *machines(), sand(),
        thing("Machines", components=[{"Game.VehiclesController": {"vehiclesDrivers": [f"/Quarter/{n}" for n in names]}}]),
        thing("Lessons", components=[{"Game.DemolitionConstructionManager": {
            "getInSkidSteerTutorial": "/Quarter/Skid Steer/first",
            "getInCaterpillarBulldozerTutorial": ["/Quarter/Bulldozer Caterpillar/first"]}}]),
        missions()])


def check_prices(scene):
    """Compares the prices with those of the store, which is part of the scene."""
    for m in PLAN["machines"]:
        price = re.search(rf'"name": "{m["name"]}", [^}}]*?"price": (\d+)', scene)
        if m["price"] != (int(price[1]) if price else 0):
            sys.exit(f"{m['name']} costs something else in scenes/Quarter.scene.")


def main():
    assets = sys.argv[1]
    check_prices(open(f"{assets}/scenes/Quarter.scene", encoding="utf-8").read())
    with open(f"{assets}/Game/Demolition/Quarter.template", "w", encoding="utf-8") as file:
        file.write("// Made by art/quarter/build.py\n" + lines(quarter()) + "\n")
    draw_map(PLAN, [at for _, at, _ in neighbours()], f"{assets}/Game/Demolition/map.png")


main()
