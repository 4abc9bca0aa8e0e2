"""A small picture to draw on with soft edges, in nothing but Python's own library.

Shapes are lists of closed outlines, outlines lists of points. A pixel is a unit square: a crisp
line one pixel wide runs along halves. Colours are (red, green, blue) or (red, green, blue, alpha),
0 to 255 each, or a function of (x, y) that answers one.
"""
import math
import struct
import zlib

STEPS = 16  # rows of samples in each pixel; along a row the coverage is exact


# ---- Shapes -------------------------------------------------------------------------------------


def rect(x, y, width, height):
    return [[(x, y), (x + width, y), (x + width, y + height), (x, y + height)]]


def oval(cx, cy, rx, ry=None):
    ry = rx if ry is None else ry
    count = 48
    return [
        [
            (
                cx + rx * math.cos(2 * math.pi * i / count),
                cy + ry * math.sin(2 * math.pi * i / count),
            )
            for i in range(count)
        ]
    ]


def round_rect(x, y, width, height, radius):
    """The radius may be one number, or four: clockwise from the top left."""
    radii = radius if isinstance(radius, tuple) else (radius,) * 4
    corners = [(x, y, 180), (x + width, y, 270), (x + width, y + height, 0), (x, y + height, 90)]
    inward = [(1, 1), (-1, 1), (-1, -1), (1, -1)]
    outline = []
    for (cx, cy, start), (dx, dy), r in zip(corners, inward, radii):
        for i in range(9 if r else 1):
            angle = math.radians(start + i * 11.25)
            outline.append((cx + dx * r + r * math.cos(angle), cy + dy * r + r * math.sin(angle)))
    return [outline]


def polygon(*points):
    return [list(points)]


def curve(text):
    """The points of a path written as in SVG, with M, L, C, Q and Z in whole coordinates."""
    tokens = text.replace(',', ' ').split()
    points, i, command = [], 0, 'M'
    while i < len(tokens):
        if tokens[i].isalpha():
            command = tokens[i]
            i += 1
            if command == 'Z':
                continue
        count = {'M': 1, 'L': 1, 'Q': 2, 'C': 3}[command]
        values = [float(token) for token in tokens[i : i + 2 * count]]
        i += 2 * count
        ends = list(zip(values[::2], values[1::2]))
        if count == 1:
            points += ends
            continue
        control = [points[-1]] + ends
        for step in range(1, 13):
            t = step / 12
            level = control
            while len(level) > 1:
                level = [
                    (a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t)
                    for a, b in zip(level, level[1:])
                ]
            points.append(level[0])
    return points


def closed(text):
    return [curve(text)]


def stroke(points, width, is_closed=False, is_round=True):
    """A line along points, as a shape."""
    points = list(points)
    if is_closed:
        points.append(points[0])
    pieces = []
    half = width / 2
    for (x1, y1), (x2, y2) in zip(points, points[1:]):
        length = math.hypot(x2 - x1, y2 - y1)
        if length:
            dx, dy = (x2 - x1) / length * half, (y2 - y1) / length * half
            pieces.append(
                [(x1 - dy, y1 + dx), (x1 + dy, y1 - dx), (x2 + dy, y2 - dx), (x2 - dy, y2 + dx)]
            )
    if is_round or len(points) > 2:
        joints = points if is_round else points[1:-1] + (points[:1] if is_closed else [])
        for x, y in joints:
            pieces += oval(x, y, half)
    return [_same_way_round(piece) for piece in pieces]


def dashes(x, y, width, height, on, off):
    """A crisp dashed frame one pixel wide, mirrored in both directions."""
    pieces = []

    def along(length):
        count = max(1, round((length + off) / (on + off)))
        gap = (length - count * on) / (count - 1) if count > 1 else 0
        return [round(i * (on + gap)) for i in range(count)]

    for start in along(width):
        pieces += rect(x + start, y, on, 1) + rect(x + start, y + height - 1, on, 1)
    for start in along(height):
        pieces += rect(x, y + start, 1, on) + rect(x + width - 1, y + start, 1, on)
    return pieces


def moved(shape, dx=0.0, dy=0.0, angle=0.0, about=(0, 0), scale=1.0):
    c, s = math.cos(math.radians(angle)) * scale, math.sin(math.radians(angle)) * scale
    ax, ay = about
    return [
        [
            (ax + (x - ax) * c - (y - ay) * s + dx, ay + (x - ax) * s + (y - ay) * c + dy)
            for x, y in outline
        ]
        for outline in shape
    ]


def _same_way_round(outline):
    area = sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(outline, outline[1:] + outline[:1]))
    return outline if area >= 0 else outline[::-1]


# ---- Colours ------------------------------------------------------------------------------------


def mix(a, b, t):
    a, b = _rgba(a), _rgba(b)
    return tuple(p + (q - p) * t for p, q in zip(a, b))


def shade(*stops):
    """From top to bottom: (y, colour), ..."""

    def at(_, y):
        for (y1, a), (y2, b) in zip(stops, stops[1:]):
            if y < y2:
                return mix(a, b, min(1, max(0, (y - y1) / (y2 - y1))))
        return _rgba(stops[-1][1])

    return at


