import '#unbuilt.ts';

/** Reports a failure that nobody handles. It never throws. */
export function reportUnexpectedError(failure: unknown, level: 'error' | 'fatal' = 'error'): void {
  console.error(`[${level}]`, failure);
}
