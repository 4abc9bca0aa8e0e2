#!/usr/bin/env python3
"""Draws every picture of the library: python3 resources/draw.py

What it writes is kept in the source tree, so a build needs no Python. A file's folder is its
resource type, its name the resource name with one more extension.
"""
import pathlib
import sys

sys.dont_write_bytecode = True  # every folder here holds resources

import about  # noqa: E402
from cursors import CURSORS  # noqa: E402
from skins import PIECES, SKINS  # noqa: E402
from tones import TONES  # noqa: E402
from tools import TOOLS  # noqa: E402

ROOT = pathlib.Path(__file__).parent


def write(kind, name, data):
    path = ROOT / kind / name
    path.parent.mkdir(exist_ok=True)
    if not path.exists() or path.read_bytes() != data:  # what stays the same needs no new build
        path.write_bytes(data)


def main():
    for name, states, paint in SKINS + TOOLS:
        is_mask = name.startswith('Tb2') and name.endswith('Fill')
        for state in states:
            write('PIC' + state, name + '.png.png', paint(TONES[state]).png(is_mask))
    for name, canvas in PIECES.items():
        write('PNGf', name + '.png.png', canvas.png())
    for number, (cursor, spot) in CURSORS.items():
        write('12', f'{number}.cur', cursor.file(spot))
    write('2', '16000.bmp', about.bitmap())


if __name__ == '__main__':
    main()
