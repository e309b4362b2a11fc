#!/usr/bin/env python3
"""Writes the missions' templates from missions.json and the city:  build.py ASSETS_FOLDER [--check]

--check writes nothing and tells what is not as it would be written. README.md tells how the data is read.
"""
import json
import math
import os
import sys

from places import places
import sites
from scene import ANY_PLAYER, PLAYER, RIVAL, VEHICLE, VEHICLES, ball, call, fields, lines, thing
from town import Town

HERE = os.path.dirname(os.path.abspath(__file__))
ASSETS = sys.argv[1]


def read(path):
    with open(path, encoding="utf-8") as file:
        return json.load(file)


DATA = read(f"{HERE}/missions.json")
TOWN = Town(f"{ASSETS}/city")
PLACES = TOWN.places
SITES = DATA["sites"]
MACHINES = [m["name"] for m in SITES["machines"]]
WORK = {"demolished": "demolition", "shredded": "transport_rubble", "built": "transport_construction_materials", "rolled": "roadroller"}

TYPES = ["ReachPoint", "TakeMoney", "Kill", "PlantBoomb", "mma"]
KIT = {"hatchback": "Hatchback", "sedan": "Sedan", "pickup": "Pickup", "taxi": "Taxi", "van": "Van", "offroad": "Offroad",
       "police": "Police", "sports": "Sports"}
STURDY = 2000  # durability of a mission's car; a bought one has 100. Losing the car loses the mission
PAINTS = {"slate": [0.3, 0.33, 0.38], "orange": [0.95, 0.4, 0.05], "red": [0.8, 0.08, 0.06]}
# templates by the way people fight; other people don't fight
PEOPLE = {"Boxer": "People/Boxer", "PatrolShooter": "People/Guard"}
WOMEN = {"runner", "officer", "grandma", "mechanic", "student", "woman"}
ENDLESS_CALLERS = {"melee": "runa", "shooting": "dara", "race": "tilda", "parcels": "milo"}


# People, vehicles and things of a mission

def along_lanes(course):
    """The course as points along the lanes, close enough together that drivers don't cut corners."""
    points = [course[0]]
    for start, end in zip(course, course[1:]):
        between, metres = TOWN.drive(start, end)
        if metres > 1.6 * math.dist(start, end) + 8: between = [end]
        for point in between + [end]:
            if 5 < math.dist(points[-1], point): points.append([round(c, 1) for c in point])
    return points


