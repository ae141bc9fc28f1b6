import { useMomentStore } from '#features/moments/momentStore.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useChatStore } from '../chatStore.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import type { QuickStart } from '../list/quickStarts.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatWorkspace } from '../workspace.ts';

const timeOf = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at || created_at || '') || -Infinity;

/** Returns the latest conversation that is done or still being processed. */
const latestConversation = (moments: readonly Moment[]): Moment | undefined =>
  moments
    .filter(({ type, status }) => type === 'conversation' && /^(done|processing)$/.test(status))
    .toSorted((one, other) => timeOf(other) - timeOf(one))
    .find((moment) => timeOf(moment) > -Infinity);

/** Whether the next question already has a meeting, which is attached to the thread or chosen by the user. */
function hasMeeting({ place }: ChatWorkspace): boolean {
  const { key, draft } = activeThread(useChatStore.getState());
  const isBound =
    place.kind === 'thread' && key in useWorkspaceMeetingStore.getState().meetingsByThread;
  return isBound || draft.moments.length > 0;
}

/** Sends a question about the attached meeting, or else about the latest one. */
function askAboutMeeting(workspace: ChatWorkspace, key: MeetingQuickStart): void {
  const { submit } = workspace.sending;
  const prompt = t(`assistant.quickStart.${key}MeetingPrompt`);
  if (hasMeeting(workspace)) return void submit(prompt);
  const latest = latestConversation(useMomentStore.getState().moments);
  if (latest) void submit(prompt, { moments: [latest] });
  else void submit(t(`assistant.quickStart.${key}Prompt`));
}

/** Runs the suggested task that the user has chosen. */
export function runQuickStart(workspace: ChatWorkspace, { key, kind }: QuickStart): void {
  const prompt = t(`assistant.quickStart.${key}Prompt`);
  if (kind === 'template') prefillDraft(workspace, prompt);
  else if (kind === 'latestMeeting') askAboutMeeting(workspace, key as MeetingQuickStart);
  else void workspace.sending.submit(prompt);
}

type MeetingQuickStart = 'followUp' | 'slides' | 'todos' | 'feishu';
