"""The picture behind the quarter's minimap: north is up, two pixels a metre."""
import math

import cairo

SIDE = 320  # metres, with the quarter's origin in the middle: the minimap shows up to 64 m beyond the hedge
GRASS, HEDGE, ASPHALT, KERB = "#8CBF6A", "#3E7F47", "#5B6070", "#FFF8E8"
AREAS = {"pavement": "#E9DEC8", "yard": "#D6CDBF", "dirt": "#DDBD8C"}
HOUSE, OLD_HOUSE, PLACE = "#C9B497", "#E8795A", "#3FA79B"


def draw_map(plan, neighbours, path):
    surface = cairo.ImageSurface(cairo.FORMAT_RGB24, SIDE * 2, SIDE * 2)
    pen = cairo.Context(surface)
    pen.scale(2, -2)
    pen.translate(SIDE / 2, -SIDE / 2)

    def color(code):
        pen.set_source_rgb(*[int(code[i : i + 2], 16) / 255 for i in (1, 3, 5)])

    def box(at, wide, deep, code, turn=0):
        pen.save()
        pen.translate(*at)
        pen.rotate(-math.radians(turn))
        pen.rectangle(-wide / 2, -deep / 2, wide, deep)
        pen.restore()
        color(code)
        pen.fill()

    color(GRASS)
    pen.paint()
    for area in plan["areas"]:
        box(area["at"], *area["size"], AREAS[area["ground"]])
    pen.set_line_cap(cairo.LINE_CAP_SQUARE)
    for width, code in ((10, KERB), (8, ASPHALT)):
        pen.set_line_width(width)
        color(code)
        for road in plan["roads"]:
            pen.move_to(*road["from"])
            pen.line_to(*road["to"])
            pen.stroke()
    border = plan["border"]
    (x, z), (wide, deep), thick = border["at"], border["size"], border["wide"]
    pen.rectangle(x - (wide + thick) / 2, z - (deep + thick) / 2, wide + thick, deep + thick)
    pen.set_line_width(3)  # drawn thicker than the real hedge, or it could hardly be seen
    color(HEDGE)
    pen.stroke()
    for at in neighbours:
        box(at, 11, 9, HOUSE)
    for plot in plan["plots"]:
        box(plot["at"], 12, 10, OLD_HOUSE, plot["turn"])
    for place, wide, deep in ((plan["crusher"], 7, 6), (plan["warehouse"], 18, 14)):
        box(place["at"], wide, deep, PLACE, place["turn"])
    surface.write_to_png(path)