class Stage:
    """Collects the objects of one mission, and the paths by which they refer to each other."""

    def __init__(self, root, content):
        self.root = root
        self.top = f"{root}/{content}" if content else root
        self.things = []
        self.courses = set()
        self.on_lanes = []
        self.begins = []  # calls to make when the mission begins

    def path(self, name):
        return f"{self.top}/{name}"

    def add(self, *things):
        self.things += things

    def add_way(self, name, points, is_round, is_for_cars):
        for i, point in enumerate(points):
            following = (i + 1) % len(points) if is_round or i + 1 < len(points) else None
            waypoint = fields(isCarWaypoint=is_for_cars,
                              nextWaypoints=None if following is None else [self.path(f"{name} {following}")])
            self.add(thing(f"{name} {i}", point, components=[ball(3 if is_for_cars else 1.5), {"Game.AIWaypointSystem": waypoint}]))

    def add_course(self, v):
        """Adds the vehicle's own course, or that of a race, which all rivals share. Returns its name."""
        if not isinstance(v["course"], str):
            # place_rivals() has already led the cars that start `ahead` along the lanes.
            course = v["course"] if "ahead" in v else along_lanes(v["course"])
            self.add_way(f"{v['name']} way", course, v.get("again", False), True)
            return f"{v['name']} way"
        if v["course"] not in self.courses: self.add_way(v["course"], PLACES[v["course"]]["course"][2:], False, True)
        self.courses.add(v["course"])
        return v["course"]

    def person(self, name, model, at, template="People/Pedestrian", turn=0, mind=None, health=None, damage=None,
               events=None, weapon=None):
        body = {"Game.Health": fields(maxHealth=health, isMen=False if model in WOMEN else None)}
        components = [{"Platform.ModelView": {"model": f"models/{model}"}}]
        if body["Game.Health"]: components.append(body)
        if events: components.append({"Game.PlayerInteraction": events})
        if damage and not weapon: components.append({"Game.MMAModule": {"defaultDmg": damage}})
        if mind: components.append({"Game.PlayerAI": mind})
        made = thing(name, at, turn, template, components=components)
        made["active"] = True
        if weapon: made["children"] = [{"name": "Weapons/pistol", "components": [{"Game.Weapon": weapon}]}]
        return made

    def vehicle(self, v, entered=(), destroyed=(), seated=()):
        """Adds a vehicle that can be driven; with a driver it follows its course."""
        look = {"model": f"models/{v['model']}"}
        if "paint" in v: look["colors"] = {"paint": PAINTS[v["paint"]]}
        components = [{"Platform.ModelView": look}] if "paint" in v else []
        seats, children = {}, []
        speed = v.get("speed")
        if "driver" in v:
            driver = f"{v['name']} driver"
            side = math.radians(v["turn"])
            self.add(self.person(driver, v["driver"], [round(v["at"][0] - 2 * math.cos(side), 2), v["at"][1],
                                                       round(v["at"][2] + 2 * math.sin(side), 2)]))
            seats["_aiPlayers"] = [self.path(driver)]
            way = self.add_course(v)
            components.append({"Game.CarAI": {"desiredSpeed": speed, "ignoreObstacles": True, "currentWaypoint": self.path(f"{way} 1")}})
            components.append({"Game.CarController": fields(maxSpeedKMH=round(1.2 * speed), motorForce=v.get("motor", 700))})
            components.append({"Game.MissionRacingVehicle": {}})
            if v.get("races") or "blows" in v: components.append({"Game.RivalPace": fields(strength=v.get("strength"))})
            if v.get("ally"): components.append({"Game.EscortPace": {}})
            children.append(thing("mark", [0, 0.6, 0], layer="Rival", components=[{"Platform.Collider": {"size": [0.3, 0.3, 0.3]}}]))
        elif speed:
            warning = [call(self.root, "Game.MissionStage", "Say", v["warns"])] if "warns" in v else None
            components.append({"Game.CarController": fields(maxSpeedKMH=speed, motorForce=v.get("motor"), OnVehicleCollision=warning)})
        if "passenger" in v:
            side = math.radians(v["turn"])
            at = [round(v["at"][0] + 2 * math.cos(side), 2), v["at"][1], round(v["at"][2] - 2 * math.sin(side), 2)]
            self.add(self.person(f"{v['name']} passenger", v["passenger"], at))
            seats["_aiPlayers"] = [None, self.path(f"{v['name']} passenger")]
        if "carries" in v: children.append(thing("load", template=f"Game/Things/{v['carries']}"))
        own = self.path(v["name"])
        if "health" in v or "driver" not in v:
            stands = call(own, "Game.VehicleHealth", "SetHealth", v.get("health", STURDY))
            if "driver" in v: seated = [stands, *seated]
            else: self.begins.append(stands)
        # The player can't take over a friend's vehicle, nor a rival's at the start.
        if v.get("ally") or v.get("races"): seated = [*seated, call(own, "Game.VehicleSync", "LockVehicle")]
        if "blows" in v: components.append({"Game.RamTarget": {"said": v["blows"], "effect": "parts/bright dust"}})
        if entered: seats["OnPlayerEntered"] = entered
        if seated: seats["OnBotEntered"] = seated
        if seats: components.append({"Game.VehicleSync": seats})
        harm = fields(shouldRegenerateHealth=False if "health" in v else None, bulletsToDestroy=v.get("bullets", None if "driver" in v else STURDY), OnVehicleDestroyed=destroyed)
        if harm: components.append({"Game.VehicleHealth": harm})
        self.add(thing(v["name"], v["at"], v["turn"], f"Game/Vehicles/{KIT[v['model']]}", components=components, children=children))
        if is_on_lane(v):
            self.on_lanes += [each for each in self.things if each["name"] in (v["name"], f"{v['name']} driver")]

    def add_cover(self, m):
        for i, c in enumerate(m.get("cover", [])):
            kind = "NarrowCover" if c.get("narrow") else "Cover"
            self.add(thing(f"Cover {i}", c["at"], c["turn"], f"Game/Things/{kind}"))

    def clear_lanes(self):
        """Vehicles on lanes appear only when the player is near. Traffic stops then, or it would run into them."""
        if not self.on_lanes: return
        for each in self.on_lanes: each["active"] = False
        come = [call(self.path(each["name"]), None, "SetActive", True) for each in self.on_lanes]
        self.add(thing("Clear lanes", self.on_lanes[0]["position"], components=[ball(150), {"Game.TriggerGame": {
            "layerMask": ANY_PLAYER, "isPlayer": True, "OnTriggerEnterEvent": [
                call(self.root, "Game.MissionStage", "StopTraffic"), *come,
                call(self.path("Clear lanes"), None, "SetActive", False)]}}]))

    def lead_round(self, where, course, goal, finish, active=True):
        """Leads the player from gate to gate. On a round course the finish lies behind the start, so it appears only
        after the last gate: otherwise the player could turn round and win at once."""
        bends = PLACES[course]["course"][30:-15:30]
        arrow, made = {"Game.MissionPath": {"priority": 1}}, []
        for i, bend in enumerate(bends):
            passed = [call(f"{where}/Way {i}", None, "SetActive", False), call(f"{where}/Way {i + 1}", None, "SetActive", True)]
            if i == len(bends) - 1: passed.append(call(finish, None, "SetActive", True))
            middle, turn, width = TOWN.road(bend)
            made.append(thing(f"Way {i}", middle, turn, active=active and i == 0, components=[arrow, across(44, 4), {"Game.TriggerGame": {
                "layerMask": VEHICLE | VEHICLES, "checkIfPlayerInVehicle": True, "OnTriggerEnterEvent": passed}}],
                children=[gate(width)]))
        return made + [thing(f"Way {len(bends)}", goal, active=False, components=[arrow])]


def strength(field, rival):
    """From 0 for the first car of the field, which is the slowest, to 1 for the last."""
    return round(field.index(rival) / (len(field) - 1), 2) if len(field) > 1 else 1


def is_on_lane(vehicle):
    return TOWN.near_lane(vehicle["at"][0], vehicle["at"][2])[0] < 2.5


def gate(width):
    """A gate across the road, as wide as the road."""
    return thing("Goal", template="Game/Things/Gate", children=[
        {"name": "line", "scale": [width, 0.3, 2.5]}, {"name": "top", "scale": [width, 1.6, 1.6]},
        *[{"name": side, "position": [x, 4, 0]} for side, x in (("left", -width / 2), ("right", width / 2))]])


