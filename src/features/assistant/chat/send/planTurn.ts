import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import type { Translate } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { CHAT_INPUT_LIMIT, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { momentIdOf } from '../meeting/meetingReference.ts';
import { meetingTitle } from '../meeting/meetingTitle.ts';
import type { ChatPlace } from '../place.ts';
import type { ChatThread } from '../threads/thread.ts';
import { type PlannedTurn, textToSend } from './prepareTurn.ts';
import { maxMoments, momentReference, turnReferences } from './turnReferences.ts';

/** What belongs to a question that the user has chosen, not typed. */
export interface TurnOrigin {
  /**
   * The moments that the question is about. They replace everything that the user has attached to the next question,
   * except files.
   */
  moments?: MomentContext[];
  /** The id of the suggested question that the user has chosen. */
  starterId?: string;
}

/** Returns the meeting that is attached to the thread. Only workspace threads have one. */
function meetingOf(key: string, kind: ChatPlace['kind']): PlannedTurn['meeting'] {
  const reference = useWorkspaceMeetingStore.getState().meetingsByThread[key];
  return kind === 'thread' && reference ? { reference, title: meetingTitle(reference) } : undefined;
}

/** Returns the question that the user wants to send, with everything that belongs to it. */
export function planTurn(
  { key, draft }: ChatThread,
  text: string,
  { moments, starterId }: TurnOrigin,
  kind: ChatPlace['kind'],
): PlannedTurn {
  const { attachments, skill, document } = draft;
  if (moments)
    return {
      text: text.trim(),
      attachments,
      momentIds: moments.map(({ id }) => id),
      references: moments.map(momentReference),
    };
  // A suggested question is about all conversations.
  const meeting = starterId ? undefined : meetingOf(key, kind);
  const meetingMomentId = momentIdOf(meeting?.reference);
  return {
    text: text.trim() || (skill ? `/${skill}` : ''),
    skill,
    document,
    attachments,
    momentIds: draft.moments.map(({ id }) => id).filter((id) => id !== meetingMomentId),
    meeting,
    references: turnReferences(draft),
    starterId,
  };
}

/** Returns why a question can't be sent as it is, or undefined. `typed` is the text with its blanks. */
export function refusalOf(
  turn: PlannedTurn,
  typed: string,
  t: Translate,
): { reason: string; kind: 'info' | 'error' } | undefined {
  const { text, attachments, momentIds, meeting } = turn;
  // Check the length with the marker of the attached document, too.
  if ([typed, textToSend(turn)].some(isChatInputTooLong))
    return { reason: t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT }), kind: 'info' };
  if (!text) return { reason: t('chat.contentRequired'), kind: 'info' };
  const refusedFile = attachments.map((file) => assetFileRules.check(file)).find(Boolean);
  if (refusedFile) return { reason: t(refusedFile), kind: 'error' };
  return momentIds.length + (meeting ? 1 : 0) > maxMoments
    ? { reason: t('ui2.shell.meeting.referenceLimit'), kind: 'info' }
    : undefined;
}
