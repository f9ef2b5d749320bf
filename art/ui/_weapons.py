"""Arms that appear in several pictures."""
from _shapes import box, circle, line


def sword(art, move, blade="steel", hilt="gold", grip="leather"):
    """Stands on its pommel, 120 high, in the middle of the picture."""
    art.add(f"{blade} bevel 8", "M53 92V22L64 4L75 22V92z", move)
    art.add(f"{hilt} round 5", "M38 84Q64 94 90 84Q96 90 90 96Q64 106 38 96Q32 90 38 84z", move)
    art.add(f"{grip} round 5", box(57.5, 99, 13, 14, 2), move)
    art.add(f"{hilt} puff 8", circle(64, 116, 8.5), move)


def arrow(art, move):
    """Flies up, 116 long, in the middle of the picture."""
    art.add("wood round 3", line("M64 20V110", 6, "butt"), move)
    art.add("red bevel 4", "M64 90L76 100V120L64 110L52 120V100z", move)
    art.add("steel bevel 8", "M64 4L78 30L64 25L50 30z", move)