def across(width, length):
    """A zone across the road that reaches beyond its sides."""
    return {"Platform.Collider": {"isZone": True, "size": [width, 8, length]}}


def chase_music(active=True):
    """Music for races, chases and fights."""
    return thing("Music", active=active, components=[{"Game.Music": {"key": "music_chase", "rank": 2}}])


def race_caller(rivals):
    """Tells the player how many of them are ahead."""
    return thing("Caller", components=[{"Game.RaceCaller": {"rivals": rivals}}])


def fight_music(where, zone):
    """Fight music that starts when the player comes close."""
    return [chase_music(False), thing("Fight", zone["at"], components=[ball(zone["radius"] + 10), {"Game.TriggerGame": {
        "layerMask": ANY_PLAYER, "isPlayer": True, "OnTriggerEnterEvent": [call(f"{where}/Music", None, "SetActive", True)]}}])]


def names(p):
    return [f"{p['name']} {i}" for i in range(len(p["at"]))] if len(p["at"]) > 1 else [p["name"]]


def pickup(name, p, at, taken):
    """Something to pick up. It looks like `model` or, without one, like the template of its name."""
    shown = thing("look", components=[{"Platform.ModelView": {"model": f"models/{p['model']}"}}]) if "model" in p else \
        thing("look", template=f"Game/Things/{p['name'].capitalize()}")
    return thing(name, at, components=[{"Game.DroppedMoney": fields(moneyAmount=p["amount"], OnTakeEvent=taken)}], children=[shown])


def caller_of(m):
    return m["caller"] if "caller" in m else ENDLESS_CALLERS[m["kind"]]


def face(caller):
    return f"UI/Pictures/face_{DATA['callers'][caller]['model']}"


def look_about(where, search):
    """Hides the arrow to the dog until the player has searched for `patience` seconds."""
    patience = 40  # seconds
    help_out = [call(f"{where}/{name}", None, "SetActive", on) for name, on in (("Search", False), ("Way", False), ("Way to him", True))]
    return [thing("Search", search["at"], components=[ball(search["radius"]), {"Game.HideIndicatorZone": {}}, {"Game.TriggerGame": {
                "layerMask": ANY_PLAYER, "isPlayer": True, "onlyOnce": True, "eventDelay": patience,
                "OnTriggerEnterEventWithDelay": help_out}}]),
            thing("Way to him", search["dog"], active=False, components=[{"Game.MissionPath": {"priority": 1}}]),
            thing("Dog", search["dog"], 90, "Game/Things/Admiral")]


def details(m, text):
    return fields(
        id=m["id"], type=TYPES[m["type"]], missionType=m.get("missionType"), tittleTextKey=f"{text}_title",
        descriptionTextKey=f"{text}_text", completedTextKey=f"{text}_won",
        isBonusMission=m.get("isBonusMission"), iconSprite=face(caller_of(m)), iconResultWindowSprite=face(caller_of(m)))


# Missions written by hand

def split(m):
    """Splits parts that wait for several things into one part for each, so that the arrow shows every one."""
    parts = []
    for n, part in enumerate(m["parts"]):
        ends = part["ends"]
        if ends.get("times", 1) == 1:
            parts.append((n, part, ends.get("of")))
            continue
        source = next(t for t in m.get("pickups", []) + m.get("loose", []) if t["name"] == ends["of"])
        for i in range(ends["times"]):
            parts.append((n, part | {"path": source["at"][i]}, f"{ends['of']} {i}"))
            part = {"ends": ends}
    return parts


def rivals_course(m):
    return next(v["course"] for v in m["vehicles"] if isinstance(v.get("course"), str))


