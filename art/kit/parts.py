"""Tells which parts of the kit a source uses, directly or through others: macros, functions, colours."""
import re
from functools import cache
from pathlib import Path

KIT = Path(__file__).resolve().parent
LINKS = re.compile(r'#include\s+"(.+?)"|^(?:from|import)\s+(\w+)|href="([^#"]+)"', re.M)
# Parts begin at the left margin. What has no name there, like the sun, counts for all who include the file. A brace
# after an empty line ends a namespace, not the function before it.
BEGIN = re.compile(r"^(?=\w|@|#(?:macro|declare|for|if|switch))|(?<=\n\n)(?=\})", re.M)


def texts_for(source):
    """The texts that decide how a source looks."""
    own, kit = {}, {}
    _follow(source, own, kit)
    wanted = _words("".join(own.values())) | {"main"}
    parts = [part for path in kit for part in _parts(path)]
    used = []
    while found := [part for part in parts if not part.names or part.names & wanted]:
        parts = [part for part in parts if part not in found]
        used += found
        wanted = set().union(*(part.words for part in found))
    return [*own.values(), *(part.text for part in used)]


def _follow(path, own, kit):
    """Files that are included, imported or linked: those beside the source, and those of the kit."""
    if path in own or path in kit:
        return
    text = path.read_text()
    (kit if KIT in path.parents else own)[path] = text
    for names in LINKS.findall(text):
        name = "".join(names)
        for candidate in (path.parent / name, path.parent / f"{name}.py", KIT / name, KIT / f"{name}.py"):
            if candidate.is_file():
                _follow(candidate.resolve(), own, kit)
                break
    if path.suffix == ".h" and KIT in path.parents:
        for code in (path.with_suffix(".cpp"), path.with_name("main.cpp")):
            if code.is_file():
                _follow(code, own, kit)


class Part:
    def __init__(self, text, suffix):
        self.text = " ".join(text.split())
        self.names = frozenset(_names(text, suffix))
        self.words = _words(text)


@cache
def _parts(path):
    text = path.read_text()
    if path.suffix != ".py":
        text = re.sub(r"//.*", "", text)
    return [Part(part, path.suffix) for part in BEGIN.split(LINKS.sub("", text)) if part.strip(" \n}")]


def _names(text, suffix):
    """What a part defines."""
    if suffix == ".inc":
        return re.findall(r"#(?:macro|declare)\s+(\w+)", text)
    if suffix == ".py":
        return re.findall(r"^(?:def|class)\s+(\w+)|^(\w+)\s*=", text)[0] if re.match(r"def|class|\w+\s*=", text) else []
    if kind := re.match(r"(?:struct|class|enum class)\s+(\w+)", text):
        return [kind[1]]
    head = text.split("{\n")[0]
    first = re.search(r"(\w+)\s*([({=])", head)
    if not first:
        return []
    return [first[1]] if first[2] == "(" else re.findall(r"(\w+)(?:\{|\s*=)", head)


def _words(text):
    return frozenset(re.findall(r"[A-Za-z_]\w*", text))
