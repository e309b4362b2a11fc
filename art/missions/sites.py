"""Places where machines work: houses to take down, the shredder, the warehouse, building sites, rough roads, and the
machines themselves. The city has some of them, and the demolition quarter is made of them."""
from scene import ANY_PLAYER, VEHICLES, call, fields, thing

# Seconds before the results cover the picture, by kind of mission, for missions with something to watch at the end
SEEN = {"demolition": 6, "transport_construction_materials": 9, "roadroller": 9}
HOUSES = {  # by the building's name: the finished model, its number of steps, its size
    "villa": ("house_villa", 19, [11, 6, 8]), "corner": ("house_corner", 23, [11, 16, 10]),
    "dance_hall": ("dance_hall", 23, [14, 8, 11]), "apartments": ("house_apartments", 27, [13, 20, 11])}


def model(name, colors=None):
    paint = lambda color: [round(int(color[i : i + 2], 16) / 255, 3) for i in (1, 3, 5)]
    return {"Platform.ModelView": fields(model=f"models/{name}", colors={k: paint(c) for k, c in (colors or {}).items()} or None)}


def box(size, **more):
    return {"Platform.Collider": {"center": [0, size[1] / 2, 0], "size": size, **more}}


def zone(size):
    return box(size, isZone=True)


def place(name, at, turn=0, up=0.0, **more):
    """An object at [east, north] or [east, up, north]."""
    x, y, z = at if len(at) == 3 else (at[0], up, at[1])
    return thing(name, [round(x, 2), y, round(z, 2)], round(turn, 1), **more)


def shredder(c):
    """The shredder. Its position is the pad where trucks stop, in front of the machine, so that arrows lead there."""
    behind = -7.4
    return place("Shredder", c["at"], c["turn"], layer="Loading zone", components=[
        zone([9.4, 4, 4.6]),
        {"Game.DestroyingMachineController": {
            "triggerLayerMask": VEHICLES, "debrisTemplates": ["stone", "board"],
            "dumpPoints": [f"crusher/dump_{i}" for i in (1, 2, 3)], "shredderParticles": ["dust"]}}],
        children=[
            thing("crusher", [0, 0, behind], components=[model("crusher"), box([6.4, 4, 5.4])], children=[
                thing("drum_l", components=[{"Game.AnimRotation": {"rotateSpeed": [3, 0, 0]}}]),
                thing("drum_r", components=[{"Game.AnimRotation": {"rotateSpeed": [-3, 0, 0]}}]),
                *[thing(f"dump_{i}") for i in (1, 2, 3)]]),
            thing("pad", [0, 0.035, 0], 90, components=[model("pad_load", {"plate": "#4FB0A6"})]),
            thing("dust", [0, 4.2, round(behind + 0.6, 1)], template="Game/Demolition/ShredderDust"),
            thing("stone", template="Game/Demolition/Debris", active=False),
            thing("board", template="Game/Demolition/Debris", active=False, components=[
                {"Platform.MeshView": {"color": [0.62, 0.44, 0.27]}}])])


def warehouse(at, turn=0, from_mission=2):
    """The pad where trucks are loaded."""
    return place("Loading place", at, turn, 0.035, layer="Loading zone", components=[zone([8, 4, 12]), {
        "Game.WarehouseController": {"triggerLayerMask": VEHICLES, "allowedWarehouseFromMission": from_mission, "parkingZone": "pad"}}],
        children=[thing("pad", components=[model("pad_load")])])


def road(root, name, r):
    """A rough road and a rolled one in the same place. The rolled one is shown when the work is done."""
    long = r["tiles"] * 10
    tiles = lambda title, look, active: place(f"{name} {title}", r["at"], r["turn"], 0.055, active=active, children=[
        thing(f"tile {i}", [0, 0, i * 10 - long / 2 + 5], components=[model(look)]) for i in range(r["tiles"])])
    return [tiles("rough", "road_rough", True), tiles("rolled", "road_rolled", False),
            place(name, r["at"], r["turn"], 0.05, layer="Loading zone", components=[zone([9, 4, long]), {
                "Game.CompactorVehicleController": {
                    "triggerLayerMask": VEHICLES, "distanceCompactorTarget": r["metres"],
                    "disableWhenCompleted": [f"{root}/{name} rough"], "enableWhenCompleted": [f"{root}/{name} rolled"],
                    "cameraOffset": r.get("camera", [14, 10, -8]), "missionCompletedEffectsContainer": "joy"}}],
                children=[thing("joy", template="Game/Demolition/Joy", active=False)])]


def shrinking(metres):
    """Hides a pointer when the player is near: it isn't needed there and would fill the picture."""
    return {"Game.ScaleOnProximity": {"triggerDistance": metres, "targetScale": 0}}


