import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isStillWanted } from '#base/isStillWanted.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { type ArrivedTask, readAssistantTaskState } from '#routing/assistantTask.ts';
import { takeOnce } from '#routing/takeOnce.ts';
import { unsentThreadPath } from '#routing/threadRoute.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatThread } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Runs the task that another page has passed in the navigation state. */
export function useAssistantTask({ place, sending }: ChatWorkspace): void {
  const location = useLocation();
  const navigate = useNavigate();

  /**
   * Whether the user has prepared nothing in the thread: no text, no attachment and no meeting. Otherwise, the task needs
   * another thread.
   */
  function isFree({ key, draft, preparing }: ChatThread): boolean {
    const { text, attachments, moments, document, skill } = draft;
    const hasInput = text || attachments.length + moments.length > 0 || document || skill;
    const hasMeeting = key in useWorkspaceMeetingStore.getState().meetingsByThread;
    return !hasInput && !preparing && !hasMeeting;
  }

  async function run(key: string, { prompt, moment, title, askedAt }: ArrivedTask): Promise<void> {
    const chat = useChatStore.getState();
    // Send the task from the text field, because a failed question from there is kept on this device.
    chat.changeDraft(key, { text: prompt, moments: moment ? [moment] : [] });
    // The user pressed the button too long ago, so leave the task in the text field.
    if (!isStillWanted('begin', askedAt)) return;
    await sending.submit(prompt);
    // Send the title with `force`, although this page already shows it. Otherwise, the service would generate another
    // one.
    if (title) await chat.renameThread(key, title, { force: true }).catch(() => {});
  }

  const take = useEffectEvent(() => {
    const task = place.kind === 'panel' ? undefined : readAssistantTaskState(location.state);
    if (!task || !takeOnce(task.askedAt)) return;
    const { beginThread } = useChatStore.getState();
    beginThread(place.projectId, task.title, isFree);
    const { key } = activeThread(useChatStore.getState());
    // Remove the task from the browser's history, so that Back or a reload doesn't run it again.
    void navigate(unsentThreadPath(key, place.projectId), { replace: true, state: null });
    void run(key, task);
  });
  useEffect(() => take(), [location.key]);
}
