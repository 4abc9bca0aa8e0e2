"""The symbols of the tool palette, 22 x 18 pixels each.

All are drawn alike: slate outlines, white bodies, and in blue what the tool works on.
"""
from canvas import (
    Canvas,
    closed,
    dashes,
    mix,
    moved,
    oval,
    polygon,
    rect,
    round_rect,
    shade,
    stroke,
)
from tones import WHITE


def outlined(canvas, shape, ink, body):
    """A body with a thin line around it."""
    for outline in shape:
        canvas.fill(stroke(outline, 1.1, True), ink)
    canvas.fill(shape, body)


def plane(canvas, tone):
    """A wall that runs away to the right, with its grid."""
    left, right = 1.5, 19.5
    near, far = (1.5, 16.5), (4.5, 12.5)  # top and bottom of its sides

    def at(u, v):
        # Even steps on the wall come closer together towards the far side.
        shrinks_to = (far[1] - far[0]) / (near[1] - near[0])
        t = u / (u + (1 - u) * shrinks_to)
        top, bottom = near[0] + (far[0] - near[0]) * t, near[1] + (far[1] - near[1]) * t
        return left + (right - left) * t, top + (bottom - top) * v

    outline = [at(0, 0), at(1, 0), at(1, 1), at(0, 1)]
    canvas.fill([outline], mix(tone.accent, WHITE, 0.84))
    for i in (1, 2):
        canvas.fill(stroke([at(0, i / 3), at(1, i / 3)], 0.9, is_round=False), tone.accent, 0.6)
        canvas.fill(stroke([at(i / 3, 0), at(i / 3, 1)], 0.9, is_round=False), tone.accent, 0.6)
    canvas.fill(stroke(outline, 1.2, True), tone.accent)


def arrow(x, y):
    """The pointer, with its tip at a point."""
    return [
        [
            (x + dx, y + dy)
            for dx, dy in (
                (0, 0),
                (0, 10),
                (2.4, 7.9),
                (4, 11.4),
                (5.9, 10.5),
                (4.3, 7.1),
                (7.4, 7.0),
            )
        ]
    ]


def in_front(canvas, draw):
    """What `draw` draws stands clear of what is behind it."""
    layer = Canvas(canvas.width, canvas.height)
    draw(layer)
    layer.halo(WHITE)
    canvas.put(layer)


def edit_plane(tone):
    canvas = Canvas(22, 18)
    plane(canvas, tone)
    in_front(canvas, lambda layer: layer.fill(arrow(11, 5), tone.ink))
    return canvas


def create_plane(tone):
    canvas = Canvas(22, 18)
    plane(canvas, tone)
    in_front(canvas, lambda layer: layer.fill(rect(12, 11, 8, 2) + rect(15, 8, 2, 8), tone.ink))
    return canvas


def marquee(tone):
    canvas = Canvas(22, 18)
    canvas.fill(rect(3, 3, 16, 12), mix(tone.accent, WHITE, 0.84))
    canvas.fill(dashes(2, 2, 18, 14, 3, 2), tone.ink)
    return canvas


def clone_stamp(tone):
    canvas = Canvas(22, 18)
    body = closed(
        'M 9.4 6.6 C 8.2 5.6 7.9 4.6 8 3.6 C 8.2 1.9 9.5 1.5 11 1.5 C 12.5 1.5 13.8 1.9 14 3.6 '
        'C 14.1 4.6 13.8 5.6 12.6 6.6 L 13 9 L 17 9.5 L 17.5 12 L 4.5 12 L 5 9.5 L 9 9 Z'
    )
    outlined(canvas, body, tone.ink, shade((1, WHITE), (13, mix(tone.ink, WHITE, 0.72))))
    canvas.fill(stroke(body[0], 1.1, True), tone.ink)
    canvas.fill(rect(4, 12, 14, 1), tone.ink)
    canvas.fill(round_rect(3, 15, 16, 2, 0.6), tone.accent)
    return canvas


def paint_brush(tone):
    canvas = Canvas(22, 18)
    # Upright first, then leaning.
    lean = {'angle': 45, 'about': (11, 9)}
    handle = closed('M 9.9 5.4 L 10.2 -2 Q 11 -3.4 11.8 -2 L 12.1 5.4 Z')
    ferrule = closed('M 9.2 5.6 L 12.8 5.6 L 13.2 9 L 8.8 9 Z')
    bristles = closed(
        'M 8.8 9.4 L 13.2 9.4 C 14.6 12.4 12.6 14.6 10.4 18.4 C 10.2 15.4 7.4 13 8.8 9.4 Z'
    )
    canvas.fill(moved(handle, **lean), tone.ink)
    outlined(canvas, moved(ferrule, **lean), tone.ink, WHITE)
    canvas.fill(moved(bristles, **lean), tone.accent)
    return canvas


