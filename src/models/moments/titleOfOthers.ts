import { momentsApi } from './api.ts';
import { isPlaceholderTitle } from './momentTitle.ts';

/** What somebody else calls a moment by now. `known` are the titles that the user has seen, or given. */
export async function titleOfOthers(
  momentId: number,
  known: readonly string[],
): Promise<string | undefined> {
  const { title } = (await momentsApi.getMoment(momentId)).moment;
  return known.includes(title) || isPlaceholderTitle(title) ? undefined : title;
}