def pointer(name, up, metres):
    return thing(name, [0, up, 0], active=False, components=[shrinking(metres)],
                 children=[thing("shown", template="Game/Demolition/Pointer")])


def ruin(name, p):
    """A house to demolish. A pointer shows its heap of rubble while the rubble waits for trucks."""
    components = [{"Game.DemolitionBuilding": {"totalBuildingDurability": p["durability"], "totalRubbleSize": p["rubble"],
                                               "takeRubbleHighlights": "heap"}}]
    if "colors" in p: components.insert(0, {"Platform.ModelView": {"colors": model("", p["colors"])["Platform.ModelView"]["colors"]}})
    return place(name, p["at"], p["turn"], 0.06, template=f"Game/Demolition/{p['house']}", components=components,
                 children=[{**pointer("heap", 4, 25), "scale": [1.3, 1.3, 1.3]}])


def unloading(p, size):
    """Where trucks unload: around the house, or only in front of it where the house would grow over the truck."""
    wide = size[0] + 9
    if not p.get("unload_in_front"): return zone([wide, 4, size[2] + 9])
    gap, deep = 1, 6.5
    return box([wide, 4, deep], isZone=True, center=[0, 2, size[2] / 2 + gap + deep / 2])


def site(root, name, p, before=(), is_open=True):
    """A building site: the finished house, its building steps, and the zone where trucks unload. It accepts material
    and is marked only while its child "open" is active."""
    look, steps, size = HOUSES[p["becomes"]]
    here = lambda title, **more: place(title, p["at"], p["turn"], 0.06, **more)
    return [
        here(f"{name} house", active=False, components=[model(look), box(size)]),
        here(f"{name} steps", active=False, components=[model(f"rise_{p['becomes']}")],
             children=[thing(f"step_{i}", active=False) for i in range(1, steps + 1)]),
        here(name, components=[{
            "Game.ConstructionBuildingController": fields(
                materialNeededSize=p["materials"], triggerLayerMask=VEHICLES, preDemolitionBuildings=[f"{root}/{b}" for b in before],
                finalBuildings=[f"{root}/{name} house"], buildStepsParents=[f"{root}/{name} steps"], constructionHighlights="open/corners",
                missionCompletedEffectsContainer="joy", cameraOffset=[16, 13, 18])}],
             children=[thing("open", active=is_open, layer="Loading zone", components=[
                           unloading(p, size), {"Game.TriggerPassing": {"passingObjects": [f"{root}/{name}"]}}],
                           children=[thing("corners", active=False, children=[
                               place(f"corner {i}", (x * size[0] * 0.62, z * size[2] * 0.72), components=[model("cone")])
                               for i, (x, z) in enumerate([(1, 1), (1, -1), (-1, 1), (-1, -1)])])]),
                       thing("joy", template="Game/Demolition/Joy", active=False)])]


# metres by which a machine sinks as it settles on its wheels; its pad lies as much lower
SINKS = {"Truck": 0.16, "Skid Steer": 0.05}


def machine(m, events=(), children=()):
    """A machine with a pad for getting in. While the machine is for sale, the pad for paying lies beside it."""
    # A person triggers a pad with one step on it, a machine only once it covers a good part of the pad.
    def pad(title, at, look, kind, more=(), **extra):
        return thing(title, at, 180, components=[zone([1.4, 2.4, 1.4]), {"Game.TriggerInGameButton": fields(
            buttonType=kind, triggerLayer=ANY_PLAYER, container="look", **extra)}],
            children=[thing("look", components=[model(look)]), *more])
    price = thing("price", [0, 1.9, 0], components=[{"Platform.PictureView": {"facesCamera": True}}, {
        "Game.WorldText": {"height": 0.7, "color": [1, 0.85, 0.25], "rimColor": [0.2, 0.1, 0.02]}}])
    stats = {"getInButton": "usage/enter zone"}
    # inside this zone the player can also press the key for getting in
    reach = {"Platform.Collider": {"center": [0, 0, 2], "size": [7, 1.4, 12]}}
    usage = [thing("usage/enter zone", components=[reach], children=[pad("Get-in pad", [0, round(SINKS.get(m["name"], 0) - 1.2, 2), 5.6], "pad_drive", "get in vehicle")])]
    if m.get("price"):
        stats["buyButton"] = "usage/Buy pad"
        usage.append(thing("usage", children=[pad("Buy pad", [-3.6, 0.1, 0.6], "pad_buy", "buy button", [price], remainingPrice="price")]))
    components = [{"Game.VehicleStats": stats}]
    if events: components.append({"Game.VehicleDriver": {"OnDriverEnterEvent": list(events)}})
    return place(m["name"], m["at"], m["turn"], 0.02, template=f"Game/Vehicles/{m.get('template', m['name'].replace(' ', ''))}",
                 components=components, children=[*usage, *children])
