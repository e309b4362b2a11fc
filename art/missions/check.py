#!/usr/bin/env python3
"""Checks missions.json against the city and the texts, after a change of any of them:  check.py ASSETS_FOLDER"""
import json, math, os, re, sys
from town import Town

HERE = os.path.dirname(os.path.abspath(__file__))
read = lambda name: json.load(open(os.path.join(HERE, name)))
D = read("missions.json")
X = json.load(open(f"{sys.argv[1]}/Core/config.json", encoding="utf-8"))["localization"]["languageTranslationsCollection"]
T = Town(f"{sys.argv[1]}/city"); problems = []
def wrong(*what): problems.append(" ".join(map(str, what)))
SIZE = {"scooter": (.5, 1), "truck": (1.3, 3.4), "bus": (1.35, 4.6), "van": (1.1, 2.6), "pickup": (1.1, 2.7), "road_roller": (1.5, 3)}

def stands(where, at, reach=14):
    """Reports if a person can't stand at this place or can't get there."""
    if T.in_the_way(at[0], at[2], 0, .35, .35, ground=at[1]): wrong(where, "stands in", T.in_the_way(at[0], at[2], 0, .35, .35, ground=at[1]), at)
    i, near = T.near_walk(at[0], at[2])
    if math.dist(near, at) > reach: wrong(where, "is %.0f m from any way for people" % math.dist(near, at), at)
POSTS = {"street_lamp", "traffic_light", "tree", "palm", "pine"}
def begins(where, save):
    """Reports if the camera has no room behind the player, or if a post hides the street."""
    stands(where, save["at"]); (x, y, z), turn = save["at"], save["turn"]
    side, ahead = math.sin(math.radians(turn)), math.cos(math.radians(turn))
    def hit(a, b, left, right, **more):  # metres ahead and to the side
        along, aside = (a + b) / 2, (right - left) / 2
        return T.in_the_way(x + side * along + ahead * aside, z + ahead * along - side * aside, turn, (left + right) / 2, (b - a) / 2, ground=y, high=2.4, **more)
    behind, post = hit(-5, 0, .3, 1.2), hit(-4.5, 6, .8, 2, models=POSTS)
    if behind: wrong(where, "has no room behind for", behind)
    if post: wrong(where, "looks at", post)
def parks(where, v):
    w, l = SIZE.get(v["model"], (1, 2.2)); at = v["at"]; hit = T.in_the_way(at[0], at[2], v["turn"], w, l, ground=at[1])
    if hit: wrong(where, v["name"] if "name" in v else "", "stands in", hit, at)
    if "driver" in v: return
    side, ahead = math.sin(math.radians(v["turn"])), math.cos(math.radians(v["turn"]))
    for s in range(30):  # the player may drive straight on at first
        hit = T.in_the_way(at[0] + s * side, at[2] + s * ahead, v["turn"], w, l, ground=at[1])
        if hit: return wrong(where, v.get("name", ""), "is driven against", hit, "after", s, "m")
def course(where, points):
    for p, q in zip(points, points[1:]):
        if T.near_lane(q[0], q[2])[0] > 3.5 and not any("junction" in l and min(math.dist(q, c) for c in l["points"]) < 8 for l in T.lanes): wrong(where, "leaves the road at", q)
        if math.dist(p, q) > 60: wrong(where, "has a hole of %.0f m" % math.dist(p, q), p)

