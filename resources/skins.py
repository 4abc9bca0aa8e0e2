"""The pieces that the framework's own controls are put together from.

SKINS holds (name, states, painter); a painter makes the picture of one state. PIECES are plain
pictures without states. Long controls are drawn whole and cut, so that their pieces meet.
"""
from canvas import Canvas, curve, mix, moved, oval, polygon, rect, round_rect, shade, stroke
from faces import DOWN, LEFT, RIGHT, UP, arrow_in, face, facing, size_facing
from signs import flyouts, popup_arrows, signs, zoom_panel
from tones import TONES, WHITE


# ---- Sliders ------------------------------------------------------------------------------------


def pointer(width, height, slope, grip):
    """A thumb that points up: a shield whose tip marks the value."""

    def shield(inset):
        middle, tip, side = width / 2, inset * 1.4, slope + inset * 0.4
        left, right, bottom = inset, width - inset, height - inset
        soft = 1.2 - inset * 0.7
        return polygon(
            (middle - 0.4, tip),
            (middle + 0.4, tip),
            (right, side),
            (right, bottom - soft),
            (right - soft, bottom),
            (left + soft, bottom),
            (left, bottom - soft),
            (left, side),
        )

    def at(direction):
        def draw(tone):
            canvas = Canvas(*size_facing(direction, width, height))
            canvas.fill(facing(shield(0), direction, height), tone.edge)
            canvas.fill(
                facing(shield(1), direction, height),
                shade((0, tone.top), (canvas.height, tone.bottom)),
            )
            for y in grip:
                line = rect(width / 2 - 1.5, y, 3, 1)
                canvas.fill(facing(line, direction, height), tone.edge, 0.8)
            return canvas

        return draw

    return at


def block(direction):
    """With a window that shows the colour at its value."""

    def draw(tone):
        canvas = Canvas(*size_facing(direction, 9, 16))
        face(canvas, tone, 0, 0, canvas.width, canvas.height, 1.5)
        canvas.fill(facing(rect(2, 1, 5, 12), direction, 16), tone.edge, 0.75)
        canvas.fill(facing(rect(3, 2, 3, 10), direction, 16), mix(tone.bottom, tone.edge, 0.25))
        return canvas

    return draw


def sliders():
    looks = [
        ('Slider{}ButtonLg', pointer(9, 16, 4.5, (8, 10, 12))),
        ('Slider{}ButtonSm', pointer(7, 11, 3.5, (6, 8))),
        ('Slider2{}Button', block),
        ('Slider3{}Button', pointer(13, 12, 6, (8,))),
    ]
    return [
        (name.format(direction), 'npri', look(direction))
        for name, look in looks
        for direction in (DOWN, LEFT, RIGHT, UP)
    ]


def grooves():
    """The ends and the middle of a hollow line, lying and upright."""
    pieces = {}
    tone = TONES['n']
    for name, thickness, cap, radius in (
        ('Slider', 4, 2, 1.6),
        ('Slider2', 4, 1, 0.6),
        ('Slider3', 6, 3, 3),
    ):
        length = 2 * cap + 1
        for is_upright, ends in (
            (False, ('Left', 'HMid', 'Right')),
            (True, ('Top', 'VMid', 'Bottom')),
        ):
            width, height = (thickness, length) if is_upright else (length, thickness)
            whole = Canvas(width, height)
            whole.fill(round_rect(0, 0, width, height, radius), tone.edge)
            whole.fill(round_rect(1, 1, width - 2, height - 2, max(0, radius - 1)), (214, 218, 224))
            for end, start, size in zip(ends, (0, cap, cap + 1), (cap, 1, cap)):
                box = (0, start, thickness, size) if is_upright else (start, 0, size, thickness)
                pieces[f'{name}Groove{end}'] = whole.crop(*box)
    return pieces


