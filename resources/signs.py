"""Small signs on buttons: what they do, or where they lead. See SKINS in skins.py."""
from canvas import Canvas, closed, curve, mix, oval, polygon, rect, round_rect, shade, stroke
from faces import DOWN, LEFT, RIGHT, UP, arrow_in, face, facing, size_facing, triangle
from tones import TONES, WHITE


def signs():
    def plus(tone):
        canvas = Canvas(16, 16)
        canvas.fill(round_rect(3, 7, 10, 2, 0.5) + round_rect(7, 3, 2, 10, 0.5), tone.ink)
        return canvas

    def minus(tone):
        canvas = Canvas(16, 16)
        canvas.fill(round_rect(3, 7, 10, 2, 0.5), tone.ink)
        return canvas

    def mountains(scale):
        def draw(tone):
            canvas = Canvas(18, 12)
            top = 12 - 11 * scale
            back = polygon(
                (9 + 3 * scale, 12 - 7 * scale), (9 + 9 * scale, 12), (9 - 3 * scale, 12)
            )
            front = polygon((9 - 2.5 * scale, top), (9 + 4 * scale, 12), (9 - 9 * scale, 12))
            canvas.fill(back, tone.soft)
            canvas.fill(front, tone.ink)
            return canvas

        return draw

    def up_and_down(tone):
        canvas = Canvas(9, 13)
        arrow_in(canvas, UP, 4.5, 3, 4, tone.ink)
        arrow_in(canvas, DOWN, 4.5, 10, 4, tone.ink)
        return canvas

    def folder(is_open):
        def draw(tone):
            canvas = Canvas(18, 16)
            paper = shade((3, mix(tone.accent, WHITE, 0.72)), (14, mix(tone.accent, WHITE, 0.45)))
            back = closed('M 1 3 L 2 2 L 6.5 2 L 8 4 L 15 4 L 16 5 L 16 14 L 1 14 Z')
            canvas.fill(back, tone.ink)
            canvas.fill(closed('M 2 3 L 6 3 L 7.5 5 L 15 5 L 15 13 L 2 13 Z'), paper)
            if is_open:
                canvas.fill(closed('M 4 7 L 18 7 L 15.5 14 L 1 14 Z'), tone.ink)
                canvas.fill(
                    closed('M 4.7 8 L 16.6 8 L 14.8 13 L 2.4 13 Z'), mix(tone.accent, WHITE, 0.85)
                )
            else:
                canvas.fill(rect(2, 7, 13, 1), tone.ink, 0.35)
            return canvas

        return draw

    def eye(tone):
        canvas = Canvas(18, 14)
        lids = closed('M 1 7 Q 5 1.5 9 1.5 Q 13 1.5 17 7 Q 13 12.5 9 12.5 Q 5 12.5 1 7 Z')
        canvas.fill(lids, WHITE)
        canvas.fill(stroke(lids[0], 1.3, True), tone.ink)
        canvas.fill(oval(9, 7, 3.4), tone.accent)
        canvas.fill(oval(9, 7, 1.7), tone.ink)
        canvas.fill(oval(10.2, 5.8, 0.9), WHITE)
        return canvas

    def new(tone):
        canvas = Canvas(16, 16)
        canvas.fill(closed('M 3 1 L 9.5 1 L 13 4.5 L 13 15 L 3 15 Z'), tone.ink)
        canvas.fill(
            closed('M 4 2 L 9 2 L 9 5 L 12 5 L 12 14 L 4 14 Z'),
            shade((2, WHITE), (14, mix(tone.accent, WHITE, 0.85))),
        )
        canvas.fill(closed('M 10 2.6 L 11.4 4 L 10 4 Z'), WHITE)
        return canvas

    def trash(tone):
        canvas = Canvas(16, 16)
        canvas.fill(round_rect(6, 1, 4, 2, 0.8), tone.ink)
        canvas.fill(round_rect(2, 3, 12, 2, 0.7), tone.ink)
        canvas.fill(closed('M 3 6 L 13 6 L 12.2 15 L 3.8 15 Z'), tone.ink)
        canvas.fill(
            closed('M 4.1 6 L 11.9 6 L 11.3 14 L 4.7 14 Z'),
            shade((6, WHITE), (14, mix(tone.ink, WHITE, 0.8))),
        )
        for x in (6, 8, 10):
            canvas.fill(stroke([(x, 7.5), (8 + (x - 8) * 0.85, 12.5)], 0.9), tone.ink, 0.75)
        return canvas

    def info(tone):
        canvas = Canvas(16, 16)
        canvas.fill(oval(8, 8, 7.5), mix(tone.accent, tone.ink, 0.35))
        canvas.fill(oval(8, 8, 6.7), shade((1, mix(tone.accent, WHITE, 0.2)), (15, tone.accent)))
        canvas.fill(oval(8, 4.6, 1.25), WHITE)
        canvas.fill(rect(7, 7, 2, 5) + rect(6, 7, 1, 1) + rect(6, 11, 4, 1), WHITE)
        return canvas

    def chevron(direction, width, height):
        def draw(tone):
            canvas = Canvas(width, height)
            way = 1 if direction == DOWN else -1
            for row in (-2, 2):
                cy = height / 2 + row
                canvas.fill(
                    stroke(
                        [
                            (width / 2 - 3, cy - 1.5 * way),
                            (width / 2, cy + 1.5 * way),
                            (width / 2 + 3, cy - 1.5 * way),
                        ],
                        1.5,
                    ),
                    tone.ink,
                )
            return canvas

        return draw

    def themed_chevron(direction):
        def draw(tone):
            canvas = chevron(direction, 18, 19)(tone)
            button = Canvas(18, 19)
            button.fill(oval(9, 9.5, 8.2), tone.edge)
            button.fill(oval(9, 9.5, 7.3), shade((2, tone.top), (17, tone.bottom)))
            button.put(canvas)
            return button

        return draw

    def disclose(direction):
        def draw(tone):
            canvas = Canvas(11, 11)
            arrow_in(canvas, direction, 5.5, 5.5, 5, tone.ink)
            return canvas

        return draw

    return [
        ('Plus', 'nr', plus),
        ('Minus', 'nr', minus),
        ('ZoomInMtn', 'nr', mountains(1)),
        ('ZoomOutMtn', 'nr', mountains(0.6)),
        ('UpDnPopupArrows', 'nr', up_and_down),
        ('FolderClose', 'nr', folder(False)),
        ('FolderOpen', 'nr', folder(True)),
        ('DiscloseChevronXPDown', 'nr', themed_chevron(DOWN)),
        ('DiscloseChevronXPUp', 'nr', themed_chevron(UP)),
        ('DiscloseChevronDown', 'n', chevron(DOWN, 17, 16)),
        ('DiscloseChevronUp', 'n', chevron(UP, 17, 16)),
        ('DiscloseRight', 'n', disclose(RIGHT)),
        ('DiscloseDown', 'n', disclose(DOWN)),
        ('Eye', 'nr', eye),
        ('New', 'nr', new),
        ('Trash', 'nr', trash),
        ('P_Info_Md', 'n', info),
    ]


