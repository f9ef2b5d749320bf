"""Outlines that several drawings share, as SVG."""
from math import cos, pi, sin


def circle(x, y, r):
    return f'<circle cx="{x}" cy="{y}" r="{r}"/>'


def ellipse(x, y, rx, ry):
    return f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}"/>'


def box(x, y, width, height, r=0):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{r}"/>'


def line(path, width, end="round"):
    """A stroke as a solid part."""
    return f'<path d="{path}" fill="none" stroke="#000" stroke-width="{width}" stroke-linecap="{end}" stroke-linejoin="round"/>'


def polygon(points):
    return "M" + "L".join(f"{x:.2f} {y:.2f}" for x, y in points) + "z"


def star(x, y, outer, inner, points=5):
    """One point up."""
    corners = []
    for i in range(points * 2):
        r, a = (inner if i % 2 else outer), pi * i / points
        corners.append((x + r * sin(a), y - r * cos(a)))
    return polygon(corners)


def group(*shapes):
    return "<g>" + "".join(s if s.startswith("<") else f'<path d="{s}"/>' for s in shapes) + "</g>"


def mirrored(shape, x=64):
    """The shape together with its mirror image across the vertical at x."""
    element = shape if shape.startswith("<") else f'<path d="{shape}"/>'
    return f'<g>{element}<g transform="matrix(-1 0 0 1 {2 * x} 0)">{element}</g></g>'


def fade(name, *stops):
    """A gradient from top to bottom, to paint with as url(#name); a stop is "place colour opacity"."""
    inner = "".join('<stop offset="{}" stop-color="{}" stop-opacity="{}"/>'.format(*stop.split()) for stop in stops)
    return f'<linearGradient id="{name}" x2="0" y2="1">{inner}</linearGradient>'
