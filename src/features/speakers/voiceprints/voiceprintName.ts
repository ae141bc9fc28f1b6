/*
 * Returns the display name, or a translated label if it is empty.
 */
import { t } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';

export const voiceprintName = ({ display_name }: Pick<Voiceprint, 'display_name'>): string =>
  display_name || t('settings.vpUnnamedLabel');
