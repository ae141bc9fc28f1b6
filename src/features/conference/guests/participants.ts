import { parse } from 'yaml';
import { asText } from '#base/asText.ts';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { isRecord } from '#base/isRecord.ts';
import { type ConferenceGuestLink, hasKnownVersion } from './frontMatter.ts';
import { splitFrontMatter } from './frontMatterBlock.ts';
import { mostGuestLinks, mostGuests } from './guestEdit.ts';

const mostTopics = 8;

/** A guest as shown on the pages of a conference. */
export interface ConferenceParticipant {
  name: string;
  role?: string;
  title?: string;
  organization?: string;
  bio?: string;
  avatar_url?: string;
  topics: string[];
  links: ConferenceGuestLink[];
}

export interface ConferenceParticipants {
  /** The description without its front matter. */
  body: string;
  participants: ConferenceParticipant[];
  /** Heading above the list of guests. */
  participantsLabel?: string;
  /** Whether the description has front matter that could be read. */
  structured: boolean;
}

const trimmed = (value: unknown): string => asText(value).trim();
const trimmedOrNone = (value: unknown): string | undefined => trimmed(value) || undefined;
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function readAddress(value: unknown): string | undefined {
  const address = trimmed(value);
  return address.startsWith('/') || isHttpUrl(address) ? address : undefined;
}

function readLink(link: unknown): ConferenceGuestLink[] {
  if (!isRecord(link)) return [];
  const label = trimmed(link.label);
  const url = readAddress(link.url);
  return label && url ? [{ label, url }] : [];
}

function readParticipant(guest: unknown): ConferenceParticipant[] {
  const name = isRecord(guest) ? trimmed(guest.name) : '';
  if (!isRecord(guest) || !name) return [];
  return [
    {
      name,
      role: trimmedOrNone(guest.role),
      title: trimmedOrNone(guest.title),
      organization: trimmedOrNone(guest.organization),
      bio: trimmedOrNone(guest.bio),
      avatar_url: readAddress(guest.avatar_url),
      topics: listOf(guest.topics).map(trimmed).filter(Boolean).slice(0, mostTopics),
      links: listOf(guest.links).flatMap(readLink).slice(0, mostGuestLinks),
    },
  ];
}

/** Returns this application's part of the front matter, or undefined if it can't be read. */
function readBlock(yaml: string): Record<string, unknown> | undefined {
  try {
    const content: unknown = parse(yaml, { logLevel: 'error' });
    const vorlaneFields =
      isRecord(content) && isRecord(content.vorlane) ? content.vorlane : undefined;
    return vorlaneFields && hasKnownVersion(vorlaneFields) ? vorlaneFields : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Returns the guests from the front matter of a description, and the text below it. Guests without a name and invalid
 * links are left out.
 */
export function readConferenceParticipants(description: string): ConferenceParticipants {
  const block = splitFrontMatter(description);
  const guestFields = block && readBlock(block.yaml);
  if (!guestFields) return { body: description.trim(), participants: [], structured: false };
  return {
    body: block.body.trim(),
    participants: listOf(guestFields.participants).flatMap(readParticipant).slice(0, mostGuests),
    participantsLabel: trimmedOrNone(guestFields.participants_label),
    structured: true,
  };
}
