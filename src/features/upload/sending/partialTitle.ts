import { withTimeout } from '#hosts/withTimeout.ts';
import { bringAllTexts, currentLanguage } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';

/** What a part of a recording is called. Just after a sign-in the words may be missing, and without a network stay so. */
export async function partialTitle(title: string): Promise<string> {
  await withTimeout(bringAllTexts(currentLanguage()), 5000, 'No texts').catch(() => {});
  return t('recordingRecovery.partialTitle', { title }) || title;
}