def authored(m):
    TOWN.place_rivals(m)
    name, text = f"Mission {m['id']}", f"mission_{m['id']}"
    stage = Stage(f"/{name}", "Content")
    target = stage.path("Target")
    own = lambda operation, *argument: call(f"/{name}", "Game.MissionStage", operation, *argument)
    win = [own("Pay", m["prize"]), own("End")]
    stage.add(thing("Target", components=[{"Game.MissionTarget": {"completedDelay": m.get("delay", sites.SEEN.get(m.get("missionType"), 2)), "OnMissionCompleted": win}}]))
    fail = call(target, "Game.MissionTarget", "MissionFail")
    explained = [own("ExplainFailure", f"{text}_failed"), fail]
    parts = split(m)
    last_of = {n: i for i, (n, _, _) in enumerate(parts)}

    # calls by the name of the object that reports the event
    entered, destroyed, caught, cleared, taken, knocked = {}, {}, {}, {}, {}, {}
    made = []
    for i, (n, part, of) in enumerate(parts):
        ends, when = part["ends"], part["ends"]["when"]
        done = call(stage.path(f"Part {i}/Done"), None, "SetActive", True)
        is_machine = when == "get_in" and is_work(ends)
        light = thing("Goal", template="Game/Things/Goal")
        # The place that the arrow shows follows the vehicle, which may be pushed away, and takes the light along.
        follows = ends["of"][0] if when == "get_in" and not is_machine else ends.get("follow")
        way = [thing("Way", part["path"], components=[{"Game.MissionPath": fields(
            priority=1, missionTarget=stage.path(follows) if follows else None)}], children=[light] if when == "get_in" else [])]
        if "gate" in ends: way = stage.lead_round(stage.path(f"Part {i}"), rivals_course(m), part["path"],
                                                    stage.path(f"Part {i}/Finish"))
        children = [*way, thing("Done", active=False, components=[{"Game.TutorialActivator": {
            "OnEnableEvent": [call(f"/{name}", "Game.Mission", "MissionPartCompleted", i)]}}])]
        begins, completes, goal = [own("Change", m["changes"])] if "changes" in m and not i else [], [], []
        shown_at = ends.get("at") if when in ("enter", "arrived") and "searches" not in m else None
        if "size" in ends: shown_at = part["path"]
        if shown_at: children.append(light | {"position": shown_at})
        if when in ("rolled", "built"): children.append(light | {"position": part["path"]})
        if when == "demolished": children.append(light | {"position": part["path"], "scale": [2.6, 1.5, 2.6]})
        is_new = not i or n != parts[i - 1][0]
        if is_new: begins.append(own("Say", f"{text}_part_{n}"))
        if when == "enter":
            who = {"walker": {"layerMask": PLAYER, "isPlayer": True}, "player": {"layerMask": ANY_PLAYER, "isPlayer": True},
                   "driver": {"layerMask": VEHICLE | VEHICLES, "checkIfPlayerInVehicle": True}}[ends["who"]]
            room = sites.zone(ends["size"]) if "size" in ends else ball(ends["radius"])
            children.append(thing("Zone", ends["at"], components=[room, {"Game.TriggerGame": {
                **who, "OnTriggerEnterEvent": [done]}}]))
        elif is_work(ends):
            goal.append({"Game.ProgressGoal": fields(missionType=WORK.get(when), OnReachedEvent=[done])})
        elif when == "get_in":
            for vehicle in ends["of"]:
                entered.setdefault(vehicle, []).append(done)
                destroyed.setdefault(vehicle, [own("ExplainFailure", "car_lost"), fail])
        elif when == "stopped":
            entered.setdefault(of, []).append(done)
            destroyed.setdefault(of, []).append(done)
        elif when == "caught":
            caught.setdefault(of, []).append(done)
            completes.append(call(stage.path(f"{of}/Goal"), None, "SetActive", False))
        elif when == "cleared": cleared.setdefault(of, []).append(done)
        elif when == "taken": taken.setdefault(of, []).append(done)
        elif when == "knocked": knocked.setdefault(of, []).append(done)
        elif when == "first":
            children += finish(stage, f"Part {i}", ends, [done], [own("ExplainFailure", "race_lost"), fail])
            if any("passenger" in v and v["name"] == ends["of"] for v in m["vehicles"]):
                out = call(stage.path(f"{ends['of']} passenger"), "Game.PlayerInteraction", "GetOutVehicle")
                children[-2]["components"][1]["Game.TriggerGame"] |= {"OnTriggerEnterEventWithDelay": [out], "eventDelay": 2.5}
        elif when == "arrived":
            children.append(thing("Zone", ends["at"], components=[ball(ends["radius"]), {"Game.TriggerEvent": {
                "layerMask": RIVAL, "OnTriggerEnterEvent": [call(stage.path(ends["of"]), "Game.CarAI", "StopDriving"), done]}}]))
        else:
            raise SystemExit(f"{name}: nothing reports '{when}'")
        if when == "cleared":
            zone = next(group["zone"] for group in m["bots"] if group["name"] == of)
            children += fight_music(stage.path(f"Part {i}"), zone)
            way[0]["components"].append({"Game.WayToGuards": {"zone": stage.path(of)}})
        elif when in ("caught", "stopped", "first", "arrived"):
            children.append(chase_music())
        if when == "first": children.append(race_caller([stage.path(rival) for rival in ends["before"]]))
        if part.get("then") == "open_weapon_shop":
            completes.append({"class": "Veltrane.UI.UICommands", "call": "ShowWindow", "argument": "Weapons"})
        for search in m.get("searches", []):
            if search["part"] == n:
                children += look_about(stage.path(f"Part {i}"), search)
        leave = [call(stage.path(v["name"]), "Game.CarAI", "AllowDriving") for v in m.get("vehicles", [])
                 if v.get("starts_after") == n and last_of[n] == i]
        if "counts" in part:
            stage.add(thing("Countdown", active=False, components=[{"Game.Countdown": {"seconds": part["counts"], "OnEndEvent": leave}}]))
            leave = [call(stage.path("Countdown"), None, "SetActive", True)]
        completes += leave
        for v in m.get("vehicles", []):
            for stop in v.get("waits", []):
                if stop["until"] == n:
                    children.append(thing("Stop", stop["at"], components=[ball(5), {"Game.TriggerEvent": {
                        "layerMask": RIVAL, "OnTriggerEnterEvent": [call(stage.path(v["name"]), "Game.CarAI", "StopDriving")]}}]))
                    completes.append(call(stage.path(v["name"]), "Game.CarAI", "AllowDriving"))
            if v.get("ally") and v["waits"][-1]["until"] == n:  # the friend drives on, as the road is clear
                completes.append(call(stage.path(v["name"]), "Game.EscortPace", "DriveOn"))
        on_their_way = [stage.path(b["name"]) for b in m.get("bots", []) if comes_late(b) and b["name"] == of]
        on_their_way += [stage.path(name) for p in m.get("pickups", []) if comes_late(p) and is_new and p["name"] == ends.get("of")
                         for name in names(p)]
        made.append(thing(f"Part {i}", active=False, components=[{"Game.MissionPart": fields(
            partIndex=i, OnActivateMissionPartEvent=begins, OnCompleteMissionPartEvent=completes,
            activateGOsWhenMissionPartActivated=on_their_way)}, *goal], children=children))

    for f in m.get("fails", []):
        if f["when"] == "destroyed": destroyed.setdefault(f["of"], explained)
        else:
            stage.add(thing("Reached", f["at"], components=[ball(f["radius"]), {"Game.TriggerEvent": {
                "layerMask": RIVAL, "OnTriggerEnterEvent": explained}}]))
    are_alone = not any("driver" in v for v in m.get("vehicles", []))
    for v in m.get("vehicles", []):
        if are_alone and is_on_lane(v): entered.setdefault(v["name"], []).append(own("ResumeTraffic"))
        waits = [call(stage.path(v["name"]), "Game.CarAI", "StopDriving")] if "starts_after" in v else []
        field = next((part["ends"]["before"] for part in m["parts"] if v["name"] in part["ends"].get("before", [])), [])
        races = {"races": True, "strength": strength(field, v["name"])} if field else {}
        stage.vehicle(v | races, list(entered.get(v["name"], [])), destroyed.get(v["name"], []), waits)
    made[0]["components"][0]["Game.MissionPart"]["OnActivateMissionPartEvent"] += stage.begins
    if "party" in m: party(stage, m["party"], made[-1]["components"][0]["Game.MissionPart"], own)
    stage.clear_lanes()
    marked = {name for f in m.get("fails", []) if f["when"] == "reached" for name in f["who"]}
    for group in m.get("bots", []):
        add_group(stage, group, caught.get(group["name"]), cleared.get(group["name"]), group["name"] in marked)
    for p in m.get("pickups", []):
        for name_here, at in zip(names(p), p["at"]):
            stage.add(pickup(name_here, p, at, taken.get(name_here, [])) | ({"active": False} if comes_late(p) else {}))
    for p in m.get("loose", []):
        for i, at in enumerate(p["at"]):
            stand = board if p.get("bullets") else fence
            stage.add(stand(stage, f"{p['name']} {i}", p, at, knocked.get(f"{p['name']} {i}", [])))
    stage.add_cover(m)
    for p in m.get("people", []): stage.add(stage.person(p["name"], p["model"], p["at"], turn=p["turn"]))
    for i, (start, end) in enumerate(m.get("railings", [])): stage.add(*railing(f"railing {i}", start, end))
    for t in m.get("things", []):
        stage.add(thing(t["name"], t["at"], template=f"Game/Things/{t['name'].capitalize()}"))

    mission = {"missionDetails": details(m, text)}
    return thing(name, active=False, components=[{"Game.Mission": mission}, {"Game.MissionStage": fields(
        original="Content", hour=m.get("hour"), speaker=face(m.get("speaker", m["caller"])))}],
                 children=[thing("Content", active=False, children=stage.things + made)])