def transform(tone):
    canvas = Canvas(22, 18)
    canvas.fill(rect(3, 3, 14, 11), mix(tone.accent, WHITE, 0.84))
    for x in range(5, 16, 2):
        canvas.fill(rect(x, 2, 1, 1) + rect(x, 14, 1, 1), tone.ink)
    for y in range(4, 14, 2):
        canvas.fill(rect(2, y, 1, 1) + rect(17, y, 1, 1), tone.ink)
    for x in (1, 16):
        for y in (1, 13):
            canvas.fill(rect(x, y, 3, 3), tone.accent)
            canvas.fill(rect(x + 1, y + 1, 1, 1), WHITE)
    in_front(canvas, lambda layer: layer.fill(arrow(11, 5), tone.ink))
    return canvas


def eyedropper(tone):
    canvas = Canvas(22, 18)
    lean = {'angle': 45, 'about': (11, 9)}
    glass = closed(
        'M 9.4 4.5 L 12.6 4.5 L 12.6 13 L 11.4 15.2 L 11.4 17.5 L 10.6 17.5 L 10.6 15.2 L 9.4 13 Z'
    )
    outlined(canvas, moved(glass, **lean), tone.ink, WHITE)
    canvas.fill(
        moved(
            closed(
                'M 9.7 9 L 12.3 9 L 12.3 13 L 11.2 15 L 11.2 16.8 L 10.8 16.8 L 10.8 15 L 9.7 13 Z'
            ),
            **lean,
        ),
        tone.accent,
    )
    canvas.fill(moved(round_rect(7.6, 2.6, 6.8, 2.2, 0.9), **lean), tone.ink)
    canvas.fill(moved(round_rect(9, -2.2, 4, 6, 2), **lean), tone.ink)
    return canvas


def measure(tone):
    canvas = Canvas(22, 18)
    canvas.fill(rect(3, 4, 16, 1), tone.accent)
    canvas.fill(
        polygon((1, 4.5), (5, 2), (5, 7)) + polygon((21, 4.5), (17, 7), (17, 2)), tone.accent
    )
    canvas.fill(round_rect(1, 8, 20, 8, 1), tone.ink)
    canvas.fill(rect(2, 9, 18, 6), shade((9, WHITE), (15, mix(tone.ink, WHITE, 0.82))))
    for i, x in enumerate(range(4, 19, 2)):
        canvas.fill(rect(x, 9, 1, 4 if i % 2 else 2), tone.ink)
    return canvas


def hand(tone):
    canvas = Canvas(22, 18)
    fingers = [
        [(7.4, 4.1), (8.3, 9)],
        [(10.3, 2.4), (10.6, 9)],
        [(13.3, 3), (13, 9)],
        [(16, 5.4), (15.2, 10)],
        [(4.2, 9), (7.5, 12.5)],
    ]
    palm = closed(
        'M 7.2 8.5 L 16.2 8.5 C 16.2 12 15.4 13 14.6 14.4 L 14.4 16 L 8.8 16 '
        'C 8.4 14.6 6.6 13.4 5.6 11.6 Z'
    )
    for finger in fingers:
        canvas.fill(stroke(finger, 3.4), tone.ink)
    canvas.fill(stroke(palm[0], 1.6, True), tone.ink)
    for finger in fingers:
        canvas.fill(stroke(finger, 1.7), WHITE)
    canvas.fill(palm, WHITE)
    return canvas


def zoom(tone):
    canvas = Canvas(22, 18)
    canvas.fill(stroke([(13.2, 11.2), (17.6, 15.6)], 3), tone.ink)
    canvas.fill(oval(9.5, 7.5, 6.5), tone.ink)
    canvas.fill(oval(9.5, 7.5, 5.1), shade((2, WHITE), (13, mix(tone.accent, WHITE, 0.6))))
    canvas.fill(stroke([(6.6, 6.9), (7.3, 5.6), (8.6, 4.7)], 1.1), WHITE)
    return canvas


TOOLS = [
    (f'TB_{name}', 'nr', painter)
    for name, painter in (
        ('editPlane', edit_plane),
        ('createPlane', create_plane),
        ('planeSelect', marquee),
        ('clonebrush', clone_stamp),
        ('paintbrush', paint_brush),
        ('transform', transform),
        ('eyedropper', eyedropper),
        ('measure', measure),
        ('hand', hand),
        ('zoom', zoom),
    )
]