def _rgba(color):
    return color if len(color) == 4 else (*color, 255)


# ---- The picture --------------------------------------------------------------------------------


class Canvas:
    def __init__(self, width, height, paper=(0, 0, 0, 0)):
        self.width, self.height = width, height
        alpha = paper[3] / 255 if len(paper) == 4 else 1
        self.pixels = [tuple(c * alpha for c in paper[:3]) + (alpha,)] * (width * height)

    def fill(self, shape, color, opacity=1.0, even_odd=False):
        """Overlapping outlines join when they run the same way; with even_odd they cut out."""
        edges = []
        for outline in shape:
            for (x1, y1), (x2, y2) in zip(outline, outline[1:] + outline[:1]):
                if y1 != y2:
                    edges.append((y1, y2, x1, x2, 1) if y1 < y2 else (y2, y1, x2, x1, -1))
        if not edges:
            return
        first = max(0, math.floor(min(edge[0] for edge in edges)))
        last = min(self.height, math.ceil(max(edge[1] for edge in edges)))
        for row in range(first, last):
            coverage = self._coverage(edges, row, even_odd)
            for x, amount in enumerate(coverage):
                if amount > 0.001:
                    self._blend(x, row, color, min(1, amount) * opacity)

    def _coverage(self, edges, row, even_odd):
        coverage = [0.0] * self.width
        near = [edge for edge in edges if edge[0] < row + 1 and edge[1] > row]
        for step in range(STEPS):
            y = row + (step + 0.5) / STEPS
            crossings = sorted(
                (x1 + (x2 - x1) * (y - y1) / (y2 - y1), way)
                for y1, y2, x1, x2, way in near
                if y1 <= y < y2
            )
            winding = 0
            for (x, way), (end, _) in zip(crossings, crossings[1:]):
                winding += way
                if winding % 2 if even_odd else winding:
                    self._add_span(coverage, x, end)
        return coverage

    def _add_span(self, coverage, start, end):
        start, end = max(0, start), min(self.width, end)
        for x in range(int(start), math.ceil(end)):
            coverage[x] += (min(end, x + 1) - max(start, x)) / STEPS

    def _blend(self, x, y, color, amount):
        red, green, blue, alpha = _rgba(color(x + 0.5, y + 0.5) if callable(color) else color)
        alpha = alpha / 255 * amount
        at = y * self.width + x
        old = self.pixels[at]
        self.pixels[at] = (
            red * alpha + old[0] * (1 - alpha),
            green * alpha + old[1] * (1 - alpha),
            blue * alpha + old[2] * (1 - alpha),
            alpha + old[3] * (1 - alpha),
        )

    def halo(self, color, reach=1.0):
        """Puts a soft rim around everything drawn so far, to set it off from what lies below."""
        front = self.pixels
        around = [(dx, dy, 1.0 if dx * dy == 0 else 0.6) for dx in (-1, 0, 1) for dy in (-1, 0, 1)]
        self.pixels = list(front)
        for y in range(self.height):
            for x in range(self.width):
                strength = max(
                    (
                        front[(y + dy) * self.width + x + dx][3] * weight
                        for dx, dy, weight in around
                        if 0 <= x + dx < self.width and 0 <= y + dy < self.height
                    ),
                    default=0,
                )
                own = front[y * self.width + x]
                alpha = strength * reach * (1 - own[3])
                self.pixels[y * self.width + x] = tuple(
                    own[i] + color[i] * alpha for i in range(3)
                ) + (own[3] + alpha,)

    def put(self, other):
        """Another picture of the same size on top."""
        self.pixels = [
            tuple(f + b * (1 - front[3]) for f, b in zip(front, back))
            for front, back in zip(other.pixels, self.pixels)
        ]

    def bytes_rgba(self):
        data = bytearray()
        for red, green, blue, alpha in self.pixels:
            scale = 1 / alpha if alpha > 0.002 else 0
            data += bytes(min(255, max(0, round(c * scale))) for c in (red, green, blue))
            data.append(round(min(1, alpha) * 255) if scale else 0)
        return data

    def png(self, is_gray=False):
        """With 8 bits in each channel: red, green, blue and alpha, or grey alone for masks."""
        channels = 1 if is_gray else 4
        pixels = self.bytes_rgba()
        if is_gray:
            pixels = pixels[::4]
        row = self.width * channels
        rows = b''.join(b'\0' + pixels[y * row : (y + 1) * row] for y in range(self.height))

        def chunk(kind, data):
            return (
                struct.pack('>I', len(data))
                + kind
                + data
                + struct.pack('>I', zlib.crc32(kind + data))
            )

        header = struct.pack('>IIBBBBB', self.width, self.height, 8, 0 if is_gray else 6, 0, 0, 0)
        return (
            b'\x89PNG\r\n\x1a\n'
            + chunk(b'IHDR', header)
            + chunk(b'IDAT', zlib.compress(rows, 9))
            + chunk(b'IEND', b'')
        )

    def crop(self, x, y, width, height):
        part = Canvas(width, height)
        part.pixels = [
            self.pixels[row * self.width + column]
            for row in range(y, y + height)
            for column in range(x, x + width)
        ]
        return part
