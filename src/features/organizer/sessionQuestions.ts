import { t } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { ConfirmOptions } from '#ui/sheet/useConfirm.tsx';

/**
 * Returns the question that is shown before a session is deleted. If the session was broadcast, the user is warned that
 * its videos will be lost.
 */
export const deletionQuestion = ({
  title,
  broadcast_count,
}: Pick<ConferenceSessionRecord, 'title' | 'broadcast_count'>): ConfirmOptions => ({
  title: t('conference.manage.deleteConfirm'),
  description: broadcast_count > 0 ? t('conference.manage.deleteVideo', { title }) : title,
  confirmLabel: t('common.delete'),
  danger: true,
});

/** Returns the question that is shown before a session is hidden from its audience during its broadcast. */
export const unpublishQuestion = ({
  title,
}: Pick<ConferenceSessionRecord, 'title'>): ConfirmOptions => ({
  title: t('conference.manage.unpublishLiveConfirm'),
  description: title,
  confirmLabel: t('conference.manage.unpublish'),
  danger: true,
});