def party(stage, p, last_part, own):
    """Guests who appear with the last part of the mission and dance when it is completed."""
    come, dance = [], [own("Change", p["changes"])]
    for i, (model, at) in enumerate(zip(p["guests"], p["spots"])):
        guest = stage.person(f"guest {i}", model, at, turn=p["turn"])
        guest["active"] = False
        stage.add(guest)
        come.append(call(stage.path(guest["name"]), None, "SetActive", True))
        dance.append(call(stage.path(guest["name"]), "Platform.Animator", "PlayState", "Dance"))
    camera = p["camera"]
    stage.add(thing("Camera", camera["at"], active=False, components=[{"Platform.Camera": {
        "depth": 5, "nearest": 0.2, "farthest": 2500}}]) | {"rotation": camera["rotation"]})
    dance.append(call(stage.path("Camera"), None, "SetActive", True))
    last_part["OnActivateMissionPartEvent"] += come
    last_part["OnCompleteMissionPartEvent"] = dance


def finish(stage, where, ends, won, lost):
    """A finish for the player, wider than the road, and one for the rivals. On a round course both appear later."""
    late = "gate" in ends
    middle, turn, width = TOWN.road(ends["at"])
    width = max(width, 7)
    lines = [thing("Finish", middle, turn, active=not late, components=[across(width + 7, 2 * ends["radius"]), {"Game.TriggerGame": {
                 "layerMask": VEHICLE | VEHICLES, "checkIfPlayerInVehicle": True, "OnTriggerEnterEvent": won}}],
                 children=[gate(width)]),
             thing("Rivals' finish", ends["at"], active=not late, components=[ball(ends["radius"]), {"Game.TriggerEvent": {
                 "layerMask": RIVAL, "OnTriggerEnterEvent": lost}}])]
    if late:
        theirs = call(f"{stage.path(where)}/Rivals' finish", None, "SetActive", True)
        lines.append(thing("Rivals' gate", ends["gate"], components=[ball(12), {"Game.TriggerEvent": {
            "layerMask": RIVAL, "OnTriggerEnterEvent": [theirs]}}]))
    return lines


def board(stage, name, p, at, hit):
    """A shooting target that falls over when a bullet hits it."""
    own = stage.path(name)
    fallen = [call(f"{own}/standing", None, "SetActive", False), call(f"{own}/fallen", None, "SetActive", True)]
    look = {"Platform.ModelView": {"model": f"models/{p['model']}"}}
    return thing(name, at, p["turn"], children=[
        thing("standing", components=[look, {"Platform.Collider": {"center": [0, 1, 0], "size": [0.8, 2, 0.25]}},
                                      {"Game.Health": {"maxHealth": 1000000, "OnHitByBullet": fallen + hit}}]),
        thing("fallen", active=False, components=[look]) | {"rotation": [-84, 0, 0]}])


