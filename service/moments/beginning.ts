import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { titleFromSummary } from './madeTitles.ts';

/**
 * Returns the new summary of a moment, and its title. A title that was made from the former summary is replaced. A
 * title that the user has chosen stays.
 */
export const withBeginning = ({ title, summary: before }: MomentMessage, summary: string) => ({
  summary,
  title: before && title === titleFromSummary(before) ? titleFromSummary(summary) : title,
});
