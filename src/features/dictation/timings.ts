import type { DictationFeedbackInput } from './calls.ts';

/** Times at which the steps of a dictation were reached, from `performance.now()`. */
export interface DictationTimes {
  started: number;
  firstPartial?: number;
  rawFinal?: number;
  firstRefined?: number;
  /** Undefined if the service ended the dictation by itself. */
  stopped?: number;
}

const between = (from: number, to: number | undefined): number =>
  to === undefined ? 0 : Math.max(0, Math.round(to - from));

/** Returns how long the user waited for each step. */
export function dictationMetrics(
  { started, firstPartial, rawFinal, firstRefined, stopped }: DictationTimes,
  completed: number,
): DictationFeedbackInput['metrics'] {
  const end = stopped ?? completed;
  return {
    first_partial_ms: between(started, firstPartial),
    raw_final_ms: between(end, rawFinal),
    first_refine_token_ms: between(end, firstRefined),
    e2e_ms: between(end, completed),
  };
}
