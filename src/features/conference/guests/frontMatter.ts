import { type Document, isAlias, isNode, parseDocument, type Tags, visit } from 'yaml';
import { asText } from '#base/asText.ts';
import { isRecord } from '#base/isRecord.ts';
import { opensFrontMatter, splitFrontMatter } from './frontMatterBlock.ts';

export interface ConferenceGuestLink {
  label: string;
  url: string;
}

const textFields = ['name', 'role', 'title', 'organization', 'bio', 'avatar_url'] as const;

export type ConferenceGuestField = (typeof textFields)[number];

/** A guest as written in the description. Missing fields are empty strings. */
export interface ConferenceGuest extends Record<ConferenceGuestField, string> {
  topics: string[];
  links: ConferenceGuestLink[];
}

/** The parsed YAML at the beginning of a conference's description. */
export interface ConferenceFrontMatter {
  /** False if an edit could damage the description, for example because its YAML is invalid. */
  editable: boolean;
  /** Undefined if the description has no front matter. */
  document?: Document;
  /** Heading above the list of guests. */
  label: string;
  guests: ConferenceGuest[];
  body: string;
  /** Source text of the front matter, including both lines of hyphens. */
  prefix: string;
}

type Test = (value: unknown) => boolean;

// Whether a value is missing. A key without a value counts as missing, too.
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

/** Makes the YAML library write numbers as they were read, so that postcodes keep their leading zeros. */
const keepNumbers = (tags: Tags): Tags =>
  tags.map((tag) =>
    typeof tag === 'object' && !tag.collection && numberTags.includes(tag.tag)
      ? { ...tag, stringify: ({ source, value }) => source ?? String(value) }
      : tag,
  );

/** Whether the YAML uses anchors or aliases, so that one edit could change several places. */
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
