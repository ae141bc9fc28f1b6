import {
  annotateSpeakerText,
  rewriteSpeakerMentions,
  type SpeakerMention,
  type SpeakerMentionIdentity,
} from './speakerMentions.ts';
import type { SpeakerNameMap } from './speakerNames.ts';

/** A mention inside one string of a JSON document; its offsets count bytes of that string. */
export interface JsonSpeakerMention extends SpeakerMention {
  jsonPointer: string;
}

type Container = Record<string, unknown>;

export function parseJsonPointer(pointer: string): string[] {
  if (pointer === '') return [];
  if (!pointer.startsWith('/')) throw new Error('Invalid JSON pointer');
  if (/~(?![01])/.test(pointer)) throw new Error('Invalid JSON pointer escape');
  const tokens = pointer.slice(1).split('/');
  return tokens.map((token) => token.replaceAll('~1', '/').replaceAll('~0', '~'));
}

const holds = (value: unknown, token: string): value is Container =>
  typeof value === 'object' &&
  value !== null &&
  Object.hasOwn(value, token) &&
  (!Array.isArray(value) || /^(?:0|[1-9]\d*)$/.test(token));

/** The string that a pointer leads to, with the place where it is kept: none for the document itself. */
export function resolveJsonPointerString(
  document: unknown,
  pointer: string,
): { text: string; container?: Container; key?: string } {
  let found = document;
  let place: { container?: Container; key?: string } = {};
  for (const key of parseJsonPointer(pointer)) {
    if (!holds(found, key)) throw new Error('JSON pointer does not exist');
    place = { container: found, key };
    found = found[key];
  }
  if (typeof found !== 'string') throw new Error('JSON pointer does not target a string');
  return { text: found, ...place };
}

function groupByPointer(mentions: readonly JsonSpeakerMention[]): Map<string, SpeakerMention[]> {
  const groups = new Map<string, SpeakerMention[]>();
  for (const { jsonPointer, ...mention } of mentions) {
    groups.set(jsonPointer, [...(groups.get(jsonPointer) ?? []), mention]);
  }
  return groups;
}

/** Puts the current names into the strings of a JSON document; all of it stays as it was when one mention does not fit. */
export function rewriteJsonSpeakerMentions(
  json: string,
  mentions: readonly JsonSpeakerMention[],
  names: SpeakerNameMap,
): string {
  if (mentions.length === 0) return json;
  try {
    let document: unknown = JSON.parse(json);
    for (const [pointer, group] of groupByPointer(mentions)) {
      const { text, container, key } = resolveJsonPointerString(document, pointer);
      const rewritten = rewriteSpeakerMentions(text, group, names);
      if (container) container[key!] = rewritten;
      else document = rewritten;
    }
    return JSON.stringify(document);
  } catch {
    return json;
  }
}

/** The annotations of a JSON document by pointer; none at all when one of them does not fit. */
export function annotateJsonSpeakerText(
  json: string,
  mentions: readonly JsonSpeakerMention[],
  names: SpeakerNameMap,
): Map<string, SpeakerMentionIdentity> {
  const identities = new Map<string, SpeakerMentionIdentity>();
  try {
    const document: unknown = JSON.parse(json);
    for (const [pointer, group] of groupByPointer(mentions)) {
      const { text } = resolveJsonPointerString(document, pointer);
      const identity = annotateSpeakerText(text, group, names);
      if (!identity) throw new Error('Invalid JSON speaker annotation');
      identities.set(pointer, identity);
    }
    return identities;
  } catch {
    return new Map();
  }
}
