import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useTranslation } from '#texts/texts.ts';
import { CheckInCalendarDialog } from './days/CheckInCalendarDialog.tsx';
import type { GrowthCentreProps } from './growthCentre.ts';
import type { GrowthHome } from './home.ts';
import { XpLedgerList } from './XpLedgerList.tsx';

interface GrowthDialogsProps extends Omit<GrowthCentreProps, 'home' | 'rewardSlot' | 'onClaim'> {
  home: GrowthHome;
  /** The one that is open. */
  dialog?: string;
  onClose: () => void;
}

/** The calendar of the check-ins and the history of all points. */
export function GrowthDialogs({ home, dialog, onClose, ...centre }: GrowthDialogsProps) {
  const { t } = useTranslation();
  return (
    <>
      <CheckInCalendarDialog
        {...centre}
        open={dialog === 'calendar'}
        home={home}
        onClose={onClose}
      />
      <FloatingSheet
        open={dialog === 'ledger'}
        onClose={onClose}
        title={t('rewardExperience.xpHistory')}
      >
        <XpLedgerList home={home} />
      </FloatingSheet>
    </>
  );
}
