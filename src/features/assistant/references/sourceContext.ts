import type { MomentSource } from '#models/moments/moment.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import type { ProfileChatMessage } from '../chat/threads/message.ts';

/** A line of a conversation or note near the cited part. */
export interface ContextLine {
  id: string;
  side: 'left' | 'right';
  actor: 'user' | 'assistant' | 'speaker';
  speaker: string;
  text: string;
  attachment?: 'image' | 'file';
  /** The time since the beginning of the recording. */
  startMs?: number;
  /** Whether this line is cited. */
  evidence: boolean;
  /** Set when lines between the previous line and this one are left out. */
  gapBefore?: boolean;
}

/** Names for speakers and attachments that have none. */
export interface ContextNames {
  user: string;
  assistant: string;
  speaker: string;
  image: string;
  file: string;
}

/** Returns the cited question and the answer of the assistant. */
export function chatTurnLines(
  messages: ProfileChatMessage[],
  userMessageId: string,
  names: ContextNames,
): ContextLine[] {
  const index = messages.findIndex(
    ({ role, message_id }) => role === 'user' && message_id === userMessageId,
  );
  const question = messages[index];
  const answer = messages[index + 1];
  if (!question) return [];
  const lineOf = ({ message_id: id, role, content: text }: ProfileChatMessage): ContextLine => ({
    id,
    side: role === 'user' ? 'right' : 'left',
    actor: role,
    speaker: names[role],
    text,
    evidence: role === 'user',
  });
  return [question, ...(answer?.role === 'assistant' ? [answer] : [])].map(lineOf);
}

/** Returns the cited segments, and up to `radius` segments before and after each of them. */
export function citedSegmentWindow<Segment extends { segment_id: string }>(
  segments: Segment[],
  segmentIds: string[],
  radius = 1,
) {
  const cited = new Set(segmentIds);
  const isCited = (segment?: Segment) => segment !== undefined && cited.has(segment.segment_id);
  const isNear = (index: number) =>
    segments.slice(Math.max(0, index - radius), index + radius + 1).some(isCited);
  const near = segments.flatMap((segment, index) => (isNear(index) ? [{ segment, index }] : []));
  return near.map(({ segment, index }, place) => ({
    segment,
    evidence: isCited(segment),
    gapBefore: place > 0 && near[place - 1]!.index < index - 1,
  }));
}

export const transcriptLines = (
  segments: EditableTranscriptSegment[],
  segmentIds: string[],
  names: ContextNames,
  isOwn: boolean,
): ContextLine[] =>
  citedSegmentWindow(segments, segmentIds).map(({ segment, ...place }) => {
    const isUser = isOwn && segment.speaker_subject === 'self';
    return {
      id: segment.segment_id,
      side: isUser ? 'right' : 'left',
      actor: isUser ? 'user' : 'speaker',
      speaker:
        segment.speaker_display_name || (isUser ? names.user : segment.speaker_id || names.speaker),
      text: segment.text,
      startMs: segment.start_ms,
      ...place,
    };
  });

/** Returns the cited texts and files of a moment. */
export const momentContentLines = (
  sources: MomentSource[],
  { source_ids, asset_ids }: { source_ids: number[]; asset_ids: number[] },
  names: ContextNames,
  isOwn: boolean,
): ContextLine[] =>
  sources
    .filter(
      ({ source_id, asset_id }) =>
        (source_id !== undefined && source_ids.includes(source_id)) ||
        (asset_id !== undefined && asset_ids.includes(asset_id)),
    )
    .flatMap((source, index): ContextLine[] => {
      const { source_id, asset_id, type, mime_type } = source;
      const id = `source-${source_id ?? index}`;
      const line = {
        ...(isOwn
          ? ({ side: 'right', actor: 'user', speaker: names.user } as const)
          : ({ side: 'left', actor: 'speaker', speaker: names.speaker } as const)),
        evidence: true,
      };
      if (asset_id !== undefined) {
        const isImage = type === 'image';
        const text = isImage ? names.image : mime_type || names.file;
        return [{ ...line, id: `${id}-asset`, text, attachment: isImage ? 'image' : 'file' }];
      }
      const text = source.text?.trim();
      return text ? [{ ...line, id: `${id}-text`, text }] : [];
    });
