import { momentsApi } from './api.ts';
import { titleFromSummary } from './madeTitles.ts';
import { isPlaceholderTitle } from './momentTitle.ts';

/**
 * Returns the title that another user has given the moment, or undefined. `ownTitles` contains the titles that this user
 * has seen or entered.
 */
export async function titleOfOthers(
  momentId: number,
  ownTitles: readonly string[],
): Promise<string | undefined> {
  const { moment, summary_document } = await momentsApi.getMoment(momentId, ['document']);
  const { title } = moment;
  // A moment gets the title of its summary, or its first sentence, automatically. Another user has not chosen these.
  const generatedTitles = [summary_document?.title.trim(), titleFromSummary(moment.summary ?? '')];
  const isChosen = !generatedTitles.includes(title) && !isPlaceholderTitle(title);
  return isChosen && !ownTitles.includes(title) ? title : undefined;
}
