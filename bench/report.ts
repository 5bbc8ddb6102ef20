interface Goal {
  atMost?: number;
  atLeast?: number;
  /** What the value is to be compared with, in words. */
  beside?: string;
}

/** Two digits behind the point are enough for what is small; what is large needs none. */
export const text = (value: number): string =>
  String(Number(value.toFixed(value < 1 ? 3 : value < 100 ? 1 : 0)));

/** Says what was measured. When it misses its goal, the process ends as failed. */
export function report(
  what: string,
  value: number,
  unit = '',
  { atMost = Infinity, atLeast = -Infinity, beside }: Goal = {},
): void {
  const held = value >= atLeast && value <= atMost;
  if (!held) process.exitCode = 1;
  const goals = [
    atMost < Infinity && `at most ${atMost}: ${held ? 'held' : 'MISSED'}`,
    atLeast > -Infinity && `at least ${atLeast}: ${held ? 'held' : 'MISSED'}`,
    beside,
  ].filter(Boolean);
  const line = `${what.padEnd(62)} ${text(value).padStart(7)} ${unit}`.trimEnd();
  console.log(goals.length ? `${line}  (${goals.join('; ')})` : line);
}
