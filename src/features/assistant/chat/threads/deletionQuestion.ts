import type { Translate } from '#i18n/texts.ts';

/** Returns the texts of the dialog that asks before a thread is deleted. */
export const deletionQuestion = (title: string, t: Translate) => ({
  title: t('ui2.threadView.header.deleteTitleNamed', { title }),
  description: t('ui2.threadView.header.deleteDescription'),
  confirmLabel: t('ui2.threadView.header.delete'),
  danger: true,
});
