/**
 * Tells whether a passcode is easy to guess. It advises only: nobody is kept from using a weak one.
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

/** Every pair of equal digits makes the code worth one digit less; fewer than three are too few. */
function repeatsDigits(code: string): boolean {
  let worth = code.length;
  for (let i = 0; i < code.length; i += 1) {
    for (let j = i + 1; j < code.length; j += 1) if (code[i] === code[j]) worth -= 1;
  }
  return worth < 3;
}

/** Three neighbours with one step between them (2 4 6, 9 8 7), also when the middle one is repeated (1 2 2 3). */
function hasRun(code: string): boolean {
  const steps = Array.from(code.slice(1), (digit, i) => Number(digit) - Number(code[i]));
  return steps.some((step, i) => {
    const next = steps.slice(i + 1).find((later) => later === step || later !== 0);
    return next === step;
  });
}

/** Birthdays: day, month, year or month, day, year, the year in two digits. */
function isDate(code: string): boolean {
  if (code.length !== 6) return false;
  const [first = 0, second = 0, year = 0] = [0, 2, 4].map((at) => Number(code.slice(at, at + 2)));
  return isDay(first, second, year) || isDay(second, first, year);
}

function isDay(day: number, month: number, year: number): boolean {
  if (month === 2 && day === 29) return year % 4 === 0;
  return day >= 1 && day <= (DAYS_OF_MONTH[month - 1] ?? 0);
}
