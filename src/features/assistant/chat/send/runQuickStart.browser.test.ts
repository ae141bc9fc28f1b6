import { expect, test, vi } from 'vitest';
import { useMomentStore } from '#features/moments/momentStore.ts';
import type { Moment } from '#models/moments/moment.ts';
import { MailIcon } from '#ui/icons/icons.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { runQuickStart } from './runQuickStart.ts';

test('the latest meeting is the one that has just ended, also before it is summed up', () => {
  const meeting = (id: number, status: Moment['status']) =>
    ({ id, status, type: 'conversation', occurred_at: `2026-03-0${id}T09:00:00Z` }) as Moment;
  const moments = [meeting(1, 'done'), meeting(2, 'processing'), meeting(3, 'failed')];
  const store = { ...useMomentStore.getState(), moments };
  vi.spyOn(useMomentStore, 'getState').mockReturnValue(store);
  const submit = vi.fn();
  const followUp = { key: 'followUp', kind: 'latestMeeting', icon: MailIcon } as const;
  runQuickStart({ sending: { submit } } as unknown as ChatWorkspace, followUp);
  expect(submit).toHaveBeenCalledWith(expect.anything(), { moments: [moments[1]] });
});