def railing(name, start, end):
    """A railing where a fast car would otherwise fall into the water."""
    count = round(math.dist(start, end) / 3) + 1
    turn = round(math.degrees(math.atan2(end[0] - start[0], end[2] - start[2]))) + 90
    between = lambda i: [round(a + (b - a) * i / (count - 1), 2) for a, b in zip(start, end)]
    return [thing(f"{name} {i}", between(i), turn, components=[
        {"Platform.ModelView": {"model": "models/rail"}}, {"Platform.Collider": {"center": [0, 0.63, 0], "size": [3.09, 1.26, 0.17]}}])
        for i in range(count)]


def fence(stage, name, p, at, hit):
    """A fence that stands until a machine hits it. It is removed once the player is far away."""
    forget = call(stage.path(name), "Game.DestroyByDistance", "SetEnabled", True)
    return thing(name, at, p["turn"], components=[
        {"Platform.ModelView": {"model": f"models/{p['model']}"}}, {"Platform.Collider": {"center": [0, 0.55, 0], "size": [3, 1.1, 0.12]}},
        {"Platform.Body": {"isKinematic": True}}, {"Game.DemolitionRigidbodyController": {"OnActivationRigidbodyEvent": [*hit, forget]}},
        {"Game.DestroyByDistance": {}, "enabled": False}])


def is_work(ends):
    """Whether this part of a mission is done at the city's building sites or with their machines."""
    return ends["when"] in WORK or (ends["when"] == "get_in" and set(ends["of"]) <= set(MACHINES))


def at_work(m):
    """What a mission needs from the sites, which lie outside its template: (calls at the start, goals, details)"""
    place = lambda name: f"/Missions/Sites/{name}"
    begins, goals, shown = [], [], {}
    for i, (_, part, of) in enumerate(split(m)):
        ends = part["ends"]
        if not is_work(ends): continue
        goal = {"machines": [place(name) for name in of]} if ends["when"] == "get_in" else {"progressOf": place(of)}
        goals.append(thing(f"Content/Part {i}", components=[{"Game.ProgressGoal": goal}]))
        if ends["when"] in WORK: shown = {"missionDetails": {"missionProgressInterface": place(of)}}
        if ends["when"] == "demolished": begins.append(call(place(of), "Game.DemolitionBuilding", "EnableDemolition"))
        if ends["when"] == "shredded": begins.append(call(place(of), "Game.DemolitionBuilding", "DestroyAll"))
        if ends["when"] == "rolled":
            begins += [call(place(of), "Game.CompactorVehicleController", "ActivateCompactor"), call(place(of), None, "SetActive", True)]
    return begins, goals, shown


def comes_late(what):
    """Whether this appears only with the part that waits for it. Everything else is there from the beginning."""
    return "way" in what or what.get("late", False)


def own_spots(at, others):
    """Up to three free places near `at`, between which a shooter runs. None of them is taken by others."""
    free = [at]
    for turn in range(0, 360, 45):
        x, z = at[0] + 4.5 * math.sin(math.radians(turn)), at[2] + 4.5 * math.cos(math.radians(turn))
        steps = [(at[0] + (x - at[0]) * k / 4, at[2] + (z - at[2]) * k / 4) for k in range(1, 5)]
        is_taken = any(math.dist((x, z), (o[0], o[2])) < 3 for o in others + free)
        if is_taken or any(TOWN.in_the_way(*step, 0, 0.5, 0.5, ground=at[1]) for step in steps): continue
        free.append([round(x, 1), at[1], round(z, 1)])
    return free[:3]


def add_group(stage, group, caught, cleared, is_marked):
    name, kind, way = group["name"], group["kind"], group.get("way")
    spots, late = group["spots"], comes_late(group)
    runs_about = kind == "PatrolShooter"
    if not runs_about: stage.add_way(f"{name} way", way or spots, not way or group.get("runs", False), False)
    people = []
    for i, at in enumerate(spots):
        if runs_about: stage.add_way(f"{name} {i} way", own_spots(at, spots), True, False)
        mind = fields(botType=kind, maxMoveSpeed=group.get("speed"), forceRunning=group.get("runs"),
                      _targetedWaypoint=stage.path(f"{name} {i} way 0" if runs_about else f"{name} way {0 if way else (i + 1) % len(spots)}"))
        events = {"OnPlayerImmobilized": caught, "HandcuffedEvent": caught} if caught else None
        is_armed = kind == "PatrolShooter"
        weapon = {"damage": group["damage"], "shootingMinInterval": 2, "shootingMaxInterval": 3, "BulletSpread": 1.5,
                  "BulletSpeed": 22} if is_armed else None
        person = stage.person(name if caught else f"{name} {i}", group["models"][i % len(group["models"])], at,
                              PEOPLE.get(kind, "People/Pedestrian"), mind=mind, health=group["health"],
                              damage=group["damage"], events=events, weapon=weapon)
        if is_marked:
            person.setdefault("children", []).append(
                thing("mark", [0, 1, 0], layer="Rival", components=[{"Platform.Collider": {"size": [0.1, 0.1, 0.1]}}]))
        if caught or group.get("is_shown"):  # sets this person apart from the crowd
            person.setdefault("children", []).append(thing("Goal", template="Game/Things/Goal"))
        if group.get("is_shown"):
            where = person["name"] if cleared is None else f"{name}/{person['name']}"
            beaten = [call(stage.path(f"{where}/Goal"), None, "SetActive", False)]
            next(each["Game.Health"] for each in person["components"] if "Game.Health" in each)["OnDeadEvent"] = beaten
        people.append(person)
    if cleared is None:
        for person in people: person["active"] = not late
        return stage.add(*people)
    zone = group["zone"]
    for person in people: person["position"] = [round(person["position"][k] - zone["at"][k], 2) for k in range(3)]
    stage.add(thing(name, zone["at"], active=not late, components=[ball(zone["radius"]), {"Game.CombatZone": {
        "layerMask": ANY_PLAYER, "OnCombatZoneCleaned": cleared}}], children=people))


