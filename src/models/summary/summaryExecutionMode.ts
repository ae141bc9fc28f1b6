import { storedText } from '#base/stored.ts';

/** Which summaries a recording gets. */
export type SummaryExecutionMode = 'auto' | 'primary_only' | 'minutes_only';

const stored = storedText('vorlane.summary-execution-mode');

export function getSummaryExecutionMode(): SummaryExecutionMode {
  const mode = stored.read();
  return mode === 'primary_only' || mode === 'minutes_only' ? mode : 'auto';
}

export const setSummaryExecutionMode = (mode: SummaryExecutionMode): void => stored.write(mode);
