"""The picture of the about box, 400 x 350: a street corner with a plane laid over one of its walls.

The box writes its texts over the lower part, which stays light.
"""
import struct

from canvas import Canvas, mix, rect, shade, stroke
from tones import BLUE, WHITE

WIDTH, HEIGHT, STREET_END = 400, 350, 184
HORIZON = 128


class Wall:
    """Points of an upright wall by fractions of its length and height."""

    def __init__(self, near, far, top, bottom, shrinks_to):
        self.near, self.far, self.top, self.bottom, self.scale = near, far, top, bottom, shrinks_to

    def at(self, u, v):
        t = u / (u + (1 - u) * self.scale)
        size = 1 + (self.scale - 1) * t
        y = self.top + (self.bottom - self.top) * v
        return self.near + (self.far - self.near) * t, HORIZON + (y - HORIZON) * size

    def part(self, u, v, width, height):
        return [
            [
                self.at(u, v),
                self.at(u + width, v),
                self.at(u + width, v + height),
                self.at(u, v + height),
            ]
        ]


def facade(canvas, wall, plaster, glass, lit):
    canvas.fill(wall.part(0, 0, 1, 1), plaster)
    canvas.fill(wall.part(0, 0, 1, 0.035), mix(plaster, WHITE, 0.4))
    canvas.fill(wall.part(0, 0.79, 1, 0.012), mix(plaster, (20, 30, 48), 0.35))
    for row in range(4):
        for column in range(7):
            u, v = 0.05 + column * 0.134, 0.085 + row * 0.175
            canvas.fill(wall.part(u - 0.008, v - 0.01, 0.098, 0.132), mix(plaster, WHITE, 0.3))
            pane = (255, 214, 140) if (row, column) in lit else glass
            canvas.fill(wall.part(u, v, 0.082, 0.112), pane)
            canvas.fill(wall.part(u, v, 0.082, 0.045), mix(pane, WHITE, 0.22))
            canvas.fill(wall.part(u + 0.038, v, 0.006, 0.112), mix(plaster, WHITE, 0.3))
    for column in range(4):
        u = 0.05 + column * 0.235
        canvas.fill(wall.part(u, 0.83, 0.19, 0.17), mix(glass, (20, 30, 48), 0.3))
        canvas.fill(wall.part(u, 0.83, 0.19, 0.03), (196, 84, 70) if column % 2 else (70, 110, 150))


def paint():
    canvas = Canvas(WIDTH, HEIGHT, WHITE)
    canvas.fill(
        rect(0, 0, WIDTH, STREET_END),
        shade((0, (66, 104, 158)), (80, (150, 184, 216)), (HORIZON, (246, 226, 204))),
    )
    for x, y, width, height in (
        (0, 112, 40, 60),
        (0, 98, 18, 60),
        (366, 106, 34, 60),
        (384, 92, 16, 60),
    ):
        canvas.fill(rect(x, y, width, height), (166, 182, 204))
    canvas.fill(
        rect(0, 142, WIDTH, STREET_END - 142), shade((142, (128, 134, 146)), (184, (92, 98, 112)))
    )

    left = Wall(190, 26, 16, 170, 0.36)
    right = Wall(190, 372, 16, 170, 0.36)
    for wall in (left, right):  # the pavement
        x, y = wall.at(1, 1)
        canvas.fill(
            [[(190, 170), (x, y), (x + (x - 190) * 0.08, y + 2), (190, 180)]], (184, 188, 196)
        )
    facade(canvas, left, (148, 132, 126), (62, 82, 112), {(1, 1), (2, 4), (3, 2)})
    facade(canvas, right, (226, 210, 190), (98, 130, 168), {(0, 5), (2, 2)})

    outline = right.part(0, 0, 1, 1)
    canvas.fill(outline, BLUE, 0.2)
    for i in range(1, 8):
        canvas.fill(stroke([right.at(i / 8, 0), right.at(i / 8, 1)], 1.0), WHITE, 0.75)
        if i < 7:
            canvas.fill(stroke([right.at(0, i / 7), right.at(1, i / 7)], 1.0), WHITE, 0.75)
    canvas.fill(stroke(outline[0], 2.4, True), BLUE)
    for u, v in ((0, 0), (1, 0), (1, 1), (0, 1), (0.5, 0), (1, 0.5), (0.5, 1), (0, 0.5)):
        x, y = right.at(u, v)
        canvas.fill(rect(x - 4, y - 4, 8, 8), BLUE)
        canvas.fill(rect(x - 2.5, y - 2.5, 5, 5), WHITE)

    canvas.fill(
        rect(0, STREET_END, WIDTH, HEIGHT - STREET_END),
        shade((STREET_END, WHITE), (HEIGHT, (232, 237, 244))),
    )
    canvas.fill(rect(0, STREET_END, WIDTH, 3), BLUE)
    canvas.fill(
        rect(0, 0, WIDTH, HEIGHT) + rect(1, 1, WIDTH - 2, HEIGHT - 2), (86, 98, 118), even_odd=True
    )
    return canvas


# ---- As a bitmap with 256 colours ---------------------------------------------------------------


def palette_of(pixels, size=256):
    """Halves the box of colours that is longest and fullest, until there are enough boxes."""
    counts = {}
    for pixel in pixels:
        counts[pixel] = counts.get(pixel, 0) + 1

    def longest(box):
        spans = [max(c[i] for c in box) - min(c[i] for c in box) for i in range(3)]
        return max(range(3), key=lambda i: spans[i]), max(spans)

    def weight(box):
        return longest(box)[1] * sum(counts[color] for color in box) ** 0.5

    boxes = [(weight(list(counts)), list(counts))]
    while len(boxes) < size:
        boxes.sort(key=lambda entry: entry[0])
        box = boxes.pop()[1]
        if len(box) < 2:
            return [entry[1][0] for entry in boxes] + box
        axis = longest(box)[0]
        box.sort(key=lambda color: color[axis])
        half, seen, total = 1, counts[box[0]], sum(counts[color] for color in box)
        while half < len(box) - 1 and seen < total / 2:
            seen += counts[box[half]]
            half += 1
        boxes += [(weight(part), part) for part in (box[:half], box[half:])]
    return [
        tuple(
            round(sum(c[i] * counts[c] for c in box) / sum(counts[c] for c in box))
            for i in range(3)
        )
        for _, box in boxes
    ]


def bitmap():
    data = paint().bytes_rgba()
    pixels = [tuple(data[i : i + 3]) for i in range(0, len(data), 4)]
    palette = palette_of(pixels)
    nearest = {}
    for color in set(pixels):
        nearest[color] = min(
            range(len(palette)), key=lambda i: sum((a - b) ** 2 for a, b in zip(palette[i], color))
        )
    rows = b''.join(
        bytes(nearest[pixel] for pixel in pixels[y * WIDTH : (y + 1) * WIDTH])
        for y in reversed(range(HEIGHT))
    )
    table = b''.join(bytes((blue, green, red, 0)) for red, green, blue in palette)
    start = 54 + len(table)
    return (
        struct.pack('<2sIII', b'BM', start + len(rows), 0, start)
        + struct.pack('<IiiHHIIiiII', 40, WIDTH, HEIGHT, 1, 8, 0, len(rows), 0, 0, len(palette), 0)
        + table
        + rows
    )
