import { useTranslation } from '#i18n/texts.ts';
import type { GrowthHome } from '../home.ts';
import { unlockEstimate } from './unlockEstimate.ts';

/** How far away a level is, for somebody who goes on as they do now. */
export function LevelUnlockHint({ home, required }: { home: GrowthHome; required: number }) {
  const { t } = useTranslation();
  const { gap, average, days } = unlockEstimate(home, required);
  return (
    <p className="text-xs text-muted">
      {t('growthCenter.unlockGap', { xp: gap })}
      {' · '}
      {days === undefined
        ? t('growthCenter.unlockEtaNone')
        : t('growthCenter.unlockEta', { avg: average, days })}
    </p>
  );
}
