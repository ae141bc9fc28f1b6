import { isHttpUrl } from '#base/isHttpUrl.ts';
import { parseConferenceFrontMatter } from './frontMatter.ts';
import { documentOf, writeFrontMatter } from './writeFrontMatter.ts';

const place = ['vorlane', 'share_poster_url'];

/** The address of a web page or a path on this site; else the empty text. */
function checkPosterUrl(address: unknown): string {
  if (typeof address !== 'string') return '';
  const isSitePath = /^\/(?!\/)/.test(address);
  return isSitePath || isHttpUrl(address) ? address : '';
}

/** The picture behind the poster of a conference; the empty text where its description names none. */
export const readConferencePosterUrl = (description: string): string =>
  checkPosterUrl(parseConferenceFrontMatter(description).document?.getIn(place));

/** The description that names another picture, or none for the empty address. */
export function writeConferencePosterUrl(description: string, address: string): string {
  const read = parseConferenceFrontMatter(description);
  if (!read.editable || (address && !checkPosterUrl(address)))
    throw new Error('Invalid conference poster metadata');
  if (!address && !read.document) return description;
  const document = documentOf(read);
  if (address) document.setIn(place, address);
  else document.deleteIn(place);
  return writeFrontMatter(description, document, read.body);
}
