/*
 * Starts a chosen task in one of three ways: a template only fills the draft, a meeting task sends
 * its own prompt with the newest finished conversation, and the rest send their plain prompt.
 */
import { useMomentStore } from '#features/moments/momentStore.ts';
import { t } from '#texts/texts.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import type { QuickStartTask } from '../list/quickStartTasks.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { latestDoneConversation } from './latestDoneConversation.ts';

/** Does what the user has chosen to begin with. */
export function runTask(workspace: ChatWorkspace, { key, kind }: QuickStartTask): void {
  const { submit } = workspace.sending;
  // Stays undefined if no finished conversation has a readable date. A meeting task then falls
  // back to the plain prompt.
  const latest =
    kind === 'latestMeeting'
      ? latestDoneConversation(useMomentStore.getState().moments)
      : undefined;
  const prompt = t(`assistant.quickStart.${key}Prompt`);
  if (kind === 'template') prefillDraft(workspace, prompt);
  else if (latest)
    void submit(t(`assistant.quickStart.${key as MeetingTask}MeetingPrompt`), {
      moments: [latest],
    });
  else void submit(prompt);
}

type MeetingTask = 'followUp' | 'slides' | 'todos' | 'feishu';
