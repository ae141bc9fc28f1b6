import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { userRecord } from '#transport/session/userStorage.ts';

interface Attempt {
  occurredAt: string;
  /** For a sign that stands for any title. */
  title?: string;
  /** By this the service knows that it is asked again. */
  key: string;
}

/** More have never been on their way at once. */
const mostKept = 5;
/** Whoever writes the same words later means another note. */
const longestKeptMs = 60 * 60 * 1000;

const isRecent = ({ occurredAt }: Attempt): boolean =>
  Date.now() - Date.parse(occurredAt) < longestKeptMs;

const stored = () =>
  userRecord('noteAttempts', (attempts) =>
    isRecord(attempts) ? (attempts as Record<string, Attempt>) : {},
  );

/**
 * The first attempt to save what a sign stands for. Every later one repeats it until there is an answer, also when the page
 * was loaded anew in between: the service makes one moment of them.
 */
export function firstAttempt(sign: string, occurredAt: string, title?: string): Attempt {
  const { read, write } = stored();
  const { [sign]: known, ...others } = read();
  const attempt = known && isRecent(known) ? known : { occurredAt, title, key: randomUuid() };
  write(Object.fromEntries([...Object.entries(others), [sign, attempt]].slice(-mostKept)));
  return attempt;
}

export function forgetAttempt(sign: string): void {
  const { read, write } = stored();
  const { [sign]: _answered, ...others } = read();
  write(others);
}
