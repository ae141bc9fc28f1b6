/*
 * Chooses a meeting's title: the one in the moment store first, then the reference's own, then a
 * translated default. Empty titles fall through to the next choice.
 */
import { useMomentStore } from '#features/moments/momentStore.ts';
import { knownMoment } from '#features/moments/store/state.ts';
import type { MeetingReference } from '#features/projects/workspaceMeetingStore.ts';
import { t } from '#i18n/texts.ts';
import { momentIdOf } from './meetingReference.ts';

export function meetingTitle(meeting: MeetingReference): string {
  const id = momentIdOf(meeting);
  const knownTitle = id && knownMoment(useMomentStore.getState(), id)?.title;
  const ownTitle = meeting.kind === 'moment' ? meeting.title : '';
  return knownTitle || ownTitle || t('ui2.shell.meeting.current');
}
