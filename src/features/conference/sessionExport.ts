/*
 * Turns a session into subtitles, plain text, Markdown or JSON, and saves such content as a file.
 * The subtitles, the text and the live part of the JSON take their segments from one function,
 * which prefers the live transcript to the stored one. The Markdown export contains only the
 * summary, which during a broadcast comes from the live state.
 */
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { formatClock } from '#i18n/formatClock.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { escapeMarkdown } from '#models/export/escapeMarkdown.ts';
import { summaryMarkdown } from '#models/export/summaryMarkdown.ts';
import { conferenceCaptionCues, type CaptionSource } from './captions.ts';
import { conferenceSpeakerLabel } from './speakerLabel.ts';

/** The fields of a transcript segment that are exported. */
export interface ExportedSegment extends CaptionSource {
  speaker_display_name?: string;
  origin: string;
}

/** Returns the segments to export. During a broadcast, they come from the live transcript. */
export function conferenceExportSegments(
  { transcript }: ConferenceSessionDetailRecord,
  live?: ConferenceLiveState,
): ExportedSegment[] {
  // A live state wins even while it has no segments. A stored transcript that is null gives an
  // empty list.
  if (!live) return transcript?.segments ?? [];
  // Live lines may lack an id or times. The index makes a substitute id such as "live-0", also
  // where the id is empty, and missing times become 0.
  return live.segments.map((line, index) => ({
    segment_id: line.segment_id || `live-${index}`,
    start_ms: line.start_ms ?? 0,
    duration_ms: line.duration_ms ?? 0,
    text: line.text,
    speaker_id: line.speaker_id,
    speaker_display_name: line.speaker,
    origin: 'generated',
  }));
}

/** Formats a time for subtitle files, such as "01:02:03,005". */
export function formatSrtTimestamp(milliseconds: number): string {
  // Round before splitting, so that a fraction carries into the larger units: 59,999.6 ms becomes
  // 60,000 and is written as 00:01:00,000.
  const time = Math.max(0, Math.round(milliseconds));
  const figure = (value: number, digits: number) => String(Math.floor(value)).padStart(digits, '0');
  // Hours have no upper limit, but minutes and seconds wrap at 60. For 3,723,005 ms this gives
  // 1.03 hours, 2.05 minutes, 3.005 seconds and a rest of 5, which `figure` rounds down and pads.
  const [hours, minutes] = [time / 3_600_000, (time / 60_000) % 60];
  const [seconds, rest] = [(time / 1000) % 60, time % 1000];
  return `${figure(hours, 2)}:${figure(minutes, 2)}:${figure(seconds, 2)},${figure(rest, 3)}`;
}

/**
 * Returns the transcript as SRT subtitles. Cues are numbered from 1, and since each ends with a
 * line break, joining them with another leaves the blank line that must separate them.
 */
export const conferenceSessionSrt = (
  detail: ConferenceSessionDetailRecord,
  live?: ConferenceLiveState,
): string =>
  conferenceCaptionCues(conferenceExportSegments(detail, live))
    .map(({ startMs, endMs, text }, index) => {
      const times = `${formatSrtTimestamp(startMs)} --> ${formatSrtTimestamp(endMs)}`;
      return `${index + 1}\n${times}\n${text}\n`;
    })
    .join('\n');

/** Returns the transcript as plain text, with the speakers' names from the programme. */
export function conferenceSessionText(
  detail: ConferenceSessionDetailRecord,
  live?: ConferenceLiveState,
): string {
  // Each segment becomes a heading, its text and an empty line. The last empty line also ends the
  // file with a line break. Without segments, only the title and a line break remain.
  const paragraphs = conferenceExportSegments(detail, live).flatMap((segment) => {
    const speaker = conferenceSpeakerLabel(segment, detail, '')?.text;
    const time = formatClock(segment.start_ms / 1000);
    return [speaker ? `${time} ${speaker}` : time, segment.text, ''];
  });
  return [detail.session.title, '', ...paragraphs].join('\n');
}

/**
 * Returns the summary as Markdown. The live summary is already Markdown and is inserted unchanged,
 * so only the title is escaped.
 */
export function conferenceSessionMarkdown(
  { session: { title }, summary_document }: ConferenceSessionDetailRecord,
  live?: ConferenceLiveState,
): string {
  if (live) return `# ${escapeMarkdown(title)}\n\n${live.summary.markdown}\n`;
  return summaryMarkdown({ moment: { title }, summary_document });
}

/** Returns all data that the page has about a session as JSON, for other programs. */
export function conferenceSessionJson(
  detail: ConferenceSessionDetailRecord,
  live?: ConferenceLiveState,
): string {
  // JSON.stringify leaves out undefined values, so `live_snapshot` appears only during a
  // broadcast.
  const snapshot = {
    schema_version: 1,
    exported_at: new Date().toISOString(),
    conference: detail.conference,
    session: detail.session,
    broadcast: detail.broadcast,
    summary_document: detail.summary_document,
    transcript: detail.transcript,
    speaker_bindings: detail.speaker_bindings,
    warnings: detail.warnings,
    live_snapshot: live && {
      segments: conferenceExportSegments(detail, live),
      summary: live.summary,
    },
  };
  // JSON.stringify throws on a bigint, so these are written as decimal strings: 7n becomes "7".
  const readable = (_: string, value: unknown) =>
    typeof value === 'bigint' ? String(value) : value;
  return JSON.stringify(snapshot, readable, 2);
}

/** Saves a text or a file on the user's device. */
export const downloadTextFile = (
  content: string | Blob,
  filename: string,
  mediaType = 'text/plain',
): Promise<void> =>
  saveFile(
    typeof content === 'string'
      ? new Blob([content], { type: `${mediaType};charset=utf-8` })
      : content,
    filename,
  );
