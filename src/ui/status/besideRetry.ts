import { t } from '#texts/texts.ts';

/** A message as it stands beside a button that tries again, without asking for the same in words. */
export const besideRetry = (message: string): string =>
  message.replace(t('common.pleaseRetry'), '').trimEnd();
