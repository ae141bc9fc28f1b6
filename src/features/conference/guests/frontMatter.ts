import { type Document, isAlias, isNode, parseDocument, type Tags, visit } from 'yaml';
import { isRecord } from '#base/isRecord.ts';
import { asText } from '#base/asText.ts';
import { opensFrontMatter, splitFrontMatter } from './frontMatterBlock.ts';

export interface ConferenceGuestLink {
  label: string;
  url: string;
}

const textFields = ['name', 'role', 'title', 'organization', 'bio', 'avatar_url'] as const;

export type ConferenceGuestField = (typeof textFields)[number];

/** A guest as the description has it, with empty texts for what it leaves out. */
export interface ConferenceGuest extends Record<ConferenceGuestField, string> {
  topics: string[];
  links: ConferenceGuestLink[];
}

/** What the description of a conference says in its YAML block, read so that it can be written again without loss. */
export interface ConferenceFrontMatter {
  /** False for a description that an edit might damage. */
  editable: boolean;
  /** None where there is no block yet. */
  document?: Document;
  /** Stands above the guests. */
  label: string;
  guests: ConferenceGuest[];
  body: string;
  /** The block as it is written. */
  prefix: string;
}

type Test = (value: unknown) => boolean;

// A key without a value counts as absent.
const isAbsent: Test = (value) => value === undefined || value === null;
const isText: Test = (value) => typeof value === 'string';
const isOptionalText: Test = (value) => isAbsent(value) || isText(value);
const isOptionalList = (value: unknown, isItem: Test) =>
  isAbsent(value) || (Array.isArray(value) && value.every(isItem));

const isLink: Test = (link) =>
  isRecord(link) && isOptionalText(link.label) && isOptionalText(link.url);

const isGuest: Test = (guest) =>
  isRecord(guest) &&
  textFields.every((field) => isOptionalText(guest[field])) &&
  isOptionalList(guest.topics, isText) &&
  isOptionalList(guest.links, isLink);

export const hasKnownVersion = ({ version }: Record<string, unknown>): boolean =>
  version === 1 || version === '1';

const numberTags = ['tag:yaml.org,2002:int', 'tag:yaml.org,2002:float'];

/** Has numbers written as they were read: a postcode begins with its zero, and a long one keeps all its digits. */
const keepNumbers = (tags: Tags): Tags =>
  tags.map((tag) =>
    typeof tag === 'object' && !tag.collection && numberTags.includes(tag.tag)
      ? { ...tag, stringify: ({ source, value }) => source ?? String(value) }
      : tag,
  );

/** An edit of one place would change others as well. */
function hasAliases(document: Document): boolean {
  let found = false;
  visit(document, (_, node) => {
    found ||= isAlias(node) || (isNode(node) && 'anchor' in node && Boolean(node.anchor));
    return found ? visit.BREAK : undefined;
  });
  return found;
}

const readLink = ({ label, url }: Record<string, unknown>): ConferenceGuestLink => ({
  label: asText(label),
  url: asText(url),
});

const readGuest = (guest: Record<string, unknown>): ConferenceGuest => ({
  name: asText(guest.name),
  role: asText(guest.role),
  title: asText(guest.title),
  organization: asText(guest.organization),
  bio: asText(guest.bio),
  avatar_url: asText(guest.avatar_url),
  topics: (guest.topics as string[] | null) ?? [],
  links: ((guest.links as Record<string, unknown>[] | null) ?? []).map(readLink),
});

export function parseConferenceFrontMatter(description: string): ConferenceFrontMatter {
  const unread = { label: '', guests: [], body: description, prefix: '' };
  const block = splitFrontMatter(description);
  if (!block) return { editable: !opensFrontMatter(description), ...unread };

  const document = parseDocument(block.yaml, { customTags: keepNumbers });
  if (document.errors.length > 0 || hasAliases(document)) return { editable: false, ...unread };
  const { vorlane } = (document.toJS() ?? {}) as { vorlane?: unknown };
  const isUnderstood =
    isRecord(vorlane) &&
    hasKnownVersion(vorlane) &&
    isOptionalText(vorlane.participants_label) &&
    isOptionalList(vorlane.participants, isGuest);
  if (!isUnderstood) return { editable: false, ...unread };

  const guests = (vorlane.participants as Record<string, unknown>[] | null) ?? [];
  return {
    editable: true,
    document,
    label: asText(vorlane.participants_label),
    guests: guests.map(readGuest),
    body: block.body,
    prefix: block.prefix,
  };
}