def dial():
    def draw(tone):
        canvas = Canvas(36, 36)
        canvas.fill(oval(18, 18, 17.5), tone.edge)
        canvas.fill(oval(18, 18, 16.5), shade((2, WHITE), (34, tone.bottom)))
        canvas.fill(oval(18, 18, 12.5), shade((6, mix(tone.bottom, tone.edge, 0.12)), (30, WHITE)))
        canvas.fill(oval(18, 18, 11.8), shade((6, tone.top), (30, mix(tone.top, tone.bottom, 0.6))))
        for i in range(12):
            is_long = i % 3 == 0
            tick = rect(35 - (4 if is_long else 2.6) - 0.6, 17.5, 4 if is_long else 2.6, 1)
            canvas.fill(
                moved(tick, angle=30 * i, about=(18, 18)), tone.ink, 0.85 if is_long else 0.5
            )
        return canvas

    def hub(tone):
        canvas = Canvas(3, 3)
        canvas.fill(round_rect(0, 0, 3, 3, 1), tone.ink)
        return canvas

    return [('Dial', 'ni', draw), ('DialHub', 'n', hub)]


# ---- Scroll bars --------------------------------------------------------------------------------

TRACK = ((200, 205, 213), (224, 228, 233))  # from one long side to the other


def scroll_bar(prefix, thickness, arrow, thumb, states):
    """All pieces of a bar, lying ("H") and upright ("V"). `thumb` is the body's thickness."""
    margin = (thickness - thumb) // 2
    skins = []

    def track_on(canvas, is_upright, tone):
        near, far = TRACK if tone is not TONES['i'] else ((224, 227, 231), (234, 236, 239))
        for i in range(thickness):
            color = mix(near, far, min(1, i / 4))
            canvas.fill(
                rect(i, 0, 1, canvas.height) if is_upright else rect(0, i, canvas.width, 1), color
            )

    def track(is_upright):
        def draw(tone):
            canvas = Canvas(thickness, 1) if is_upright else Canvas(1, thickness)
            track_on(canvas, is_upright, tone)
            return canvas

        return draw

    def button(direction):
        is_upright = direction in (UP, DOWN)

        def draw(tone):
            canvas = Canvas(thickness, arrow) if is_upright else Canvas(arrow, thickness)
            track_on(canvas, is_upright, tone)
            if tone in (TONES['p'], TONES['r']):
                inset = 1 if thickness > 9 else 0
                face(
                    canvas, tone, inset, inset, canvas.width - 2 * inset, canvas.height - 2 * inset
                )
            arrow_in(
                canvas,
                direction,
                canvas.width / 2,
                canvas.height / 2,
                4 if thickness > 9 else 3,
                tone.ink,
            )
            return canvas

        return draw

    def thumb_piece(is_upright, start, size):
        across = thickness if thickness > 9 else thumb

        def draw(tone):
            inset = margin if thickness > 9 else 0
            whole = Canvas(across, 7) if is_upright else Canvas(7, across)
            if is_upright:  # lit from the left, since its middle is stretched
                whole.fill(round_rect(inset, 0, thumb, 7, 2), tone.edge)
                for i in range(1, thumb - 1):
                    body = round_rect(inset + 1, 1, thumb - 2, 5, 1)
                    strip = [[(min(max(x, inset + i), inset + i + 1), y) for x, y in body[0]]]
                    whole.fill(strip, mix(tone.top, tone.bottom, (i - 1) / (thumb - 3)))
            else:
                face(whole, tone, 0, inset, 7, thumb)
            return (
                whole.crop(0, start, across, size)
                if is_upright
                else whole.crop(start, 0, size, across)
            )

        return draw

    def grip(is_upright):
        def draw(tone):
            canvas = Canvas(5, 7) if is_upright else Canvas(7, 5)
            for i in (0, 3, 6):
                canvas.fill(rect(0, i, 5, 1) if is_upright else rect(i, 0, 1, 5), tone.edge)
            return canvas

        return draw

    button_states, thumb_states, track_states, track_name = states
    for letter, is_upright, ends, buttons in (
        ('H', False, ('Left', 'Right'), ((LEFT, 'Left'), (RIGHT, 'Right'))),
        ('V', True, ('Top', 'Bottom'), ((UP, 'Up'), (DOWN, 'Down'))),
    ):
        name = prefix + letter + '_'
        skins.append((name + track_name, track_states, track(is_upright)))
        skins += [
            (name + 'Btn' + end, button_states, button(direction)) for direction, end in buttons
        ]
        skins += [
            (name + 'Thumb' + ends[0], thumb_states, thumb_piece(is_upright, 0, 3)),
            (name + 'ThumbMid', thumb_states, thumb_piece(is_upright, 3, 1)),
            (name + 'Thumb' + ends[1], thumb_states, thumb_piece(is_upright, 4, 3)),
        ]
        if thickness > 9:
            skins.append((name + 'Grip', 'n', grip(is_upright)))
    return skins


