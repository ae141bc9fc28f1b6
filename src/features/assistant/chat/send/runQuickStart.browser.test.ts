/*
 * Checks which meeting goes along when a quick start is run. The same quick start runs twice
 * against a fake `submit`: first with moments in the store and no meeting on the thread, then with
 * a meeting attached to the active thread.
 */
import { expect, test, vi } from 'vitest';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { MailIcon } from '#ui/icons/icons.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { runQuickStart } from './runQuickStart.ts';

test('asks about the attached meeting, or else about the latest one, even if its summary is not finished', () => {
  // The id is also the day of the month, so a higher id means a later meeting. This holds for ids
  // from 1 to 9.
  const meeting = (id: number, status: Moment['status']) =>
    ({ id, status, type: 'conversation', occurred_at: `2026-03-0${id}T09:00:00Z` }) as Moment;
  // The newest one has failed and must be skipped. The one in progress must win over the older one
  // that is done.
  const moments = [meeting(1, 'done'), meeting(2, 'processing'), meeting(3, 'failed')];
  const store = { ...useMomentStore.getState(), moments };
  vi.spyOn(useMomentStore, 'getState').mockReturnValue(store);
  const submit = vi.fn();
  const workspace = { place: { kind: 'thread' }, sending: { submit } } as unknown as ChatWorkspace;
  const followUp = { key: 'followUp', kind: 'latestMeeting', icon: MailIcon } as const;
  runQuickStart(workspace, followUp);
  const prompt = t('assistant.quickStart.followUpMeetingPrompt');
  expect(submit).toHaveBeenLastCalledWith(prompt, { moments: [moments[1]] });

  const { key } = activeThread(useChatStore.getState());
  useWorkspaceMeetingStore.setState({
    meetingsByThread: { [key]: { kind: 'moment', id: 1, title: '' } },
  });
  // With a meeting on the thread, the prompt must be the only argument, although the store still
  // holds newer moments.
  runQuickStart(workspace, followUp);
  expect(submit).toHaveBeenLastCalledWith(prompt);
});
