#!/usr/bin/env python3
"""Runs the test program in several processes at once and sums up: run_tests.py PROGRAM [NAME]

Tests whose suite ends in "Display" use the screen, the mouse and the keyboard; they run in one process,
one after another, beside the others."""
import os
import re
import subprocess
import sys
import threading
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

WINE = Path(__file__).resolve().parent / "wine.sh"
TIME_LIMIT = 1200


def run(program, pattern, shard=0, shards=1):
    lines = []
    environment = dict(os.environ, GTEST_TOTAL_SHARDS=str(shards), GTEST_SHARD_INDEX=str(shard))
    process = subprocess.Popen([WINE, program, f"--gtest_filter={pattern}", "--gtest_print_time=0"],
                               env=environment, stdin=subprocess.DEVNULL, stdout=subprocess.PIPE,
                               stderr=subprocess.STDOUT, text=True, errors="replace")
    timer = threading.Timer(TIME_LIMIT, process.kill)
    timer.start()
    # Not until the output ends: a program that the test left running may hold it open.
    reader = threading.Thread(target=lines.extend, args=[process.stdout], daemon=True)
    reader.start()
    process.wait()
    if timer.finished.is_set():
        lines.append(f"\nstopped after {TIME_LIMIT} seconds")
    timer.cancel()
    reader.join(5)
    return process.returncode, "".join(lines)


def failures(code, output):
    """The output of the failed tests; a test that never ended took the whole process with it."""
    started = re.findall(r"^\[ RUN      \] (\S+)", output, re.M)
    ended = re.findall(r"^\[\s+(OK|FAILED|SKIPPED)\s+\] (\S+?),?(?: .*)?$", output, re.M)
    done = {name for _, name in ended}
    failed = {name for result, name in ended if result == "FAILED"}
    passed = {name for result, name in ended if result == "OK"}
    died = [name for name in started if name not in done]
    texts = []
    for name in sorted(failed) + died:
        at = output.index(f"[ RUN      ] {name}")
        end = re.search(r"^\[\s+FAILED\s+\] ", output[at:], re.M)
        texts.append(output[at:at + end.end() if end else len(output)].strip())
        if name in died:
            texts.append(f"{name} did not end (exit code {code})")
    if code and not failed and not died:
        texts.append(output[-3000:] + f"\nexit code {code}")
    return len(passed), len(failed) + len(died) or bool(texts), texts


def main(program, name=""):
    quiet = f"*{name}*-*Display.*" if name else "-*Display.*"
    screen = f"*{name}*Display.*:*Display.*{name}*" if name else "*Display.*"
    shards = os.cpu_count() or 1
    with ThreadPoolExecutor(shards + 1) as pool:
        runs = [pool.submit(run, program, quiet, shard, shards) for shard in range(shards)]
        runs.append(pool.submit(run, program, screen))
        results = [failures(*task.result()) for task in runs]
    for _, _, texts in results:
        print(*texts, sep="\n", end="\n" if texts else "")
    passed = sum(result[0] for result in results)
    failed = sum(int(result[1]) for result in results)
    if not passed and not failed:
        print(f"no test has a name with {name}")
        return 1
    print(f"{passed} passed, {failed} failed")
    return int(failed > 0)


sys.exit(main(*sys.argv[1:]))