# missions
names, seen = set(), set()
work = {name for kind in ("ruins", "new", "roads") for name in D["sites"][kind]} | {m["name"] for m in D["sites"]["machines"]}
for i, m in enumerate(D["missions"]):
    T.place_rivals(m)
    w = "mission %d" % i
    if m["id"] != i: wrong(w, "has id", m["id"])
    if not 50 <= m["seconds"] <= 240: wrong(w, "takes", m["seconds"], "s")
    if m["caller"] not in D["callers"]: wrong(w, "is offered by nobody")
    if m["type"] in (2, 4) and any(p["ends"]["when"] in ("get_in", "stopped", "first", "arrived") for p in m["parts"]):
        wrong(w, "shows the sign of a fight over what one drives")
    if m["save"]["name"] in names: wrong(w, "save name twice")
    names.add(m["save"]["name"]); begins(w + " start", m["save"])
    have = set()
    for k in ("vehicles", "bots", "people", "pickups", "loose", "things"):
        for t in m.get(k, []):
            if t["name"] in have: wrong(w, "has two", t["name"])
            have.add(t["name"])
    for v in m.get("vehicles", []):
        parks(w, v)
        if isinstance(v.get("course"), list): course(w + " " + v["name"], v["course"])
    for b in m.get("bots", []):
        for s in b["spots"] + b.get("way", []): stands(w + " " + b["name"], s)
        if "zone" in b:
            for s in b["spots"]:
                if math.dist(s, b["zone"]["at"]) > b["zone"]["radius"] + 2: wrong(w, b["name"], "stands outside its zone", s)
    for p in m.get("people", []): stands(w + " " + p["name"], p["at"])
    for p in m.get("pickups", []):
        for s in p["at"]: stands(w + " " + p["name"], s)
    for p in m.get("loose", []):
        for s in p["at"]:
            if T.in_the_way(s[0], s[2], p["turn"], .4, .2): wrong(w, p["name"], "in the way", s)
    for n, p in enumerate(m["parts"]):
        e = p["ends"]
        for o in ([e["of"]] if isinstance(e.get("of"), str) else e.get("of", [])) + e.get("before", []):
            if o not in have and o not in T.places and o not in work: wrong(w, "part", n, "waits for", o)
        if "at" in e:
            if e.get("who") == "walker": stands(w + " part %d" % n, e["at"], 8)
            elif T.near_lane(e["at"][0], e["at"][2])[0] > e.get("radius", 0): stands(w + " part %d" % n, e["at"], 16)
        if e["when"] == "first":
            for r in m["vehicles"]:
                if r["name"] not in e["before"] or not isinstance(r["course"], list): continue
                if math.dist(r["course"][-1], e["at"]) > e["radius"] + 4: wrong(w, r["name"], "ends its way elsewhere")
    for s in m.get("searches", []):
        if math.dist(s["at"], s["dog"]) > s["radius"] - 10: wrong(w, "the arrow shows where the dog is")
    for key in ["title", "text", "won"] + ["part_%d" % n for n in range(len(m["parts"]))] + ["failed"] * ("fails" in m):
        seen.add("mission_%d_%s" % (i, key))
ids = [e["id"] for e in D["endless"]]
if len(set(ids)) != len(ids) or min(ids) < len(D["missions"]) or max(ids) > 999998: wrong("endless ids")
for e in D["missions"] + D["endless"]:
    for c in e.get("cover", []):
        hit = T.in_the_way(c["at"][0], c["at"][2], c["turn"], 1.1 if c.get("narrow") else 2.6, 2.4, ground=c["at"][1])
        if hit: wrong(e["name"], "cover stands in", hit, c["at"])
        stands(e["name"] + " cover", c["at"])
for e in D["endless"] + [D["bonus"]]:
    w = "endless " + e["name"]
    for s in e.get("waypoints", []): stands(w, s)
    for v in e.get("vehicles", []): parks(w, v)
    for v in e.get("rivals", []) + ([e["car"]] if "car" in e else []): parks(w, v)
    if "save" in e: begins(w + " start", e["save"])
    for v in e.get("variants", []):
        for o in e["pickup"]["offsets"]: stands(w + " " + v["place"], [v["at"][k] + o[k] for k in range(3)])
    if e["kind"] == "race" and e["maxSpeedKMH"] > 110: wrong(w, "is too fast for its rivals")
    seen |= {e["text"] + "_" + k for k in ("title", "text", "won")}

# texts
for c in D["callers"].values(): seen.add(c["name"])
languages = list(X)
full = X["english"]
for key in sorted(seen - set(full)): wrong("no text", key)
for lang in languages:
    for key in sorted(set(full) ^ set(X[lang])): wrong(lang, "text", key)
    for key, t in X[lang].items():
        if not isinstance(t, str): continue
        if "/" in key or not t.strip(): wrong(lang, key)
        if sorted(re.findall(r"\{\w+\}", t)) != sorted(re.findall(r"\{\w+\}", full.get(key, ""))): wrong(lang, key, "has other placeholders")
        if key.startswith("key_") and len(t) > 16: wrong(lang, key, "is long for a button:", t)
        if re.match(r"mission_\d+_part_", key) and len(t) > 64: wrong(lang, key, "is long for a hint:", len(t))
        if re.match(r"mission_\d+_text", key) and len(t) > 230: wrong(lang, key, "is long:", len(t))
        if key.endswith("_title") and len(t) > 30: wrong(lang, key, "is long for a title:", t)
print("\n".join(problems) or "no faults", "\n%d missions, %d endless, %d texts in %d languages" % (len(D["missions"]), len(D["endless"]), len(full), len(languages)))
sys.exit(bool(problems))
