#!/usr/bin/env python3
"""Runs the test program in several processes at once and sums up: run_tests.py PROGRAM [NAME]

Tests whose suite ends in "Display" use the screen, the mouse and the keyboard; they run in one process,
one after another, when all others have ended, as a window of those would take the keys away. Where a test
takes its process with it, another runs the rest."""
import os
import re
import struct
import subprocess
import sys
import tempfile
import threading
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

WINE = Path(__file__).resolve().parent / "wine.sh"
TIME_LIMIT = 900  # seconds for one test; the longest takes twenty, on a busy machine far more


def start(program, *arguments):
    return subprocess.Popen([WINE, program, *arguments], stdin=subprocess.DEVNULL, stdout=subprocess.PIPE,
                            stderr=subprocess.STDOUT, text=True, errors="replace")


def list_tests(program):
    """The full names of all tests that are not disabled."""
    suite, tests = "", []
    # Not through a pipe: what Wine has started on the way may hold its end open for ever.
    with tempfile.TemporaryFile("w+", errors="replace") as output:
        subprocess.run([WINE, program, "--gtest_list_tests"], stdin=subprocess.DEVNULL, stdout=output,
                       stderr=subprocess.STDOUT)
        output.seek(0)
        for line in output:
            name = line.split("#")[0].rstrip()
            if not line.startswith(" "):
                suite = name
            elif "DISABLED_" not in suite + name:
                tests.append(suite + name.strip())
    return tests


def run(program, tests):
    """The exit code and the output of one process for these tests."""
    lines = []
    with tempfile.NamedTemporaryFile("w", suffix=".flags") as flags:
        print("--gtest_filter=" + ":".join(tests), "--gtest_print_time=0", sep="\n", file=flags, flush=True)
        process = start(program, f"--gtest_flagfile={flags.name}")

        def read():
            timer = None
            for line in process.stdout:
                lines.append(line)
                if line.startswith("[ RUN "):
                    if timer:
                        timer.cancel()
                    timer = threading.Timer(TIME_LIMIT, process.kill)
                    timer.daemon = True
                    timer.start()
            if timer:
                timer.cancel()

        reader = threading.Thread(target=read, daemon=True)
        reader.start()
        code = process.wait()
        reader.join(5)  # a program that a test left running may hold the output open for longer
    return code, "".join(lines)


def name_functions(trace, folder):
    """Wine's traces know only the places in programs that were built here; their symbols lie beside them."""
    for module in set(re.findall(r" in (\w+) \(\+0x", trace)):
        symbols = folder / f"{module}.debug"
        if not symbols.exists():
            continue
        with symbols.open("rb") as file:
            header = file.read(4096)
        base = struct.unpack_from("<Q", header, struct.unpack_from("<I", header, 0x3C)[0] + 48)[0]
        place = re.compile(rf" in {module} \(\+0x(\w+)\).*")
        addresses = [hex(base + int(offset, 16)) for offset in place.findall(trace)]
        names = iter(subprocess.run(["x86_64-w64-mingw32-addr2line", "-Cfpse", symbols, *addresses],
                                    capture_output=True, text=True).stdout.splitlines())
        trace = place.sub(lambda match: " " + next(names, match[0]), trace)
    return trace


def shorten(text, folder):
    """Of a crash trace only what tells where it happened."""
    text = name_functions(text, folder)
    text = re.sub(r"(_Test::TestBody.*\n)(?: +\d+ 0x.*\n)+", r"\1", text)
    text = re.sub(r"^Register dump:\n.*?^(?=Backtrace:)", "", text, flags=re.M | re.S)
    return re.sub(r"^Modules:\n.*?(^    Host version:[^\n]*\n|\Z)", "", text, flags=re.M | re.S).strip()


def run_all(program, tests):
    """How many passed, and the names of those that failed, each with its output."""
    passed, failures, folder = 0, [], Path(program).parent
    while tests:
        code, output = run(program, tests)
        pieces = re.split(r"^(?=\[ RUN      \] )", output, flags=re.M)
        ended_well = code == 0
        for piece in pieces[1:]:
            name = piece.split()[3]
            result = re.search(r"^\[\s+(OK|FAILED|SKIPPED)\s+\] " + re.escape(name), piece, re.M)
            if result and result[1] != "FAILED":
                passed += result[1] == "OK"
                continue
            ended_well = True
            text = shorten(piece[:result.end()] if result else piece, folder)
            if not result:
                text += f"\n{name} did not end (exit code {code})"
            failures.append((name, text))
        if not ended_well:
            failures.append((f"the test program, which ended with exit code {code}",
                             shorten(output[-3000:], folder)))
        if len(pieces) == 1:
            if ended_well:
                failures.append((f"{len(tests)} tests that did not run", output[-1000:]))
            break
        done = {piece.split()[3] for piece in pieces[1:]}
        tests = [test for test in tests if test not in done]
    return passed, failures


def main(program, name=""):
    tests = [test for test in list_tests(program) if name in test]
    if not tests:
        print(f"no test has a name with {name}" if name else "the test program lists no tests")
        return 1
    screen = [test for test in tests if test.split(".")[0].endswith("Display")]
    others = [test for test in tests if test not in screen]
    processes = os.cpu_count() or 1
    groups = [others[first::processes] for first in range(processes)]
    results = []
    if others:
        print(f"Tests side by side: {len(others)} ...", flush=True)
        with ThreadPoolExecutor(processes) as pool:
            results += pool.map(lambda group: run_all(program, group), groups)
    if screen:
        print(f"Tests with mouse and keyboard: {len(screen)} ...", flush=True)
        results.append(run_all(program, screen))
    failures = [failure for _, failed in results for failure in failed]
    for _, text in failures:
        print(text, end="\n\n")
    print(f"{sum(passed for passed, _ in results)} passed, {len(failures)} failed")
    for name, _ in failures:
        print(f"  {name}")
    return int(bool(failures))


sys.exit(main(*sys.argv[1:]))
