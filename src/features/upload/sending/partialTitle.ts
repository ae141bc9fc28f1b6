import { withTimeout } from '#hosts/withTimeout.ts';
import { loadAllTexts, currentLanguage } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';

/** Returns the title of a partial recording. If the texts can't be loaded, the plain title is used. */
export async function partialTitle(title: string): Promise<string> {
  await withTimeout(loadAllTexts(currentLanguage()), 5000, 'No texts').catch(() => {});
  return t('recordingRecovery.partialTitle', { title }) || title;
}
