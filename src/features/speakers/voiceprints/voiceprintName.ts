import { t } from '#texts/texts.ts';
import type { Voiceprint } from '#records/speakers/voiceprint.ts';

export const voiceprintName = ({ display_name }: Pick<Voiceprint, 'display_name'>): string =>
  display_name || t('settings.vpUnnamedLabel');
