/*
 * Decides what a link in an answer points to, so that the caller can draw it accordingly. The
 * checks run from specific to general: a citation marker, a file made for the answer, a cited
 * moment, and finally any other address. A file or moment counts only if it is among the sources
 * passed in; otherwise the link is judged by its scheme alone.
 */
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import type { ProfileChatArtifact, ProfileChatReference } from '../chat/records.ts';
import { citationAddress } from './citationMarkers.ts';

/** The sources that an answer cites, and the files that the assistant has written for it. */
export interface AnswerSources {
  references?: ProfileChatReference[];
  artifacts?: ProfileChatArtifact[];
}

/**
 * `index` counts from zero, while the number in the address counts from one: "#vl-cite-2" gives
 * index 1.
 */
export type AnswerLink =
  | { kind: 'citation'; index: number }
  | { kind: 'artifact'; artifact: ProfileChatArtifact }
  | { kind: 'moment'; reference: ProfileChatReference }
  | { kind: 'address' }
  /** Shown as plain text, because the address is unsafe or the cited source doesn't exist. */
  | { kind: 'text' };

/**
 * Resolves relative addresses against `base`. `URL` throws on an address it can't parse, which is
 * treated like a scheme other than HTTP.
 */
function webAddress(address: string, base: string): URL | undefined {
  try {
    const url = new URL(address, base);
    return /^https?:$/.test(url.protocol) ? url : undefined;
  } catch {
    return undefined;
  }
}

function artifactId(address: string): string | undefined {
  // The base only makes relative paths parseable; just the path is used.
  const path = webAddress(address, 'https://artifact.invalid')?.pathname ?? '';
  const [, id] = /^\/(?:files|artifacts)\/([^/]+)\/?$/.exec(path) ?? [];
  try {
    // Decoding throws on a malformed escape such as "%zz", hence the `try`.
    return id && decodeURIComponent(id);
  } catch {
    return undefined;
  }
}

const { VITE_VORLANE_SITE: site, VITE_VORLANE_PREVIEW_SITE: previewSite } = import.meta.env;

function momentId(address: string): string | undefined {
  const here = getPublicSiteOrigin();
  const url = webAddress(address, here);
  // The whole origin must match, so the same path on another site is no moment.
  if (!url || ![here, site, previewSite].includes(url.origin)) return undefined;
  return /^\/(?:meetings|moments)\/([1-9]\d*)\/?$/.exec(url.pathname)?.[1];
}

/** Returns what a link in an answer refers to. */
export function answerLink(address: string, { references, artifacts }: AnswerSources): AnswerLink {
  if (address.startsWith(citationAddress)) {
    // A missing or non-numeric number gives -1 or NaN, finds no reference and ends as text.
    const index = Number(address.slice(citationAddress.length)) - 1;
    return references?.[index] ? { kind: 'citation', index } : { kind: 'text' };
  }

  const madeId = artifactId(address);
  const artifact = artifacts?.find(({ artifact_id }) => artifact_id === madeId);
  if (artifact) return { kind: 'artifact', artifact };

  const citedId = momentId(address);
  const reference = references?.find(
    ({ source, external_id }) => source === 'vorlane_moment' && external_id === citedId,
  );
  if (reference) return { kind: 'moment', reference };

  // Takes everything up to a colon that comes before any "/", "?" or "#". "tel:+1555" gives
  // "tel:", and "/moments/8" gives none, so it is an address.
  const scheme = /^[^/?#]*?:/.exec(address)?.[0];
  return { kind: !scheme || isLinkAddress(scheme) ? 'address' : 'text' };
}