# Missions that repeat endlessly

def endless(m):
    name = m["name"]
    stage = Stage(f"/{name}", None)
    pay = call(f"/{name}", "Game.MissionStage", "Pay", m["prize"])
    end = call(f"/{name}", "Game.MissionStage", "End")
    kinds = {"melee": "MissionGenericMMA", "shooting": "MissionGenericShooting", "race": "MissionGenericRacing",
             "parcels": "MissionGenericBase"}
    kind = f"Game.{kinds[m['kind']]}"
    won, lost = call(f"/{name}", kind, "MissionCompleted"), call(f"/{name}", kind, "MissionFailed")
    own = {"missionDetails": details(m, m["text"])}
    if m["kind"] in ("melee", "shooting"): own |= fight(stage, m, [won, pay, end])
    if m["kind"] == "race": own |= race(stage, m, [won, pay, end], [lost, end])
    if m["kind"] == "parcels": own |= parcels(stage, m, [pay, won])
    for v in m.get("vehicles", []): stage.vehicle(v, [], [], [])
    own |= fields(onActivate=stage.begins)
    return thing(name, active=False, components=[{kind: own}, {"Game.MissionStage": fields(
        hour=m.get("hour"), speaker=face(caller_of(m)), hint=f"endless_{m['kind']}_hint")}], children=stage.things)


def fight(stage, m, cleared):
    armed = m["kind"] == "shooting"
    stage.add_way("Spot", m["waypoints"], True, False)
    weapon = {"damage": 6, "shootingMinInterval": 3.5, "shootingMaxInterval": 5.5, "BulletSpread": 2.5, "BulletSpeed": 22}
    enemies = [stage.person(f"enemy {i}", model, [0, 0, 0], PEOPLE["PatrolShooter" if armed else "Boxer"],
                            weapon=weapon if armed else None, damage=1) for i, model in enumerate(m["enemies"])]
    stage.add_cover(m)
    zone = m["zone"]
    cleared.insert(0, call(stage.path("Music"), None, "SetActive", False))
    stage.add(*fight_music(stage.top, zone), thing("Stock", active=False, children=enemies),
              thing("Way", zone["at"], components=[{"Game.MissionPath": {"priority": 1}}, {"Game.WayToGuards": {"zone": stage.path("Zone")}}]),
              thing("Zone", zone["at"], components=[ball(zone["radius"]), {"Game.CombatZone": {
                  "layerMask": ANY_PLAYER, "OnCombatZoneCleaned": cleared}}]))
    return {"enemyTemplates": [f"Stock/enemy {i}" for i in range(len(enemies))], "combatZone": "Zone",
            "waypoints": [f"Spot {i}" for i in range(len(m["waypoints"]))]}


def race(stage, m, won, lost):
    start = call(stage.root, "Game.MissionGenericRacing", "StartRace")
    music, silence = (call(stage.path("Music"), None, "SetActive", on) for on in (True, False))
    won, lost = [silence, *won], [silence, *lost]
    explain = call(stage.root, "Game.MissionStage", "ExplainFailure", "race_failed")
    car = m["car"] | {"name": "race_car"}
    stage.vehicle(car, [start, music, call(stage.path("Start"), None, "SetActive", False), call(stage.path("Begun"), None, "SetActive", True)],
                  [call(stage.root, "Game.MissionStage", "ExplainFailure", "car_lost"), *lost], [])
    rivals = []
    for i, rival in enumerate(m["rivals"]):
        rivals.append(f"rival {i}")
        own = stage.path(rivals[-1])
        stage.vehicle(rival | {"name": rivals[-1], "course": m["course"], "speed": m["minSpeedKMH"], "races": True,
                                "strength": strength(m["rivals"], rival)}, [], [],
                      [call(own, "Game.CarAI", "StopDriving")])
    stage.add(race_caller([stage.path(rival) for rival in rivals]))
    stage.clear_lanes()
    # Shows the first gate only once, although the player may leave his car during the race and get in again.
    stage.add(thing("Begun", active=False, components=[{"Game.TutorialActivator": {
        "OnEnableEvent": [call(stage.path("Way 0"), None, "SetActive", True)]}}]))
    ends = {"at": m["finish"], "gate": m["gate"], "radius": 8}
    stage.add(chase_music(False), thing("Start", car["at"], components=[{"Game.MissionPath": {"priority": 1, "missionTarget": stage.path("race_car")}}],
                                        children=[thing("Goal", template="Game/Things/Goal")]),
              *stage.lead_round(stage.root, m["course"], m["finish"], stage.path("Line/Finish"), False),
              thing("Line", children=finish(stage, "Line", ends, won, [explain, *lost])))
    return {"playerCar": "race_car", "rivals": rivals, "metaOBJ": "Line", "startDelay": 3} | {
        key: m[key] for key in ("minSpeedKMH", "maxSpeedKMH", "minTorque", "maxTorque")}


