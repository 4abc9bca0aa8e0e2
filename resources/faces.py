"""What the pictures of controls are made of: raised faces, and shapes that point somewhere."""
from canvas import polygon, round_rect, shade

UP, DOWN, LEFT, RIGHT = 'Up', 'Dn', 'Lf', 'Rt'


def face(canvas, tone, x, y, width, height, radius=2.0):
    """A raised button with a one-pixel edge."""
    canvas.fill(round_rect(x, y, width, height, radius), tone.edge)
    canvas.fill(
        round_rect(x + 1, y + 1, width - 2, height - 2, max(0, radius - 1)),
        shade((y + 1, tone.top), (y + height - 1, tone.bottom)),
    )


def facing(shape, direction, height):
    """Turns a shape that points up, in a picture of that height. Light still comes from above."""
    turn = {
        UP: lambda x, y: (x, y),
        DOWN: lambda x, y: (x, height - y),
        LEFT: lambda x, y: (y, x),
        RIGHT: lambda x, y: (height - y, x),
    }[direction]
    return [[turn(x, y) for x, y in outline] for outline in shape]


def size_facing(direction, width, height):
    return (width, height) if direction in (UP, DOWN) else (height, width)


def triangle(x, y, width, height):
    """Points up."""
    return polygon((x + width / 2, y), (x + width, y + height), (x, y + height))


def arrow_in(canvas, direction, cx, cy, size, color):
    """A triangle around a middle, `size` high and nearly twice as wide."""
    half, depth = size - 0.5, size / 2
    points = {
        UP: [(0, -depth), (half, depth), (-half, depth)],
        DOWN: [(0, depth), (half, -depth), (-half, -depth)],
        LEFT: [(-depth, 0), (depth, half), (depth, -half)],
        RIGHT: [(depth, 0), (-depth, half), (-depth, -half)],
    }[direction]
    canvas.fill([[(cx + x, cy + y) for x, y in points]], color)
