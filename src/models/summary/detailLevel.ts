/*
 * Keeps the user's choice of how detailed summaries are, passes on changes from other windows, and
 * turns the choice into the schema's enum for requests.
 */
import { storedText } from '#base/stored.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';

export type SummaryDetailLevel = 'concise' | 'standard' | 'detailed';

const stored = storedText('vorlane.summary-detail-level');

/**
 * A missing or unknown stored text gives 'standard', so callers can rely on one of the three
 * levels.
 */
export function loadSummaryDetailLevel(): SummaryDetailLevel {
  const level = stored.read();
  return level === 'concise' || level === 'detailed' ? level : 'standard';
}

export const saveSummaryDetailLevel = (level: SummaryDetailLevel): void => stored.write(level);

/** Runs the listener when the user changes the level in another window. */
export const followSummaryDetailLevel = (listener: (level: SummaryDetailLevel) => void): void =>
  void stored.follow(() => listener(loadSummaryDetailLevel()));

export const summaryDetailLevelToEnum = (level: SummaryDetailLevel): DetailLevel =>
  enumValue(DetailLevel, level);
