import { momentsApi } from './api.ts';
import { isPlaceholderTitle } from './momentTitle.ts';

/** What somebody else calls a moment by now. `known` are the titles that the user has seen, or given. */
export async function titleOfOthers(
  momentId: number,
  known: readonly string[],
): Promise<string | undefined> {
  const { moment, summary_document } = await momentsApi.getMoment(momentId, ['document']);
  const { title } = moment;
  // Nobody has chosen the title of the summary, which a moment gets as soon as it is summed up.
  const isChosen = title !== summary_document?.title.trim() && !isPlaceholderTitle(title);
  return isChosen && !known.includes(title) ? title : undefined;
}