def parcels(stage, m, taken):
    p = m["pickup"] | {"name": "parcel"}
    stage.add(thing("Parcels", m["variants"][0]["at"], children=[
                  pickup(f"parcel {i}", p, at, taken) for i, at in enumerate(p["offsets"])] + [
                  thing("Way", components=[{"Game.MissionPath": {"priority": 1}}])]),
              *[thing(v["place"], v["at"]) for v in m["variants"]])
    return {"container": "Parcels", "variants": [v["place"] for v in m["variants"]], "stepsToComplete": m["steps"]}


# The order of the missions

def all_sites():
    root = "/Missions/Sites"
    warehouse = SITES["warehouse"]
    return thing("Sites", components=[{"Game.VehiclesController": {"vehiclesDrivers": MACHINES}}], children=[
        *[sites.ruin(name, house) for name, house in SITES["ruins"].items()], sites.shredder(SITES["shredder"]),
        sites.warehouse(warehouse["at"], warehouse["turn"], warehouse["from_mission"]),
        *[part for name, new in SITES["new"].items() for part in sites.site(root, name, new)],
        *[part for name, way in SITES["roads"].items() for part in sites.road(root, name, way)],
        *[sites.machine(m) for m in SITES["machines"]],
        *[thing(f"{car['name']} to leave in", car["at"], car["turn"], f"Game/Vehicles/{car['name']}") for car in SITES["cars"]]])


def boards():
    """A board for each mission at its start. The game shows only that of the current mission."""
    boards = [thing(f"Board {m['id']}", m["board"]["at"], m["board"]["turn"], "Game/City/MissionBoard", active=False)
              for m in DATA["missions"]]
    return thing("Boards", components=[{"Game.MissionsAds": {"gadsmeAds": [board["name"] for board in boards]}}], children=boards)


def chain():
    """The missions in their order, and where the player starts each."""
    # No zone to save here: the player stands here whenever the scene loads, and would overwrite the saved place.
    START = "save_1"
    saves, entries = [], []
    generic, bonus = [], []
    for m in DATA["missions"]:
        name = f"Mission {m['id']}"
        save = m["save"]
        saves.append(thing(save["name"], save["at"], save["turn"], active=False))
        begins, goals, shown = at_work(m)
        entries.append({"name": name, "template": f"Game/Missions/{name}", "components": [{"Game.Mission": {
            **shown,
            "saveOnActivate": True, "saveNameObject": f"/Missions/Saves/{save['name']}",
            "onActivate": [call(f"/Missions/Authored/{name}", "Game.MissionStage", "Prepare"), *begins]}}]} | ({"children": goals} if goals else {}))
    for m in DATA["endless"] + [DATA["bonus"]]:
        (bonus if m.get("isBonusMission") else generic).append(f"Endless/{m['name']}")
        entry = {"name": m["name"], "template": f"Game/Missions/{m['name']}"}
        if "save" in m:
            save = m["save"]
            saves.append(thing(save["name"], save["at"], save["turn"], active=False))
            kind = {"melee": "MMA", "shooting": "Shooting", "race": "Racing"}[m["kind"]]
            entry["components"] = [{f"Game.MissionGeneric{kind}": {"saveNameObject": [f"/Missions/Saves/{save['name']}"]}}]
        entries.append(entry)
    authored_ones, endless_ones = entries[:len(DATA["missions"])], entries[len(DATA["missions"]):]
    return thing("Missions", components=[{"Game.MissionController": {
        "missions": [f"Authored/{entry['name']}" for entry in authored_ones], "genericMissions": generic, "bonusMissions": bonus,
        "missionsPointSavesParent": "Saves", "missionsTriggerSavesParent": "Zones to begin from"}}],
        children=[all_sites(), thing("Authored", children=authored_ones), thing("Endless", children=endless_ones), thing("Saves", children=saves), boards(),
                  thing("Zones to begin from", children=[thing(place["name"], place["at"], place["turn"], components=[
                      ball(12), {"Game.TriggerSave": {"layerMask": ANY_PLAYER}}])
                      for place in PLACES.values() if place["kind"] == "save" and place["name"] != START])])


def main():
    folder = f"{ASSETS}/Game/Missions"
    files = {f"{ASSETS}/Game/Missions.template": chain(), f"{ASSETS}/Game/Places.template": places(PLACES)}
    for m in DATA["missions"]: files[f"{folder}/Mission {m['id']}.template"] = authored(m)
    for m in DATA["endless"] + [DATA["bonus"]]: files[f"{folder}/{m['name']}.template"] = endless(m)
    os.makedirs(folder, exist_ok=True)
    differs = {f"{folder}/{name}" for name in os.listdir(folder)} - set(files)
    for path, content in files.items():
        text = "// Made by art/missions/build.py\n" + lines(content) + "\n"
        old = open(path, encoding="utf-8").read() if os.path.exists(path) else None
        if text == old: continue
        differs.add(path)
        if "--check" in sys.argv: continue
        with open(path, "w", encoding="utf-8") as file: file.write(text)
    if "--check" in sys.argv and differs:
        sys.exit("Not as art/missions/build.py writes it: " + ", ".join(sorted(differs)))


main()
