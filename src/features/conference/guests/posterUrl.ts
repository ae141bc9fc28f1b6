import { isHttpUrl } from '#base/isHttpUrl.ts';
import { parseConferenceFrontMatter } from './frontMatter.ts';
import { documentOf, writeFrontMatter } from './writeFrontMatter.ts';

const path = ['vorlane', 'share_poster_url'];

/** Returns the address if it is a web address or a path on this site. Otherwise returns an empty string. */
function checkPosterUrl(address: unknown): string {
  if (typeof address !== 'string') return '';
  const isSitePath = /^\/(?!\/)/.test(address);
  return isSitePath || isHttpUrl(address) ? address : '';
}

/** Returns the address of the background that organizers have chosen for the poster, or an empty string. */
export const readConferencePosterUrl = (description: string): string =>
  checkPosterUrl(parseConferenceFrontMatter(description).document?.getIn(path));

/** Returns the description with another background for the poster. An empty address removes the background. */
export function writeConferencePosterUrl(description: string, address: string): string {
  const read = parseConferenceFrontMatter(description);
  if (!read.editable || (address && !checkPosterUrl(address)))
    throw new Error('Invalid conference poster metadata');
  if (!address && !read.document) return description;
  const document = documentOf(read);
  if (address) document.setIn(path, address);
  else document.deleteIn(path);
  return writeFrontMatter(description, document, read.body);
}