# ---- Tabs ---------------------------------------------------------------------------------------


def tabs():
    """Cards of an index: three pieces each, and masks of their shapes."""
    skins = []
    pieces = (('Left', 0, 17), ('Center', 17, 10), ('Right', 27, 28))

    def card(height):
        return curve(
            f'M 2 {height} C 5 {height} 4.5 1 9 0.5 L 28 0.5 ' f'C 35 0.5 36 {height} 43 {height}'
        )

    def drawn(is_front):
        height = 15 if is_front else 14
        whole = Canvas(55, height)
        outline = card(height + 0.5)
        inside = [(x, y + 1) for x, y in outline]
        if not is_front:
            whole.fill([outline], (50, 60, 78, 40))
        whole.fill(stroke(inside, 1, is_round=False), WHITE, 0.9 if is_front else 0.45)
        whole.fill(
            stroke(outline, 1, is_round=False), (92, 100, 112) if is_front else (120, 127, 138)
        )
        return whole

    def mask(height):
        whole = Canvas(55, height, (0, 0, 0))
        whole.fill([card(height + 0.5)], WHITE)
        return whole

    for kind, is_front in (('Front', True), ('Back', False)):
        whole, shape = drawn(is_front), mask(15 if is_front else 14)
        for piece, x, width in pieces:
            suffix = 'NoGrip' if is_front and piece == 'Left' else ''
            skins.append(
                (
                    f'Tb2{kind}{piece}{suffix}',
                    'n',
                    lambda _, w=whole, x=x, width=width: w.crop(x, 0, width, w.height),
                )
            )
            skins.append(
                (
                    f'Tb2{kind}{piece}Fill',
                    'n',
                    lambda _, w=shape, x=x, width=width: w.crop(x, 0, width, w.height),
                )
            )

    edge = curve('M 0 13.5 C 7 13.5 7 0.5 13 0.5 L 37 0.5')

    def flyout(_):
        canvas = Canvas(37, 13)
        canvas.fill(stroke([(x, y + 1) for x, y in edge], 1, is_round=False), WHITE, 0.9)
        canvas.fill(stroke(edge, 1, is_round=False), (92, 100, 112))
        return canvas

    def flyout_shape(_):
        canvas = Canvas(37, 13, (0, 0, 0))
        canvas.fill([edge + [(37, 14), (0, 14)]], WHITE)
        return canvas

    def icon_box(tone):
        canvas = Canvas(22, 22)
        canvas.fill(round_rect(0, 0, 22, 22, 2.5), tone.edge, 1 if tone is TONES['p'] else 0.55)
        canvas.fill(round_rect(1, 1, 20, 20, 1.5), shade((1, tone.top), (21, tone.bottom)))
        return canvas

    return skins + [
        ('Tb2FlyoutShape', 'n', flyout),
        ('Tb2FlyoutShapeFill', 'n', flyout_shape),
        ('IconTabBox', 'np', icon_box),
    ]


def tab_rows():
    pieces = {}
    for name, top, bottom in (
        ('Top', (246, 247, 249), (214, 218, 224)),
        ('TopFront', (250, 250, 251), (240, 241, 243)),
        ('Bottom', (228, 231, 236), (242, 243, 246)),
    ):
        row = Canvas(1, 14)
        row.fill(rect(0, 0, 1, 14), shade((0, top), (14, bottom)))
        pieces['IconTabFill' + name] = row
    return pieces


SKINS = (
    signs()
    + popup_arrows()
    + flyouts()
    + zoom_panel()
    + sliders()
    + dial()
    + tabs()
    + scroll_bar('TSB1', 15, 14, 13, ('npri', 'npr', 'ni', 'Track'))
    + scroll_bar('SB', 9, 8, 7, ('np', 'n', 'n', 'Background'))
)
PIECES = grooves() | tab_rows()
