/*
 * Describes the text formats of a session in one table and builds the names of all its saved
 * files. A table key serves as the format's identifier and as the ending of its file name, while a
 * recording gets its extension from its media type. Both sorts of name start with the same title
 * and broadcast number.
 */
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import {
  conferenceExportSegments,
  conferenceSessionJson,
  conferenceSessionMarkdown,
  conferenceSessionSrt,
  conferenceSessionText,
} from '../sessionExport.ts';

type Detail = ConferenceSessionDetailRecord;

interface SessionFile {
  extension: string;
  mediaType: string;
  write: (detail: Detail, live?: ConferenceLiveState) => string;
  /** Whether the file would have any content. */
  exists: (detail: Detail, live?: ConferenceLiveState) => boolean;
}

/**
 * Segments of only whitespace don't count, so a transcript with the single text " " offers neither
 * a transcript nor subtitles.
 */
const hasText = (detail: Detail, live?: ConferenceLiveState) =>
  conferenceExportSegments(detail, live).some(({ text }) => text.trim());

/** The formats in which the data and texts of a session can be saved. */
export const sessionFiles = {
  data: {
    extension: 'json',
    mediaType: 'application/json',
    write: conferenceSessionJson,
    exists: () => true,
  },
  summary: {
    extension: 'md',
    mediaType: 'text/markdown',
    write: conferenceSessionMarkdown,
    // During a broadcast only the live summary counts, even if the detail already holds a summary
    // document.
    exists: (detail, live) =>
      live ? live.summary.markdown !== '' : detail.summary_document !== null,
  },
  transcript: {
    extension: 'txt',
    mediaType: 'text/plain',
    write: conferenceSessionText,
    exists: hasText,
  },
  subtitles: {
    extension: 'srt',
    mediaType: 'application/x-subrip',
    write: conferenceSessionSrt,
    exists: hasText,
  },
} satisfies Record<string, SessionFile>;

/**
 * Follows the table by itself: "satisfies" checks the entries but keeps their exact keys.
 */
export type SessionFileKind = keyof typeof sessionFiles;

/**
 * Without a broadcast the number is 0. The title "Looms" with broadcast 2 gives
 * "Looms-broadcast-2".
 */
const baseName = ({ session, broadcast }: Detail): string =>
  `${sanitizeFileName(session.title)}-broadcast-${broadcast?.sequence ?? 0}`;

export const sessionFileName = (detail: Detail, kind: SessionFileKind): string =>
  `${baseName(detail)}-${kind}.${sessionFiles[kind].extension}`;

/** File extensions by media type. The empty text matches all other types. */
const replayExtensions: Record<ConferenceReplayKind, [contained: string, extension: string][]> = {
  audio: [
    ['mpeg', 'mp3'],
    ['aac', 'aac'],
    ['wav', 'wav'],
    ['', 'm4a'],
  ],
  video: [
    ['mp4', 'mp4'],
    ['quicktime', 'mov'],
    ['', 'webm'],
  ],
};

export function replayFileName(
  detail: Detail,
  kind: ConferenceReplayKind,
  partNumber: number,
  mediaType: string,
): string {
  // The first pair whose text occurs in the type wins: "audio/x-aac" fails on "mpeg" and then
  // matches "aac". The last pair of each list matches any type, so a result is certain; it has to
  // stay last, or it would hide the pairs after it.
  const [, extension] = replayExtensions[kind].find(([part]) => mediaType.includes(part))!;
  return `${baseName(detail)}-part-${partNumber}.${extension}`;
}
