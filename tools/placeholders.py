#!/usr/bin/env python3
"""Writes the files that content/Placeholders.txt lists and content/ lacks.

  placeholders.py CONTENT OUT
"""
import itertools
import json
import re
import sys
from pathlib import Path


def expand(name):
    """a_{1-3,x} stands for a_1, a_2, a_3 and a_x."""
    choices = []
    for k, piece in enumerate(re.split(r'[{}]', name)):
        options = []
        for option in piece.split(',') if k % 2 else [piece]:
            ends = re.fullmatch(r'(\d+)-(\d+)', option) if k % 2 else None
            options += (str(n).zfill(len(ends[1])) for n in range(int(ends[1]), int(ends[2]) + 1)) if ends else [option]
        choices.append(options)
    return [''.join(choice) for choice in itertools.product(*choices)]


def main(content, out):
    source = content / 'Placeholders.txt'
    listed = out / 'placeholders.list'  # what the last run wrote
    for old in listed.read_text().splitlines() if listed.exists() else []:
        (out / old).unlink(missing_ok=True)
    suffix = text = folder = None
    written = []
    for number, line in enumerate(source.read_text().splitlines(), 1):
        if line.startswith('#') or not line.strip():
            continue
        if group := re.fullmatch(r'(\.[\w.]+) = (.*)', line):
            suffix, text, folder = group[1], group[2], None
            json.loads(text)
            continue
        if head := re.match(r'([\w/]+):', line):
            folder, line = head[1], line[head.end():]
        if not suffix or not folder or line.count('{') != line.count('}'):
            sys.exit(f'{source}:{number}: expected ".json = ...", or "Folder: names"')
        for name in itertools.chain.from_iterable(map(expand, line.split())):
            file = Path(folder) / (name + suffix)
            if (content / file).exists():
                continue
            (out / file).parent.mkdir(parents=True, exist_ok=True)
            (out / file).write_text(text + '\n')
            written.append(str(file))
    out.mkdir(parents=True, exist_ok=True)
    listed.write_text('\n'.join(written))


main(Path(sys.argv[1]), Path(sys.argv[2]))