def popup_arrows():
    def arrow(direction, width, height):
        def draw(tone):
            canvas = Canvas(*size_facing(direction, width, height))
            canvas.fill(facing(triangle(0, 0, width, height), direction, height), tone.ink)
            return canvas

        return draw

    return [
        (f'Popup{direction}Arrow{size}', 'nr', arrow(direction, width, height))
        for direction in (DOWN, LEFT, RIGHT, UP)
        for size, width, height in (('Lg', 9, 5), ('Md', 7, 4), ('Sm', 5, 3))
    ]


def flyouts():
    def menu(canvas, x, y, color):
        for row in (0, 2, 4):
            canvas.fill(rect(x, y + row, 6, 1), color)

    def flyout(direction):
        def draw(tone):
            canvas = Canvas(18, 13)
            face(canvas, tone, 0, 0, 18, 13)
            menu(canvas, 3, 4, tone.ink)
            arrow_in(canvas, direction, 13, 6.5, 3, tone.ink)
            return canvas

        return draw

    def tab_option(tone):
        canvas = Canvas(13, 11)
        if tone is not TONES['n']:
            face(canvas, tone, 0, 0, 13, 11)
        arrow_in(canvas, DOWN, 6.5, 5.5, 4, tone.ink)
        return canvas

    def icon_tab(tone):
        canvas = Canvas(14, 7)
        menu(canvas, 0, 1, tone.ink)
        arrow_in(canvas, DOWN, 10.5, 3.5, 4, tone.ink)
        return canvas

    def cycle(tone):
        canvas = Canvas(13, 13)
        canvas.fill(stroke(curve('M 2.5 7 C 2.5 1.5 10 1 10.5 6'), 1.4, is_round=False), tone.ink)
        canvas.fill(
            stroke(curve('M 10.5 6.5 C 10.5 12 3 12 2.5 7'), 1.4, is_round=False), tone.ink, 0.45
        )
        canvas.fill(polygon((7.8, 5.2), (13, 5.2), (10.4, 8.8)), tone.ink)
        return canvas

    return [
        ('ZEPFlyout', 'npr', flyout(DOWN)),
        ('FlyoutX', 'npr', flyout(RIGHT)),
        ('Tb2OptionFlyout', 'npr', tab_option),
        ('IconTabFlyout', 'ni', icon_tab),
        ('Tb2Cycle', 'n', cycle),
    ]


def zoom_panel():
    def back(tone):
        canvas = Canvas(38, 18)
        for x in (18, 37):
            canvas.fill(rect(x, 2, 1, 12), tone.edge, 0.55)
        return canvas

    def button(is_plus):
        def draw(tone):
            canvas = Canvas(15, 14)
            if tone in (TONES['r'], TONES['p']):
                face(canvas, tone, 0, 0, 15, 14)
            canvas.fill(rect(4, 6, 7, 2), tone.ink)
            if is_plus:
                canvas.fill(rect(6.5, 3.5, 2, 7), tone.ink)
            return canvas

        return draw

    return [
        ('ZoomBack', 'n', back),
        ('ZoomMinus', 'npri', button(False)),
        ('ZoomPlus', 'npri', button(True)),
    ]
