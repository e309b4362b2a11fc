#!/usr/bin/env python3
"""Plays the quarter's missions by the game's formulas and prints when the player can afford each machine:

    python3 economy.py       quarter.json lies beside it; nobody watches a video
"""
import json, math, os, random

PLAN = json.load(open(os.path.join(os.path.dirname(os.path.abspath(__file__)), "quarter.json")))
# (level, price of an upgrade at that level), as everywhere in the game
COST = [(0, 50), (10, 160), (25, 400), (50, 900)]
ENGINE, LOAD, EARNINGS = [(0, 0.9), (50, 2.9)], [(0, 0), (200, 40)], [(0, 1), (25, 1.7), (50, 2.2)]
FACTOR = {"health": 1, "power": 1, "earnings": 1.2, "engine": 1, "loadout": 1}


def curve(keys, x):
    for (a, u), (b, v) in zip(keys, keys[1:]):
        if x <= b:
            return u + (v - u) * (x - a) / (b - a)
    return keys[-1][1]


class Player:
    def __init__(self, dice):
        self.dice, self.time, self.money = dice, 30.0, 0
        self.level = dict.fromkeys(FACTOR, 0)
        self.owns = [m for m in PLAN["machines"] if not m["price"]]
        self.log = []

    def cost(self, name):
        return round(curve(COST, self.level[name]) * FACTOR[name] / 5) * 5

    def reward(self, times):
        mean = sum(self.cost(n) for n in ("health", "power", "earnings")) / 3
        return round(2.1 * mean * times * curve(EARNINGS, self.level["earnings"]) / 10) * 10

    def pass_time(self, seconds):
        self.time += seconds * self.dice.uniform(0.85, 1.3)

    def note(self, what):
        self.log.append((self.time, what, self.money))


def way(a, b):
    return (abs(a[0] - b[0]) + abs(a[1] - b[1])) / 7.5 + 8  # seconds: 27 km/h round corners, and parking


def demolish(p, plot):
    strong = max(m["strength"] for m in p.owns)
    rate = (
        (strong + curve(ENGINE, p.level["engine"])) * 0.02 * 3 * 10 * 0.35
    )  # ten hits a second at 12 km/h, during a third of the time
    turning = 45  # seconds for driving to and fro around the house, measured while playing
    p.pass_time(way(PLAN["machines"][0]["at"], plot["at"]) + turning + 0.9 * plot["durability"] / rate)


def haul(p, amount, at, to, unload):
    size = 10 + curve(LOAD, p.level["loadout"])
    for trip in range(math.ceil(amount / size - 1e-6)):
        share = min(1, amount / size - trip)
        p.pass_time(way(at, to) * (1 if trip == 0 else 2) + 5 * share + unload * share)


def roll(p, plot):
    p.pass_time(12 + PLAN["rough_road"]["metres"] / 3.6)


def play(seed, minutes=30):
    p = Player(random.Random(seed))
    plots = {plot["name"]: plot for plot in PLAN["plots"]}
    for number, mission in enumerate(PLAN["missions"]):
        if p.time > minutes * 60:
            break
        plot = plots.get(mission.get("plot"))
        if number == 3:
            p.money += 300  # the gift towards the bulldozer
        for machine in PLAN["machines"]:  # buys each machine as soon as there is enough money, cheapest first
            if machine not in p.owns and p.money >= machine["price"]:
                p.money -= machine["price"]
                p.owns.append(machine)
                p.pass_time(9)
                p.note("buys " + machine["name"])
        started = p.time
        kind = mission["type"]
        if kind == "demolish":
            demolish(p, plot)
        elif kind == "rubble":
            haul(p, plot["rubble"], plot["at"], PLAN["crusher"]["at"], 5)
        elif kind == "build":
            haul(p, plot["materials"], PLAN["warehouse"]["load"], plot["at"], 7.5)
            p.time += 14
        elif kind == "roll":
            roll(p, plot)
        pay = p.reward(3 if number == 0 else 1) + round(mission["prize"] * curve(EARNINGS, p.level["earnings"]))
        p.money += pay
        p.note(f"done {number}, {mission['title']}: {p.time - started:.0f} s, pays {pay}")
        p.pass_time(28)  # seconds for the results, upgrades and the phone
        budget = pay * 0.45
        while True:
            name = min(("engine", "loadout", "earnings"), key=p.cost)
            if p.cost(name) > min(budget, p.money):
                break
            budget -= p.cost(name)
            p.money -= p.cost(name)
            p.level[name] += 1
    return p


if __name__ == "__main__":
    for time, what, money in play(1).log:
        print(f"{time / 60:5.1f} min  {what}  (money {money})")
    print("levels", play(1).level)
    runs = [play(seed) for seed in range(200)]
    for machine in PLAN["machines"]:
        at = sorted(next((t for t, what, _ in p.log if what == "buys " + machine["name"]), 9e9) / 60 for p in runs)
        if machine["price"]:
            print(f"{machine['name']}: {at[20]:.1f} to {at[180]:.1f} min, mean of the middle {at[100]:.1f}")
    lasts = [[b[0] - a[0] for a, b in zip(p.log, p.log[1:])] for p in runs]
    print(
        f"longest wait between two good things: {max(map(max, lasts)) / 60:.1f} min; missions in 20 min: {sum(sum(t < 1200 and 'done' in w for t, w, _ in p.log) for p in runs) / 200:.1f}"
    )
