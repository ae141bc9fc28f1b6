import { momentsApi } from './api.ts';
import { isPlaceholderTitle } from './momentTitle.ts';

/**
 * Returns the title that another user has given the moment, or undefined. `known` contains the titles that this user
 * has seen or entered.
 */
export async function titleOfOthers(
  momentId: number,
  known: readonly string[],
): Promise<string | undefined> {
  const { moment, summary_document } = await momentsApi.getMoment(momentId, ['document']);
  const { title } = moment;
  // A moment gets the title of its summary automatically, so this title was not chosen by another user.
  const isChosen = title !== summary_document?.title.trim() && !isPlaceholderTitle(title);
  return isChosen && !known.includes(title) ? title : undefined;
}
