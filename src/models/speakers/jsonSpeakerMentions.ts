import {
  annotateSpeakerText,
  rewriteSpeakerMentions,
  type SpeakerMention,
  type SpeakerMentionIdentity,
} from './speakerMentions.ts';
import type { SpeakerNameMap } from './speakerNames.ts';

/** A mention of a speaker in a string of a JSON document. The offsets count the UTF-8 bytes of this string. */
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

/**
 * Returns the string at a JSON pointer, and the object that contains the string. `container` is undefined if the whole
 * document is a string.
 */
export function resolveJsonPointerString(
  document: unknown,
  pointer: string,
): { text: string; container?: Container; key?: string } {
  let found = document;
  let target: { container?: Container; key?: string } = {};
  for (const key of parseJsonPointer(pointer)) {
    if (!holds(found, key)) throw new Error('JSON pointer does not exist');
    target = { container: found, key };
    found = found[key];
  }
  if (typeof found !== 'string') throw new Error('JSON pointer does not target a string');
  return { text: found, ...target };
}

function groupByPointer(mentions: readonly JsonSpeakerMention[]): Map<string, SpeakerMention[]> {
  const groups = new Map<string, SpeakerMention[]>();
  for (const { jsonPointer, ...mention } of mentions) {
    groups.set(jsonPointer, [...(groups.get(jsonPointer) ?? []), mention]);
  }
  return groups;
}

/**
 * Updates the names of speakers in the strings of a JSON document. Returns the document unchanged if a mention is
 * invalid.
 */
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

/** Returns the mentions in a JSON document by pointer, or an empty map if a mention is invalid. */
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
