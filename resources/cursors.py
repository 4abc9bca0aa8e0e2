"""The mouse cursors: 32 x 32 pixels that are black, white, the screen, or the screen inverted.

In the drawings '#' is black, 'o' white and '*' inverts. CURSORS holds number: (cursor, hot spot).
"""
import math
import struct

from canvas import Canvas, closed, moved, oval, polygon, rect, round_rect, stroke

BLACK, WHITE = (0, 0, 0), (255, 255, 255)
SIZE = 32

ARROW = '''
#
##
#o#
#oo#
#ooo#
#oooo#
#ooooo#
#oooooo#
#ooooooo#
#oooooooo#
#ooooooooo#
#oooooo#####
#ooo#oo#
#oo##oo#
#o#  #oo#
##   #oo#
#     #oo#
      #oo#
       ##
'''
SMALL_ARROW = '''
#
##
#o#
#oo#
#ooo#
#oooo#
#ooooo#
#oooooo#
#ooo####
#o#oo#
## #oo#
    ##
'''
GRID = '''
#########
#ooo#ooo#
#ooo#ooo#
#ooo#ooo#
#########
#ooo#ooo#
#ooo#ooo#
#ooo#ooo#
#########
'''
DASHED = '''
## ### ##
#       #

#       #
#       #
#       #

#       #
## ### ##
'''
DOT = '''
#######
#ooooo#
#o###o#
#o###o#
#o###o#
#ooooo#
#######
'''
RULER = '''
###########
#o#o#o#o#o#
#o#ooo#ooo#
#ooooooooo#
###########
'''
COPY = '''
#########
#ooooooo#
#ooo#ooo#
#ooo#ooo#
#o#####o#
#ooo#ooo#
#ooo#ooo#
#ooooooo#
#########
'''
MENU = '''
##########
#oooooooo#
#o######o#
#oooooooo#
#o######o#
#oooooooo#
#o######o#
#oooooooo#
##########
'''
MOVE = '''
     #
    ###
     #
  #  #  #
 #########
  #  #  #
     #
    ###
     #
'''
TARGET = '''
   ###
  # # #
 #  #  #
 #######
 #  #  #
  # # #
   ###
'''

LYING_BEAM = '''
#               #
#               #
#               #
 ###############
#               #
#               #
#               #
'''

# What stands in a small frame beside an arrow or a cross-hair.
SIGNS = {
    'plus': '  #  |  #  |#####|  #  |  #  ',
    'minus': '     |     |#####|     |     ',
    'times': '#   #| # # |  #  | # # |#   #',
    'check': '    #|   ##|# ## |###  | #   ',
    'question': ' ### |   # |  #  |     |  #  ',
    'warning': '  #  |  #  |  #  |     |  #  ',
    'dot': '     | ### | ### | ### |     ',
    'ring': ' ### |#   #|#   #|#   #| ### ',
    'square': '#####|#   #|#   #|#   #|#####',
    'up': '  #  | ### |#####|  #  |  #  ',
    'down': '  #  |  #  |#####| ### |  #  ',
    'left': '  #  | ##  |#####| ##  |  #  ',
    'right': '  #  |  ## |#####|  ## |  #  ',
    'text': '#####|  #  |  #  |  #  |  #  ',
    'lock': ' ### | # # |#####|#####|#####',
    'time': '#####| ### |  #  | ### |#####',
}


def framed(sign):
    rows = ['#o' + row.replace(' ', 'o') + 'o#' for row in SIGNS[sign].split('|')]
    edge, space = '#' * 9, '#ooooooo#'
    return '\n'.join([edge, space, *rows, space, edge])


