"""What stands at the city's named places: the garage with all that can be bought and parked cars."""
import json
from itertools import pairwise
from pathlib import Path

from scene import PLAYER, ball, thing

# In the order of the garage's places: the store's name, the vehicle's template, km/h, Nm on each wheel
GARAGE = [("Sedan", "Sedan", 80, 550), ("Scooter", "Scooter", 75, 420), ("Hatchback", "Hatchback", 85, 600),
          ("Pickup", "Pickup", 85, 570), ("Taxi", "Taxi", 95, 640), ("Van", "Van", 80, 510), ("Offroader", "Offroad", 100, 670),
          ("Ambulance", "Ambulance", 105, 650), ("Bus", "Bus", 80, 480), ("Patrol Car", "Police", 120, 800),
          ("Fire Engine", "FireEngine", 95, 560), ("Racer", "Sports", 140, 1000)]
# As the store's pictures show them
PAINT = {"Sedan": [0.86, 0.26, 0.2], "Hatchback": [0.31, 0.69, 0.65], "Pickup": [0.18, 0.45, 0.77], "Offroader": [0.86, 0.26, 0.2],
         "Racer": [0.94, 0.53, 0.23]}
PARKED = ["Hatchback", "Sedan", "Pickup", "Taxi", "Offroad", "Van", "Sports"]


def places(known):
    of = lambda kind: [place for place in known.values() if place["kind"] == kind]
    cars = [thing(f"{PARKED[i % len(PARKED)]} {place['name']}", place["at"], place["turn"], f"Game/Vehicles/{PARKED[i % len(PARKED)]}")
            for i, place in enumerate(of("car"))]
    refuge = thing("Refuge", known["refuge"]["at"], tag="BOTWAYPOINT", components=[ball(6), {"Game.AIWaypointSystem": {"isCarWaypoint": False}}])
    return thing("Places", children=[garage(known), thing("Parked cars", children=cars), refuge, *deep_water()])


def deep_water():
    """Zones for those who can't get out of the water by themselves. Vehicles can leave the sea at the beach
    and the river by its slipways; in the harbour and the northern sea they are towed. People climb out of any water,
    but not from below a street."""
    lost = {"Game.TriggerReset": {"layerMask": PLAYER, "explanation": "lost_below"}}
    def zone(name, west, east, south, north, components=(lost,)):
        return thing(name, [(west + east) / 2, -5.8, (south + north) / 2], components=[
            {"Platform.Collider": {"isZone": True, "size": [east - west, 10, north - south]}}, {"Game.DeepWater": {}}, *components])
    river = json.loads((Path(__file__).parent.parent / "city/city.json").read_text())["river"]
    bank, mouth, beach = river["wide"] / 2 + 2, -200, -164
    zones = [zone("Harbour", -1000, mouth, -1000, -50, ()), zone("Northern sea", -1000, 1000, 312, 1000, ()),
             zone("Promenade", beach, beach + 6, -50, 312)]
    for (west, z), (east, then) in pairwise(river["points"]):
        west = max(west, mouth)
        zones += [zone("South of the river", west, east, -1000, min(z, then) - bank),
                  zone("North of the river", west, east, max(z, then) + bank, 312 if west >= beach else -50)]
    return zones


def garage(known):
    at = known["garage"]["at"]
    here = lambda place: [round(place[i] - at[i], 2) for i in range(3)]
    vehicles, spots = [], []
    for i, (name, template, speed, force) in enumerate(GARAGE):
        slot = known[f"garage_slot_{i + 1}"]
        paint = [{"Platform.ModelView": {"colors": {"paint": PAINT[name]}}}] if name in PAINT else []
        vehicles.append(thing(name, here(slot["at"]), slot["turn"], f"Game/Vehicles/{template}", components=[
            *paint, {"Game.CarController": {"maxSpeedKMH": speed, "motorForce": force}}]))
        spots.append(thing(f"Beside {name}", here(slot["player"]), slot["turn"]))
    return thing("Garage", at, components=[{"Game.GarageController": {
        "vehicleTemplates": [name for name, *_ in GARAGE],
        "playerTeleportPosition": [spot["name"] for spot in spots]}}], children=vehicles + spots)
