import { isRecord } from '#base/isRecord.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import { getPublicSiteOrigin } from './facts.ts';
import { schemeLinkAddress } from './schemeLink.ts';

const longestLink = 4096;
const openPaths = ['/', '/timeline', '/chat', '/profile'];

const pathsByHost: Record<string, string> = {
  record: '/',
  timeline: '/timeline',
  chat: '/chat',
  portrait: '/profile',
  profile: '/profile',
};

function sharePathForToken(token: unknown): string | undefined {
  return typeof token === 'string' && /^[\w-]{20,32}$/.test(token) ? `/share/${token}` : undefined;
}

/**
 * Returns the path if links may open it, or else undefined. Anyone can send a link, so only a few pages are allowed.
 */
function allowedAppPath(path: unknown): string | undefined {
  if (typeof path !== 'string') return undefined;
  if (openPaths.includes(path)) return path;
  return path.startsWith('/share/') ? sharePathForToken(path.slice('/share/'.length)) : undefined;
}

/**
 * Parses a URL. Refuses a user name, a fragment or a repeated parameter, because these could hide where the link really
 * leads.
 */
function parseStrictLinkUrl(text: string): URL | undefined {
  try {
    const url = new URL(text);
    const keys = [...url.searchParams.keys()];
    const plain = !url.username && !url.password && !text.includes('#');
    return plain && new Set(keys).size === keys.length ? url : undefined;
  } catch {
    return undefined;
  }
}

export function productLinkPath(text: string): string | undefined {
  const url = parseStrictLinkUrl(text);
  if (!url || !isSecureAddress(url) || url.origin !== getPublicSiteOrigin()) return undefined;
  if (url.pathname === '/app/') return allowedAppPath(url.searchParams.get('path'));
  // Ignore the query: messengers add tracking parameters to shared links.
  return url.pathname.startsWith('/share/') ? allowedAppPath(url.pathname) : undefined;
}

function schemeLinkPath({ hostname, port, pathname, searchParams }: URL): string | undefined {
  if (port !== '') return undefined;
  if (hostname !== 'share')
    return Object.hasOwn(pathsByHost, hostname) ? pathsByHost[hostname] : undefined;
  const token = searchParams.get('token') || searchParams.get('scene');
  if (token) return sharePathForToken(token);
  const link = searchParams.get('url');
  return link ? productLinkPath(link) : sharePathForToken(pathname.slice(1));
}

/** Returns the path that a link opens. The link may be a URL of the site, or one with the application's own scheme. */
export function appLinkPath(text: string): string | undefined {
  const address = schemeLinkAddress(text);
  if (!address) return productLinkPath(text);
  const url = parseStrictLinkUrl(address);
  return url && schemeLinkPath(url);
}

export function jsonLinkPath(text: string): string | undefined {
  let link: unknown;
  try {
    link = JSON.parse(text);
  } catch {
    return undefined;
  }
  if (!isRecord(link) || Object.values(link).some((value) => typeof value !== 'string'))
    return undefined;
  const { url, token, scene, path } = link as Record<string, string | undefined>;
  if (url) return appLinkPath(url);
  const share = token || scene;
  return share ? sharePathForToken(share) : allowedAppPath(path);
}

export function linkValuePath({ value }: { value: unknown }): string | undefined {
  if (typeof value !== 'string' || new TextEncoder().encode(value).length > longestLink)
    return undefined;
  return value.trimStart().startsWith('{')
    ? jsonLinkPath(value)
    : (appLinkPath(value) ?? allowedAppPath(value));
}

/** Returns the paths of several links from a native shell. Some shells already return paths. */
export function pendingLinkPaths(answer: unknown): unknown[] {
  if (!isRecord(answer)) return [];
  if (!Array.isArray(answer.links)) return Array.isArray(answer.paths) ? answer.paths : [];
  return answer.links
    .filter((link) => isRecord(link) && typeof link.kind === 'string')
    .map(linkValuePath)
    .filter((path) => path !== undefined);
}
