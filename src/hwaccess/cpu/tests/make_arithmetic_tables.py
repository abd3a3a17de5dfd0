#!/usr/bin/env python3
"""Writes the operands and expected results of the arithmetic tests beside this script.

All results are computed exactly, in integers, and then rounded. The tables are the same at every run.
"""
import pathlib
import random
import struct

BIAS = 1023
SMALLEST_EXPONENT = -1074  # of the last bit of a subnormal


def write_table(name, rows):
    assert len({row[:2] for row in rows}) == len(rows)
    lines = ["// First operand, second operand, sum, product. Made by make_arithmetic_tables.py."]
    lines += ["{" + ", ".join(f"0x{value:016X}" for value in row) + "}," for row in rows]
    pathlib.Path(__file__).with_name(name).write_text("\n".join(lines) + "\n")


def place(rows, fixed_rows):
    """Puts the fixed rows (by number, from 1) among the others."""
    for number in sorted(fixed_rows):
        rows.insert(number - 1, fixed_rows[number])
    return rows


# ---- Floating point: numbers are (integer, exponent of two), results are bit patterns.

def parts(pattern):
    exponent = pattern >> 52 & 0x7FF
    fraction = pattern & (1 << 52) - 1 | 1 << 52
    return (-fraction if pattern >> 63 else fraction), exponent - BIAS - 52


def rounded(number, exponent, precision, smallest_exponent):
    """To the nearest multiple of the last bit that the precision allows, ties to even."""
    shift = max(abs(number).bit_length() - precision, smallest_exponent - exponent)
    if shift <= 0:
        return number, exponent
    quotient, rest = divmod(abs(number), 1 << shift)
    half = 1 << shift - 1
    if rest > half or rest == half and quotient & 1:
        quotient += 1
    return (-quotient if number < 0 else quotient), exponent + shift


def to_pattern(number, exponent, negative):
    number, exponent = rounded(number, exponent, 53, SMALLEST_EXPONENT)
    number = abs(number)
    sign = negative << 63
    if number == 0:
        return sign
    shift = max(53 - number.bit_length(), 0)
    shift = min(shift, exponent - SMALLEST_EXPONENT)
    number, exponent = number << shift, exponent - shift
    while number >> 53:
        number, exponent = number >> 1, exponent + 1
    if number.bit_length() + exponent > 1024:
        return sign | 0x7FF << 52
    biased = exponent + BIAS + 52 if number >> 52 else 0
    return sign | biased << 52 | number & (1 << 52) - 1


def result(number, exponent, negative):
    """None when rounding to 64 bits first, as the x87 unit does, makes a difference."""
    once = to_pattern(number, exponent, negative)
    twice = to_pattern(*rounded(number, exponent, 64, -16445), negative)
    return once if once == twice else None


def floating_point_row(first, second):
    (a, a_exponent), (b, b_exponent) = parts(first), parts(second)
    lowest = min(a_exponent, b_exponent)
    total = (a << a_exponent - lowest) + (b << b_exponent - lowest)
    return (first, second, result(total, lowest, total < 0),
            result(a * b, a_exponent + b_exponent, (a < 0) != (b < 0)))


def sum_kind(row):
    return "first" if row[2] == row[0] else "second" if row[2] == row[1] else "neither"


def is_normal(pattern):
    return 0 < pattern >> 52 & 0x7FF < 0x7FF


def product_kind(row):
    magnitude = row[3] & (1 << 63) - 1
    if is_normal(magnitude):
        return "normal"
    if 0 < magnitude < 1 << 52:
        return "subnormal"
    return ("-" if row[3] >> 63 else "+") + ("infinity" if magnitude else "0")


def negated(row):
    return row[0] ^ 1 << 63, row[1] ^ 1 << 63, row[2] ^ 1 << 63, row[3]


def has_unlike_signs(row):
    return (row[0] ^ row[1]) >> 63 == 1


def draw_floating_point_row(generator, wanted_sum, wanted_product):
    while True:
        exponent = generator.randint(1, 2046)
        other = generator.randint(1, 2046)
        if wanted_sum == "neither":
            other = min(max(exponent + generator.randint(-53, 53), 1), 2046)
        row = floating_point_row(*(generator.getrandbits(1) << 63 | field << 52 | generator.getrandbits(52)
                                   for field in (exponent, other)))
        if None in row or not is_normal(row[2]):
            continue
        if (sum_kind(row), product_kind(row)) == (wanted_sum, wanted_product):
            return row


