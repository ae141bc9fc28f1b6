import { isMomentReadyAsReference } from '#features/moments/momentReference.ts';
import type { MeetingReference } from '#features/projects/workspaceMeetingStore.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { momentsApi } from '#models/moments/api.ts';
import { appRoutes, isWithin } from '#routing/paths.ts';
import type { DocumentReference } from '../drafts/draft.ts';
import type { ChatInput, ChatInputPart, ChatInputReference } from '../input.ts';
import { buildMeetingReference, momentIdOf } from '../meeting/meetingReference.ts';
import { formatFileReferenceMarker } from '../threads/storedMessages.ts';

const momentPath = /^\/moments\/[^/]+$/;

/** Returns the name of the page at a path, or undefined if the name wouldn't help the assistant. */
function assistantViewLabel(path: string): TextKey | undefined {
  if (path === appRoutes.record) return 'nav.record';
  if (path === appRoutes.timeline) return 'nav.timeline';
  if (isWithin(path, appRoutes.assistantSettings)) return undefined;
  if (isWithin(path, appRoutes.chat)) return 'nav.chat';
  if (path === appRoutes.profile) return 'nav.profile';
  if (momentPath.test(path)) return 'assistant.views.momentDetail';
  if (path === appRoutes.suggestions) return 'assistant.views.suggestions';
  if (isWithin(path, appRoutes.settings)) return 'assistant.views.settings';
  if (path === appRoutes.schedules) return 'assistant.views.schedules';
  if (path === appRoutes.enterpriseKnowledge) return 'assistant.views.enterpriseKnowledge';
  if (isWithin(path, appRoutes.conferences)) return 'assistant.views.conferences';
  return undefined;
}

/** Returns the page on which the user sends the question. */
function chatPageContext(): { url: string; view?: string } {
  const { pathname, search } = window.location;
  const key = assistantViewLabel(pathname);
  return {
    url: `${pathname}${search}`.slice(0, 2048),
    view: key && (t(key).trim().slice(0, 128) || undefined),
  };
}

/** A question that is ready to be sent, except that its files aren't uploaded yet. */
export interface PlannedTurn {
  text: string;
  skill?: string;
  document?: DocumentReference;
  attachments: File[];
  momentIds: number[];
  /** The meeting that is attached to the thread. */
  meeting?: { reference: MeetingReference; title: string };
  /** The attachments that the thread shows with the text. */
  references: ChatInputReference[];
  /** Set when the user has chosen a suggested question. */
  starterId?: string;
}

/** Thrown if the assistant can't read an attached moment yet. */
export class MomentNotReadyError extends Error {
  override name = 'MomentNotReadyError';
}

async function requireReadable(momentId: number): Promise<void> {
  const detail = await momentsApi.getMoment(momentId);
  if (!isMomentReadyAsReference(detail)) throw new MomentNotReadyError();
}

async function upload(file: File, signal: AbortSignal): Promise<ChatInputPart> {
  const kind = assetFileRules.kind(file);
  // Upload sound as a plain file. Otherwise, the service would create a recording.
  const asset = await momentAssetsApi.uploadMomentAsset(file, kind === 'audio' ? 'file' : kind, {
    signal,
  });
  return { type: asset.source_type === 'image' ? 'image' : 'file', asset_id: asset.id };
}

/** Returns the text that the assistant reads. An attached document is added as a marker. */
export const textToSend = ({ text, document }: Pick<PlannedTurn, 'text' | 'document'>): string =>
  document ? `${text}\n${formatFileReferenceMarker(document)}` : text;

/** Checks the attached moments, uploads the files, and returns the question as the service expects it. */
export async function prepareTurn(turn: PlannedTurn, signal: AbortSignal): Promise<ChatInput> {
  const { text, skill, document, meeting } = turn;
  const page = chatPageContext();
  await Promise.all(turn.momentIds.map(requireReadable));
  signal.throwIfAborted();
  const files = await Promise.all(turn.attachments.map((file) => upload(file, signal)));
  signal.throwIfAborted();
  const meetingPart =
    meeting && (await buildMeetingReference(meeting.reference, meeting.title, signal));
  signal.throwIfAborted();

  const meetingMomentId = momentIdOf(meeting?.reference);
  const isMeeting = ({ kind, moment_id }: ChatInputReference) =>
    kind === 'moment' && moment_id !== undefined && moment_id === meetingMomentId;
  const references = turn.references.filter((reference) => !meetingPart || !isMeeting(reference));
  // Put the document last, as the service does. Otherwise, the thread would show the question twice.
  if (meetingPart) references.splice(document ? -1 : references.length, 0, meetingPart.reference);
  return {
    display_text: text,
    invoked_skill: skill,
    starter_id: turn.starterId,
    input_references: references,
    content: [
      { type: 'text', text: textToSend(turn) },
      ...files,
      ...turn.momentIds.map((moment_id) => ({ type: 'moment' as const, moment_id })),
      ...(meetingPart ? [meetingPart.content] : []),
    ],
    page,
  };
}
