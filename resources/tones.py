"""The colours that all pictures share, by the state that a control is in."""
from dataclasses import dataclass

from canvas import mix

WHITE = (255, 255, 255)
BLUE = (34, 112, 214)
SLATE = (62, 71, 85)


@dataclass(frozen=True)
class Tone:
    ink: tuple  # signs and outlines of things
    accent: tuple  # what is worked on, in blue
    top: tuple  # a raised face, from its upper edge
    bottom: tuple  # to its lower one
    edge: tuple  # the line around the face

    @property
    def soft(self):  # parts that stay in the background
        return mix(self.ink, WHITE, 0.55)[:3]


# By the letter that ends the resource type: "PICn", "PICp", "PICr" and "PICi".
TONES = {
    'n': Tone(SLATE, BLUE, (254, 254, 255), (227, 230, 235), (137, 146, 159)),
    'p': Tone((18, 56, 110), (14, 82, 176), (177, 208, 244), (205, 226, 250), (41, 95, 163)),
    'r': Tone((22, 74, 145), (20, 122, 250), (247, 251, 255), (205, 228, 252), (74, 137, 209)),
    'i': Tone((164, 170, 179), (160, 190, 228), (247, 248, 249), (238, 240, 242), (192, 197, 204)),
}