def make_floating_point_rows(generator):
    fixed = {
        1: (0x4B600383F5C3B1A2, 0xFCFC763908F73ECF),
        2: (0x0D87E157B31338C0, 0x06E6BF241674C96D),
        11: (0x0532E712520D8D49, 0xBA7DBAFF06E21386),
        16: (0x4657EA0C3F4EA4FE, 0x493230263EB451CC),
        22: (0x8FFBAD764E56D741, 0x1B2197330EF0EFD7),
        999: (0x10E2858F1C33D20C, 0x4DC39A49E8340188),
    }
    fixed = {number: floating_point_row(*operands) for number, operands in fixed.items()}
    sums = ["first"] * 463 + ["second"] * 476 + ["neither"] * 60
    products = (["normal"] * 739 + ["subnormal"] * 11 + ["+0"] * 59 + ["-0"] * 49 + ["+infinity"] * 78 +
                ["-infinity"] * 63)
    for row in fixed.values():
        sums.remove(sum_kind(row))
        products.remove(product_kind(row))

    negative_first, negative_second = 504, 521
    while True:
        generator.shuffle(sums)
        generator.shuffle(products)
        rows = [draw_floating_point_row(generator, *kinds) for kinds in zip(sums, products)]
        exponents = {value >> 52 & 0x7FF for row in rows for value in row[:2]}
        unlike = sum(map(has_unlike_signs, [*rows, *fixed.values()]))
        if {1, 2046} <= exponents and (negative_first + negative_second - unlike) % 2 == 0:
            break

    # Changing both signs of a row changes neither kind of its results.
    wanted = {True: (unlike + negative_first - negative_second) // 2,
              False: (negative_first + negative_second - unlike) // 2}
    for row in fixed.values():
        wanted[has_unlike_signs(row)] -= row[0] >> 63
    for kind, count in wanted.items():
        members = [index for index, row in enumerate(rows) if has_unlike_signs(row) == kind]
        negative = set(generator.sample(members, count))
        for index in members:
            if rows[index][0] >> 63 != (index in negative):
                rows[index] = negated(rows[index])
    return place(rows, fixed)


# ---- Integers

def integer_row(first, second):
    return first, second, (first + second) % 2**64, first * second % 2**64


def make_integer_rows(generator):
    fixed = {
        1: (0xCBEA3DB35FE1DC66, 0x7715B67F3CADF193),
        2: (0x2EF5950EF362035C, 0x5CD4694601F53E74),
        3: (0xC799D447BB63F46A, 0xEE6697E205139945),
        1000: (0x8573F5F0722D6F36, 0x1F051F17BC991D65),
    }
    smallest, largest = 0x001A9AFC090214A5, 0xFF8B282A863A61F3
    tiny, low, high = (smallest, 2**56 - 1), (2**56, 2**63 - 1), (2**63, largest)
    # The ranges of both operands, and whether the sum exceeds 64 bits.
    kinds = ([(high, high, True)] * 263 + [((largest, largest), high, True)] +
             [(high, low, True)] * 128 + [(high, low, False)] * 112 +
             [(low, high, True)] * 138 + [(low, high, False)] * 120 +
             [(low, low, False)] * 226 + [(tiny, low, False)] * 7 + [((smallest, smallest), low, False)])
    generator.shuffle(kinds)
    rows = []
    for first_range, second_range, wraps in kinds:
        while True:
            first, second = generator.randint(*first_range), generator.randint(*second_range)
            if (first + second >= 2**64) == wraps:
                break
        rows.append(integer_row(first, second))
    assert all(row[2] and row[3] and row[0] * row[1] >= 2**64 for row in rows)
    return place(rows, {number: integer_row(*operands) for number, operands in fixed.items()})


def as_double(pattern):
    return struct.unpack("<d", struct.pack("<Q", pattern))[0]


floating_point_rows = make_floating_point_rows(random.Random(1))
for first, second, total, product in floating_point_rows:
    assert as_double(first) + as_double(second) == as_double(total)
    assert as_double(first) * as_double(second) == as_double(product)
write_table("FloatingPointSumAndProducts.inc", floating_point_rows)
write_table("Integer64SumAndProducts.inc", make_integer_rows(random.Random(1)))
