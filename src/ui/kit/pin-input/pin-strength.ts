/**
 * Finds out whether a passcode is easy to guess. This is only advice: people may use a weak passcode.
 */
const COMMON_CODES = new Set(
  (
    '123456 123123 111111 121212 123321 666666 000000 654321 696969 112233 159753 292513 131313 123654 222222 789456 ' +
    '999999 101010 777777 007007 555555 987654 888888 456789 333333 246810 159357 232323 252525 147258 147852'
  ).split(' '),
);

const DAYS_OF_MONTH = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];

export function isStrong(code: string): boolean {
  return !(COMMON_CODES.has(code) || repeatsDigits(code) || hasRun(code) || isDate(code));
}

/**
 * Each pair of equal digits makes the code worth one digit less. A code is weak if it is worth less than three digits.
 */
function repeatsDigits(code: string): boolean {
  let worth = code.length;
  for (let i = 0; i < code.length; i += 1) {
    for (let j = i + 1; j < code.length; j += 1) if (code[i] === code[j]) worth -= 1;
  }
  return worth < 3;
}

/**
 * Finds three neighbours with the same step between them, such as 2 4 6 or 9 8 7. The digit in the middle may be
 * repeated, as in 1 2 2 3.
 */
function hasRun(code: string): boolean {
  const steps = Array.from(code.slice(1), (digit, i) => Number(digit) - Number(code[i]));
  return steps.some((step, i) => {
    const next = steps.slice(i + 1).find((later) => later === step || later !== 0);
    return next === step;
  });
}

/** Recognises birthdays: day, month, year or month, day, year. The year has two digits. */
function isDate(code: string): boolean {
  if (code.length !== 6) return false;
  const [first = 0, second = 0, year = 0] = [0, 2, 4].map((at) => Number(code.slice(at, at + 2)));
  return isDay(first, second, year) || isDay(second, first, year);
}

function isDay(day: number, month: number, year: number): boolean {
  if (month === 2 && day === 29) return year % 4 === 0;
  return day >= 1 && day <= (DAYS_OF_MONTH[month - 1] ?? 0);
}