class Cursor:
    def __init__(self):
        self.pixels = {}

    def put(self, art, x, y, recolor=None):
        for row, line in enumerate(art.strip('\n').split('\n')):
            for column, pixel in enumerate(line):
                if pixel != ' ':
                    self.set(x + column, y + row, (recolor or {}).get(pixel, pixel))
        return self

    def set(self, x, y, pixel):
        if 0 <= x < SIZE and 0 <= y < SIZE:
            self.pixels[x, y] = pixel

    def rim(self):
        """A white line around what is drawn, so that black shows on black."""
        for x, y in [at for at, pixel in self.pixels.items() if pixel == '#']:
            for dx in (-1, 0, 1):
                for dy in (-1, 0, 1):
                    if (x + dx, y + dy) not in self.pixels:
                        self.set(x + dx, y + dy, 'o')
        return self

    def trace(self, canvas):
        """Takes over a drawing in black and white, without its soft edges."""
        for at, (red, _, _, alpha) in enumerate(canvas.pixels):
            if alpha > 0.5:
                self.set(at % SIZE, at // SIZE, 'o' if red > 127 * alpha else '#')
        return self

    def cross(self, x, y, reach, gap):
        for i in range(-reach, reach + 1):
            if abs(i) > gap:
                self.set(x + i, y, '*')
                self.set(x, y + i, '*')
        return self

    def file(self, spot):
        """A cursor file with one picture of one bit: the colours, then the mask of what stays."""

        def plane(bits):
            return b''.join(
                struct.pack(
                    '>I',
                    sum(
                        1 << (SIZE - 1 - x)
                        for x in range(SIZE)
                        if self.pixels.get((x, y), ' ') in bits
                    ),
                )
                for y in reversed(range(SIZE))
            )

        picture = struct.pack('<IiiHHIIiiII', 40, SIZE, 2 * SIZE, 1, 1, 0, 0, 0, 0, 0, 0)
        picture += struct.pack('<II', 0x000000, 0xFFFFFF) + plane('o*') + plane(' *')
        return (
            struct.pack('<HHHBBBBHHII', 0, 2, 1, SIZE, SIZE, 2, 0, *spot, len(picture), 22)
            + picture
        )


FILLED = {'o': '#'}  # makes the arrow black


def arrow(x=0, y=0):
    return Cursor().put(ARROW, x, y)


def black_arrow(x, y):
    return Cursor().put(ARROW, x, y, FILLED).rim()


def two_arrows(x, y):
    behind = Cursor().put(SMALL_ARROW, x + 9, y + 1).rim()
    front = black_arrow(x, y)
    behind.pixels.update(front.pixels)
    return behind


def badge(cursor, art, x, y):
    cursor.pixels.update(Cursor().put(art, x, y).rim().pixels)
    return cursor


def grey_arrow(x, y):
    cursor = Cursor().put(ARROW, x, y)
    for (column, row), pixel in cursor.pixels.items():
        if pixel == 'o' and (column + row) % 2:
            cursor.pixels[column, row] = '#'
    return cursor.rim()


def cross_with_square():
    cursor = Cursor().cross(12, 8, 8, 3)
    for i in range(-3, 4):
        for at in ((12 + i, 5), (12 + i, 11), (9, 8 + i), (15, 8 + i)):
            cursor.set(*at, '*')
    cursor.set(12, 8, '*')
    return cursor


def arrow_with_hole(x, y):
    cursor = black_arrow(x, y)
    for dx, dy in ((2, 6), (3, 6), (4, 6), (2, 7), (4, 7), (2, 8), (3, 8), (4, 8)):
        cursor.set(x + dx, y + dy, 'o')
    return cursor


def drawing(paint):
    canvas = Canvas(SIZE, SIZE)
    paint(canvas)
    return Cursor().trace(canvas)


def hand(is_open):
    def paint(canvas):
        if is_open:
            fingers = [
                [(11.2, 10), (12.6, 16)],
                [(14.6, 8), (15, 16)],
                [(18, 8.6), (18, 16)],
                [(21.4, 11), (20.8, 17)],
                [(8.2, 16), (12, 20)],
            ]
        else:
            fingers = [
                [(11.6, 13), (12.2, 17)],
                [(14.8, 12), (15, 17)],
                [(18.2, 12.2), (18, 17)],
                [(21.4, 13.6), (20.8, 18)],
                [(9.8, 16.8), (12, 20)],
            ]
        palm = closed(
            'M 11.5 15.5 L 22 15.5 C 22 19.5 21 20.5 20 22.5 L 20 24 L 12.8 24 '
            'C 12.4 22.5 11 21.5 10 19.5 Z'
        )
        for finger in fingers:
            canvas.fill(stroke(finger, 4.4), BLACK)
        canvas.fill(stroke(palm[0], 2, True), BLACK)
        for finger in fingers:
            canvas.fill(stroke(finger, 2.3), WHITE)
        canvas.fill(palm, WHITE)

    return drawing(paint)


def magnifier(sign):
    def paint(canvas):
        canvas.fill(stroke([(17.5, 17.5), (23.5, 23.5)], 4.6), WHITE)
        canvas.fill(oval(12.5, 12.5, 8.6), WHITE)
        canvas.fill(stroke([(17.5, 17.5), (23.5, 23.5)], 2.8), BLACK)
        canvas.fill(oval(12.5, 12.5, 7.6), BLACK)
        canvas.fill(oval(12.5, 12.5, 6.1), WHITE)
        if sign:
            canvas.fill(rect(9, 12, 7, 1), BLACK)
        if sign == '+':
            canvas.fill(rect(12, 9, 1, 7), BLACK)
        if sign == 'area':
            canvas.fill(rect(9, 15, 7, 1) + rect(9, 12, 1, 4) + rect(15, 12, 1, 4), BLACK)

    return drawing(paint)


def eyedropper():
    """Its tip is at (5, 26)."""

    def paint(canvas):
        lean = {'angle': 45, 'about': (5.5, 26.5)}
        glass = closed(
            'M 3.6 10 L 7.4 10 L 7.4 21 L 6.2 24 L 6.2 26.6 L 4.8 26.6 L 4.8 24 L 3.6 21 Z'
        )
        canvas.fill(stroke(moved(glass, **lean)[0], 2, True), BLACK)
        canvas.fill(moved(glass, **lean), WHITE)
        canvas.fill(moved(round_rect(1, 7.6, 9, 3, 1), **lean), BLACK)
        canvas.fill(moved(round_rect(3, 0.5, 5, 8.5, 2.5), **lean), BLACK)

    return drawing(paint).rim()


def rotation(octant):
    """An arc that bends around a middle which lies opposite the octant; 0 is right, 2 below."""

    def paint(canvas):
        angle, radius, half = octant * 45, 11, 42
        direction = math.radians(angle)
        cx, cy = 15.5 - (radius - 1.5) * math.cos(direction), 15.5 - (radius - 1.5) * math.sin(
            direction
        )

        def on_arc(degrees, distance=radius):
            turn = math.radians(angle + degrees)
            return cx + distance * math.cos(turn), cy + distance * math.sin(turn)

        canvas.fill(
            stroke([on_arc(i) for i in range(-half, half + 1, 6)], 2.1, is_round=False), BLACK
        )
        for way in (-1, 1):
            canvas.fill(
                [
                    [
                        on_arc(way * half, radius - 4.4),
                        on_arc(way * half, radius + 4.4),
                        on_arc(way * (half + 28)),
                    ]
                ],
                BLACK,
            )

    return drawing(paint).rim()


def splitter(is_upright):
    """Moves an upright bar sideways, or a lying one up and down."""

    def paint(canvas):
        shapes = rect(14, 7, 1, 18) + rect(17, 7, 1, 18)
        shapes += rect(9, 15, 5, 2) + polygon((4.5, 16), (9, 11.5), (9, 20.5))
        shapes += rect(18, 15, 5, 2) + polygon((27.5, 16), (23, 20.5), (23, 11.5))
        canvas.fill(
            shapes if is_upright else [[(y, x) for x, y in outline] for outline in shapes], BLACK
        )

    return drawing(paint).rim()


def one_way(direction):
    """A bar that can be moved to one side only; 0 is right, 1 below."""

    def paint(canvas):
        shapes = rect(14, 7, 1, 18) + rect(17, 7, 1, 18)
        shapes += rect(18, 15, 5, 2) + polygon((27.5, 16), (23, 20.5), (23, 11.5))
        canvas.fill(moved(shapes, angle=90 * direction, about=(16, 16)), BLACK)

    return drawing(paint).rim()


def both_splitters():
    cursor = splitter(True)
    cursor.pixels.update(
        {at: pixel for at, pixel in splitter(False).pixels.items() if pixel == '#'}
    )
    return cursor.rim()


def pointer(direction, has_line=False):
    """A stout arrow, for rows and columns; with a line where it scrolls. 0 is right, 1 below."""

    def paint(canvas):
        shapes = rect(8, 14, 8, 4) + polygon((24, 16), (16, 23), (16, 9))
        if has_line:
            shapes = polygon((24, 16), (16, 23), (16, 9)) + oval(10, 16, 2)
        canvas.fill(moved(shapes, angle=90 * direction, about=(16, 16)), BLACK)

    return drawing(paint).rim()


def full_turn(is_clockwise):
    def paint(canvas):
        way = 1 if is_clockwise else -1

        def on_arc(degrees, distance=8.5):
            turn = math.radians(90 + way * degrees)
            return 15.5 + distance * math.cos(turn), 15.5 + distance * math.sin(turn)

        canvas.fill(stroke([on_arc(i) for i in range(20, 291, 10)], 2.1, is_round=False), BLACK)
        canvas.fill([[on_arc(290, 4.1), on_arc(290, 12.9), on_arc(325)]], BLACK)

    return drawing(paint).rim()


def pointing_hand():
    """Its finger ends at (16, 6)."""

    def paint(canvas):
        finger = closed(
            'M 14 7 L 15 6 L 16 6 L 17 7 L 17 13 L 22 14 L 23 16 L 22 20 L 21 23 L 14 23 '
            'L 10 18 L 10 16 L 12 16 L 14 18 Z'
        )
        canvas.fill(stroke(finger[0], 2, True), BLACK)
        canvas.fill(finger, WHITE)

    return drawing(paint)


def scrubber():
    """A finger that drags a number to and fro."""

    def arrows(canvas):
        canvas.fill(rect(6, 9, 5, 1) + polygon((3, 9.5), (7, 6), (7, 13)), BLACK)
        canvas.fill(rect(21, 9, 5, 1) + polygon((29, 9.5), (25, 13), (25, 6)), BLACK)

    sides = drawing(arrows).rim()
    sides.pixels.update(pointing_hand().pixels)
    return sides


CURSORS = {
    2000: (badge(arrow(), GRID, 13, 14), (0, 0)),
    2002: (two_arrows(0, 0), (0, 0)),
    2003: (grey_arrow(1, 1), (1, 1)),
    2004: (badge(arrow(), DASHED, 13, 14), (0, 0)),
    2005: (badge(black_arrow(1, 1), GRID, 14, 15), (1, 1)),
    2006: (black_arrow(1, 1), (1, 1)),
    2007: (cross_with_square(), (12, 8)),
    2008: (badge(arrow(1, 1), DOT, 14, 15), (1, 1)),
    2009: (badge(Cursor().cross(12, 11, 9, 1), RULER, 17, 17), (12, 11)),
    2010: (badge(arrow_with_hole(11, 10), RULER, 21, 24), (11, 10)),
    2011: (badge(black_arrow(11, 10), RULER, 21, 24), (11, 10)),
    2012: (badge(two_arrows(11, 10), RULER, 21, 24), (11, 10)),
    25001: (badge(arrow(), COPY, 13, 14), (0, 0)),
    25003: (Cursor().put(LYING_BEAM, 7, 12).rim(), (15, 15)),
    25005: (hand(True), (16, 16)),
    25006: (hand(False), (16, 16)),
    25007: (pointing_hand(), (15, 6)),
    25008: (magnifier('+'), (12, 12)),
    25009: (magnifier('-'), (12, 12)),
    25010: (magnifier(''), (12, 12)),
    25011: (magnifier('area'), (12, 12)),
    25021: (splitter(True), (15, 15)),
    25022: (splitter(False), (15, 15)),
    25027: (both_splitters(), (15, 15)),
    25028: (pointer(1), (15, 23)),
    25029: (pointer(0), (23, 15)),
    25030: (badge(arrow(), MOVE, 12, 14), (0, 0)),
    25031: (badge(arrow(), TARGET, 13, 14), (0, 0)),
    25046: (badge(arrow(), MENU, 13, 14), (0, 0)),
    25047: (badge(arrow(), framed('time'), 13, 14), (0, 0)),
    25048: (eyedropper(), (5, 26)),
    25049: (badge(eyedropper(), framed('plus'), 21, 21), (5, 26)),
    25050: (badge(eyedropper(), framed('minus'), 21, 21), (5, 26)),
    25064: (full_turn(True), (15, 15)),
    25065: (full_turn(False), (15, 15)),
    25066: (scrubber(), (16, 9)),
}
# Sides first: above, left, below, right; then the corners, row by row.
CURSORS.update(
    {25056 + i: (rotation(octant), (15, 15)) for i, octant in enumerate((6, 4, 2, 0, 5, 7, 3, 1))}
)
CURSORS.update({25023 + i: (one_way(i), (15, 15)) for i in range(4)})
CURSORS.update({25067 + i: (pointer(i, True), (15, 15)) for i in range(4)})
ARROW_SIGNS = (
    'minus times check question warning dot ring square up down left right text lock'.split()
)
CURSORS.update(
    {25032 + i: (badge(arrow(), framed(sign), 13, 14), (0, 0)) for i, sign in enumerate(ARROW_SIGNS)}
)
CURSORS.update(
    {
        25051 + i: (badge(Cursor().cross(12, 11, 9, 1), framed(sign), 17, 17), (12, 11))
        for i, sign in enumerate(('plus', 'minus', 'square', 'ring', 'dot'))
    }
)
