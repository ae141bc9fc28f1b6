/*
 * Stores which summaries are wanted under one key, and reads the choice back as one of three
 * modes.
 */
import { storedText } from '#base/stored.ts';

/** The summaries that the service writes for a recording. */
export type SummaryExecutionMode = 'auto' | 'primary_only' | 'minutes_only';

const stored = storedText('vorlane.summary-execution-mode');

export function getSummaryExecutionMode(): SummaryExecutionMode {
  const mode = stored.read();
  // Any other stored value, or none, counts as 'auto'.
  return mode === 'primary_only' || mode === 'minutes_only' ? mode : 'auto';
}

export const setSummaryExecutionMode = (mode: SummaryExecutionMode): void => stored.write(mode);
