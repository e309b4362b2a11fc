"""Builds scene files from plain values and writes them."""
import json

PLAYER, BOT, VEHICLE, VEHICLES, RIVAL = (1 << layer for layer in (6, 7, 8, 10, 11))
ANY_PLAYER = PLAYER | VEHICLE | VEHICLES


def thing(name, at=None, turn=0, template=None, active=True, layer=None, tag=None, components=(), children=()):
    made = {"name": name}
    if template: made["template"] = template
    if tag: made["tag"] = tag
    if layer: made["layer"] = layer
    if not active: made["active"] = False
    if at: made["position"] = at
    if turn: made["rotation"] = [0, turn, 0]
    if components: made["components"] = list(components)
    if children: made["children"] = list(children)
    return made


def call(target, component, operation, argument=None):
    made = {"target": target}
    if component: made["component"] = component
    made["call"] = operation
    if argument is not None: made["argument"] = argument
    return made


def ball(radius):
    return {"Platform.Collider": {"isZone": True, "form": "Ball", "size": [2 * radius] * 3}}


def fields(**values):
    return {key: value for key, value in values.items() if value not in (None, [], "")}


def lines(value, indent=0, room=118):
    """JSON as people write it: a value stays on one line if it fits there."""
    flat = json.dumps(value, ensure_ascii=False)
    if len(flat) + indent <= room or not isinstance(value, (dict, list)): return flat
    inner = " " * (indent + 2)
    if isinstance(value, list):
        return "[\n" + ",\n".join(inner + lines(v, indent + 2) for v in value) + "]"
    return "{\n" + ",\n".join(f"{inner}{json.dumps(k)}: {lines(v, indent + 2)}" for k, v in value.items()) + "}"
